import type { Point } from '@/model/elements'
import { EARTH_RADIUS_METERS } from '@/utils/route/trackDistance/haversineDistance'

export interface Position {
  lat: number
  lon: number
}

const RADIANS = Math.PI / 180

/** Metres from the junction, x to the east and y to the south. Good for some hundred metres around it. */
export function northUpMeters({ lat, lon }: Position, junction: Position): Point {
  const east = (lon - junction.lon) * RADIANS * EARTH_RADIUS_METERS
  return {
    x: east * Math.cos(junction.lat * RADIANS),
    y: (junction.lat - lat) * RADIANS * EARTH_RADIUS_METERS,
  }
}
