import type { ArrowDistanceElement, LayeredElement, LineElement, Point } from '@/model/elements'
import { placeWithin, type Box } from '../notesLayout/boxes'
import { fitText } from '../notesLayout/fitText'
import { boxOf, drawnIcon } from '../notesLayout/iconBox'
import { measure, wrap } from '../notesLayout/textMeasure'
import type { Size } from '../tulip/frame'

const MARGIN = 4
const TEXT_SIZE = 18

/** The element at its place or, where it would stick out of the cell, as near to that as it is whole. */
export function keepInside(
  element: LayeredElement,
  { width, height }: Size,
  margin = MARGIN,
): LayeredElement {
  const area = { left: margin, top: margin, right: width - margin, bottom: height - margin }
  const { x = 0, y = 0 } = element
  if (element.type === 'Icon') {
    const { left, top, right, bottom } = boxOf(drawnIcon(element))
    return { ...element, ...placeWithin(area, { width: right - left, height: bottom - top }, { x, y }) }
  }
  if (element.type === 'ArrowDistance' && element.points.length) return arrowInside(element, area)
  if (element.type === 'Line' && element.path.length) return strokeInside(element, area)
  if (element.type !== 'Text' || !element.text || element.angle || (element.scaleX ?? 1) !== 1) return element
  const largest = Number(element.fontSize) || TEXT_SIZE
  const lineHeight = Number(element.lineHeight) || 1.25
  const natural = wrap(measure(element.text), Infinity).longest * largest + 2
  const own = Number(element.width) || natural
  const home = { x, width: Math.min(own, width - 2 * MARGIN), lineHeight, y: () => y }
  return { ...element, ...fitText(element.text, largest, home, area, []) }
}

function extentOf(points: readonly Point[]): Size & { middle: Point } {
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  const [left, right, top, bottom] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)]
  return {
    width: right - left,
    height: bottom - top,
    middle: { x: (left + right) / 2, y: (top + bottom) / 2 },
  }
}

function arrowInside(arrow: ArrowDistanceElement, area: Box): ArrowDistanceElement {
  const extent = extentOf(arrow.points)
  const place = placeWithin(area, extent, extent.middle)
  const [dx, dy] = [place.x - extent.middle.x, place.y - extent.middle.y]
  return { ...arrow, points: arrow.points.map(({ x, y }) => ({ x: x + dx, y: y + dy })) }
}

/** A stroke that is larger than the cell becomes smaller. */
function strokeInside(stroke: LineElement, area: Box): LineElement {
  const { path, scaleX = 1, scaleY = 1 } = stroke
  const ends = path.map((step) => ({ x: Number(step.at(-2)), y: Number(step.at(-1)) }))
  const { width, height, middle } = extentOf(ends.filter(({ x, y }) => Number.isFinite(x + y)))
  const size = { width: width * Math.abs(scaleX), height: height * Math.abs(scaleY) }
  const ratio = Math.min(1, (area.right - area.left) / size.width, (area.bottom - area.top) / size.height)
  const home = { x: stroke.left ?? middle.x, y: stroke.top ?? middle.y }
  const place = placeWithin(area, { width: size.width * ratio, height: size.height * ratio }, home)
  return { ...stroke, left: place.x, top: place.y, scaleX: scaleX * ratio, scaleY: scaleY * ratio }
}
