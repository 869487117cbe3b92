import type { TrackElement, WaypointDrawing } from './elements'
import type { Waypoint } from './types'

export function trackOf(tulip: WaypointDrawing | undefined): TrackElement | undefined {
  const elements = tulip?.elements
  if (!elements) return undefined
  for (const element of elements) if (element.type === 'Track') return element
  return undefined
}

/**
 * Carries the road type of the track on from the waypoint before. A type of 0 counts as none.
 * Returns the waypoint itself when its types are right already, else a changed copy.
 */
export function inheritTrackType(waypoint: Waypoint, previous: Waypoint): Waypoint {
  const track = trackOf(waypoint.tulip)
  const before = trackOf(previous.tulip)
  if (!track?.roadIn || !track.roadOut || !before) return waypoint

  const { roadIn, roadOut } = track
  const inType = roadIn.typeId || before.roadOut?.t_inheritedTrackType || before.roadOut?.typeId || undefined
  const outType = roadOut.typeId || inType
  if (roadIn.t_inheritedTrackType === inType && roadOut.t_inheritedTrackType === outType) return waypoint

  return withInherited(waypoint, track, inType, outType)
}

/** The first point follows none: a type left from one that has gone would be carried on along the track. */
export function inheritNoTrackType(waypoint: Waypoint): Waypoint {
  const track = trackOf(waypoint.tulip)
  if (!track?.roadIn?.t_inheritedTrackType && !track?.roadOut?.t_inheritedTrackType) return waypoint
  return withInherited(waypoint, track, undefined, undefined)
}

function withInherited(waypoint: Waypoint, track: TrackElement, inType?: number, outType?: number): Waypoint {
  const typed: TrackElement = {
    ...track,
    roadIn: { ...track.roadIn, t_inheritedTrackType: inType },
    roadOut: { ...track.roadOut, t_inheritedTrackType: outType },
  }
  const elements = waypoint.tulip.elements.map((element) => (element === track ? typed : element))
  return { ...waypoint, tulip: { ...waypoint.tulip, elements } }
}
