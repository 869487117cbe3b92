import type { Point, RoadElement, TrackElement } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import type { Waypoint } from '@/model/types'
import { type PlacedPoint } from './points'
import { initialBearing } from '@/utils/route/track/greatCircle'
import { fieldsOf, listOf, numberOf, type Fields } from '@/utils/data/unknownFields'
import {
  buildReconstructedRoad,
  capRoadLength,
  isDownwardLeadInLike,
  sampleHandles,
  tulipRoadAnchors,
} from './roads'
import { fromJunction } from './tulipFrame'

/** A way in that is shorter than this is none. */
const MIN_ROAD_IN_LENGTH = 4

/** Builds the track and the side roads of a waypoint after the app's drawing. `points` are those of the route. */
export function regenerateTulip(wpt: Waypoint, points: readonly PlacedPoint[], index: number): void {
  const drawing = points[index]?.tulipJson ?? {}
  const exit = fieldsOf(drawing.exit)
  wpt.t_headingChange = tulipExitAngleDeg(exit) ?? geometryHeadingChange(points, index)

  const track = trackOf(wpt.tulip)
  if (!track) return
  drawRoadOut(track, tulipRoadAnchors(exit))
  const hasRoadIn = drawRoadIn(track, tulipRoadAnchors(fieldsOf(drawing.entry)))

  const at = wpt.tulip.elements.indexOf(track)
  const roads: RoadElement[] = []
  for (const road of listOf(drawing.tracks).map(fieldsOf)) {
    const anchors = tulipRoadAnchors(road)
    if (anchors.length < 2 || (!hasRoadIn && isDownwardLeadInLike(anchors))) continue
    roads.push(buildReconstructedRoad(road, anchors, at + roads.length))
  }
  wpt.tulip.elements.splice(at, 0, ...roads)
}

function drawRoadOut(track: TrackElement, anchors: readonly Point[]): void {
  if (anchors.length < 2) return
  track.roadOut.end = anchors.at(-1)
  track.roadOut.handles = sampleHandles(anchors)
}

/** False when the drawing has no way in that could be taken over. */
function drawRoadIn(track: TrackElement, anchors: readonly Point[]): boolean {
  if (anchors.length < 2) return false
  // The app draws it towards the junction.
  const outward = capRoadLength(anchors.toReversed())
  const end = outward.at(-1)!
  if (Math.hypot(end.x, end.y) <= MIN_ROAD_IN_LENGTH) return false
  track.roadIn.end = end
  track.roadIn.handles = sampleHandles(outward)
  return true
}

/** Degrees from straight on, positive to the right. */
function tulipExitAngleDeg(exit: Fields): number | undefined {
  const { left, top } = fieldsOf(exit.point)
  const [x, y] = [numberOf(left), numberOf(top)]
  if (x === null || y === null) return undefined
  const to = fromJunction(x, y)
  return wrap180((Math.atan2(to.x, -to.y) * 180) / Math.PI)
}

function geometryHeadingChange(points: readonly PlacedPoint[], index: number): number {
  const [before, here, after] = [points[index - 1], points[index], points[index + 1]]
  if (!before || !here || !after) return 0
  return wrap180(bearing(here, after) - bearing(before, here))
}

const bearing = (from: PlacedPoint, to: PlacedPoint) => initialBearing(from.lat, from.long, to.lat, to.long)

function wrap180(degrees: number): number {
  const rest = degrees % 360
  if (rest > 180) return rest - 360
  return rest <= -180 ? rest + 360 : rest
}
