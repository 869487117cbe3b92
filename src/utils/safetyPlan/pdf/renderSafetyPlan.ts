import type { PdfWriter } from '@/utils/pdf/pdfWriter'
import type { SafetyItemSummary, SafetyPlanDocument, SafetyPlanPage } from '../document/types'
import { renderAssetSummary } from './assetSummary'
import { legend, legendRoom } from './legend'
import { mapImage } from './mapPicture'
import { marshalsTable, rosterRoom } from './marshalsTable'
import { furtherRows, headerRows, roadbookRows } from './postRows'
import { LABEL, line, MARGIN, newPage, sheetOf, type PlanPageSize, type Sheet } from './sheet'
import { SIDE_WIDTH, sideColumn } from './sideColumn'

const GAP = 8
const SMALLEST_MAP = 120
/** Rather than take room from a map of this side, the rows of covered waypoints go on on a further page. */
const USEFUL_MAP = 260

export interface PlanPdf {
  bytes: Uint8Array<ArrayBuffer>
  /** The page on which each post begins, from 1. */
  postPages: number[]
}

/** Draws the plan into an empty document: each post on a page of its own, then what all of them need. */
export async function renderSafetyPlan(
  pdf: PdfWriter,
  plan: SafetyPlanDocument,
  pageSize: PlanPageSize,
): Promise<PlanPdf> {
  const sheet = sheetOf(pdf, pageSize)
  const postPages: number[] = []
  for (const page of plan.posts) {
    postPages.push(pdf.pageCount + 1)
    await renderPost(sheet, plan, page)
  }
  if (plan.posts.length) renderAssetSummary(sheet, plan)
  else {
    newPage(sheet)
    line(sheet, plan.title, MARGIN, MARGIN, sheet.content, { size: 16, bold: true })
    const text = 'No posts carry safety items or a safety record yet.'
    line(sheet, text, MARGIN, 52, sheet.content, { size: 9, color: LABEL })
  }
  renderFooters(sheet, plan)
  return { bytes: await pdf.finish(), postPages }
}

/** One page, however much the post holds, where the map gives way to what must be read. */
async function renderPost(sheet: Sheet, plan: SafetyPlanDocument, page: SafetyPlanPage): Promise<void> {
  const { content, bottom } = sheet
  const { legend: rows, marshalRoster: roster } = page
  newPage(sheet)
  const below = legendRoom(rows.length) + rosterRoom(roster.length) + GAP
  const top = headerRows(sheet, plan, page) + 6
  const drawn = await roadbookRows(sheet, page, top, bottom - below - USEFUL_MAP - 18)
  let y = drawn.y + 6

  const side = Math.max(SMALLEST_MAP, Math.min(bottom - y - below, content - SIDE_WIDTH - GAP))
  mapImage(sheet, page, MARGIN, y, side)
  sideColumn(sheet, page, { x: MARGIN + side + GAP, y, width: content - side - GAP, height: side })
  y = legend(sheet, y + side + GAP, rows, rosterRoom(roster.length))
  line(sheet, summaryText(page.summary), MARGIN, y + 2, content, { size: 8, bold: true })
  if (roster.length) marshalsTable(sheet, y + 18, bottom - 4, roster)
  await furtherRows(sheet, page, drawn.left)
}

function summaryText({ total, markers, zones, tapes, labels }: SafetyItemSummary): string {
  const counts = [`${total} Total`, `${markers} Markers`, `${zones} Zones`, `${tapes} Tape Lines`]
  return `Safety Items: ${[...counts, ...(labels ? [`${labels} Labels`] : [])].join(', ')}`
}

function renderFooters(sheet: Sheet, { title, generatedAt }: SafetyPlanDocument): void {
  const { pdf, content, bottom } = sheet
  const third = content / 3
  for (let page = 0; page < pdf.pageCount; page++) {
    pdf.showPage(page)
    const place = `Page ${page + 1} of ${pdf.pageCount}  ·  ${title}  ·  Safety Plan`
    const write = (text: string, column: number, align: 'left' | 'center' | 'right') =>
      line(sheet, text, MARGIN + column * third, bottom + 6, third, { size: 6.5, color: LABEL, align })
    write(`Version ${generatedAt}`, 0, 'left')
    write(place, 1, 'center')
    write('Velmora', 2, 'right')
  }
}
