import type { IconElement, TextElement } from '@/model/elements'
import type { Format } from '@/model/types'
import { areaOf, middleOf, sizeOf, type Box } from '../measure/boxes'
import { CELL_HEIGHT } from '../tulip/frame'
import { arrangePictures, type Way } from './arrangePictures'
import { freeFor, NARROW, type TextPlace } from './flow'
import { firstWith, withNotes, type Layout, type Parts } from './layout'
import { pickNoteTextFontSize, sizesItself } from './noteTextSize'
import { besidePartners, partnersOf, withPartners } from './partners'
import { placeStill } from './placeStill'
import { emptyRoom, withSign, type NotesRoom } from './rowOverNotes'
import { asNote, boxOfText, isStill, storedText, type StoredText } from './storedTexts'

/** How icons make room for long notes, step by step. */
const WAYS: readonly Way[] = [
  ...[1, 0.85, 0.7, 0.6, 0.5].map((shrink) => ({ shrink, at: 'top' as const })),
  ...[0.7, 0.5, 0.4, 0.3].map((shrink) => ({ shrink, at: 'left' as const })),
]
/** What its author may still write needs this share of the width. */
const GROWTH = 0.85
/** From this merit on they stay where they are while a note is typed. */
const STAY = 0.75

/** The notes as the layout assistant wants them: icons in a row, and below or beside it the notes, which all move. */
export function layOutArranged(parts: Parts): Layout {
  const typed = parts.made && inOneWay(parts, { shrink: 1, at: 'stored' }, 0)
  if (typed && typed.merit >= STAY) return typed
  const notes = parts.texts.filter((text) => !isStill(text))
  const partners = partnersOf(parts.icons, notes)
  // An icon stays with the instruction that it was dropped beside.
  const isPaired = [...partners.values()].some(Boolean)
  const ways = isPaired && parts.format !== 'road_rally' ? WAYS.filter(({ at }) => at === 'left') : WAYS
  const layout = firstWith(1, ways, parts, (way, least) => inOneWay(parts, way, least))
  const { area, taken } = withSign(parts.room, layout.codes, parts.format)
  const written = parts.texts.map(({ text, content, own }) =>
    boxOfText(layout.texts.get(text.eId) ?? own, content),
  )
  const paired = besidePartners(layout, partners, { area, taken: [...taken, ...written] })
  return { ...paired, icons: withPartners(paired.icons, partners) }
}

function inOneWay(parts: Parts, way: Way, least: number): Layout {
  const { texts, room, format } = parts
  const isInRow = ({ text }: StoredText) => format !== 'road_rally' && text.cap === true
  const others = texts.filter((text) => !isInRow(text))
  const headings = texts.filter(isInRow).map(({ text }) => text)
  const at = others.length || way.at === 'stored' ? way.at : 'middle'
  const pictures = arrangePictures(parts, headings, { ...way, at })
  const { boxes, codes } = pictures
  const rooms = (room.whole ? [room, room.whole] : [room]).map((one) => {
    const { area, taken } = withSign(one, codes, format)
    return { area, taken: [...taken, ...boxes] }
  })
  const still = placeStill(others.filter(isStill), [], rooms.at(-1)!)
  const rest = { ...pictures, texts: new Map([...pictures.texts, ...still.places]) }
  const notes = others.filter((text) => !isStill(text))
  if (!notes.length) return rest

  const icons = boxes.filter((box) => !codes.includes(box))
  const { left, top } = besideIcons(room.area, icons)
  const free = rooms.map(({ area, taken }) => ({ area, taken: [...taken, ...still.boxes] }))
  const inColumn = free.map(({ area, taken }) => ({ area: { ...area, left, top }, taken }))
  const { x } = middleOf(inColumn[0]!.area)
  const column = sizeOf(inColumn[0]!.area)
  const isOfControl = ({ text }: StoredText) => format === 'road_rally' && Boolean(text.smartTag)
  const below = notes.some(isOfControl) && !notes.every(isOfControl) ? belowSign(free[0]!, icons) : undefined
  const sizes = notes.map((note) => sizeIn(parts, note))
  const inTurn = notes.map((stored, i) => {
    const note = asNote(stored)
    const isPlain = sizesItself(stored.text)
    // One size for all that look alike.
    const fontSize = isPlain ? Math.min(...sizes.filter((_, n) => sizesItself(notes[n]!.text))) : sizes[i]!
    const home = { ...note.home, x, width: Infinity, fontSize }
    // Where it was let go says nothing yet about what stands beside it.
    const seen = stored.text.new ? { ...note.seen, left: 0, right: room.area.right } : note.seen
    const growsTo = note.eId === parts.made?.eId ? GROWTH * column.width : 0
    return {
      ...note,
      seen,
      home,
      growsTo,
      isInBlock: true,
      ...(others.length === 1 && isPlain && pictures.homeOf(home)),
      ...(below && (isOfControl(stored) ? { seen: readFirst(seen) } : below(home))),
    }
  })
  return withNotes(rest, inTurn, below ? free : [...inColumn, free.at(-1)!], least)
}

/**
 * Beside the text of a control little room is left: what is written in its row stands below its sign. That room doesn't
 * depend on what it says, so that a note stays where it is while it is typed.
 */
function belowSign({ area, taken }: NotesRoom, icons: readonly Box[]) {
  const top = icons.length === 1 ? icons[0]!.bottom : area.top
  const widthOf = (box: Box) => sizeOf(box).width
  const boxes = freeFor({ ...area, top }, taken).filter((box) => widthOf(box) > NARROW * widthOf(area))
  if (!boxes.length) return undefined
  const { x } = middleOf(boxes.reduce((one, other) => (areaOf(other) > areaOf(one) ? other : one)))
  const growsTo = GROWTH * Math.max(...boxes.map(widthOf))
  return (home: TextPlace) => ({ boxes, growsTo, home: { ...home, x } })
}

/** Before all that its author has written. */
const readFirst = ({ top, bottom, ...seen }: Box): Box => ({
  ...seen,
  top: top - CELL_HEIGHT,
  bottom: bottom - CELL_HEIGHT,
})

/** The largest size of a note's letters. */
function sizeIn({ isAutomatic, icons }: Parts, { text, content, own }: StoredText): number {
  if (!isAutomatic || !sizesItself(text) || own.scaleX) return own.fontSize
  return pickNoteTextFontSize(content, icons.length > 0)
}

/** Notes stand below each other in one part of the cell: to the right of icons at its left, or else under them. */
function besideIcons(area: Box, icons: readonly Box[]): Box {
  if (!icons.length) return area
  const right = Math.max(...icons.map((box) => box.right))
  if (right < middleOf(area).x * 1.1) return { ...area, left: right }
  return { ...area, top: Math.max(...icons.map((box) => box.bottom)) }
}

/**
 * The notes of a roadbook that comes from elsewhere, for which its row has no figures yet. Changes the given records.
 */
export function arrangeImported(
  icons: (IconElement | TextElement)[],
  texts: TextElement[],
  format: Format,
  { isAutomatic = false, room = emptyRoom(format) }: { isAutomatic?: boolean; room?: NotesRoom } = {},
): void {
  const stored = texts.map((text) => storedText(text, text.text))
  const parts = { icons: icons as IconElement[], texts: stored, room, format, isAutomatic, isImport: true }
  const layout = layOutArranged(parts)
  icons.forEach((icon, index) => {
    delete icon.scaleX
    delete icon.scaleY
    Object.assign(icon, layout.icons[index])
  })
  for (const text of texts) {
    Object.assign(text, layout.texts.get(text.eId))
    delete text.own
  }
}
