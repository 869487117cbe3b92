import type { Waypoint } from '@/model/types'
import { greatCircleDistance, longitudeNear } from '@/utils/track/greatCircle'
import { EARTH_RADIUS_METERS } from './haversineDistance'

/** The points of a track that have a position, ready to be searched at every move of the pointer. */
export interface TrackCoordinates {
  lats: Float64Array
  /** Go on beyond 180 degrees where the track does. */
  lons: Float64Array
  /** Where each point stands in the list of waypoints. */
  waypointIndices: Int32Array
  /** Metres from the first point along the track. */
  distances: Float64Array
}

function extractTrackCoordinates(waypoints: readonly Waypoint[]): TrackCoordinates {
  const lats = new Float64Array(waypoints.length)
  const lons = new Float64Array(waypoints.length)
  const distances = new Float64Array(waypoints.length)
  const waypointIndices = new Int32Array(waypoints.length)
  let count = 0
  waypoints.forEach(({ lat, lon }: Partial<Waypoint>, index) => {
    if (lat == null || lon == null) return
    lats[count] = lat
    lons[count] = count ? longitudeNear(lons[count - 1]!, lon) : lon
    waypointIndices[count] = index
    if (count) {
      const before = count - 1
      const length = greatCircleDistance(lats[before]!, lons[before]!, lat, lon, EARTH_RADIUS_METERS)
      distances[count] = distances[before]! + length
    }
    count++
  })
  return {
    lats: lats.subarray(0, count),
    lons: lons.subarray(0, count),
    waypointIndices: waypointIndices.subarray(0, count),
    distances: distances.subarray(0, count),
  }
}

/** The track that was measured last: a page has one, and asks for it again and again. */
let cached: { track: TrackCoordinates; waypoints: readonly Waypoint[] } | undefined

function isCached(waypoints: readonly Waypoint[]): boolean {
  const known = cached?.waypoints
  if (known?.length !== waypoints.length) return false
  for (let i = 0; i < known.length; i++) if (known[i] !== waypoints[i]) return false
  return true
}

/** The coordinates of these waypoints. A point that has moved is another record, so none is looked into. */
export function getTrackCoordinates(waypoints: readonly Waypoint[]): TrackCoordinates {
  if (!cached || !isCached(waypoints))
    cached = { track: extractTrackCoordinates(waypoints), waypoints: waypoints.slice() }
  return cached.track
}
