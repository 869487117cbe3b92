import { settings } from '@/configs/settings'

const hasHost = (): boolean => !!(settings.VL_MAPBOX_SERVER && settings.VL_MAPBOX_ACCESS_TOKEN)

/** How far around a waypoint its roads are asked for: a little farther than a tulip shows them. */
export const ROADS_METERS = 80

/** Which sources of road data the installation names. One that it does not name has no roads, at once. */
export const roadSources = {
  overpass: (): boolean => !!settings.VL_OVERPASS_SERVER,
  vectorTiles: hasHost,
  pictures: (): boolean => hasHost() && !!settings.VL_CROP_STYLE_STREETS,
}
