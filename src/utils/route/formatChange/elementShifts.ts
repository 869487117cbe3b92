import type { LayeredElement, RoadSegment } from '@/model/elements'
import { isNumber } from '@/utils/data/isNumber'
import { round2 } from '@/utils/data/round2'
import { placedStroke } from '@/utils/drawing/elementBox'

/** A copy with the named numbers changed, or the record itself when it holds none of them. */
function withNumbers<T extends object>(
  record: T,
  keys: readonly string[],
  change: (value: number) => number,
): T {
  const own = record as Record<string, unknown>
  const changed = keys.flatMap((key) => {
    const value = own[key]
    return isNumber(value) ? [[key, round2(change(value))]] : []
  })
  return changed.length === 0 ? record : { ...record, ...Object.fromEntries(changed) }
}

/** The element with its horizontal places changed. */
function withPlaces(element: LayeredElement, change: (x: number) => number): LayeredElement {
  switch (element.type) {
    case 'Line':
      return element.path.length ? withNumbers(placedStroke(element), ['left'], change) : element
    case 'ArrowDistance':
      return { ...element, points: element.points.map((point) => withNumbers(point, ['x'], change)) }
    default:
      return withNumbers(element, ['x'], change)
  }
}

/**
 * Moves an element of a tulip sideways. Roads are drawn from the track, which centres itself until the
 * author drags its junction.
 */
export function shifted(element: LayeredElement, dx: number): LayeredElement {
  const move = (x: number) => x + dx
  if (element.type !== 'Track') return withPlaces(element, move)
  const segment = (road: RoadSegment): RoadSegment =>
    isNumber(road.start?.x) ? { ...road, start: withNumbers(road.start, ['x'], move) } : road
  const [roadIn, roadOut] = [segment(element.roadIn), segment(element.roadOut)]
  return roadIn === element.roadIn && roadOut === element.roadOut ? element : { ...element, roadIn, roadOut }
}

/** What holds an element's size: an icon's width, unless it has a scale. */
function sizeFields(element: LayeredElement): readonly string[] {
  if (element.type === 'Text') return ['width', 'maxWidth', 'maxHeight', 'fontSize']
  const isScaled = element.type === 'Line' || isNumber(element.scaleX) || isNumber(element.scaleY)
  return isScaled ? ['scaleX', 'scaleY'] : ['w', 'h']
}

/** Fits an element of the notes, a free panel, into another width. */
export function scaled(element: LayeredElement, ratio: number): LayeredElement {
  const scale = (value: number) => value * ratio
  return withNumbers(withPlaces(element, scale), sizeFields(element), scale)
}
