import type { IconElement, Point } from '@/model/elements'
import { boxOf, drawnIcon, isCode } from '../measure/iconBox'
import { contains, freeBoxes, sizeOf, type Box } from '../measure/boxes'
import { inTurn } from './flow'
import type { Layout } from './layout'
import type { NotesRoom } from './rowOverNotes'
import type { StoredText } from './storedTexts'

/** Between two icons. */
const GAP = 3

/** Which note an icon was dropped beside, by the `eId` of both. */
export type Partners = ReadonlyMap<string, string>

/** Of an icon that the layout has placed, what was found when it was dropped. */
export function partnersOf(icons: readonly IconElement[], notes: readonly StoredText[]): Partners {
  const isBeside = ({ x, y }: Point, note: Box) =>
    note.top < y && y < note.bottom && (x < note.left || note.right < x)
  const partnerOf = (icon: IconElement) => {
    const { shown, beside } = icon.own ?? {}
    if (shown?.x === icon.x && shown?.y === icon.y) return beside
    return notes.find(({ box }) => isBeside(drawnIcon(icon), box))?.text.eId
  }
  const ofNotes = notes.length > 1 ? icons.filter((icon) => !isCode(icon)) : []
  return new Map(ofNotes.flatMap((icon) => [[icon.eId, partnerOf(icon) ?? ''] as const]))
}

/** Icons that stand in one column beside the notes move up and down in it to their own ones. */
export function besidePartners(layout: Layout, partners: Partners, { area, taken }: NotesRoom): Layout {
  const icons = layout.icons.filter((icon) => !isCode(icon))
  const placed = icons.map((icon) => ({ icon, box: boxOf(drawnIcon(icon)), y: icon.y! }))
  const isColumn = icons.every(({ x }) => x === icons[0]!.x)
  if (!isColumn || !icons.some(({ eId }) => partners.get(eId))) return layout
  for (const one of placed) one.y = layout.texts.get(partners.get(one.icon.eId) ?? '')?.y ?? one.y
  placed.sort((one, other) => one.y - other.y)
  const left = Math.min(...placed.map(({ box }) => box.left))
  const right = Math.max(...placed.map(({ box }) => box.right))
  const strip = freeBoxes({ ...area, left, right }, taken).find(
    (free) => sizeOf(free).width > right - left - 1 && placed.every(({ box }) => contains(free, box)),
  )
  if (!strip) return layout
  const heights = placed.map(({ box }) => sizeOf(box).height)
  const ys = inTurn(
    placed.map(({ y }) => y),
    heights,
    [strip.top, strip.bottom],
    GAP,
  )
  const moved = new Map(placed.map(({ icon }, i) => [icon.eId, { ...icon, y: ys[i]! }]))
  return { ...layout, icons: layout.icons.map((icon) => moved.get(icon.eId) ?? icon) }
}

/** What the next layout has to know of icons that this one has placed. */
export const withPartners = (icons: readonly IconElement[], partners: Partners): IconElement[] =>
  icons.map((icon) => {
    const { x, y } = icon
    return partners.size ? { ...icon, own: { beside: partners.get(icon.eId), shown: { x, y } } } : icon
  })
