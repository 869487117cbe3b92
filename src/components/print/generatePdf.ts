/*
 * Turns a route into the bytes of a PDF roadbook. generatePdf copies the route, reads the
 * pictures, lexicon and profile, then prints each copy in a fixed order: summary, rows, closing
 * pages, cut guides. One mutable Book carries the writer, the page and the current height through
 * these steps, so each goes on where the one before it stopped. Rows are drawn concurrently, some
 * way ahead, but written strictly in order, because page breaks and headers depend on what is
 * already on the page.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { settings } from '@/configs/settings'
import type { Route, Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { showsInNotesOnly } from '@/utils/controls/organizerNotes'
import { PdfWriter, type PdfInfo } from '@/utils/pdf/pdfWriter'
import { cutGuides, isNewPage, isRoadRally, nextPage, startCopy, type Book } from '@/utils/print/book'
import { renderEndSummary, renderFIALexicon } from '@/utils/print/closingPages'
import { pageLayout, ROW_HEIGHT, type LayoutOptions } from '@/utils/print/pageLayout'
import { renderFooter, renderHeader, renderSectionHeader } from '@/utils/print/rowFrames'
import { renderSummary, type BookContents } from '@/utils/print/summary'
import { paintWord } from './paintWord'
import { printedProfile } from './printedProfile'
import { drawPrintedRow, renderRow, type PrintedRow } from './printedRow'
import { sleep } from '@/utils/data/sleep'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { documentPicture, headerPicture, programBanner } from './printedPictures'
import { readTypefaces } from './typefaces'

export interface PdfExportOptions extends Omit<LayoutOptions, 'withOrganizerNotes'> {
  includeLexicon: boolean
  hideOrdinal?: boolean
  includeElevationProfile: boolean
  organizerVariant: 'clean' | 'with-notes' | 'notes-only'
  /** For the times and speeds in the organiser's column. */
  itineraryRows: readonly ItineraryRow[]
  fuelRange: number
}

/** Rows that are drawn while the ones before them are written. */
const AHEAD = 16
/** How long the page may stand still, in milliseconds. */
const TURN = 30

/** Prints the roadbook. Reports after each row how many there are so far, and of how many. */
export async function generatePdf(
  edited: Route,
  options: PdfExportOptions,
  onProgress: (done: number, all: number) => void = () => undefined,
): Promise<Uint8Array<ArrayBuffer>> {
  // Copied before the first await, so the caller has no chance to change the route before the copy
  // exists.
  const route = asItStands(edited)
  const withOrganizerNotes = options.organizerVariant !== 'clean'
  const stage = withOrganizerNotes ? stageFacts(route, options.itineraryRows) : undefined
  const layout = pageLayout(route.current_style, { ...options, withOrganizerNotes })
  const shown = route.waypoints.filter(({ show }) => show)
  const printed = options.organizerVariant === 'notes-only' ? shown.filter(showsInNotesOnly) : shown
  // The contents get the number of all shown waypoints, even where notes-only prints fewer rows.
  const contents = await readContents(route, options, shown.length)

  const book: Book = {
    pdf: new PdfWriter(await readTypefaces(), documentInfo(route.name || 'Roadbook'), paintWord),
    route,
    layout,
    withOrganizerNotes,
    total: Math.round(route.t_totalDistance || 0).toFixed(0),
    left: layout.left,
    y: 0,
    page: 0,
    rowsOnPage: 0,
  }
  // Counts on across the copies: 150 rows in three copies end at 450 of 450.
  let done = 0
  for (let copy = 0; copy < layout.copies; copy++) {
    startCopy(book, copy)
    renderSummary(book, contents)
    await eachDrawn(
      printed,
      (waypoint) => drawPrintedRow(route, waypoint, { hideOrdinal: options.hideOrdinal, stage }),
      (waypoint, row) => {
        renderWaypoint(book, waypoint, row)
        onProgress(++done, printed.length * layout.copies)
      },
    )
    renderEndSummary(book, contents)
    if (contents.lexicon.length) renderFIALexicon(book, contents)
    cutGuides(book)
  }
  return book.pdf.finish()
}

/** Its author may go on editing while it is printed. */
const asItStands = (route: Route): Route => ({
  ...route,
  settings: { ...route.settings },
  // A waypoint's place in the route changes in its record.
  waypoints: route.waypoints.map((waypoint) => (waypoint.show ? { ...waypoint } : waypoint)),
})

/** One row with the page break and the headers that come before it. */
function renderWaypoint(book: Book, waypoint: Waypoint, row: PrintedRow): void {
  const isFirst = book.rowsOnPage === 0
  if (isNewPage(book, waypoint)) {
    // The page being left gets its footer first, together with the waypoint that opens the next
    // page.
    renderFooter(book, waypoint)
    nextPage(book)
    // On a new page this is called even where the waypoint has no section header of its own.
    if (isRoadRally(book)) renderSectionHeader(book, waypoint)
    renderHeader(book)
  } else if (isRoadRally(book) && waypoint.sectionHeader) {
    renderSectionHeader(book, waypoint)
    renderHeader(book)
  } else if (isFirst) renderHeader(book)
  // The headers have moved book.y down by now, so the row must come after them.
  renderRow(book.pdf, row, book.left, book.y)
  book.y += ROW_HEIGHT
  book.rowsOnPage++
}

/**
 * Keeps up to AHEAD drawings under way and writes each item once its own drawing is done, in the
 * order of the list. When a turn is used up it sleeps, since awaiting promises that are already
 * settled gives the browser no chance to repaint.
 */
async function eachDrawn<T, D>(
  items: T[],
  draw: (item: T) => Promise<D>,
  write: (item: T, drawn: D) => void,
) {
  const drawing: Promise<D>[] = []
  let turnEnds = performance.now() + TURN
  for (const [index, item] of items.entries()) {
    // The first entry of drawing belongs to the current index, so the next item to start is index
    // + drawing.length. With 20 items, index 0 starts 0 to 15, index 1 starts 16, and from index 5
    // on nothing is left to start.
    while (drawing.length < AHEAD && index + drawing.length < items.length)
      drawing.push(draw(items[index + drawing.length]!))
    write(item, await drawing.shift()!)
    if (performance.now() < turnEnds) continue
    await sleep()
    turnEnds = performance.now() + TURN
  }
}

async function readContents(route: Route, options: PdfExportOptions, shown: number): Promise<BookContents> {
  const { customHeaderImage, customQRCodeImage } = route.settings
  // Read side by side. If one of them fails, the print fails before any page exists.
  const [banner, qr, profile] = await Promise.all([
    headerPicture(customHeaderImage),
    customQRCodeImage?.startsWith('data:')
      ? documentPicture(customQRCodeImage, t('The QR code cannot be read.'))
      : undefined,
    options.includeElevationProfile ? printedProfile(route) : undefined,
  ])
  // Road-rally books get no lexicon even when it is asked for. The empty list makes generatePdf
  // skip its pages.
  const withLexicon = options.includeLexicon && route.current_style !== 'road_rally'
  return {
    banner,
    programBanner: programBanner(),
    qr,
    profile,
    lexicon: withLexicon ? readLexicon() : [],
    webSite: settings.VL_WEB_SITE,
    shown,
    fuelRange: options.fuelRange,
  }
}

function readLexicon(): string[] {
  return ['FIA-Lexicon-1.svg', 'FIA-Lexicon-2.svg'].map((file) => {
    const drawing = platform.app.readResourceSync('lexicon', file)
    if (drawing === null) throw new Error(`The lexicon's drawing ${file} cannot be read`)
    return drawing
  })
}

/** What a PDF says about itself. */
export function documentInfo(title: string): PdfInfo {
  const { VL_MAKER_NAME, VL_WEB_SITE, VL_COPYRIGHT, VL_PROVENANCE } = settings
  // Without a web site the creator is the bare program name, with no empty brackets after it.
  return {
    title,
    author: VL_MAKER_NAME,
    creator: VL_WEB_SITE ? `Velmora (${VL_WEB_SITE})` : 'Velmora',
    producer: 'Velmora Desktop',
    subject: VL_COPYRIGHT,
    keywords: VL_PROVENANCE,
  }
}
