/*
 * Draws the itinerary table of the PDF: headings, rows of equal height, section bars to the right
 * of them and two lines of totals. The columns are placed once and shared by all pages; the rows
 * are then cut into slices that fit, and a page break repeats the headings. Positions run
 * downwards, and a function that takes a top or y paints from there. What is painted later lies
 * over what came before, so the order of the drawing calls is part of the result.
 */
import type { ItineraryRow, SectionBand } from '@/types/itinerary'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { sectionBands } from '@/utils/itinerary/sectionBands'
import {
  eventTypeOf,
  EXPECTED_ARRIVAL,
  isTargetBracketed,
  printedColumns,
  type PrintedColumn,
} from '../columns'
import { dayTotalsLabel, totalDistances, totalShares } from '../totals'
import { COLORS, drawEdges, drawText, MARGIN, ROW, SECTION_WIDTH, type Sheet } from './page'

/**
 * The lower line of a heading starts 10.5 below the top in type of size 7, so 21 leaves 3.5
 * beneath it.
 */
const HEADINGS = 21

/** Before they are scaled to the page. */
const WIDTHS: Record<PrintedColumn['name'], number> = {
  control: 28,
  location: 130,
  ssDistance: 35,
  liaisonDistance: 41,
  totalDistance: 37,
  target: 32,
  'first-bike': 34,
  'first-car': 34,
  estimated: 36,
  max: 28,
}

/**
 * Here x counts from the left edge of the page, so it already includes the margin.
 */
interface Column extends PrintedColumn {
  x: number
  width: number
}

function placeColumns({ width }: Sheet, { rows, units }: ItineraryDocument): Column[] {
  const columns = printedColumns(eventTypeOf(rows), units)
  const names = new Set(columns.map(({ name }) => name))
  // Disciplines without bikes keep the room of that column free, so that all sheets look alike.
  names.add('first-bike')
  // If all ten names took part, the widths would add up to 435, and on a sheet 500 wide the
  // location would get 130 * 500 / 435, rounded to 149. The reserved name counts in the sum even
  // when its column isn't printed; the columns then end short of the right edge.
  const scale = width / [...names].reduce((sum, name) => sum + WIDTHS[name], 0)
  let x = MARGIN
  return columns.map((column) => {
    const placed = { ...column, x, width: Math.round(WIDTHS[column.name] * scale) }
    // Advancing by the rounded width makes neighbours meet without a gap or an overlap.
    x += placed.width
    return placed
  })
}

/** Their first line is a long one. */
const LONG_HEADINGS: ReadonlySet<PrintedColumn['name']> = new Set(['first-bike', 'first-car', 'estimated'])

function drawHeadings(sheet: Sheet, columns: readonly Column[], y: number): number {
  sheet.pdf.box(MARGIN, y, { width: sheet.width, height: HEADINGS, fill: COLORS.ink, stroke: COLORS.ink })
  for (const { heading, name, x, width } of columns) {
    const room = { size: 7, color: COLORS.paper, width: width - 2 }
    const [upper, lower] = heading
    // The location has a single line of heading, set halfway down; its lower text isn't drawn.
    if (name === 'location') drawText(sheet, upper, x + 2, y + 6.5, { ...room, align: 'left' })
    else {
      drawText(sheet, upper, x + 1, y + 2.5, { ...room, size: LONG_HEADINGS.has(name) ? 6 : 7 })
      drawText(sheet, lower, x + 1, y + 10.5, room)
    }
  }
  return y + HEADINGS
}

const isServiceLocation = ({ rowType }: ItineraryRow): boolean => rowType === 'service-location'
/**
 * One of the four signs is enough, so a row of another type also counts through its control id,
 * its colour or the words in its location.
 */
const isRemoteService = (row: ItineraryRow): boolean =>
  row.rowType === 'remote-service' ||
  row.controlId === 'RS' ||
  row.highlightColor === 'blue' ||
  /remote service/i.test(row.location)
const isRefuel = ({ rowType }: ItineraryRow): boolean => rowType === 'refuel' || rowType === 'refuel-info'

const BADGES: ReadonlySet<string> = new Set(['neutralization', 'depart-transfer', 'refuel', 'refuel-info'])
/** Whether the row's control stands in white on black. */
const isBadge = (row: ItineraryRow): boolean =>
  BADGES.has(row.rowType) || ['NZ', 'RZ', 'RS'].includes(row.controlId) || isRemoteService(row)

/**
 * The order settles rows that match twice: a service location whose text mentions a remote service
 * keeps the service colour, and a remote service wins over refuelling.
 */
function fillOf(row: ItineraryRow): string {
  if (isServiceLocation(row)) return COLORS.service
  if (isRemoteService(row)) return COLORS.remoteService
  return isRefuel(row) ? COLORS.refuel : COLORS.paper
}

/** Heavier than the rules between rows, which lie beneath. */
function drawOutline(sheet: Sheet, row: ItineraryRow, y: number): void {
  if (isServiceLocation(row) || isRemoteService(row))
    drawEdges(sheet, y, ROW, { top: 2, right: 2, bottom: 2, left: 2 })
  // A place to refuel and its note on the next one read as one box.
  else if (row.rowType === 'refuel') drawEdges(sheet, y, ROW, { top: 1.5, right: 1.5, left: 1.5 })
  else if (row.rowType === 'refuel-info') drawEdges(sheet, y, ROW, { bottom: 1.5, right: 1.5, left: 1.5 })
}

const FRAMELESS: ReadonlySet<string> = new Set(['ass', 'refuel-info'])

/** Nobody is due at a remote service: it is only told where it lies. */
const columnsOf = (columns: readonly Column[], { rowType }: ItineraryRow): readonly Column[] =>
  rowType === 'remote-service'
    ? columns.filter(({ name }) => name === 'control' || name === 'location' || name === 'totalDistance')
    : columns

/** In small type a row has room for two lines. */
const TWO_LINES = 5.8

/** A place is described whole: one that would be cut off takes a second line. */
function drawLocation(sheet: Sheet, text: string, { x, width }: Column, y: number, bold: boolean): void {
  const room = { width: width - 4, bold }
  // A text that fits at size 6 stays on one line. In a column 130 wide the room is 126, and a text
  // of exactly 126 still counts as fitting.
  if (sheet.pdf.textWidth(text, { size: 6, bold }) <= room.width)
    drawText(sheet, text, x + 2, y + 2.5, { ...room, size: 8, align: 'left' })
  else sheet.pdf.text(text, x + 2, y + 0.4, { ...room, size: TWO_LINES, height: ROW })
}

function drawCells(sheet: Sheet, columns: readonly Column[], row: ItineraryRow, y: number): void {
  const isStageEnd = row.rowType === 'dss' || row.rowType === 'ass'
  const top = y + 2.5
  for (const column of columnsOf(columns, row)) {
    const { name, x, width } = column
    const text = column.text(row)
    const cell = { size: 8, width: width - 2 }
    if (name === 'control') {
      const badge = isBadge(row)
      if (badge) sheet.pdf.box(x, y, { width, height: ROW, fill: COLORS.ink })
      const color = badge ? COLORS.paper : COLORS.ink
      // A remote service may be recognised without having a control id; its badge then reads RS
      // instead of staying blank.
      const id = text || (isRemoteService(row) ? 'RS' : '')
      drawText(sheet, id, x + 1, top, { ...cell, color, bold: badge || isStageEnd })
    } else if (name === 'location') drawLocation(sheet, text, column, y, isStageEnd)
    else if (text === EXPECTED_ARRIVAL) {
      // The note is wider than its own cell, so it starts in the column of the total distance and
      // ends in this one. With widths of 37 and 32 it gets 67. Adding the widths works only while
      // the two columns are neighbours. The search goes through the full list, not the one reduced
      // for the row.
      const total = columns.find((one) => one.name === 'totalDistance')!
      const note = { size: 6, oblique: true, width: total.width + width - 2, align: 'right' } as const
      drawText(sheet, text, total.x + 1, top + 1, note)
    } else {
      const isFramed = name === 'target' && text && !FRAMELESS.has(row.rowType) && !isTargetBracketed(row)
      // No fill is given, so the colour of the row stays visible inside the frame.
      if (isFramed) sheet.pdf.box(x, y, { width, height: ROW, stroke: COLORS.ink, lineWidth: 2 })
      const isBold =
        name === 'target' ||
        name === 'estimated' ||
        name === 'max' ||
        (name === 'ssDistance' && row.rowType === 'ass')
      drawText(sheet, text, x + 1, top, { ...cell, bold: isBold })
    }
  }
}

/**
 * Paints in three passes over the same rows: fills, thin rules, then contents with their outlines.
 * In a single pass the fill of a row would cover half of the rule it shares with the row above.
 */
function drawRows(sheet: Sheet, columns: readonly Column[], rows: readonly ItineraryRow[], top: number) {
  const { pdf, width } = sheet
  const forEach = (draw: (row: ItineraryRow, y: number) => void) =>
    rows.forEach((row, index) => draw(row, top + index * ROW))
  forEach((row, y) => pdf.box(MARGIN, y, { width, height: ROW, fill: fillOf(row) }))
  forEach((_, y) => drawEdges(sheet, y, ROW, { top: 0.5, right: 0.5, bottom: 0.5, left: 0.5 }))
  forEach((row, y) => {
    if (isServiceLocation(row)) {
      // Relies on the location being the second column. The text starts at x + 2 and may run to 4
      // before the right edge of the table, across the cells that this row doesn't have.
      const { x } = columns[1]!
      const style = { size: 8, bold: true, width: MARGIN + width - x - 6 } as const
      drawText(sheet, row.location, x + 2, y + 2.5, { ...style, align: 'left' })
    } else drawCells(sheet, columns, row, y)
    drawOutline(sheet, row, y)
  })
}

const SMALLEST_LABEL = 6

/** A bar beside the rows of a section; its label shrinks to the number where there is little room. */
function drawSection({ pdf, width }: Sheet, { label }: SectionBand, top: number, height: number): void {
  const x = MARGIN + width
  pdf.box(x, top, { width: SECTION_WIDTH, height, fill: COLORS.section, stroke: COLORS.ink })
  const room = height - 6
  const widthAt = (text: string, size: number) => pdf.textWidth(text, { size, bold: true })
  // The size shrinks in proportion to the room and stops growing at 10. A bar 46 high has a room
  // of 40; a label that is 80 wide at size 10 gets size 5, which is below the limit, so only its
  // closing number is tried.
  const sizeOf = (text: string) => Math.min(10, (10 * room) / widthAt(text, 10))
  const [number] = /\d+\s*$/.exec(label) ?? []
  const text = sizeOf(label) >= SMALLEST_LABEL || !number ? label : number.trim()
  const size = sizeOf(text)
  // The bar has been painted by now and stays without a text.
  if (size < SMALLEST_LABEL) return
  pdf.upwards(x + SECTION_WIDTH / 2, top + height / 2, () =>
    pdf.text(text, -room / 2, -0.6 * size, { size, bold: true, width: room + 1, align: 'center' }),
  )
}

function drawTotals(sheet: Sheet, columns: readonly Column[], itinerary: ItineraryDocument, top: number) {
  const { pdf, width } = sheet
  const lines = [
    {
      fill: COLORS.plain,
      label: dayTotalsLabel(itinerary.stageDate),
      texts: totalDistances(itinerary.totals),
    },
    { fill: COLORS.shares, label: '', texts: totalShares(itinerary.totals) },
  ]
  lines.forEach(({ fill, label, texts }, index) => {
    const y = top + index * ROW
    const bold = !index
    pdf.box(MARGIN, y, { width, height: ROW, fill })
    drawEdges(sheet, y, ROW, { top: index ? 0 : 2, right: 0.5, bottom: 0.5, left: 0.5 })
    drawText(sheet, label, MARGIN + 3, y + 2.5, {
      size: 8,
      bold,
      align: 'left',
      width: columns[2]!.x - MARGIN,
    })
    texts.forEach((text, place) => {
      // The three texts go to the third, fourth and fifth columns, so these must be the stage,
      // liaison and total distances in that order.
      const column = columns[2 + place]!
      drawText(sheet, text, column.x + 1, y + 2.5, { size: 8, bold, width: column.width - 2 })
    })
  })
}

/** The itinerary from here on; every further page begins with the headings. */
export function drawTable(
  sheet: Sheet,
  itinerary: ItineraryDocument,
  top: number,
  { height, addPage }: { height: number; addPage(): void },
): void {
  const columns = placeColumns(sheet, itinerary)
  const { rows, sectionLabel } = itinerary
  // The indices of the bands refer to the whole list of rows and are cut to the page further down.
  const bands = sectionBands(rows, { singleSectionLabel: sectionLabel })
  const bottom = height - MARGIN
  const startPage = () => {
    addPage()
    return drawHeadings(sheet, columns, MARGIN)
  }

  let y = drawHeadings(sheet, columns, top)
  let first = 0
  while (first < rows.length) {
    // One row's height is held back at the foot of the page: with room for 10.4 rows the count is
    // 9. If the table starts so low that nothing fits, the count is 0, an empty slice is drawn and
    // the rows begin on the next page.
    const count = Math.max(0, Math.floor((bottom - ROW - y) / ROW))
    // With 20 rows fitting and a refuel note at index 20, the end moves back to 19, so both rows
    // open the next page. A page that holds a single row keeps it, since otherwise nothing would
    // be drawn and the loop wouldn't advance.
    let end = Math.min(rows.length, first + count)
    // A place to refuel stays with its note.
    if (count > 1 && rows[end]?.rowType === 'refuel-info') end--
    drawRows(sheet, columns, rows.slice(first, end), y)
    for (const band of bands) {
      // The end of a band is inclusive, the end of the slice isn't. A band from 5 to 12 on a page
      // that shows 10 to 19 gives 10 and 13: a bar three rows high at the top, with its label
      // again.
      const from = Math.max(band.startIndex, first)
      const to = Math.min(band.endIndex + 1, end)
      if (from < to) drawSection(sheet, band, y + (from - first) * ROW, (to - from) * ROW)
    }
    y += (end - first) * ROW
    first = end
    if (first < rows.length) y = startPage()
  }
  // Both lines of totals stay together; if they don't fit, they move to a new page below its
  // headings.
  if (y + 2 * ROW > bottom) y = startPage()
  drawTotals(sheet, columns, itinerary, y)
}
