import { COLORS, drawEdges, drawText, MARGIN, type Sheet } from './page'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { latenessText, refuelLine } from '../totals'

const STAGE = 18
const LINE = 12
/** From the top of a line to that of its text. */
const LINE_TEXT = 1.3
const FIGURE = { size: 9, bold: true }
const SIDES = { left: 1, right: 1 }

const BANNER = { height: 75, gap: 10 }

/** A picture of the event's own, or a drawing of this size. */
export type Banner = Uint8Array | { svg: string; width: number; height: number }

/** The picture in the middle of its line, never larger than it is. */
export function drawBanner({ pdf, width: room }: Sheet, banner: Banner, y: number): number {
  const { width, height } = banner instanceof Uint8Array ? pdf.pictureSize(banner) : banner
  const scale = Math.min(1, BANNER.height / height, room / width)
  const x = MARGIN + (room - width * scale) / 2
  if (banner instanceof Uint8Array)
    pdf.picture(banner, x, y, { width: width * scale, height: height * scale })
  else pdf.svg(banner.svg, x, y, scale)
  return y + height * scale + BANNER.gap
}

/** The stage, its daylight and its last hour. */
export function drawStage(sheet: Sheet, itinerary: ItineraryDocument, top: number): number {
  const { pdf, width } = sheet
  const { stageName, stageDate } = itinerary
  const title = { size: 10, bold: true, color: COLORS.paper }
  pdf.box(MARGIN, top, { width, height: STAGE, fill: COLORS.stage, stroke: COLORS.ink })
  // A long name has all that the date leaves.
  const dateWidth = Math.min(width / 2 - 10, pdf.textWidth(stageDate, title) + 1)
  const nameWidth = width - dateWidth - 20
  drawText(sheet, stageName, MARGIN + 5, top + 3.5, { ...title, align: 'left', width: nameWidth })
  const dateLeft = MARGIN + width - 5 - dateWidth
  drawText(sheet, stageDate, dateLeft, top + 3.5, { ...title, align: 'right', width: dateWidth })

  const figure = { ...FIGURE, width: width - 10 }
  let y = top + STAGE
  const line = (texts: { left: string; right: string }) => {
    pdf.box(MARGIN, y, { width, height: LINE, fill: COLORS.plain })
    drawEdges(sheet, y, LINE, SIDES)
    for (const [align, text] of Object.entries(texts) as ['left' | 'right', string][])
      drawText(sheet, text, MARGIN + 5, y + LINE_TEXT, { ...figure, align })
    y += LINE
  }
  line({ left: `SUNRISE ${itinerary.sunrise}`, right: `SUNSET ${itinerary.sunset}` })
  line({
    left: latenessText(itinerary),
    right: `SAFETY CUT-OFF HOUR: ${itinerary.safetyCutOffHour || '—'}`,
  })
  return y
}

/** The longest way without fuel, where the route has any. */
export function drawRefuelling(sheet: Sheet, itinerary: ItineraryDocument, y: number): number {
  const { longestRefuelDistance: distance } = itinerary
  if (!distance || distance < 0) return y
  const { pdf, width } = sheet
  pdf.box(MARGIN, y, { width, height: LINE, fill: COLORS.refuel })
  drawEdges(sheet, y, LINE, { ...SIDES, bottom: 1 })
  drawText(sheet, refuelLine(itinerary, distance), MARGIN + 5, y + LINE_TEXT, {
    ...FIGURE,
    width: width - 10,
  })
  return y + LINE
}
