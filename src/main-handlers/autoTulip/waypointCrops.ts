/*
 * Fetches a satellite and a street picture of the ground around a waypoint and keeps them as PNG
 * files in one cache folder. getWaypointCrops runs getLayerCrop for both layers side by side. That
 * builds a request address and a cache key, and the cache calls the request only when it can't
 * serve the key itself. getLayerCrop also hands out the decoded pixels, while getWaypointCrops
 * passes on paths and details alone.
 */
import { settings } from '@/configs/settings'
import type { CropLayer, CropRequest, LayerCrop, WaypointCropResult } from '@/utils/autoTulip/messages'
import type { DecodedImage } from '@/utils/autoTulip/tracing/roadPixels'
import { DiskCache } from '@/utils/files/diskCache'
import { requestBytes } from '@/utils/network/request'
import { coordinateNumber } from '@/utils/route/coordinates/coordinateNumber'
import { cacheFiles } from '../files/cacheFiles'
import { readPicture } from './readPicture'

/** Some 100 metres to each side, the same ground in both pictures. */
const CROP = { zoom: 18, width: 512, height: 512 }

const styleOf = (layer: CropLayer): string =>
  layer === 'satellite' ? settings.VL_CROP_STYLE_SATELLITE : settings.VL_CROP_STYLE_STREETS

/** Without aerial pictures every road counts as a track. */
export const hasSatelliteStyle = (): boolean => !!styleOf('satellite')

function pictureAddress({ lat, lon }: CropRequest, layer: CropLayer): string {
  // Mapbox wants longitude before latitude, then zoom and bearing; swapped, the picture would show
  // another place.
  const position = `${coordinateNumber(lon)},${coordinateNumber(lat)},${CROP.zoom},0`
  const token = encodeURIComponent(settings.VL_MAPBOX_ACCESS_TOKEN)
  // One slash at the end of the configured server is cut, since the path brings its own.
  return (
    `${settings.VL_MAPBOX_SERVER.replace(/\/$/, '')}/styles/v1/${styleOf(layer)}/static/${position}` +
    `/${CROP.width}x${CROP.height}?access_token=${token}`
  )
}

interface Crop extends LayerCrop {
  image: DecodedImage
}

/** The map's pictures around waypoints. Each is fetched once and kept for good. */
export class WaypointCrops {
  private readonly cache: DiskCache<DecodedImage>

  constructor(folder: string) {
    this.cache = new DiskCache({
      place: () => ({ files: cacheFiles, folder }),
      prefix: '',
      ending: '.png',
      decode: readPicture,
    })
  }

  async getLayerCrop(waypoint: CropRequest, layer: CropLayer): Promise<Crop> {
    const { t_uuid, lat, lon } = waypoint
    // The id becomes part of a file name, where a slash or backslash would lead into another
    // folder.
    if (typeof t_uuid !== 'string' || /[/\\]/.test(t_uuid)) throw new TypeError('This is no waypoint')
    const address = pictureAddress(waypoint, layer)
    // Five decimals are about a metre: 48.1234561 and 48.1234564 both become 48.12346 and share a
    // picture, while a waypoint moved further gets a new one.
    const key = `${t_uuid}_${lat.toFixed(5)}_${lon.toFixed(5)}_z${CROP.zoom}_${CROP.width}x${CROP.height}_${layer}`
    // Stays true unless the cache calls the function below.
    let cacheHit = true
    const image = await this.cache.load(key, () => {
      cacheHit = false
      return requestBytes(address)
    })
    return { layer, filePath: this.cache.pathOf(key), styleId: styleOf(layer), cacheHit, image }
  }

  /** Where both pictures lie. */
  async getWaypointCrops(waypoint: CropRequest): Promise<WaypointCropResult> {
    const [satellite, streets] = await Promise.all(
      (['satellite', 'streets'] as const).map(async (layer): Promise<LayerCrop> => {
        const { image: _, ...crop } = await this.getLayerCrop(waypoint, layer)
        // The file is all that the caller gets.
        await cacheFiles.stat(crop.filePath)
        return crop
      }),
    )
    const { t_uuid, lat, lon } = waypoint
    return { t_uuid, spec: CROP, center: { lat, lon }, satellite: satellite!, streets: streets! }
  }
}
