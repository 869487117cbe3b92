/*
 * Sets the texts of controls in one column right of the rightmost icon, ordered from top to bottom
 * by their icons. One shared font size drops until the column fits, then the height left over
 * moves texts down towards their icons.
 */
import type { TextElement } from '../../../model/elements'
import type { Box } from '../notesLayout/boxes'
import type { TextPlace } from '../notesLayout/fitText'
import { boxOf, type Placed } from '../notesLayout/placeIcons'
import type { NotesRoom } from '../notesLayout/rowOverNotes'
import { heightOf, measure, wrap } from '../notesLayout/textMeasure'
import { TC_TEXT_SIZE } from './controlTexts'

/** A text of the notes as it is stored. */
export interface StoredText {
  text: TextElement
  content: string
  place: TextPlace
  box: Box
}

const GAP = 3
const SMALLEST = 7
/** What lies further down ends the column of texts. */
const FOOT = 45

/** The texts of controls one under the other, each beside its icon, at the largest size at which they all fit. */
export function stackControlTexts(
  controls: readonly StoredText[],
  icons: readonly Placed[],
  { area, taken }: NotesRoom,
): TextPlace[] {
  const left = Math.max(area.left, ...icons.map((icon) => boxOf(icon).right)) + GAP
  const width = area.right - left
  const bottom = Math.min(area.bottom, ...taken.filter(({ top }) => top > FOOT).map(({ top }) => top))
  const topOf = ({ text: { smartTag }, box }: StoredText) => {
    // Without an icon of the same tag, the text's stored top decides its rank.
    const own = icons.find(({ item }) => 'smartTag' in item && item.smartTag === smartTag)
    return own ? boxOf(own).top : box.top
  }
  const stack = controls
    .map((control, index) => ({ index, top: topOf(control), measured: measure(control.content) }))
    .sort((one, other) => one.top - other.top)

  for (let fontSize = TC_TEXT_SIZE; ; fontSize--) {
    const heights = stack.map(
      ({ measured }) => heightOf(wrap(measured, width / fontSize).lines, 1) * fontSize + 1,
    )
    let spare = bottom - area.top - heights.reduce((sum, height) => sum + height, 0)
    // At the smallest size the column is accepted even if it overflows, which also ends the loop.
    if (spare < 0 && fontSize > SMALLEST) continue
    const places: TextPlace[] = []
    let y = area.top
    for (const [i, { index, top }] of stack.entries()) {
      // With 60 spare, heights of 20 and tops at 10 and 70, the texts move down 10 and 40, centred
      // at 20 and 80.
      const down = Math.min(Math.max(0, top - y), Math.max(0, spare))
      spare -= down
      y += down + heights[i]!
      // Sorting changed the order, so `index` restores that of `controls`, by which the caller
      // pairs them.
      places[index] = { x: left + width / 2, y: y - heights[i]! / 2, width, fontSize, lineHeight: 1 }
    }
    return places
  }
}
