import type { IconElement, TextElement } from '../../../model/elements'
import { DEFAULT_ICON_WIDTH, ICON_WIDTH_INCREASING } from '../../../constants'
import { getCapCoordReserved, notesWidthFor } from '../../../formatGeometry'
import type { Format } from '../../../model/types'
import { CELL_HEIGHT } from '../tulip/frame'
import {
  estimateWrappedLines,
  NOTE_TEXT_LINE_BOX_RATIO,
  pickNoteTextFontSize,
  NOTE_TEXT_SIZE_SMALL,
} from './noteTextSize'

export type PlacedIcon = Partial<Pick<IconElement, 'name' | 'x' | 'y' | 'w' | 'h' | 'scaleX' | 'scaleY'>>
export type PlacedText = Partial<
  Pick<
    TextElement,
    | 'text'
    | 'x'
    | 'y'
    | 'width'
    | 'fontSize'
    | 'lineHeight'
    | 'angle'
    | 'scaleX'
    | 'scaleY'
    | 'cap'
    | 'smartTag'
    | 'editable'
  >
>

const MAX_ICON_WIDTH = DEFAULT_ICON_WIDTH + ICON_WIDTH_INCREASING
const ICON_PADDING_HORIZ = 5
const ICON_PADDING_VERT = 3
/** Between the row of icons and the text under it. */
const NOTE_TEXT_ICON_GAP = 4
/** Of headings, which stand among the icons and shrink with each object in the row. */
const DEFAULT_FONT_SIZE = 50
const TEXT_SIZE_DECREASE = 5
const MIN_CAP_FONT_SIZE = 10
/** What the note text leaves of the cell's width. */
const NOTE_TEXT_BOX_INSET = 19
const IMPORTED_TEXT_WIDTH = 160
const QR_NAMES = ['QR GPS', 'QR URL']

/**
 * Tidies a notes cell: icons in a row, or in a column for road rally, and a single note under or
 * beside them. Changes the given records; several notes stay where their author put them.
 */
export function arrange(
  icons: PlacedIcon[],
  texts: PlacedText[],
  format: Format,
  fromImport = false,
  autoSizeText = false,
): void {
  if (format === 'road_rally') arrangeColumn(icons, texts, format, autoSizeText)
  else if (fromImport) arrangeImported(icons, texts, format, autoSizeText)
  else arrangeRow(icons, texts, format, autoSizeText)
}

/** Height left for a text under the icons. */
export function noteTextAvailableHeightForIcons(icons: PlacedIcon[], format: Format): number {
  return CELL_HEIGHT - getCapCoordReserved(format) - (iconsBottom(icons) + NOTE_TEXT_ICON_GAP)
}

export function iconsBottom(icons: PlacedIcon[]): number {
  return Math.max(0, ...icons.map((icon) => (icon.y ?? 0) + (icon.w ?? 0) / 2))
}

/** Centre line of a note without icons. */
export function middleOf(format: Format): number {
  return (CELL_HEIGHT - getCapCoordReserved(format)) / 2
}

/** `y` of a text that hangs under the icons, from its height. */
export function yUnderIcons(icons: PlacedIcon[], textHeight: number): number {
  return iconsBottom(icons) + NOTE_TEXT_ICON_GAP + textHeight / 2
}

function arrangeRow(icons: PlacedIcon[], texts: PlacedText[], format: Format, autoSize: boolean): void {
  const width = notesWidthFor(format)
  const caps = texts.filter((text) => text.cap)
  const notes = texts.filter((text) => !text.cap)
  const count = icons.length + caps.length
  const { w, xOf } = rowOf(count, MAX_ICON_WIDTH, width)
  const y = notes.length ? ICON_PADDING_VERT + w / 2 : middleOf(format)
  const capSize = Math.max(MIN_CAP_FONT_SIZE, DEFAULT_FONT_SIZE - TEXT_SIZE_DECREASE * count)
  icons.forEach((icon, i) => place(icon, { x: xOf(i), y, w }))
  caps.forEach((cap, i) => placeText(cap, { x: xOf(icons.length + i), y, fontSize: capSize }))

  const [note] = notes
  if (notes.length !== 1 || !note) return
  const box = width - NOTE_TEXT_BOX_INSET
  let fontSize = NOTE_TEXT_SIZE_SMALL
  let textY = count ? middleOf(format) * 1.75 : middleOf(format)
  if (autoSize && count) {
    fontSize = pickNoteTextFontSize(note.text, true, box, noteTextAvailableHeightForIcons(icons, format))
    const height = estimateWrappedLines(note.text ?? '', fontSize, box) * fontSize * NOTE_TEXT_LINE_BOX_RATIO
    textY = ICON_PADDING_VERT + w + NOTE_TEXT_ICON_GAP + height / 2
  } else if (autoSize) fontSize = pickNoteTextFontSize(note.text, false, box)
  placeText(note, { x: width / 2, y: textY, width: box, lineHeight: 0.8, fontSize })
}

function arrangeImported(icons: PlacedIcon[], texts: PlacedText[], format: Format, autoSize: boolean): void {
  const width = notesWidthFor(format)
  const count = icons.length
  const { w, xOf } = rowOf(count, DEFAULT_ICON_WIDTH, width)
  const y = texts.length ? ICON_PADDING_VERT + w / 2 : middleOf(format)
  icons.forEach((icon, i) => place(icon, { x: xOf(i), y, w }))

  const [note] = texts
  if (texts.length !== 1 || !note || note.cap) return
  const fontSize = count ? 17 : 18
  placeText(note, {
    x: width / 2,
    y: count ? 69 - (DEFAULT_ICON_WIDTH - w) : middleOf(format),
    width: IMPORTED_TEXT_WIDTH,
    lineHeight: count ? 0.8 : 1,
    fontSize,
  })
  if (!autoSize || !count) return
  // It is shown at the size that fits, and must not run into the icons.
  const room = noteTextAvailableHeightForIcons(icons, format)
  const shown = pickNoteTextFontSize(note.text, true, IMPORTED_TEXT_WIDTH, room)
  const lines = estimateWrappedLines(note.text ?? '', shown, IMPORTED_TEXT_WIDTH)
  note.y = Math.max(note.y!, iconsBottom(icons) + (lines * shown * NOTE_TEXT_LINE_BOX_RATIO) / 2)
}

function arrangeColumn(icons: PlacedIcon[], texts: PlacedText[], format: Format, autoSize: boolean): void {
  const width = notesWidthFor(format)
  const codes = icons.filter((icon) => QR_NAMES.includes(icon.name ?? ''))
  const column = icons.filter((icon) => !codes.includes(icon))
  const count = column.length
  const largest = (CELL_HEIGHT - 4 * ICON_PADDING_VERT) / 3
  const w = Math.min(largest, (CELL_HEIGHT - ICON_PADDING_VERT * (count + 1)) / count)
  const step = w + ICON_PADDING_VERT
  column.forEach((icon, i) =>
    place(icon, { x: w / 2 + ICON_PADDING_HORIZ, y: w / 2 + ICON_PADDING_VERT + i * step, w }),
  )
  for (const code of codes) place(code, { x: width / 2, y: CELL_HEIGHT / 2 - 10, w: 80 })

  const [note] = texts
  if (texts.length !== 1 || !note || note.smartTag !== undefined || note.editable === false) return
  const box = width * 0.72
  const fontSize = autoSize ? pickNoteTextFontSize(note.text, icons.length > 0, box) : NOTE_TEXT_SIZE_SMALL
  const x = icons.length ? w + 2 * ICON_PADDING_HORIZ + box / 2 : width / 2
  placeText(note, { x, y: CELL_HEIGHT / 2, width: box, lineHeight: 0.8, fontSize })
}

/** The width of so many objects side by side, and their centres, in the middle of the cell. */
function rowOf(count: number, largest: number, cellWidth: number): { w: number; xOf(index: number): number } {
  const w = Math.min(largest, (cellWidth - ICON_PADDING_HORIZ * count) / count)
  const step = w + ICON_PADDING_HORIZ
  const first = cellWidth / 2 - ((count - 1) * step) / 2
  return { w, xOf: (index) => first + index * step }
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
