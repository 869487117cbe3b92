import type { Callout } from '../capture'
import type { SafetyPlanPage } from '../document/types'
import { drawPicture, INK, LABEL, line, type Sheet } from './sheet'

/** The post's map with its texts. */
export function mapImage(sheet: Sheet, page: SafetyPlanPage, x: number, y: number, side: number): void {
  const { pdf } = sheet
  const { mapImage: picture, callouts, frameSource } = page
  if (!drawPicture(sheet, picture, x, y, side)) {
    pdf.box(x, y, { width: side, height: side, fill: '#f3f4f6' })
    const message = picture ? 'Map image could not be embedded' : 'No map capture'
    line(sheet, message, x, y + side / 2 - 5, side, { size: 9, color: LABEL, align: 'center' })
  }
  pdf.box(x, y, { width: side, height: side, lineWidth: 0.8, stroke: INK })
  for (const one of callouts) callout(sheet, one, { x, y, side })
  if (!picture) return
  const source = frameSource === 'manual' ? 'FRAME: SET BY ORGANISER' : 'FRAME: AUTOMATIC'
  const style = { size: 5.5, color: '#ffffff' }
  // White alone is lost on a light map.
  const width = pdf.textWidth(source, style) + 6
  const shade = `<rect width="${width}" height="9" fill="#000000" fill-opacity="0.5"/>`
  pdf.svg(`<svg width="${width}" height="9">${shade}</svg>`, x + 1, y + side - 10)
  line(sheet, source, x + 4, y + side - 9, side - 8, style)
}

function callout(sheet: Sheet, { fx, fy, text }: Callout, map: { x: number; y: number; side: number }): void {
  const { pdf } = sheet
  const style = { size: 7, bold: true }
  const width = Math.min(map.side, Math.ceil(pdf.textWidth(text, style)) + 8)
  /** Beside the map it would cover other texts. */
  const inMap = (middle: number, length: number) =>
    Math.max(0, Math.min(middle * map.side - length / 2, map.side - length))
  const x = map.x + inMap(fx, width)
  const y = map.y + inMap(fy, 10)
  const box = `<rect x="0.5" y="0.5" width="${width}" height="10" rx="2" fill="#ffffff" fill-opacity="0.85" stroke="${INK}" stroke-width="0.5"/>`
  pdf.svg(`<svg width="${width + 1}" height="11">${box}</svg>`, x - 0.5, y - 0.5)
  line(sheet, text, x + 4, y + 1.2, width - 7, style)
}
