/*
 * Draws the rows of a post's page that aren't map or list: the two rows of figures at the top, the
 * post's roadbook row and the rows of the waypoints it covers. Each function takes the height at
 * which to begin and gives back where it ended, so the caller can stack them. Covered rows that
 * don't fit are handed back and drawn later on pages of their own. A row or drawing that fails is
 * logged and replaced or skipped, so one bad row doesn't cost the whole plan.
 */
import { reasonOf } from '@/utils/data/reasonOf'
import type { RowDrawing, SafetyPlanDocument, SafetyPlanPage } from '../document/types'
import { cellRow, INK, LABEL, line, MARGIN, newPage, NONE, RULE, type Sheet } from './sheet'
import { speedUnitLabel } from '@/utils/itinerary/unitLabels'

/** The post's figures in two rows. */
export function headerRows(
  sheet: Sheet,
  { units, stageLength }: SafetyPlanDocument,
  page: SafetyPlanPage,
): number {
  const { context, distances } = page
  // An average speed that is missing or 0 shows as NONE; 59.6 is rounded to 60.
  const speed = context.avgSpeed ? `${Math.round(context.avgSpeed)} ${speedUnitLabel(units)}` : NONE
  const y = cellRow(sheet, MARGIN, 24, [
    { label: 'STAGE', value: page.stageText || NONE, width: 58 },
    { label: 'STAGE NAME', value: page.stageName || NONE },
    { label: 'LENGTH', value: stageLength, width: 68 },
    { label: 'AVG SPEED', value: speed, width: 64 },
    {
      label: context.isStageStart ? 'STAGE START' : 'FIRST DUE',
      value: context.firstDue ?? NONE,
      width: 64,
    },
  ])
  const name = page.postName || NONE
  // An empty value becomes NONE, which is why a signal of 0 is passed on as an empty text below.
  const small = (label: string, value: string, width: number) =>
    ({ label, value: value || NONE, width, align: 'center' }) as const
  // Starts where the first row ended.
  return cellRow(sheet, y, 27, [
    { label: 'POST', value: page.postNumber, width: 40, big: true },
    {
      label: page.coversText ? 'POST NAME · WAYPOINTS' : 'POST NAME',
      value: page.coversText ? `${name}  ·  ${page.coversText}` : name,
      big: true,
    },
    {
      label: 'FROM START · FROM PREV · TO FINISH',
      value: [distances.fromStart, distances.fromPrev, distances.toFinish].join(' · '),
      width: 150,
    },
    small('APPROACH', page.approachSpeed, 44),
    small('SPECTATORS', page.spectators, 50),
    small('MARSHALS', String(page.marshals), 46),
    small('RADIO', page.radio, 32),
    small('SIGNAL', page.signal > 0 ? `${page.signal}/4` : '', 36),
    small('DATA', page.dataType, 32),
  ])
}

/**
 * Height of the plainer row, and the height assumed for it when the real one can't be drawn.
 */
const FALLBACK_HEIGHT = 92
/**
 * Widths of the first column and of each of the two drawings. The organizer's note begins at 62 +
 * 2 × 127 = 316 and gets the rest.
 */
const [DISTANCES, DRAWING] = [62, 127]

interface DrawnRows {
  /** Where they end. */
  y: number
  /** Those that found no room. */
  left: readonly RowDrawing[]
}

/** The post's row of the roadbook, and below it those of the waypoints that it covers, as far as `last`. */
export async function roadbookRows(
  sheet: Sheet,
  page: SafetyPlanPage,
  top: number,
  last: number,
): Promise<DrawnRows> {
  const { pdf, content } = sheet
  const { renderRow, coveredRows } = page
  // Keeps this value if renderRow throws, since the assignment is then never reached.
  let height = FALLBACK_HEIGHT
  try {
    // Thrown only to reach the catch below, so a missing row and a failing one take the same way
    // to the plainer row.
    if (!renderRow) throw new Error('no row')
    height = await renderRow(pdf, { x: MARGIN, y: top, maxWidth: content, header: true })
  } catch (error) {
    console.warn('[safety-pdf] roadbook row skipped:', reasonOf(error))
    roadbookRow(sheet, page, top)
  }
  let y = top + height
  for (const [index, draw] of coveredRows.entries()) {
    // The first row has the headings of the columns above it, so none is higher.
    if (y + height > last) {
      // Includes the row at hand, which has not been drawn yet. Later rows aren't tried even if
      // they might be lower, which keeps the waypoints in order.
      const left = coveredRows.slice(index)
      const text = `… and ${left.length} more of the waypoints in this area on the next page`
      line(sheet, text, MARGIN, y + 3, content, { size: 7.5, color: LABEL })
      // The 12 make room for the remark just written.
      return { y: y + 12, left }
    }
    y += await coveredRow(sheet, draw, y)
  }
  return { y, left: [] }
}

/** The rows that found no room on the post's page, on as many further ones as they take. */
export async function furtherRows(
  sheet: Sheet,
  { postNumber, postName }: SafetyPlanPage,
  rows: readonly RowDrawing[],
): Promise<void> {
  const title = `POST ${postNumber}${postName ? ` – ${postName}` : ''} (continued)`
  // Being below every page, it makes the first row open a new one; without rows no page is added.
  let y = Infinity
  // A row's height is known only once it is drawn, so the highest so far serves as the guess for
  // the next.
  let highest = 0
  for (const draw of rows) {
    // The first row on each page also carries the headings of the columns.
    const header = y + highest > sheet.bottom
    if (header) {
      newPage(sheet)
      line(sheet, title, MARGIN, MARGIN, sheet.content, { size: 11, bold: true })
      y = MARGIN + 20
    }
    const height = await coveredRow(sheet, draw, y, header)
    highest = Math.max(highest, height)
    y += height
  }
}

async function coveredRow(sheet: Sheet, draw: RowDrawing, y: number, header = false): Promise<number> {
  try {
    // The await matters: without it a rejected promise would slip past the catch.
    return await draw(sheet.pdf, { x: MARGIN, y, maxWidth: sheet.content, header })
  } catch (error) {
    console.warn('[safety-pdf] covered row skipped:', reasonOf(error))
    // No height, so the next row is drawn in the same place and no gap is left.
    return 0
  }
}

/** A plainer row, for when the roadbook's own cannot be drawn. */
function roadbookRow(sheet: Sheet, page: SafetyPlanPage, y: number): void {
  const { pdf, content } = sheet
  // The cast tells the compiler that map keeps the three entries, so they can be taken apart
  // without checks for undefined.
  const columns = [DISTANCES, DISTANCES + DRAWING, DISTANCES + 2 * DRAWING].map((x) => MARGIN + x) as [
    number,
    number,
    number,
  ]
  const [tulip, notes, organizer] = columns
  pdf.box(MARGIN, y, { width: content, height: FALLBACK_HEIGHT, lineWidth: 0.6, stroke: RULE })
  const verticals = columns.map((x) => `M${x} ${y}V${y + FALLBACK_HEIGHT}`).join('')
  pdf.path(verticals, { lineWidth: 0.4, stroke: RULE })

  const centred = (text: string, top: number, size: number, strong = false) =>
    line(sheet, text, MARGIN + 3, y + top, 56, {
      size,
      bold: strong,
      color: strong ? INK : LABEL,
      align: 'center',
    })
  centred(page.distances.fromStart, 22, 11, true)
  centred(page.distances.fromPrev, 40, 8)
  centred(`#${page.ordinal}`, 78, 7)
  svgCell(sheet, page.tulipSvg, tulip, y)
  svgCell(sheet, page.notesSvg, notes, y)

  // From the note's column to the right edge, less 4 on either side.
  const width = MARGIN + content - organizer - 8
  line(sheet, 'ORGANIZER NOTE', organizer + 4, y + 4, width, { size: 5.5, bold: true, color: LABEL })
  if (page.organizerNote)
    pdf.text(page.organizerNote, organizer + 4, y + 13, {
      size: 7.5,
      color: INK,
      width,
      height: 76,
      lineGap: 1,
    })
  else line(sheet, NONE, organizer + 4, y + 13, width, { size: 8, color: LABEL })
}

function svgCell(sheet: Sheet, svg: string | null, x: number, y: number): void {
  const [width, height] = [DRAWING - 6, FALLBACK_HEIGHT - 6]
  try {
    // Reads the size from the opening svg tag. A missing attribute or a null drawing gives NaN,
    // which fails the test for > 0 below and leads to NONE.
    const [drawn, high] = ['width', 'height'].map((side) =>
      Number(new RegExp(`<svg[^>]*\\b${side}="([\\d.]+)`).exec(svg ?? '')?.[1]),
    ) as [number, number]
    if (svg && drawn > 0 && high > 0) {
      // Fits the drawing whole into a cell of 121 by 86 and centres it. One of 242 by 86 is halved
      // to 121 by 43 and starts 3 + 21.5 below the top of the row.
      const scale = Math.min(width / drawn, height / high)
      const left = x + 3 + (width - drawn * scale) / 2
      sheet.pdf.svg(svg, left, y + 3 + (height - high * scale) / 2, scale)
      return
    }
  } catch (error) {
    console.warn('[safety-pdf] roadbook cell SVG skipped:', reasonOf(error))
  }
  // Reached by a drawing that is missing, has no readable size or can't be drawn.
  line(sheet, NONE, x, y + FALLBACK_HEIGHT / 2 - 4, DRAWING, { size: 8, color: LABEL, align: 'center' })
}
