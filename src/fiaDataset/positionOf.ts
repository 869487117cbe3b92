import { fieldsOf, numberOf } from '@/utils/data/unknownFields'
import type { TrackPosition } from '@/utils/route/trackDistance/trackData'

/** A point's position, where it has one on this earth. */
export function positionOf(point: unknown): TrackPosition | undefined {
  const fields = fieldsOf(point)
  const [lat, lon] = [numberOf(fields.lat), numberOf(fields.lon)]
  if (lat === null || lon === null || Math.abs(lat) > 90 || Math.abs(lon) > 180) return undefined
  return { lat, lon }
}
