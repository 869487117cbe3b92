/*
 * Draws the roadbook's first page from top to bottom: web address, banner, the frame with figures,
 * texts and places, the elevation profile and the warning. Each part starts at book.y and moves it
 * on, and those that must not be split call keepTogether first. At the end the book stands where
 * the rows can begin. The closing pages use the same width, web address and picture drawing.
 */
import type { PdfWriter } from '../pdf/pdfWriter'
import { renderCentred, renderTitle } from './authorsTexts'
import { isRoll, keepTogether, LINE_WIDTH, nextPage, type Book } from './book'
import { PIXEL } from './pageLayout'
import { placesOf, SUMMARY_FRAME, summaryFigures } from './summaryFrame'

/** A picture as the PDF takes it: PNG or JPEG, or drawn in vectors. */
export type PrintedPicture = ({ bytes: Uint8Array } | { svg: string }) & { width: number; height: number }

/** What the pages around the rows show besides the roadbook's own texts. */
export interface BookContents {
  /** None where the roadbook wants no picture at its head. */
  banner?: PrintedPicture
  programBanner: PrintedPicture
  qr?: PrintedPicture
  /** The elevation profile for a box of this size, where the route has one. */
  profile?(pdf: PdfWriter, size: { width: number; height: number }): string | null
  lexicon: string[]
  webSite: string
  shown: number
  fuelRange: number
}

/**
 * 401.625 points, the right edge of SUMMARY_FRAME, so that the boxes drawn in points line up with
 * the frame drawn in pixels.
 */
export const WIDTH = 535.5 * PIXEL
const WARNING =
  'Conditions change over time. Route leads to remote areas many miles from help. This is not a "closed" ' +
  'course. The route crosses and travels on public roads and highways where other vehicles, pedestrians, and ' +
  'animals may be present. Some hazards are identified here, for illustration purposes only, but most hazards ' +
  'are not identified or marked. Information provided is approximate, and should not be considered precise. ' +
  'Obey all laws and use caution at all times. If signs, maps, or other indicators suggest the route travels ' +
  'into closed, illegal, private property, or otherwise restricted areas, this roadbook should not be followed ' +
  'into such areas.'

/** The roadbook's first page. The rows begin on the next one, and on a roll right below. */
export function renderSummary(book: Book, contents: BookContents): void {
  renderWebAddress(book, contents.webSite)
  // renderWebAddress does not move book.y, so each caller adds its own distance, and here only
  // where there is an address.
  if (contents.webSite) book.y += 32
  const { banner } = contents
  if (banner) {
    // A picture that is higher than wide still leaves room for what stands below.
    const height = Math.min((WIDTH * banner.height) / banner.width, 250)
    // A banner of 800 by 200 gets a height of 100.4 points; a square one would get 401.6 and is
    // held to 250.
    renderPicture(book, banner, book.left, book.y, { width: WIDTH, height })
    book.y += height + 4
  }
  renderHeaderFrame(book, contents)
  renderAltimetry(book, contents)
  renderWarning(book)
  if (isRoll(book)) book.y += 20
  else nextPage(book)
}

export function renderWebAddress({ pdf, left, y }: Book, webSite: string): void {
  if (webSite)
    pdf.fittedText(webSite.toUpperCase(), left, y, { size: 20, display: true, align: 'center', width: WIDTH })
}

export function renderPicture(
  { pdf }: Book,
  picture: PrintedPicture,
  x: number,
  y: number,
  room: { width: number; height: number; align?: 'right' },
): void {
  if ('bytes' in picture) return pdf.picture(picture.bytes, x, y, room)
  // The smaller ratio makes the whole drawing fit, and what is left over is split evenly. A
  // drawing of 816 by 140 in a room of 408 by 140 is halved and gets 35 points above and below.
  // Only pictures given as bytes pass align on.
  const scale = Math.min(room.width / picture.width, room.height / picture.height)
  const left = room.width - picture.width * scale
  pdf.svg(picture.svg, x + left / 2, y + (room.height - picture.height * scale) / 2, scale)
}

/**
 * The frame ends at 262.5 × 0.75 = 196.875 points; the rest is the gap below it.
 */
const HEADER_HEIGHT = 204

function renderHeaderFrame(book: Book, { qr, shown, fuelRange }: BookContents): void {
  keepTogether(book, HEADER_HEIGHT)
  // Read y only after keepTogether, which may have gone on to a new page and changed it.
  const { pdf, left, y, route } = book
  pdf.within(left, y, PIXEL, () => pdf.path(SUMMARY_FRAME, { lineWidth: 1 }))
  const figure = { bold: true, align: 'center', width: 116 * PIXEL } as const
  for (const { y: baseline, value, label } of summaryFigures(route, shown, fuelRange)) {
    // The heights are in the frame's pixels. For 66.5 the value starts at 56.5 × 0.75 - 3 = 39.375
    // points, exactly the top of its box at 52.5 pixels.
    const top = y + (baseline - 10) * PIXEL
    pdf.fittedText(String(value), left + 2 * PIXEL, top - 3, { ...figure, size: 13 })
    pdf.text(label, left + 2 * PIXEL, top + 14, { ...figure, size: 8.5 })
  }
  renderTitle(pdf, route.name ?? '', left + 4, y + 10.9, { size: 12, width: WIDTH - 8, height: 21 })
  // With a QR code the description ends at 98 + 196 = 294, just before the code at 296; without
  // one it takes the whole box.
  const description = qr ? { x: 98, width: 196 } : { x: 104, width: 286 }
  renderCentred(pdf, route.description ?? '', left + description.x, y + 43, {
    size: 9.5,
    width: description.width,
    height: 104,
  })
  if (qr) renderPicture(book, qr, left + 296, y + 42.5, { width: 103, height: 103, align: 'right' })

  const places = placesOf(route)
  const halves = [
    ['START', places.start, 0.5],
    ['FINISH', places.finish, 272.5],
  ] as const
  for (const [label, place, x] of halves) {
    // Each box is 262 pixels wide or slightly more, which leaves 4 at the left of these 254 and at
    // least 4 at the right.
    const box = { align: 'center', width: 254 * PIXEL } as const
    pdf.text(label, left + (x + 4) * PIXEL, y + 158.5, { ...box, size: 8.5, bold: true })
    renderCentred(pdf, place, left + (x + 4) * PIXEL, y + 169, { width: box.width, height: 26, size: 9.5 })
  }
  book.y += HEADER_HEIGHT
}

const PROFILE = { width: WIDTH, height: 95 }

function renderAltimetry(book: Book, { profile }: BookContents): void {
  // Asked for before keepTogether, so that a route without a profile neither begins a new page nor
  // leaves a gap.
  const svg = profile?.(book.pdf, PROFILE)
  if (!svg) return
  keepTogether(book, PROFILE.height)
  const { pdf, left, y } = book
  pdf.svg(svg, left, y)
  pdf.box(left + 0.375, y, { width: WIDTH - 0.375, height: PROFILE.height, lineWidth: LINE_WIDTH })
  book.y += PROFILE.height + 4
}

function renderWarning(book: Book): void {
  // Covers the gap of 4 and the box of 94; the 102 added at the end leave 4 more below.
  keepTogether(book, 98)
  const { pdf, left, y } = book
  pdf.box(left + 0.375, y + 4, { width: WIDTH - 0.375, height: 94, lineWidth: LINE_WIDTH })
  const centred = { bold: true, align: 'center', width: WIDTH } as const
  pdf.text('WARNING!!!', left, y + 8, { ...centred, size: 16 })
  pdf.text('THIS ROUTE MAY BE DANGEROUS. FOLLOW THIS ROUTE AT YOUR OWN RISK.', left, y + 25.8, {
    ...centred,
    size: 8,
  })
  pdf.text(WARNING, left + 9, y + 34.7, { size: 7, lineGap: 0.5, align: 'justify', width: WIDTH - 18 })
  const disclaimer = 'VELMORA IS NOT RESPONSIBLE FOR THE ACCURACY OR SAFETY OF THIS ROUTE.'
  pdf.text(disclaimer, left, y + 87.2, { ...centred, size: 8 })
  book.y += 102
}
