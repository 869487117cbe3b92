/*
 * Draws what follows the last row: a block of boxes with the route's figures, places, banner, name
 * and web address, and then the drawings that explain the signs. The block works down from book.y
 * and moves it past each part, so that every part starts where the one before ended. It is kept on
 * one page as a whole, while the drawings take a page each on paper and follow one another on a
 * roll.
 */
import { unitShort } from '../route/distanceTexts'
import { renderCentred, renderTitle } from './authorsTexts'
import { isRoll, keepTogether, LINE_WIDTH, MARGIN_TOP, nextPage, type Book } from './book'
import { renderPicture, renderWebAddress, WIDTH, type BookContents } from './summary'
import { placesOf } from './summaryFrame'

const GAP = 8
const SMALL = { width: (WIDTH - 2 * GAP) / 3, height: 34, lineWidth: LINE_WIDTH }
const LARGE = { width: (WIDTH - GAP) / 2, height: 44, lineWidth: LINE_WIDTH }
const BANNER = { width: 408, height: 140 }
/** From the figures to the web address: all on one page. */
const HEIGHT = 42 + 52 + 18 + BANNER.height + 30 + 28

/** What stands after the last row. */
export function renderEndSummary(book: Book, contents: BookContents): void {
  book.y += 20
  // Has to come before the first box, as it may begin a new page and reset book.y, and nothing
  // further down checks for room. The steps below add up to 42 + 52 + 18 + 140 + 30 + 24 = 306
  // points, within the 310 of HEIGHT.
  keepTogether(book, HEIGHT)
  const { pdf, route, left } = book
  const units = route.settings.units === 'statute' ? 'Miles' : 'Kilometers'
  const figures = [
    [book.total, units],
    [String(contents.shown), 'Waypoints'],
    [`${Math.round(contents.fuelRange || 0)} ${unitShort(route.settings.units)}`, 'Fuel Range'],
  ] as const
  figures.forEach(([value, label], index) => {
    const x = left + 0.375 + index * (SMALL.width + GAP)
    pdf.box(x, book.y, SMALL)
    const style = { size: 11, bold: true, align: 'center', width: SMALL.width } as const
    pdf.fittedText(value, x, book.y + 3.5, style)
    pdf.text(label, x, book.y + 18.5, style)
  })
  book.y += SMALL.height + GAP

  const places = placesOf(route)
  ;[['START', places.start] as const, ['FINISH', places.finish] as const].forEach(([label, place], index) => {
    const x = left + 0.375 + index * (LARGE.width + GAP)
    pdf.box(x, book.y, LARGE)
    pdf.text(label, x, book.y + 2.5, { size: 10, bold: true, align: 'center', width: LARGE.width })
    renderCentred(pdf, place, x + 4, book.y + 14.5, { width: LARGE.width - 8, height: 28, size: 10 })
  })
  book.y += LARGE.height + GAP

  pdf.text('POWERED BY', left, book.y, { size: 20, display: true, align: 'center', width: WIDTH })
  book.y += 18
  renderPicture(book, contents.programBanner, left, book.y, BANNER)
  book.y += BANNER.height
  pdf.box(left + 0.375, book.y, { width: WIDTH - 0.375, height: 22, lineWidth: LINE_WIDTH })
  renderTitle(pdf, route.name ?? '', left + 4, book.y, { size: 11, width: WIDTH - 8, height: 22 })
  book.y += 30
  renderWebAddress(book, contents.webSite)
  book.y += 24
}

/** Height that each of the lexicon's two drawings takes. */
const LEXICON_HEIGHT = 624
const A4_SCALE = 0.98

/** What the signs of the drawings mean. */
export function renderFIALexicon(book: Book, { lexicon }: BookContents): void {
  const { pdf, layout } = book
  if (isRoll(book)) book.y += 40
  for (const drawing of lexicon) {
    // On a roll a drawing follows the one before unless 624 + 32 points no longer fit. On paper
    // its place does not depend on book.y: it begins at 12 - 12 = 0, the top of the page.
    if (isRoll(book)) keepTogether(book, LEXICON_HEIGHT + 32)
    else nextPage(book)
    pdf.svg(
      drawing,
      book.left,
      isRoll(book) ? book.y : MARGIN_TOP - 12,
      layout.pageSize === 'A4' ? A4_SCALE : 1,
    )
    book.y += LEXICON_HEIGHT
  }
}
