import type { LatLng, Waypoint } from '@/model/types'
import { neighbourEntry } from '../neighbourEntry'
import { perpendicularOffset, type Side } from './perpendicularOffset'
import { getCachedTrackData, type TrackData } from './trackData'

/** Where a point lies along the track and beside it. Distances are metres. */
export interface TrackDistanceResult {
  distanceFromStartMeters: number
  /** From the roadbook entry before the point. */
  distanceFromPrevMeters: number
  distanceToFinishMeters: number
  perpendicularOffsetMeters: number
  /** Null on the track, or too close to it for a side. */
  offsetDirection: Side | null
  totalTrackLengthMeters: number
  /** Counts the points that have a position. */
  nearestWaypointIndex: number
  projectionPoint: LatLng | null
}

const NO_TRACK: TrackDistanceResult = {
  distanceFromStartMeters: 0,
  distanceFromPrevMeters: 0,
  distanceToFinishMeters: 0,
  perpendicularOffsetMeters: 0,
  offsetDirection: null,
  totalTrackLengthMeters: 0,
  nearestWaypointIndex: 0,
  projectionPoint: null,
}

/** From here on a point lies beside the track, not on it. */
export const MIN_OFFSET_DISPLAY_THRESHOLD_METERS = 5

/** So close behind an entry, in shares of a segment, a point is still measured from the entry before it. */
const START_OF_SEGMENT = 0.01

/** Metres from the start to the last entry up to this index; undefined when there is none on the track. */
function distanceOfEntry(
  waypoints: readonly Waypoint[],
  upTo: number,
  { waypointIndices, cumulativeDistances }: TrackData,
): number | undefined {
  const point = waypointIndices.indexOf(neighbourEntry(waypoints, upTo + 1, -1))
  return cumulativeDistances[point]
}

/** Measures any position against the route's track. Quick enough for every move of the pointer. */
export function calculateTrackDistances(point: LatLng, waypoints: readonly Waypoint[]): TrackDistanceResult {
  const track = getCachedTrackData(waypoints)
  const { cumulativeDistances, totalDistance, waypointIndices } = track
  if (!waypointIndices.length) return { ...NO_TRACK }
  const { index, t, metres, side, projection } = perpendicularOffset(point, track)
  const before = cumulativeDistances[index]!
  const fromStart = before + t * ((cumulativeDistances[index + 1] ?? before) - before)

  const start = waypointIndices[index]!
  const entry = distanceOfEntry(waypoints, t < START_OF_SEGMENT && start > 0 ? start - 1 : start, track)
  return {
    distanceFromStartMeters: fromStart,
    distanceFromPrevMeters: entry === undefined ? 0 : Math.max(0, fromStart - entry),
    distanceToFinishMeters: Math.max(0, totalDistance - fromStart),
    perpendicularOffsetMeters: metres,
    offsetDirection: metres < MIN_OFFSET_DISPLAY_THRESHOLD_METERS ? null : side,
    totalTrackLengthMeters: totalDistance,
    nearestWaypointIndex: index,
    projectionPoint: projection,
  }
}

/** Measures a waypoint of the route. */
export function calculateWaypointDistances(
  index: number,
  waypoints: readonly Waypoint[],
): TrackDistanceResult {
  const waypoint = waypoints[index]
  return waypoint
    ? calculateTrackDistances({ lat: waypoint.lat, lng: waypoint.lon }, waypoints)
    : { ...NO_TRACK }
}
