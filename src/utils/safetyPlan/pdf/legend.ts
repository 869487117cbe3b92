/*
 * Draws the legend of a post: a swatch, a name and a count for each sign, in four columns that
 * fill downwards. The page first asks how much room to keep, and the drawing then takes what is
 * really free above the room reserved below it. If the rows don't all fit, the last cell tells how
 * many are missing.
 */
import type { LegendRow } from '../document/types'
import { drawPicture, INK, LABEL, line, MARGIN, type Sheet } from './sheet'

const COLUMNS = 4
const ROW = 12
/** Rows for which the page always keeps room. */
const RESERVED_ROWS = 8

/**
 * Five rows need two lines, 40 + 24 = 64; from 29 rows on it stays at 136, so a long legend can't
 * crowd out the map.
 */
export const legendRoom = (rows: number): number =>
  40 + ROW * Math.min(Math.ceil(rows / COLUMNS), RESERVED_ROWS)

/** The symbols that are no pictures, on a square of 10 points. */
function symbol(row: LegendRow): string {
  // The first seven characters of the fill are "#RRGGBB"; a transparency in the colour itself
  // gives way to the fixed 0.35.
  if (row.kind === 'zone')
    return `<rect width="10" height="10" fill="${row.fill.slice(0, 7)}" fill-opacity="0.35" stroke="${row.stroke}" stroke-width="0.8"/>`
  if (row.kind === 'tape') {
    // The second colour runs through as a solid line and the first lies over it in dashes, so the
    // gaps show the second.
    const dashes = row.dash.map((length) => length * 1.5).join(' ')
    const stroke = (color: string) => `<path d="M0 5H10" stroke-width="3" stroke="${color}"`
    return `${stroke(row.secondaryColor)}/>${stroke(row.color)} stroke-dasharray="${dashes}"/>`
  }
  // Also stands in for an icon whose picture can't be drawn.
  return `<circle cx="5" cy="5" r="4" fill="#d1d5db" stroke="${INK}" stroke-width="0.8"/>`
}

function swatch(sheet: Sheet, row: LegendRow, x: number, y: number): void {
  if (row.kind === 'label') return line(sheet, 'T', x + 2, y + 1, 8, { size: 7, bold: true })
  if (row.kind === 'icon' && drawPicture(sheet, row.iconImage, x, y, 10)) return
  sheet.pdf.svg(`<svg width="10" height="10">${symbol(row)}</svg>`, x, y)
}

/** What the map's signs mean; below it, this much room stays free. Gives where it ends. */
export function legend(sheet: Sheet, top: number, rows: readonly LegendRow[], below: number): number {
  line(sheet, 'LEGEND', MARGIN, top, 100, { size: 5.5, bold: true, color: LABEL })
  const y = top + 8
  if (!rows.length) {
    line(sheet, 'No items at this post.', MARGIN, y, 200, { size: 7.5, color: LABEL })
    return y + ROW
  }
  // At least one line of four, even where no room is left.
  const capacity = Math.max(1, Math.floor((sheet.bottom - 14 - below - y) / ROW)) * COLUMNS
  // One cell is given up for the remark: of 100 rows with room for 32, 31 are shown and "… and 69
  // more" takes the last.
  const shown = rows.length > capacity ? rows.slice(0, capacity - 1) : rows
  const left = rows.length - shown.length
  // Counts the remark's cell too, so it finds a place within the same lines.
  const perColumn = Math.ceil((shown.length + (left ? 1 : 0)) / COLUMNS)
  const width = sheet.content / COLUMNS
  const place = (index: number) => ({
    x: MARGIN + Math.floor(index / perColumn) * width,
    y: y + (index % perColumn) * ROW,
  })
  shown.forEach((row, index) => {
    const at = place(index)
    swatch(sheet, row, at.x, at.y)
    line(sheet, row.name, at.x + 16, at.y + 2, width - 44, { size: 7.5 })
    const count = { size: 7.5, bold: true, color: LABEL, align: 'right' } as const
    line(sheet, `×${row.count}`, at.x + width - 30, at.y + 2, 24, count)
  })
  if (left) {
    const at = place(shown.length)
    line(sheet, `… and ${left} more`, at.x + 16, at.y + 2, width - 20, { size: 7.5, color: LABEL })
  }
  return y + perColumn * ROW + 4
}
