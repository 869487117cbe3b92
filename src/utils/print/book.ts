import { isZoneSection } from '@/model/sections'
import type { Route, Waypoint } from '@/model/types'
import type { PdfWriter } from '../pdf/pdfWriter'
import { ROLL_COPY_WIDTH, ROW_HEIGHT, type PageLayout } from './pageLayout'

export const MARGIN_TOP = 12
const MARGIN_BOTTOM = 8
export const LINE_WIDTH = 0.65
/** Heights of what frames the rows. */
export const FRAME_HEIGHTS = { pageHeader: 22, columnHeader: 18, sectionHeader: 56, footer: 26 }

/** A roadbook that is being printed, and where on which page it has got to. */
export interface Book {
  readonly pdf: PdfWriter
  readonly route: Route
  readonly layout: PageLayout
  readonly withOrganizerNotes: boolean
  /** Length of the whole route in its unit, as printed. */
  readonly total: string
  /** Left edge of the rows; on a roll each copy has its own. */
  left: number
  y: number
  /** Counted from 1, the summary's. */
  page: number
  rowsOnPage: number
}

export const isRoadRally = ({ route }: Book): boolean => route.current_style === 'road_rally'
export const isRoll = ({ layout }: Book): boolean => layout.pageSize === 'Roll'
const pageHeight = ({ layout }: Book): number => layout.height / layout.scale

/** Begins a copy of the roadbook at the top of the first page, which the first copy adds. */
export function startCopy(book: Book, copy: number): void {
  book.left = book.layout.left + copy * ROLL_COPY_WIDTH
  book.page = 0
  nextPage(book)
}

/** Goes on at the top of the next page. Further copies on a roll find the pages of the first. */
export function nextPage(book: Book): void {
  const { pdf, layout } = book
  if (book.page > 0) cutGuides(book)
  if (book.page < pdf.pageCount) pdf.showPage(book.page)
  else pdf.addPage(layout.width, layout.height, layout.scale)
  book.page++
  book.y = MARGIN_TOP
  book.rowsOnPage = 0
}

/** Marks on the roll where this copy is cut from the one before, at its top and at its end. */
export function cutGuides(book: Book): void {
  if (!isRoll(book) || book.left === book.layout.left) return
  const x = book.left - 13
  const line = (from: number, to: number) => `M${x} ${from}V${to}`
  const d = line(MARGIN_TOP, MARGIN_TOP + 40) + line(book.y - 20, book.y + 20)
  book.pdf.path(d, { lineWidth: 0.25 })
}

/** A new page where what comes next would go beyond this one. */
export function keepTogether(book: Book, height: number): void {
  if (book.y > MARGIN_TOP && book.y + height > pageHeight(book) - MARGIN_BOTTOM) nextPage(book)
}

/** What stands above a waypoint's row when it follows another on the page. */
function heightBefore(book: Book, { sectionHeader }: Waypoint): number {
  return isRoadRally(book) && sectionHeader ? FRAME_HEIGHTS.sectionHeader + FRAME_HEIGHTS.columnHeader : 0
}

/** True for a waypoint whose row begins a new page. Below each row there is room for the next note. */
export function isNewPage(book: Book, waypoint: Waypoint): boolean {
  if (!book.rowsOnPage) return false
  const header = waypoint.sectionHeader
  if (isRoadRally(book) && header && (header.t_ss_ordinal || isZoneSection(header.t_kind))) return true
  if (book.rowsOnPage >= book.layout.rows) return true
  const end = book.y + heightBefore(book, waypoint) + ROW_HEIGHT + FRAME_HEIGHTS.footer
  return end > pageHeight(book) - MARGIN_BOTTOM
}
