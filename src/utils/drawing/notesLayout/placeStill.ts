/*
 * Settles the texts in turn: one in the clear keeps its box, a covered one is moved and may
 * shrink, and either box then counts as taken for the texts after it.
 */
import { boxAround, covers, freeBoxes, isWithin, sizeOf, type Box } from '../measure/boxes'
import { isHeading } from '../cellTexts/textContent'
import { placeAsWhole } from './clearIcons'
import type { TextPlace } from './flow'
import type { NotesRoom } from './rowOverNotes'
import { hugging, type StoredText } from './storedTexts'

/** Texts that keep their shape: one that is covered goes where there is room, to no icon if it can. */
export function placeStill(
  texts: readonly StoredText[],
  icons: readonly Box[],
  { area, taken }: NotesRoom,
): { places: Map<string, TextPlace>; boxes: Box[] } {
  const places = new Map<string, TextPlace>()
  const boxes: Box[] = []
  for (const { text, content, place, box } of texts) {
    const over = [...taken, ...boxes]
    const isHidden = !isWithin(area, box) || over.some((one) => covers(one, box))
    const placeBeside = (boxes: readonly Box[]) => placeAsWhole(box, freeBoxes(area, boxes))
    const at = isHidden ? (placeBeside([...over, ...icons]) ?? placeBeside(over)) : undefined
    // Also where a covered text finds no room even over icons: it stays put and has no entry in
    // `places`.
    if (!at) {
      boxes.push(box)
      continue
    }
    const { x, y, shrink } = at
    // Lines break as before, since width and letters shrink alike: at a half, 180 wide in size 20
    // becomes 90 in 10.
    const moved = { ...place, x, y, width: place.width * shrink, fontSize: place.fontSize * shrink }
    places.set(text.eId, isHeading(text) ? hugging(moved, content) : moved)
    boxes.push(boxAround(at, sizeOf(box).width * shrink, sizeOf(box).height * shrink))
  }
  return { places, boxes }
}
