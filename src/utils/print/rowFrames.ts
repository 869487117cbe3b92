/*
 * Draws what frames the rows of a page: the header above the first row, the box of a road-rally
 * section, the black tabs of a stage and the footer with the distance to the next note. Each
 * header is drawn from book.left and book.y and then moves book.y down by its height in
 * FRAME_HEIGHTS, so that the next part can follow directly. The footer reads book.y and leaves it
 * alone, so it belongs after the page's last row. Column positions are in the row's pixels and
 * become points through PIXEL.
 */
import { tulipWidthFor } from '@/formatGeometry'
import { controlNumbersOf, sectionMinutes, stageNumberOf } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import {
  boxDistance,
  partialText,
  roadRallyDecimals,
  sectionLengthText,
  sectionSpeedText,
} from '../route/distanceTexts'
import { neighbourEntry } from '../route/neighbourEntry'
import { printedAhead } from '../route/printedPartial'
import { renderTitle } from './authorsTexts'
import { FRAME_HEIGHTS, isRoadRally, isRoll, LINE_WIDTH, type Book } from './book'
import { PIXEL } from './pageLayout'

const LINE = PIXEL
/** The columns of a row, in its pixels. */
const ROAD_RALLY_COLUMNS = [0.375, 83, 283, 491, 535] as const
const ROW_END = 535
const ORGANIZER_END = 774

/** What stands above the first row of a page, and above the first of a section. */
export function renderHeader(book: Book): void {
  // On a roll that is not for a road rally nothing is drawn and book.y stays where it is.
  if (isRoadRally(book)) renderColumnHeader(book)
  else if (!isRoll(book)) renderPageHeader(book)
}

function renderPageHeader(book: Book): void {
  const { pdf, route, left, y } = book
  const height = FRAME_HEIGHTS.pageHeader
  const notes = left + (136 + tulipWidthFor(route.current_style)) * PIXEL
  const end = left + ROW_END * PIXEL
  const bottom = y + height
  const verticals = [left + 0.25, left + 38, notes, end].map((x) => `M${x} ${y}V${bottom}`)
  pdf.path(`M${left - 0.12} ${y}H${end + 0.37}${verticals.join('')}`, { lineWidth: LINE })

  const bold = { bold: true, align: 'center' } as const
  pdf.text('PAGE', left, y + 3.2, { ...bold, size: 6, width: 38 })
  // The summary is page 1, so the first page of rows, where book.page is 2, is printed as 1.
  pdf.text(String(book.page - 1), left, y + 10.4, { ...bold, size: 10, width: 38 })
  // As in Greek, whose capitals bear no accents; the other letters are the same in every language.
  const name = (route.name ?? '').toLocaleUpperCase('el')
  // Keeps 3 points clear on both sides: it starts 3 after the page number's line at 38 and ends 3
  // before notes.
  renderTitle(pdf, name, left + 41, y, { size: 10, width: notes - left - 44, height })
  const unit = route.settings.units === 'statute' ? 'MILES' : 'KM'
  pdf.text(`${unit} TOTAL: ${book.total}`, notes, y + 7.1, { ...bold, size: 8, width: end - notes })
  renderOrganizerColumnHeader(book, y, height)
  book.y += height
}

function renderColumnHeader(book: Book): void {
  const { pdf, left, y } = book
  const height = FRAME_HEIGHTS.columnHeader
  const [start, direction, information, regress, end] = ROAD_RALLY_COLUMNS.map((x) => left + x * PIXEL) as [
    number,
    number,
    number,
    number,
    number,
  ]
  const half = left + 42 * PIXEL
  const verticals = [start, direction, information, regress, end].map((x) => `M${x} ${y}V${y + height}`)
  // The line at y + 9 runs only under the first DISTANCE, and the upright at half starts from it,
  // so that TOTAL and PARTIAL share the lower part of that column.
  const lines = `M${start} ${y}H${end}M${start} ${y + height}H${end}M${start} ${y + 9}H${direction}M${half} ${y + 9}V${y + height}`
  pdf.path(lines + verticals.join(''), { lineWidth: LINE })

  const label = (text: string, from: number, to: number, top: number, size: number) =>
    pdf.text(text, from, y + top, { size, bold: true, align: 'center', width: to - from })
  label('DISTANCE', start, direction, 2.4, 5)
  label('TOTAL', start, half, 11.2, 5)
  label('PARTIAL', half, direction, 11.2, 5)
  label('DIRECTION', direction, information, 4.7, 8)
  label('INFORMATION', information, regress, 4.7, 8)
  label('DISTANCE', regress, end, 3.9, 5)
  label('REGRESS', regress, end, 9.4, 5)
  renderOrganizerColumnHeader(book, y, height)
  book.y += height
}

/**
 * Adds the column to the right of the row, 535 × 0.75 = 401.25 points from book.left and 239 ×
 * 0.75 = 179.25 wide. It does not move book.y; the callers do that once for the whole header.
 */
function renderOrganizerColumnHeader(book: Book, y: number, height: number): void {
  if (!book.withOrganizerNotes) return
  const x = book.left + ROW_END * PIXEL
  const width = (ORGANIZER_END - ROW_END) * PIXEL
  book.pdf.box(x, y, { width, height, lineWidth: LINE })
  const style = { size: 8, bold: true, align: 'center', width } as const
  book.pdf.text('ORGANIZER NOTES', x, y + height / 2 - 4.4, style)
}

/** The header of a road-rally section; on a further page that of the section which goes on there. */
export function renderSectionHeader(book: Book, waypoint: Waypoint): void {
  // A waypoint that opens a section has its own header, and one further on falls back to the
  // header in force. With neither, nothing is drawn and book.y stays.
  const header = waypoint.sectionHeader ?? waypoint.t_sectionHeader
  if (!header) return
  const { pdf, left, y, route } = book
  const height = FRAME_HEIGHTS.sectionHeader
  const start = left + 0.28
  const end = left + ROW_END * PIXEL
  const second = left + 283 * PIXEL
  const third = (second + end) / 2
  // First the outline, then the uprights and the line across the middle, then the lines at 14.
  // Those leave out the span from second to third, where DISTANCE takes the full 28 points.
  const lines = [
    `M${start} ${y}H${end}V${y + height}H${start}Z`,
    `M${second} ${y}V${y + height}M${third} ${y}V${y + height}M${start} ${y + 28}H${end}`,
    `M${start} ${y + 14}H${second}M${third} ${y + 14}H${end}`,
  ]
  pdf.path(lines.join(''), { lineWidth: LINE })

  const label = (text: string, x: number, top: number, size = 7) => pdf.text(text, x + 3, y + top, { size })
  /** On a line of this height; a long name takes two smaller ones. */
  const value = (
    text: string | number | undefined,
    x: number,
    top: number,
    width: number,
    { size = 10, align = 'left' as 'left' | 'center' | 'right' } = {},
  ) => renderTitle(pdf, String(text ?? ''), x, y + top, { size, align, width, height: 14 })

  const { from, to } = controlNumbersOf(header)
  const controls = [
    ['From TC', from, header.tcStart],
    ['To TC', to, header.tcEnd],
  ] as const
  controls.forEach(([name, number, place], index) => {
    const top = 14 * index
    label(name, start, top + 2.2, 9)
    value(number, start + 40, top, 44, { align: 'center' })
    value(place, start + 88, top, second - start - 91)
  })

  // Found by identity, not by content. On a further page header is the waypoint's t_sectionHeader,
  // which publishEntries swaps together with the stored header so that both stay one object; a
  // copy would leave opening undefined.
  const opening = route.waypoints.find(({ sectionHeader }) => sectionHeader === header)
  const isStage = Boolean(waypoint.t_ss)
  const number = stageNumberOf(header)
  if (isStage) {
    const length = sectionLengthText(header.t_ss_distance, route.settings, opening)
    // The length stands at the right end of the name's line. Its width at full size plus 8 points
    // is taken off the name's room, so that a long name shrinks instead of running into it.
    const lengthWidth = length ? pdf.textWidth(length, { size: 10, bold: true }) + 8 : 0
    label('SPECIAL STAGE', start, 30.5)
    value(number, start + 60, 28.3, second - start - 63, { align: 'right' })
    value(header.sSName, start + 3, 40.5, second - start - 6 - lengthWidth)
    value(length, start, 40.5, second - start - 3, { align: 'right' })
  }
  const figure = { size: 12, align: 'center' } as const
  label('DISTANCE', second, 2.5)
  value(
    sectionLengthText(header.t_distance, route.settings, opening),
    second + 2,
    11.5,
    third - second - 4,
    figure,
  )
  label('AVERAGE', second, 30.5)
  value(sectionSpeedText(header, route.settings), second + 2, 39.5, third - second - 4, figure)
  label('DAY', third, 3.2)
  value(header.day, third + 24, 0.4, end - third - 27, { align: 'right' })
  label('SECTION', third, 17.2)
  value(header.section, third + 38, 14.4, end - third - 41, { align: 'right' })
  label('TIME ALLOWED', third, 30.5)
  const time = header.time ? `${sectionMinutes(header.time)} min` : ''
  value(time, third + 2, 39.5, end - third - 6, { size: 12, align: 'right' })

  book.y += height
  if (isStage && number) sSLabel(book, number)
}

/**
 * Fixed on the page, from 80 to 120 points down, wherever the section header itself stands, so
 * that the tabs of all stages are at one height.
 */
const TAB = { y: 80, width: 12, height: 40 }

/** The tab at the page's edge by which a stage is found in the closed roadbook. */
function sSLabel({ pdf, left, layout, withOrganizerNotes }: Book, number: string): void {
  // One character gets size 15 and a longer number 10, with 1 more for a slash, whose parts go on
  // lines of their own: 7 gives 15, 12 gives 10, and 1/2 gives 11 on three lines.
  const size = (number.length === 1 ? 15 : 10) + (number.includes('/') ? 1 : 0)
  const end = withOrganizerNotes ? ORGANIZER_END : ROW_END
  // The right tab goes beyond the organiser's column where there is one. The left tab ends at left
  // + 0.28, where the section header's outline begins, and is left out on A5.
  const edges = [left + end * PIXEL, ...(layout.pageSize === 'A5' ? [] : [left + 0.28 - TAB.width])]
  for (const x of edges) {
    pdf.box(x, TAB.y, { ...TAB, fill: '#000000' })
    const lines = number.replace('/', '\n/\n')
    const style = { size, bold: true, color: '#ffffff', align: 'center', width: TAB.width } as const
    // Reduced once, to 85 percent, where the text is wider than the tab. The height below is
    // measured with the style chosen here, or the text would not be centred.
    const room = pdf.textWidth(lines, style) > TAB.width ? { ...style, size: size * 0.85 } : style
    pdf.text(lines, x, TAB.y + (TAB.height - pdf.textHeight(lines, room)) / 2, room)
  }
}

/** Under the last row of a page: how far it is to the first note overleaf, and how dangerous that is. */
export function renderFooter(book: Book, next: Waypoint): void {
  const { pdf, left } = book
  const y = book.y + 4
  const centred = { bold: true, align: 'center' } as const
  ;['PROXIMA NOTA', 'PROCH NOTE', 'NEXT NOTE'].forEach((text, index) =>
    pdf.text(text, left, y + 2.6 + 6 * index, { ...centred, size: 6, width: 60 }),
  )
  // The box reaches from book.y + 6 to book.y + 26, which is just the footer height that isNewPage
  // keeps free below a row.
  pdf.box(left + 60, y + 2, { width: 42, height: 20, lineWidth: LINE_WIDTH })
  const figure = { ...centred, size: 12 }
  pdf.fittedText(nextDistance(book, next), left + 61, y + 5.4, { ...figure, width: 40 })
  const { t_has_any_danger, t_danger_number: level = 0 } = next
  if (!t_has_any_danger) return
  // Level 3 gives "Danger 3!!!"; an undefined level counts as 0 and brings no exclamation mark.
  const danger = `Danger ${level}${'!'.repeat(level)}`
  pdf.text(danger, left + 120, y + 5.4, { ...figure, width: 70, color: '#ff0000' })
}

/** As the row overleaf prints it. */
function nextDistance(book: Book, next: Waypoint): string {
  if (!isRoadRally(book)) return partialText(next)
  const { waypoints, settings } = book.route
  const decimals = roadRallyDecimals(settings.hundredthsStyle)
  // Where a section restarts the distances its first row prints none.
  const before = waypoints[neighbourEntry(waypoints, next.waypointid, -1)]
  // The distance is worked out from the entry before next, and the same decimals serve for working
  // it out and for printing. Where there is none, the box shows a distance of 0.
  return boxDistance(printedAhead(before, next.t_deltaDistance, decimals) ?? 0, decimals)
}
