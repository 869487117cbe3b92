import type { LayeredElement, Point, RoadElement, RoadSegment, TrackElement } from '@/model/elements'
import type { Format } from '@/model/types'
import { cellSize, centerWithin, junctionOf } from './frame'
import { END_MARGIN, type RoadPart } from './roads'

const ORIGIN: Point = { x: 0, y: 0 }

const closer = (point: Point, to: Point, ratio: number): Point => ({
  x: to.x + (point.x - to.x) * ratio,
  y: to.y + (point.y - to.y) * ratio,
})

/** How far something must move to stay clear of the cell's edges, by its middle. */
function wayInside(middle: number, length: number, margin: number, width: number): number {
  const by = centerWithin(middle - margin, length, width - 2 * margin) + margin - middle
  return Math.abs(by) < 0.01 ? 0 : by
}

/** A road that leaves the junction, shortened in its own direction until it ends within the tulip. */
function shortened<R extends RoadSegment | RoadElement>(
  road: R,
  part: RoadPart,
  junction: Point,
  width: number,
): R {
  const { end, handles } = road
  if (!end) return road
  const reach = (end.x < 0 ? junction.x : width - junction.x) - END_MARGIN[part]
  const ratio = reach / Math.abs(end.x)
  if (!(ratio < 1)) return road
  const back = (point: Point | null) => point && closer(point, ORIGIN, ratio)
  return { ...road, end: back(end), handles: handles?.map(back) }
}

/** A road that runs beside the junction is moved before it is shortened. */
function besideJunction(road: RoadElement, start: Point, junction: Point, width: number): RoadElement {
  const { end = ORIGIN, handles } = road
  const length = Math.abs(end.x - start.x)
  const ratio = Math.min(1, (width - 2 * END_MARGIN.road) / length)
  const middle = { x: (start.x + end.x) / 2, y: (start.y + end.y) / 2 }
  const by = wayInside(junction.x + middle.x, length * ratio, END_MARGIN.road, width)
  if (ratio === 1 && by === 0) return road
  const back = (point: Point) => {
    const { x, y } = closer(point, middle, ratio)
    return { x: x + by, y }
  }
  return {
    ...road,
    start: back(start),
    end: back(end),
    handles: handles?.map((handle) => handle && back(handle)),
  }
}

/** A junction that its author has placed makes way for the track's ends. */
function withJunction(track: TrackElement, width: number): TrackElement {
  const { start, end } = track.roadOut
  if (!start) return track
  const xs = [0, end?.x ?? 0, track.roadIn.end?.x ?? 0]
  const [left, right] = [Math.min(...xs), Math.max(...xs)]
  const by = wayInside(start.x + (left + right) / 2, right - left, END_MARGIN['track-out'], width)
  return by ? { ...track, roadOut: { ...track.roadOut, start: { ...start, x: start.x + by } } } : track
}

/** A tulip's elements with its track and roads whole in the cell, as wide as the format has it. */
export function roadsInside(elements: readonly LayeredElement[], format: Format): LayeredElement[] {
  const { width } = cellSize('tulip', format)
  const before = elements.find((element) => element.type === 'Track')
  const track = before && withJunction(before, width)
  const junction = junctionOf(track, format)
  return elements.map((element) => {
    if (element === before && track) {
      const roadIn = shortened(track.roadIn, 'track-in', junction, width)
      const roadOut = shortened(track.roadOut, 'track-out', junction, width)
      return roadIn === before.roadIn && roadOut === before.roadOut ? before : { ...track, roadIn, roadOut }
    }
    if (element.type !== 'Road') return element
    return element.start
      ? besideJunction(element, element.start, junction, width)
      : shortened(element, 'road', junction, width)
  })
}
