import { settings } from './settings'

const DEM_TILESET = 'mapbox.mapbox-terrain-dem-v1'

/** Whether this installation has a server for the height of the ground. */
export const hasTerrain = (): boolean => buildDemTileUrl(0, 0, 0) !== ''

/** Empty without a server. */
export function buildDemTileUrl(z: number, x: number, y: number): string {
  const { VL_ELEVATION_TILE_SERVER, VL_MAPBOX_SERVER, VL_MAPBOX_ACCESS_TOKEN } = settings
  if (VL_ELEVATION_TILE_SERVER) {
    const place: Record<string, number> = { z, x, y }
    return VL_ELEVATION_TILE_SERVER.replace(/\{([xyz])\}/g, (_, name: string) => String(place[name]))
  }
  if (!VL_MAPBOX_SERVER || !VL_MAPBOX_ACCESS_TOKEN) return ''
  const token = encodeURIComponent(VL_MAPBOX_ACCESS_TOKEN)
  return `${VL_MAPBOX_SERVER.replace(/\/$/, '')}/v4/${DEM_TILESET}/${z}/${x}/${y}@2x.pngraw?access_token=${token}`
}
