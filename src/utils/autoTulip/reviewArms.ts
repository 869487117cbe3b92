/*
 * Turns a waypoint's tulip into lines of points, one for each road with an end and two for the
 * track if there is one. Both kinds take the same path: points are computed for the part, curved,
 * then shifted so that the junction is the origin.
 */
import type { Point } from '@/model/elements'
import type { Format } from '@/model/types'
import { roadCurve } from '@/utils/drawing/tulip/curve'
import { trackOf } from '@/model/trackTypes'
import { junctionOf } from '@/utils/drawing/tulip/frame'
import { roadPoints, type RoadPart } from '@/utils/drawing/tulip/roads'
import type { ReviewedWaypoint } from './messages'

export interface ReviewArm {
  part: RoadPart
  points: Point[]
}

/** The lines of a tulip's roads, as they are drawn, seen from the junction. */
export function reviewArms({ tulip, t_headingChange = 0 }: ReviewedWaypoint, format: Format): ReviewArm[] {
  const track = trackOf(tulip)
  const junction = junctionOf(track, format)
  const frame = { format, headingChange: t_headingChange }
  // Track and frame are shared by all arms, so their points can be compared with each other.
  const arm = (part: RoadPart, road: Parameters<typeof roadPoints>[0]): ReviewArm => ({
    part,
    points: roadCurve(roadPoints(road, part, track, frame)).map(({ x, y }) => ({
      x: x - junction.x,
      y: y - junction.y,
    })),
  })
  // A road without an `end` gives no arm. Two ended roads and a track make four arms, the track's
  // last.
  return [
    ...tulip.elements.flatMap((element) =>
      element.type === 'Road' && element.end ? [arm('road', element)] : [],
    ),
    ...(track ? [arm('track-in', track.roadIn), arm('track-out', track.roadOut)] : []),
  ]
}
