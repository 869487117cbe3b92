import type { LatLng, Waypoint } from '@/model/types'
import { neighbourEntry } from '../neighbourEntry'
import { greatCircleDistance } from '../track/greatCircle'
import { EARTH_RADIUS_METERS, haversineDistance } from './haversineDistance'
import { perpendicularOffset, type Side, type TrackOffset } from './perpendicularOffset'
import { boxAround, getCachedTrackData, type Stretch, type TrackData } from './trackData'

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
  /** The roadbook entry before the point, by its place in the route; -1 for none. */
  previousEntryIndex: number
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
  previousEntryIndex: -1,
  projectionPoint: null,
}

/** From here on a point lies beside the track, not on it. */
export const MIN_OFFSET_DISPLAY_THRESHOLD_METERS = 5

/** So close behind an entry, in shares of a segment, a point is still measured from the entry before it. */
const START_OF_SEGMENT = 0.01

/**
 * The stretch of the track that passes by one of its points, as far as a place at this distance from the point can
 * lie beside it. A route may come by again later.
 */
function passageBy(at: number, metres: number, { lats, lons }: TrackData): Stretch {
  const isNear = (i: number) =>
    greatCircleDistance(lats[at]!, lons[at]!, lats[i]!, lons[i]!, EARTH_RADIUS_METERS) <= 2 * metres
  const last = lats.length - 1
  let [first, end] = [at, at]
  while (first > 0 && isNear(first)) first--
  while (end < last && isNear(end)) end++
  return boxAround(lats, lons, first, end)
}

/** Measures a position against the track: where that waypoint is, when the position belongs to one. */
export function besideTrack(point: LatLng, track: TrackData, heldBy = -1): TrackOffset {
  const at = heldBy < 0 ? -1 : track.waypointIndices.indexOf(heldBy)
  if (at < 0) return perpendicularOffset(point, track)
  const reach = haversineDistance(point, { lat: track.lats[at]!, lng: track.lons[at]! })
  return perpendicularOffset(point, { ...track, stretches: [passageBy(at, reach, track)] })
}

/**
 * Measures any position against the route's track. Quick enough for every move of the pointer. `heldBy` is the
 * place in the route of the waypoint that the position belongs to.
 */
export function calculateTrackDistances(
  point: LatLng,
  waypoints: readonly Waypoint[],
  heldBy = -1,
): TrackDistanceResult {
  const track = getCachedTrackData(waypoints)
  const { cumulativeDistances, waypointIndices } = track
  if (!waypointIndices.length) return { ...NO_TRACK }
  const { index, t, metres, side, projection } = besideTrack(point, track, heldBy)
  const before = cumulativeDistances[index]!
  const fromStart = before + t * ((cumulativeDistances[index + 1] ?? before) - before)

  // Of two controls at one place, such as those of a regroup, the position belongs to its own.
  const isOwn = heldBy >= 0 && before === cumulativeDistances[waypointIndices.indexOf(heldBy)]
  const start = isOwn ? heldBy : waypointIndices[index]!
  return {
    ...alongTrack(fromStart, t < START_OF_SEGMENT ? Math.max(0, start - 1) : start, waypoints, track),
    perpendicularOffsetMeters: metres,
    offsetDirection: metres < MIN_OFFSET_DISPLAY_THRESHOLD_METERS ? null : side,
    nearestWaypointIndex: index,
    projectionPoint: projection,
  }
}

/** Measures a waypoint by its place in the route, which may come by the same position again. */
export function calculateWaypointDistances(
  index: number,
  waypoints: readonly Waypoint[],
): TrackDistanceResult {
  const track = getCachedTrackData(waypoints)
  const at = track.waypointIndices.indexOf(index)
  if (at < 0) return { ...NO_TRACK }
  const { lat, lon } = waypoints[index]!
  return {
    ...alongTrack(track.cumulativeDistances[at]!, index - 1, waypoints, track),
    perpendicularOffsetMeters: 0,
    offsetDirection: null,
    nearestWaypointIndex: Math.max(0, at - 1),
    projectionPoint: { lat, lng: lon },
  }
}

/** `upTo` is the last waypoint that can be the entry before. */
function alongTrack(
  fromStart: number,
  upTo: number,
  waypoints: readonly Waypoint[],
  { waypointIndices, cumulativeDistances, totalDistance }: TrackData,
) {
  const previousEntryIndex = neighbourEntry(waypoints, upTo + 1, -1)
  const entry = cumulativeDistances[waypointIndices.indexOf(previousEntryIndex)]
  return {
    distanceFromStartMeters: fromStart,
    distanceFromPrevMeters: entry === undefined ? 0 : Math.max(0, fromStart - entry),
    distanceToFinishMeters: Math.max(0, totalDistance - fromStart),
    totalTrackLengthMeters: totalDistance,
    previousEntryIndex,
  }
}
