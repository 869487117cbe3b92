import type { Waypoint } from '@/model/types'
import { longitudeNear } from '../route/track/greatCircle'

/** As far to the north and south as the map's square plane reaches. */
const LAST_LATITUDE = 85.051

const finite = (value: unknown): number => (Number.isFinite(Number(value)) ? Number(value) : 0)

/** Where a point is drawn. Positions come from files, as texts too, and some lie nowhere on the earth. */
export function placeOf({ lon, lat }: Pick<Waypoint, 'lon' | 'lat'>): [lon: number, lat: number] {
  return [finite(lon), Math.max(-LAST_LATITUDE, Math.min(LAST_LATITUDE, finite(lat)))]
}

/** The position as services take it. */
export const lngLatOf = ({ lon, lat }: Pick<Waypoint, 'lon' | 'lat'>): { lng: number; lat: number } => ({
  lng: Number(lon),
  lat: Number(lat),
})

/** Where a line through these points is drawn. It goes on beyond 180 degrees, not back around the earth. */
export function lineThrough(points: readonly Pick<Waypoint, 'lon' | 'lat'>[]): [lon: number, lat: number][] {
  let east: number | undefined
  return points.map((point) => {
    const [lon, lat] = placeOf(point)
    return [(east = longitudeNear(east ?? lon, lon)), lat]
  })
}
