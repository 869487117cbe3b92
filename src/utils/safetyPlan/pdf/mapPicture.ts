/*
 * Draws a post's map as a square, with its callouts over it and a note on how the frame was
 * chosen. Callouts are set one after another, each given the boxes of those before it, so that
 * earlier ones keep the places nearest to their points. Boxes are measured from the corner of the
 * map and shifted to the page only when drawn.
 */
import { boxAround, freeBoxes, nearestPlace, placeWithin, type Box } from '@/utils/drawing/measure/boxes'
import type { Callout } from '../capture'
import type { SafetyPlanPage } from '../document/types'
import { drawPicture, INK, LABEL, line, type Sheet } from './sheet'

/** The post's map with its texts. */
export function mapImage(sheet: Sheet, page: SafetyPlanPage, x: number, y: number, side: number): void {
  const { pdf } = sheet
  const { mapImage: picture, callouts, frameSource } = page
  // Without a picture a grey square takes its place, and the message tells a missing capture from
  // one that failed. The callouts are still written on it.
  if (!drawPicture(sheet, picture, x, y, side)) {
    pdf.box(x, y, { width: side, height: side, fill: '#f3f4f6' })
    const message = picture ? 'Map image could not be embedded' : 'No map capture'
    line(sheet, message, x, y + side / 2 - 5, side, { size: 9, color: LABEL, align: 'center' })
  }
  // Comes after the picture, which would otherwise cover the inner half of the line.
  pdf.box(x, y, { width: side, height: side, lineWidth: 0.8, stroke: INK })
  const taken: Box[] = []
  for (const one of callouts) taken.push(callout(sheet, one, { x, y, side }, taken))
  // With no capture there is no frame to describe.
  if (!picture) return
  const source = frameSource === 'manual' ? 'FRAME: SET BY ORGANISER' : 'FRAME: AUTOMATIC'
  const style = { size: 5.5, color: '#ffffff' }
  // White alone is lost on a light map.
  const width = pdf.textWidth(source, style) + 6
  const shade = `<rect width="${width}" height="9" fill="#000000" fill-opacity="0.5"/>`
  pdf.svg(`<svg width="${width}" height="9">${shade}</svg>`, x + 1, y + side - 10)
  line(sheet, source, x + 4, y + side - 9, side - 8, style)
}

const HEIGHT = 11
/** Beyond this the map is full, and they lie over each other. */
const MOST_APART = 60

/** Writes a text as near to its place as the others leave it room; gives what it covers of the map. */
function callout(
  sheet: Sheet,
  { fx, fy, text }: Callout,
  map: { x: number; y: number; side: number },
  taken: readonly Box[],
): Box {
  const { pdf } = sheet
  const style = { size: 7, bold: true }
  // A text wider than the map gets a box as wide as the map, which still lets it be placed inside.
  const size = { width: Math.min(map.side, Math.ceil(pdf.textWidth(text, style)) + 9), height: HEIGHT }
  const area = { left: 0, top: 0, right: map.side, bottom: map.side }
  const home = { x: fx * map.side, y: fy * map.side }
  // From the 61st callout on the list is empty, so the search is skipped and placeWithin decides
  // without regard to the others.
  const free = taken.length < MOST_APART ? freeBoxes(area, taken) : []
  // Also falls back to placeWithin when no free box can take the text.
  const place = boxAround(nearestPlace(free, size, home) ?? placeWithin(area, size, home), size.width, HEIGHT)
  const [x, y] = [map.x + place.left, map.y + place.top]
  const { width } = size
  const box = `<rect x="0.5" y="0.5" width="${width - 1}" height="10" rx="2" fill="#ffffff" fill-opacity="0.85" stroke="${INK}" stroke-width="0.5"/>`
  pdf.svg(`<svg width="${width}" height="${HEIGHT}">${box}</svg>`, x, y)
  line(sheet, text, x + 4.5, y + 1.7, width - 8, style)
  // Relative to the map, like the boxes in taken, and not to the page.
  return place
}
