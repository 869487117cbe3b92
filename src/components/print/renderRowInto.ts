import type { Waypoint } from '@/model/types'
import type { StageFacts } from '@/utils/itinerary/stageFacts'
import type { PdfWriter } from '@/utils/pdf/pdfWriter'
import type { Book } from '@/utils/print/book'
import { pageLayout, PIXEL, ROW_HEIGHT, type RowPlace } from '@/utils/print/pageLayout'
import { renderHeader } from '@/utils/print/rowFrames'
import { drawPrintedRow, renderRow } from './printedRow'

/** Left and right lines of a row with the organiser's notes, in its pixels. */
const [CROSS_COUNTRY_LEFT, ROAD_RALLY_LEFT, RIGHT] = [0, 0.375, 774]

/**
 * Writes a waypoint's row with the organiser's notes into a document other than the roadbook, as the
 * roadbook prints it. Gives the height that it took.
 */
export async function renderRowInto(
  pdf: PdfWriter,
  stage: StageFacts,
  waypoint: Waypoint,
  { x, y, maxWidth, header = true }: RowPlace,
): Promise<number> {
  const { route } = stage
  const row = await drawPrintedRow(route, waypoint, { stage })
  const left = route.current_style === 'road_rally' ? ROAD_RALLY_LEFT : CROSS_COUNTRY_LEFT
  const scale = Math.min(1, maxWidth / ((RIGHT - left) * PIXEL))
  const book: Book = {
    pdf,
    route,
    layout: pageLayout(route.current_style, { pageSize: 'A4', withOrganizerNotes: true }),
    withOrganizerNotes: true,
    total: Math.round(route.t_totalDistance || 0).toFixed(0),
    left: -left * PIXEL,
    y: 0,
    // A roadbook counts from its summary; here the heading names the document's page.
    page: pdf.pageCount + 1,
    rowsOnPage: 0,
  }
  pdf.within(x, y, scale, () => {
    if (header) renderHeader(book)
    renderRow(pdf, row, book.left, book.y)
  })
  return (book.y + ROW_HEIGHT) * scale
}
