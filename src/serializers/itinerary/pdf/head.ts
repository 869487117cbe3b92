import { COLORS, drawEdges, drawText, MARGIN, type Sheet } from './page'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { refuelLine } from '../totals'

const STAGE = 18
const LINE = 12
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

/** The stage, its daylight and its limits. */
export function drawStage(sheet: Sheet, itinerary: ItineraryDocument, top: number): number {
  const { pdf, width } = sheet
  const name = { size: 10, bold: true, color: COLORS.paper, width: width / 2 - 10 }
  pdf.box(MARGIN, top, { width, height: STAGE, fill: COLORS.stage, stroke: COLORS.ink })
  drawText(sheet, itinerary.stageName, MARGIN + 5, top + 3.5, { ...name, align: 'left' })
  drawText(sheet, itinerary.stageDate, MARGIN + width / 2 + 5, top + 3.5, { ...name, align: 'right' })

  const figure = { size: 9, bold: true, width: width - 10 }
  let y = top + STAGE
  const line = (fill: string, drawTexts: (x: number, textTop: number) => void, bottom?: number) => {
    pdf.box(MARGIN, y, { width, height: LINE, fill })
    drawEdges(sheet, y, LINE, { ...SIDES, bottom })
    drawTexts(MARGIN + 5, y + 1.3)
    y += LINE
  }
  line(COLORS.plain, (x, textTop) => {
    drawText(sheet, `SUNRISE ${itinerary.sunrise}`, x, textTop, { ...figure, align: 'left' })
    drawText(sheet, `SUNSET ${itinerary.sunset}`, x, textTop, { ...figure, align: 'right' })
  })
  line(COLORS.plain, (x, textTop) => {
    const hour = itinerary.safetyCutOffHour || '—'
    drawText(sheet, `SAFETY CUT-OFF HOUR: ${hour}`, x, textTop, { ...figure, align: 'right' })
  })
  const { longestRefuelDistance } = itinerary
  if (longestRefuelDistance && longestRefuelDistance > 0)
    line(
      COLORS.refuel,
      (x, textTop) => drawText(sheet, refuelLine(itinerary, longestRefuelDistance), x, textTop, figure),
      1,
    )
  return y
}
