import type { Waypoint } from '@/model/types'
import { greatCircleDistance, longitudeNear } from '@/utils/route/track/greatCircle'
import { EARTH_RADIUS_METERS } from './haversineDistance'

/** All that a measurement needs of a point. */
export type TrackPosition = Pick<Waypoint, 'lat' | 'lon'>

/** The points of a track that have a position, ready to be searched at every move of the pointer. */
export interface TrackCoordinates {
  lats: Float64Array
  /** Go on beyond 180 degrees where the track does. */
  lons: Float64Array
  /** Where each point stands in the list of waypoints. */
  waypointIndices: Int32Array
  /** Boxes around stretches of the track: a search leaves out those that are too far away. */
  stretches: readonly Stretch[]
}

/** The segments that start at the points from `first` up to `end`, and the box that they lie in. */
export interface Stretch {
  first: number
  end: number
  south: number
  north: number
  west: number
  east: number
}

const SEGMENTS_A_STRETCH = 100

export function boxAround(lats: Float64Array, lons: Float64Array, first: number, end: number): Stretch {
  const box = { first, end, south: Infinity, north: -Infinity, west: Infinity, east: -Infinity }
  for (let i = first; i <= end; i++) {
    box.south = Math.min(box.south, lats[i]!)
    box.north = Math.max(box.north, lats[i]!)
    box.west = Math.min(box.west, lons[i]!)
    box.east = Math.max(box.east, lons[i]!)
  }
  return box
}

function stretchesOf(lats: Float64Array, lons: Float64Array): Stretch[] {
  const stretches: Stretch[] = []
  for (let first = 0; first + 1 < lats.length; first += SEGMENTS_A_STRETCH)
    stretches.push(boxAround(lats, lons, first, Math.min(first + SEGMENTS_A_STRETCH, lats.length - 1)))
  return stretches
}

export interface TrackData extends TrackCoordinates {
  /** Metres from the first point to each, along the track. */
  cumulativeDistances: Float64Array
  totalDistance: number
}

function extractTrackCoordinates(waypoints: readonly TrackPosition[]): TrackCoordinates {
  const lats = new Float64Array(waypoints.length)
  const lons = new Float64Array(waypoints.length)
  const waypointIndices = new Int32Array(waypoints.length)
  let count = 0
  waypoints.forEach(({ lat, lon }: Partial<TrackPosition>, index) => {
    if (lat == null || lon == null) return
    lats[count] = lat
    lons[count] = count ? longitudeNear(lons[count - 1]!, lon) : lon
    waypointIndices[count] = index
    count++
  })
  const track = { lats: lats.subarray(0, count), lons: lons.subarray(0, count) }
  return {
    ...track,
    waypointIndices: waypointIndices.subarray(0, count),
    stretches: stretchesOf(track.lats, track.lons),
  }
}

function calculateCumulativeDistances({ lats, lons }: TrackCoordinates): Float64Array {
  const distances = new Float64Array(lats.length)
  for (let i = 1; i < lats.length; i++) {
    const length = greatCircleDistance(lats[i - 1]!, lons[i - 1]!, lats[i]!, lons[i]!, EARTH_RADIUS_METERS)
    distances[i] = distances[i - 1]! + length
  }
  return distances
}

/** The track that was measured last: a page has one, and asks for it again and again. */
let cachedTrackData: { track: TrackData; waypoints: readonly TrackPosition[] } | undefined

function isCached(waypoints: readonly TrackPosition[]): boolean {
  const known = cachedTrackData?.waypoints
  if (known?.length !== waypoints.length) return false
  for (let i = 0; i < known.length; i++) if (known[i] !== waypoints[i]) return false
  return true
}

/** The track of these waypoints. A point that has moved is another record, so none is looked into. */
export function getCachedTrackData(waypoints: readonly TrackPosition[]): TrackData {
  if (!cachedTrackData || !isCached(waypoints)) {
    const coordinates = extractTrackCoordinates(waypoints)
    const cumulativeDistances = calculateCumulativeDistances(coordinates)
    const totalDistance = cumulativeDistances.at(-1) ?? 0
    const track = { ...coordinates, cumulativeDistances, totalDistance }
    cachedTrackData = { track, waypoints: waypoints.slice() }
  }
  return cachedTrackData.track
}
