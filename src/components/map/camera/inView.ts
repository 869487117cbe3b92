import type { Map as MapLibreMap } from 'maplibre-gl'
import { longitudeNear } from '@/utils/route/track/greatCircle'

/** Tells which places the map shows now; it may show both sides of 180 degrees. */
export function inView(map: MapLibreMap): (place: [lon: number, lat: number]) => boolean {
  const bounds = map.getBounds()
  const { lng } = map.getCenter()
  return ([lon, lat]) => bounds.contains([longitudeNear(lng, lon), lat])
}
