export interface Position {
  lat: number
  lon: number
}

const RADIANS = Math.PI / 180

/** The radius behind every distance that the roadbook prints. */
export const ROADBOOK_EARTH_RADIUS_KM = 6371.0088

/**
 * Distance between two positions in the unit of the radius. Printed distances, measurements on the
 * map and foreign files rest on different radii; each caller names its own.
 */
export function greatCircleDistance(
  lat1: number,
  lon1: number,
  lat2: number,
  lon2: number,
  radius: number,
): number {
  const sinLat = Math.sin(((lat2 - lat1) * RADIANS) / 2)
  const sinLon = Math.sin(((lon2 - lon1) * RADIANS) / 2)
  const a = sinLat * sinLat + Math.cos(lat1 * RADIANS) * Math.cos(lat2 * RADIANS) * sinLon * sinLon
  // On the far side of the earth, rounding can take `a` beyond 1.
  return 2 * radius * Math.atan2(Math.sqrt(a), Math.sqrt(Math.max(0, 1 - a)))
}

/** Bearing at the first position towards the second, from -180 to 180 degrees. */
export function initialBearing(lat1: number, lon1: number, lat2: number, lon2: number): number {
  const east = (lon2 - lon1) * RADIANS
  const from = lat1 * RADIANS
  const to = lat2 * RADIANS
  const x = Math.cos(from) * Math.sin(to) - Math.sin(from) * Math.cos(to) * Math.cos(east)
  return Math.atan2(Math.sin(east) * Math.cos(to), x) / RADIANS
}

/** The same longitude, counted on from another one: beside 179 it is 181 instead of -179, so that a plane holds both. */
export function longitudeNear(reference: number, lon: number): number {
  return lon + 360 * Math.round((reference - lon) / 360)
}
