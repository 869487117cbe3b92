import type { LatLng } from '@/model/types'
import { longitudeNear } from '../track/greatCircle'
import { haversineDistance } from './haversineDistance'
import type { Stretch, TrackCoordinates } from './trackData'

export type Side = 'LEFT' | 'RIGHT'

/** Where a point lies beside the track. */
export interface TrackOffset {
  metres: number
  /** The point of the track at which the nearest segment starts. */
  index: number
  /** Position on that segment, from 0 to 1. */
  t: number
  /** Seen in the direction of travel; null on the line itself. */
  side: Side | null
  /** The nearest position on the track; null when there is no track. */
  projection: LatLng | null
}

/** Square degrees. */
const ON_THE_LINE = 1e-10

function determineSide(point: LatLng, start: LatLng, end: LatLng): Side | null {
  const cross =
    (end.lng - start.lng) * (point.lat - start.lat) - (end.lat - start.lat) * (point.lng - start.lng)
  if (Math.abs(cross) < ON_THE_LINE) return null
  return cross > 0 ? 'LEFT' : 'RIGHT'
}

const HALF_RADIANS = Math.PI / 360

/** A measure of the distance between two positions that grows with it, and is quicker to have. */
function separation(lat: number, cosLat: number, lng: number, toLat: number, toLon: number): number {
  const sinLat = Math.sin((toLat - lat) * HALF_RADIANS)
  const sinLon = Math.sin((toLon - lng) * HALF_RADIANS)
  return sinLat * sinLat + cosLat * Math.cos(toLat * 2 * HALF_RADIANS) * sinLon * sinLon
}

/** No point of the stretch is nearer than this. */
function leastSeparation({ lat, lng }: LatLng, cosLat: number, stretch: Stretch): number {
  const { south, north, west, east } = stretch
  const beside = longitudeNear((west + east) / 2, lng)
  const sinLat = Math.sin(Math.max(0, south - lat, lat - north) * HALF_RADIANS)
  const degreesAside = Math.min(90, Math.max(0, west - beside, beside - east))
  const aside = (cosLat * Math.sin(degreesAside * 2 * HALF_RADIANS)) / 2
  // A little less, for the rounding.
  return Math.max(sinLat * sinLat, aside * aside) * (1 - 1e-9)
}

/** Measures a point against the nearest segment of the track; of two at the same distance, the first. */
export function perpendicularOffset(point: LatLng, track: TrackCoordinates): TrackOffset {
  const { lats, lons, stretches } = track
  const { lat, lng } = point
  const cosLat = Math.cos(lat * 2 * HALF_RADIANS)
  // A degree to the east is shorter than one to the north.
  const shrink = cosLat * cosLat
  const nearest = { index: 0, t: 0, lat: lats[0] ?? lat, lng: lons[0] ?? lng }
  // One point of each stretch tells how far away the track is at most.
  let atMost = Infinity
  for (const { first } of stretches)
    atMost = Math.min(atMost, separation(lat, cosLat, lng, lats[first]!, lons[first]!))
  let least = Infinity
  for (const stretch of stretches) {
    if (leastSeparation(point, cosLat, stretch) > Math.min(atMost, least)) continue
    for (let i = stretch.first; i < stretch.end; i++) {
      const startLat = lats[i]!
      const startLon = lons[i]!
      const north = lats[i + 1]! - startLat
      const east = lons[i + 1]! - startLon
      const squared = north * north + shrink * east * east
      const beside = longitudeNear(startLon, lng) - startLon
      const along = squared && ((lat - startLat) * north + shrink * beside * east) / squared
      const t = along < 0 ? 0 : along > 1 ? 1 : along
      // The end itself, without the rounding of a sum: neighbours meet there.
      const nearLat = t === 1 ? lats[i + 1]! : startLat + t * north
      const nearLon = t === 1 ? lons[i + 1]! : startLon + t * east
      const apart = separation(lat, cosLat, lng, nearLat, nearLon)
      if (apart >= least) continue
      least = apart
      Object.assign(nearest, { index: i, t, lat: nearLat, lng: nearLon })
    }
  }
  if (!lats.length) return { metres: 0, index: 0, t: 0, side: null, projection: null }
  const { index, t, ...projection } = nearest
  const start = { lat: lats[index]!, lng: lons[index]! }
  const end = { lat: lats[index + 1]!, lng: lons[index + 1]! }
  const side = lats.length > 1 ? determineSide({ lat, lng: longitudeNear(start.lng, lng) }, start, end) : null
  projection.lng = longitudeNear(0, projection.lng)
  return { metres: haversineDistance(point, projection), index, t, side, projection }
}
