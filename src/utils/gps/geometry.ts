import { greatCircleDistance, initialBearing, type Position } from '../route/track/greatCircle'
import { EARTH_RADIUS_METERS } from '../route/trackDistance/haversineDistance'

const RADIANS = Math.PI / 180

export const metresBetween = (from: Position, to: Position): number =>
  greatCircleDistance(from.lat, from.lon, to.lat, to.lon, EARTH_RADIUS_METERS)

/** Degrees clockwise from north, from 0 to below 360. */
export const bearing = (from: Position, to: Position): number =>
  (initialBearing(from.lat, from.lon, to.lat, to.lon) + 360) % 360

/** Where one comes to after so many metres straight ahead. */
export function destinationPoint(from: Position, bearingDeg: number, metres: number): Position {
  const angle = metres / EARTH_RADIUS_METERS
  const course = bearingDeg * RADIANS
  const lat = from.lat * RADIANS
  const sinLat = Math.sin(lat) * Math.cos(angle) + Math.cos(lat) * Math.sin(angle) * Math.cos(course)
  const east = Math.atan2(
    Math.sin(course) * Math.sin(angle) * Math.cos(lat),
    Math.cos(angle) - Math.sin(lat) * sinLat,
  )
  const lon = from.lon + east / RADIANS
  return { lat: Math.asin(sinLat) / RADIANS, lon: ((lon + 540) % 360) - 180 }
}

/** Metres by which a position lies beside the line that leaves a point on a bearing. */
export function crossTrackMeters(start: Position, bearingDeg: number, position: Position): number {
  const angle = metresBetween(start, position) / EARTH_RADIUS_METERS
  const aside = (bearing(start, position) - bearingDeg) * RADIANS
  return Math.asin(Math.sin(angle) * Math.sin(aside)) * EARTH_RADIUS_METERS
}
