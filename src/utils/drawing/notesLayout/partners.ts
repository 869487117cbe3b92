import type { IconElement, Point } from '@/model/elements'
import { drawnIcon, isCode } from '../measure/iconBox'
import type { Box } from '../measure/boxes'
import { isUnder } from './clearIcons'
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

/** Icons that stand in one column beside the notes move up and down in it to their own ones, where that is free. */
export function besidePartners(layout: Layout, partners: Partners, { area, taken }: NotesRoom): Layout {
  const column = layout.icons
    .filter((icon) => !isCode(icon))
    .map((icon) => ({ icon, y: layout.texts.get(partners.get(icon.eId) ?? '')?.y ?? icon.y! }))
    .sort((one, other) => one.y - other.y)
  const hasPartner = column.some(({ icon }) => partners.get(icon.eId))
  if (!hasPartner || column.some(({ icon }) => icon.x !== column[0]!.icon.x)) return layout
  const heights = column.map(({ icon }) => drawnIcon(icon).h!)
  const wanted = column.map(({ y }) => y)
  const ys = inTurn(wanted, heights, [area.top, area.bottom], GAP)
  const moved = new Map(column.map(({ icon }, i) => [icon.eId, { ...icon, y: ys[i]! }]))
  const isFree = [...moved.values()].every((icon) => !isUnder(drawnIcon(icon), [...taken, ...layout.codes]))
  return isFree ? { ...layout, icons: layout.icons.map((icon) => moved.get(icon.eId) ?? icon) } : layout
}

/** What the next layout has to know of icons that this one has placed. */
export const withPartners = (icons: readonly IconElement[], partners: Partners): IconElement[] =>
  icons.map((icon) => {
    const { x, y } = icon
    return partners.size ? { ...icon, own: { beside: partners.get(icon.eId), shown: { x, y } } } : icon
  })
