import type { Map as MapLibreMap, RasterTileSource, VectorTileSource } from 'maplibre-gl'
import { tileAt } from '@/utils/map/tileAddress'
import { plainTemplate } from './anyServer'
import { fetchTile } from './fetchTile'

interface Tiles {
  /** Template of their addresses. */
  url: string
  tms?: boolean
  maxzoom?: number
  isVector?: boolean
}

export const tilesOf = ({ tiles, scheme, maxzoom, type }: RasterTileSource | VectorTileSource): Tiles => ({
  url: plainTemplate(tiles?.[0] ?? ''),
  tms: scheme === 'tms',
  maxzoom,
  isVector: type === 'vector',
})

/** Some servers answer everything with a page for people, such as a login. */
const isPicture = (data: ArrayBuffer): Promise<boolean> =>
  createImageBitmap(new Blob([data])).then(
    (picture) => (picture.close(), true),
    () => false,
  )

/** Whether tiles come from there for what the map shows; some are missing everywhere. */
export async function hasTiles(
  map: MapLibreMap,
  { url, tms, maxzoom = 19, isVector }: Tiles,
): Promise<boolean> {
  const zoom = Math.min(Math.round(map.getZoom()), maxzoom)
  try {
    const { status, data } = await fetchTile(tileAt(url, map.getCenter(), zoom, tms))
    if (status === 404 || status === 204) return true
    return status === 200 && (isVector || data.byteLength === 0 || (await isPicture(data)))
  } catch {
    return false
  }
}
