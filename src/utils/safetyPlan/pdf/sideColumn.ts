/*
 * Draws the column beside the map of a plan page as framed boxes: elevation, then GPS with code
 * and coordinates, then notes that end in ruled lines. Each box begins where the one above ends,
 * so the height of the GPS box is settled before its frame is drawn. The notes come last and get
 * what height is left, unless the area is wide enough for a second column of full height.
 */
import type { SafetyPlanPage } from '../document/types'
import { drawPicture, INK, line, NONE, rule, type Sheet } from './sheet'

export const SIDE_WIDTH = 148

const LARGEST_CODE = 118
/** A smaller code is hard to scan. */
const SMALLEST_CODE = 40
const COORD_LINE = 13

/** Room on the page. */
interface Area {
  x: number
  y: number
  width: number
  height: number
}

/** Narrower notes would have a word to a line. */
const NOTES_BESIDE = 80
const BETWEEN = 4

/** Beside the map: elevation, position and notes. A small map leaves the notes a column of their own. */
export function sideColumn(sheet: Sheet, page: SafetyPlanPage, area: Area): void {
  const { x, y, height } = area
  const beside = area.width - SIDE_WIDTH - BETWEEN
  // The notes move out from an area width of 232 on: 232 - 148 - 4 = 80.
  const hasOwnNotes = beside >= NOTES_BESIDE
  const width = hasOwnNotes ? SIDE_WIDTH : area.width
  const { centred, frame } = framed(sheet)

  frame({ x, y, width, height: 44 })
  centred('ELEVATION', { x, y: y + 5, width }, 11)
  centred(page.elevation || NONE, { x, y: y + 21, width }, 16)

  const gps = y + 44 + BETWEEN
  const coords = page.coordText.split('\n')
  const room = height - 48 - 28 - COORD_LINE * coords.length
  // With height 200 and two coordinate lines, room is 200 - 48 - 28 - 26 = 98, and so is the code.
  // The GPS box then ends exactly at the bottom of the area, and notes below it are skipped for
  // want of height.
  const code = page.qrImage && room >= SMALLEST_CODE ? Math.min(width - 12, LARGEST_CODE, room) : 0
  const gpsHeight = code + 28 + COORD_LINE * coords.length
  frame({ x, y: gps, width, height: gpsHeight })
  centred('GPS', { x, y: gps + 5, width }, 12)
  if (code) drawPicture(sheet, page.qrImage, x + (width - code) / 2, gps + 21, code)
  coords.forEach((text, index) => centred(text, { x, y: gps + code + 25 + COORD_LINE * index, width }, 10.5))

  const below = gps + gpsHeight + BETWEEN
  const notes = hasOwnNotes
    ? { x: x + width + BETWEEN, y, width: beside, height }
    : { x, y: below, width, height: y + height - below }
  if (notes.height <= 24) return
  frame(notes)
  centred('NOTES', { ...notes, y: notes.y + 4 }, 10)
  writeNotes(sheet, page, notes)
}

const framed = (sheet: Sheet) => ({
  frame: ({ x, y, width, height }: Area) =>
    sheet.pdf.box(x, y, { width, height, lineWidth: 1.2, stroke: INK }),
  centred: (text: string, { x, y, width }: Omit<Area, 'height'>, size: number) =>
    line(sheet, text, x + 4, y, width - 8, { size, bold: true, align: 'center' }),
})

function writeNotes(sheet: Sheet, page: SafetyPlanPage, area: Area): void {
  const { x, width } = area
  let y = area.y + 18
  const bottom = area.y + area.height
  const paragraph = (text: string, size: number, more: { bold?: boolean; lineGap?: number } = {}) => {
    const height = bottom - 4 - y
    y += sheet.pdf.text(text, x + 4, y, { size, color: INK, width: width - 8, height, ...more })
  }
  if (page.notes) {
    paragraph(page.notes, 7, { lineGap: 1.5 })
    y += 6
  }
  for (const [index, { name, lines }] of page.areaDetails.entries()) {
    // One line for what is left out.
    if (bottom - 8 - y < 16) {
      // The area at hand is unwritten too, so it counts: stopping at index 3 of 5 leaves 2.
      const left = page.areaDetails.length - index
      if (bottom - 4 - y >= 8) paragraph(`… and ${left} more`, 6.5)
      y += 4
      break
    }
    paragraph(name, 7, { bold: true })
    y += 1
    if (lines.length && bottom - 8 - y >= 8) paragraph(lines.join(' · '), 6.5, { lineGap: 1 })
    y += 4
  }
  // Room to write by hand.
  for (; y + 6 < bottom - 2; y += 11) rule(sheet, x + 4, y + 6, width - 8, 0.3)
}
