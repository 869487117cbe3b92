import type { Waypoint } from '@/model/types'

/** What a position's code holds: a telephone opens its map there. */
export function geoUrl({ lat, lon }: Pick<Waypoint, 'lat' | 'lon'>): string {
  return `geo:${lat},${lon}?q=${lat},${lon}`
}
