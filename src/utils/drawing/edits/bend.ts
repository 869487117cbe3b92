import type { ArrowDistanceElement, LayeredElement, Point, RoadElement, TrackElement } from '@/model/elements'
import { respaceArrow } from '../tulip/curve'
import { junctionOf } from '../tulip/frame'
import { changeHandleCount, moveRoadPoint, roadPoints, type RoadPart, type TulipFrame } from '../tulip/roads'

/** The tulip around a line: its track, on whose junction every road hangs. */
export interface Surroundings {
  track?: TrackElement
  look: TulipFrame
}

export type Bendable = TrackElement | RoadElement | ArrowDistanceElement

export function isBendable(element: LayeredElement | undefined): element is Bendable {
  return element?.type === 'Track' || element?.type === 'Road' || element?.type === 'ArrowDistance'
}

function halfOf(track: TrackElement, part: RoadPart) {
  return part === 'track-in' ? track.roadIn : track.roadOut
}

function withHalf(track: TrackElement, part: RoadPart, half: TrackElement['roadIn']): TrackElement {
  return part === 'track-in'
    ? { ...track, roadIn: half, selection: part }
    : { ...track, roadOut: half, selection: 'track-out' }
}

/** The points that a line runs through, in drawing units. */
export function pointsOf(element: Bendable, part: RoadPart, { track, look }: Surroundings): readonly Point[] {
  if (element.type === 'ArrowDistance') return element.points
  return roadPoints(element.type === 'Track' ? halfOf(element, part) : element, part, track, look)
}

/** The line with one of its points dragged elsewhere. */
export function bend(
  element: Bendable,
  part: RoadPart,
  index: number,
  to: Point,
  around: Surroundings,
): Bendable {
  const points = pointsOf(element, part, around)
  if (element.type === 'ArrowDistance') return { ...element, points: points.with(index, to) }
  const { format } = around.look
  const junction = junctionOf(around.track, format)
  if (element.type === 'Road') return moveRoadPoint(element, part, points, index, to, junction, format)
  const half = moveRoadPoint(halfOf(element, part), part, points, index, to, junction, format)
  return withHalf(element, part, half)
}

/** The line with more or fewer handles, spaced evenly along its curve; the same line when it has no room for them. */
export function changeHandles(element: Bendable, part: RoadPart, by: number, around: Surroundings): Bendable {
  if (element.type === 'ArrowDistance') return arrowDistanceAddHandles(element, by)
  const points = pointsOf(element, part, around)
  const handles = changeHandleCount(points, by, junctionOf(around.track, around.look.format))
  const road = element.type === 'Track' ? halfOf(element, part) : element
  // A road without handles of its own has one in its middle.
  if (!handles || (!handles.length && !road.handles?.length)) return element
  if (element.type === 'Road') return { ...element, handles }
  return withHalf(element, part, { ...halfOf(element, part), handles })
}

function arrowDistanceAddHandles(arrow: ArrowDistanceElement, by: number): ArrowDistanceElement {
  const before = arrow.points.length - 2
  const count = Math.max(0, before + by)
  return count === before ? arrow : { ...arrow, points: respaceArrow(arrow.points, count) }
}
