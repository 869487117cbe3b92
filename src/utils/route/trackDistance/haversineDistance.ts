import type { LatLng } from '@/model/types'
import { greatCircleDistance } from '@/utils/route/track/greatCircle'

/** Measurements on the map and of a receiver rest on a rounder earth than the printed distances. */
export const EARTH_RADIUS_METERS = 6371e3

/** Metres between two positions. */
export function haversineDistance(from: LatLng, to: LatLng): number {
  return greatCircleDistance(from.lat, from.lng, to.lat, to.lng, EARTH_RADIUS_METERS)
}
