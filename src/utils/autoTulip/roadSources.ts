import { settings } from '@/configs/settings'

const hasHost = (): boolean => !!(settings.VL_MAPBOX_SERVER && settings.VL_MAPBOX_ACCESS_TOKEN)

/** Which sources of road data the installation names. One that it does not name has no roads, at once. */
export const roadSources = {
  overpass: (): boolean => !!settings.VL_OVERPASS_SERVER,
  vectorTiles: hasHost,
  pictures: (): boolean => hasHost() && !!settings.VL_CROP_STYLE_STREETS,
}
