import { DEFAULT_ICON_WIDTH, ICON_WIDTH_INCREASING } from '@/constants'
import { notesWidthFor } from '@/formatGeometry'
import type { Format } from '@/model/types'
import type { Box } from '../measure/boxes'
import { boxOfText, fitIntoCorner, fitNotes, type TextHome, type TextPlace } from './fitText'
import { NOTE_TEXT_SIZE_SMALL, pickNoteTextFontSize } from './noteTextSize'
import { boxOf, isCode, type Placed, type PlacedIcon, type PlacedText } from '../measure/iconBox'
import { columnOf, ICON_PADDING_HORIZ, centreLine, rowOf } from './placeIcons'
import { emptyRoom, withSign, type NotesRoom } from './rowOverNotes'
import { heightOfHeading } from '../measure/textMeasure'

const MAX_ICON_WIDTH = DEFAULT_ICON_WIDTH + ICON_WIDTH_INCREASING
/** Between the row of icons and the text under it. */
const NOTE_TEXT_ICON_GAP = 4
/** Of headings, which stand among the icons and shrink with each object in the row. */
const DEFAULT_FONT_SIZE = 50
const TEXT_SIZE_DECREASE = 5
const MIN_CAP_FONT_SIZE = 10
/** The largest heading that is no wider than an icon. */
const CAP_SHARE = 0.6
/** What the note text leaves of the cell's width. */
const NOTE_TEXT_BOX_INSET = 19
const IMPORTED_TEXT_WIDTH = 160
const IMPORTED_TEXT_SIZE = 17

/** How icons make room for a long note, step by step. */
const WAYS = [
  ...[1, 0.85, 0.7, 0.6, 0.5].map((shrink) => ({ at: 'top' as const, shrink })),
  ...[0.7, 0.5, 0.4, 0.3].map((shrink) => ({ at: 'left' as const, shrink })),
]
const SMART_SIZE = 11
/** An icon of this width is told at a glance. */
const CLEAR_ICON_WIDTH = 30
/** At this size of the note it is enough. */
const LEGIBLE = 18

export interface ArrangeOptions {
  /** The layout of roadbooks that come from elsewhere: smaller icons and texts. */
  fromImport?: boolean
  autoSizeText?: boolean
  /** What the row leaves free. */
  room?: NotesRoom
}

/**
 * Tidies a notes cell: icons in a row, or in a column for road rally, and a single note under or
 * beside them, whole and clear of everything else. Changes the given records; several notes stay
 * where their author put them.
 */
export function arrange(
  icons: PlacedIcon[],
  texts: PlacedText[],
  format: Format,
  { fromImport = false, autoSizeText = false, room = emptyRoom(format) }: ArrangeOptions = {},
): void {
  const isColumn = format === 'road_rally'
  const caps = isColumn || fromImport ? [] : texts.filter((text) => text.cap)
  const others = texts.filter((text) => !caps.includes(text))
  const notes = others.filter((text) => !text.cap && !text.smartTag && text.editable !== false)
  const note = others.length === 1 ? notes[0] : undefined
  // Those of controls, which can shrink and make way.
  const smart = others.flatMap(({ smartTag, text = '' }) => (smartTag ? [text] : []))
  const sizeOf = ({ text }: PlacedText) => {
    if (autoSizeText) return pickNoteTextFontSize(text, icons.length > 0)
    return fromImport && icons.length && !isColumn ? IMPORTED_TEXT_SIZE : NOTE_TEXT_SIZE_SMALL
  }

  let best: { places: Placed[]; text?: TextPlace; merit: number } | undefined
  const asUsual = { at: others.length ? ('top' as const) : ('middle' as const), shrink: 1 }
  for (const way of notes.length || smart.length ? WAYS : [asUsual]) {
    const places =
      isColumn && way.at !== 'left'
        ? columnOf(icons, way.shrink, format, room)
        : rowOf(
            [...icons, ...caps],
            { ...way, largest: fromImport ? DEFAULT_ICON_WIDTH : MAX_ICON_WIDTH },
            format,
            room,
          )
    for (const one of places)
      if (caps.includes(one.item)) one.h = heightOfHeading(one.item.text ?? '', capSize(places.length, one.w))
    const boxes = places.map(boxOf)
    const codes = boxes.filter((_, index) => isCode(places[index]!.item))
    const home =
      way.at === 'left'
        ? homeBeside(boxes, format, room)
        : homeOf(places, format, { fromImport, autoSizeText })
    const corner = fitIntoCorner(smart, SMART_SIZE, boxes, room)
    const taken = [...boxes, ...corner.flatMap((place, i) => (place ? [boxOfText(place, smart[i]!)] : []))]
    // Neither a note nor icons that are too small are worth much.
    const clarity = Math.min(1, ...places.map(({ w }) => w / CLEAR_ICON_WIDTH))
    const fitted = fitNotes(
      notes.map((text) => ({
        content: text.text ?? '',
        largest: sizeOf(text),
        home: text === note ? home : { ...home, x: text.x ?? home.x, y: () => text.y ?? 0 },
        taken,
      })),
      withSign(room, codes, format),
      best && (best.merit / clarity) * LEGIBLE,
    )
    const smallestSmart = Math.min(SMART_SIZE, ...corner.map((place) => place?.fontSize ?? 0))
    const merit = Math.min(1, fitted.smallest / LEGIBLE, smallestSmart / SMART_SIZE) * clarity
    if (!best || merit > best.merit) best = { places, text: fitted.places[0], merit }
    if (!places.length || merit === 1) break
  }
  for (const { item, ...at } of best!.places) {
    if (caps.includes(item))
      placeText(item, { x: at.x, y: at.y, width: undefined, fontSize: capSize(best!.places.length, at.w) })
    else place(item, at)
  }
  if (note && best!.text) placeText(note, best!.text)
}

function capSize(count: number, width: number): number {
  const size = Math.max(MIN_CAP_FONT_SIZE, DEFAULT_FONT_SIZE - TEXT_SIZE_DECREASE * count)
  return count > 1 ? Math.min(size, Math.floor(width * CAP_SHARE)) : size
}

/** Where the only note of a cell has its place beside icons that stand already. */
export function homeOf(
  icons: readonly Placed[],
  format: Format,
  { fromImport = false, autoSizeText = false } = {},
): TextHome {
  const width = notesWidthFor(format)
  const middle = centreLine(format)
  const iconsBottom = Math.max(0, ...icons.map((icon) => boxOf(icon).bottom))
  if (format === 'road_rally') {
    const box = width * 0.72
    const column = icons.filter(({ item }) => !isCode(item))
    const x = icons.length
      ? Math.max(0, ...column.map(({ w }) => w)) + 2 * ICON_PADDING_HORIZ + box / 2
      : width / 2
    return { x, width: box, lineHeight: 0.8, y: () => middle }
  }
  const under = (height: number) => iconsBottom + NOTE_TEXT_ICON_GAP + height / 2
  const home = { x: width / 2, width: width - NOTE_TEXT_BOX_INSET, lineHeight: 0.8 }
  if (fromImport) {
    const [icon] = icons
    const y = icon ? 69 - (DEFAULT_ICON_WIDTH - icon.w) : middle
    return { ...home, width: IMPORTED_TEXT_WIDTH, lineHeight: icon ? 0.8 : 1, y: () => y }
  }
  if (!icons.length) return { ...home, y: () => middle }
  return { ...home, y: autoSizeText ? under : () => middle * 1.75 }
}

/** The same beside a block of icons at the left. */
function homeBeside(icons: readonly Box[], format: Format, { area }: NotesRoom): TextHome {
  const left = Math.max(...icons.map(({ right }) => right)) + NOTE_TEXT_ICON_GAP
  return {
    x: (left + area.right) / 2,
    width: area.right - left,
    lineHeight: 0.8,
    y: () => centreLine(format),
  }
}

/** The layout's sizes hold alone: a scale from dragging would multiply them. */
function place(icon: PlacedIcon, at: PlacedIcon): void {
  delete icon.scaleX
  delete icon.scaleY
  // The user's own icons have a height too, which would squash them at another width.
  if (icon.h && icon.w && at.w) icon.h *= at.w / icon.w
  Object.assign(icon, at)
}

function placeText(text: PlacedText, at: PlacedText): void {
  delete text.scaleX
  delete text.scaleY
  delete text.angle
  Object.assign(text, at)
}
