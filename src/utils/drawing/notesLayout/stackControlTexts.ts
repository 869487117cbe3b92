import { covers, freeBoxes } from '../measure/boxes'
import { fitNotes, isWithin, type TextPlace } from './fitText'
import { boxOf, type Placed } from '../measure/iconBox'
import type { NotesRoom } from './rowOverNotes'
import { heightOf, measure, wrap } from '../measure/textMeasure'
import { TC_TEXT_SIZE } from '../cellTexts/controlTexts'
import type { StoredText } from './storedTexts'

const GAP = 3
const SMALLEST = 7

/**
 * Where the texts of controls stand that something covers or cuts off: together where that shows them large, or each
 * for itself. The text of a single control otherwise stays where its icon has put it.
 */
export function placeControlTexts(
  controls: readonly StoredText[],
  icons: readonly Placed[],
  room: NotesRoom,
): (TextPlace | undefined)[] {
  const isHidden = ({ box }: StoredText, index: number) =>
    !isWithin(room.area, box) ||
    [...room.taken, ...icons.map(boxOf), ...controls.slice(0, index).map((one) => one.box)].some((other) =>
      covers(other, box),
    )
  if (!controls.some(isHidden)) return []
  const stack = stackControlTexts(controls, icons, room)
  const apart = fitNotes(
    controls.map(({ content, place }) => ({
      content,
      largest: TC_TEXT_SIZE,
      home: { ...place, lineHeight: 1, y: () => place.y },
      taken: icons.map(boxOf),
    })),
    room,
    stack[0]?.fontSize,
  )
  return apart.smallest > (stack[0]?.fontSize ?? 0) ? apart.places : stack
}

/**
 * One under the other in the free part of the cell that shows them largest, each beside its icon as far
 * as there is room.
 */
function stackControlTexts(
  controls: readonly StoredText[],
  icons: readonly Placed[],
  { area, taken }: NotesRoom,
): TextPlace[] {
  const topOf = ({ text: { smartTag }, box }: StoredText) => {
    const own = icons.find(({ item }) => 'smartTag' in item && item.smartTag === smartTag)
    return own ? boxOf(own).top : box.top
  }
  const stack = controls
    .map((control, index) => ({ index, top: topOf(control), measured: measure(control.content) }))
    .sort((one, other) => one.top - other.top)
  const boxes = icons.map(boxOf).map((box) => ({ ...box, left: box.left - GAP, right: box.right + GAP }))
  const free = freeBoxes(area, [...taken, ...boxes])

  for (let fontSize = TC_TEXT_SIZE; fontSize >= SMALLEST; fontSize--) {
    const fits = free.flatMap((room) => {
      const width = room.right - room.left
      if (stack.some(({ measured }) => measured.widestWord * fontSize > width)) return []
      const heights = stack.map(
        ({ measured }) => heightOf(measured, wrap(measured, width / fontSize).lines, 1) * fontSize + 1,
      )
      const spare = room.bottom - room.top - heights.reduce((sum, height) => sum + height, 0)
      return spare < 0 ? [] : [{ room, width, heights, spare }]
    })
    const widest = fits.sort((one, other) => other.width - one.width)[0]
    if (!widest) continue
    const { room, width, heights } = widest
    let { spare } = widest
    const places: TextPlace[] = []
    let y = room.top
    for (const [i, { index, top }] of stack.entries()) {
      const down = Math.min(Math.max(0, top - y), spare)
      spare -= down
      y += down + heights[i]!
      places[index] = { x: room.left + width / 2, y: y - heights[i]! / 2, width, fontSize, lineHeight: 1 }
    }
    return places
  }
  return []
}
