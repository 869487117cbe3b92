import type { TextElement } from '../../../model/elements'
import { boxOf, isCode, type Placed } from '../notesLayout/placeIcons'
import type { TextPlace } from '../notesLayout/fitText'
import type { NotesRoom } from '../notesLayout/rowOverNotes'
import { heightOf, measure, wrap } from '../notesLayout/textMeasure'
import type { CellContext } from './cellContext'
import { TC_TEXT_SIZE } from './controlTexts'
import { textContent } from './textContent'

const GAP = 3
const SMALLEST = 7
/** What lies further down ends the column of texts. */
const FOOT = 45

/**
 * The texts of several controls in one row, each beside its icon, at the largest size at which they all
 * fit. A single one stays where its icon has put it, unless there is a code.
 */
export function stackControlTexts(
  texts: TextElement[],
  icons: readonly Placed[],
  { area, taken }: NotesRoom,
  context: CellContext,
): [TextElement, TextPlace][] {
  if (texts.length + icons.filter(({ item }) => isCode(item)).length < 2) return []
  const left = Math.max(area.left, ...icons.map((icon) => boxOf(icon).right)) + GAP
  const width = area.right - left
  const bottom = Math.min(area.bottom, ...taken.filter(({ top }) => top > FOOT).map(({ top }) => top))
  const topOf = ({ smartTag, y }: TextElement) => {
    const own = icons.find(({ item }) => 'smartTag' in item && item.smartTag === smartTag)
    return own ? boxOf(own).top : Number(y) || 0
  }
  const stack = texts
    .map((text) => ({ text, top: topOf(text), measured: measure(textContent(text, context)) }))
    .sort((one, other) => one.top - other.top)

  for (let fontSize = TC_TEXT_SIZE; ; fontSize--) {
    const heights = stack.map(
      ({ measured }) => heightOf(wrap(measured, width / fontSize).lines, 1) * fontSize + 1,
    )
    let spare = bottom - area.top - heights.reduce((sum, height) => sum + height, 0)
    if (spare < 0 && fontSize > SMALLEST) continue
    let y = area.top
    return stack.map(({ text, top }, i) => {
      const down = Math.min(Math.max(0, top - y), Math.max(0, spare))
      spare -= down
      y += down + heights[i]!
      return [text, { x: left + width / 2, y: y - heights[i]! / 2, width, fontSize }]
    })
  }
}
