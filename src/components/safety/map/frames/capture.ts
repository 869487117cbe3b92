import type { Map as MapLibreMap } from 'maplibre-gl'
import type { MapContext } from '@/components/map/context'
import { allSafetyItems, isGeoSafetyPolygon, itemAnchor, itemCoordinates } from '@/model/safety/items'
import type { GeoSafetyItem, PrintSquare } from '@/model/safety/types'
import { polygonKind, zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng } from '@/model/types'
import type { Callout, CaptureResult, CaptureWish } from '@/utils/safetyPlan/capture'
import type { Bounds } from '@/utils/safetyPlan/frames'
import { cameraOf, eventOf, settleCamera, waitForIdle, type CameraView } from './camera'
import { isInSquare } from './guide'
import type { PrintFrames } from './printFrames'

export interface MapCapture {
  /** Holds the map for several pictures: the organiser's view comes back once, at the end. */
  beginCaptureSession(): void
  endCaptureSession(): Promise<void>
  /** The picture of a post; null where there is none to be had. */
  capture(wish: CaptureWish): Promise<CaptureResult | null>
}

const SMALLEST_SIDE = 50
const LARGEST_PICTURE = 1400
const JPEG_QUALITY = 0.9
/** How far beyond the edge a text still counts, in sides. */
const TOLERANCE = 0.02

/** The renderer clears its canvas after every frame, so it is read while one is drawn. */
async function grabSquare(map: MapLibreMap, square: PrintSquare, maxPx: number): Promise<string | null> {
  let picture: string | null = null
  const read = () => {
    try {
      const source = map.getCanvas()
      const ratio = source.width / (source.clientWidth || square.side || 1)
      const [left, top, side] = [square.left, square.top, square.side].map((length) =>
        Math.round(length * ratio),
      ) as [number, number, number]
      const canvas = document.createElement('canvas')
      canvas.width = canvas.height = Math.min(side, maxPx)
      const pen = canvas.getContext('2d')!
      // Where the map has nothing to show it is clear, and a JPEG would be black there.
      pen.fillStyle = '#ffffff'
      pen.fillRect(0, 0, canvas.width, canvas.height)
      pen.drawImage(source, left, top, side, side, 0, 0, canvas.width, canvas.height)
      picture = canvas.toDataURL('image/jpeg', JPEG_QUALITY)
    } catch (error) {
      console.warn('[safety] canvas read failed', error)
    }
  }
  map.once('render', read)
  await eventOf(map, 'render', 5000)
  map.off('render', read)
  return picture
}

/** The ground in a square of the map, also where it is turned or tilted. */
function groundIn(map: MapLibreMap, { left, top, side }: PrintSquare): Bounds {
  const corners = [left, left + side].flatMap((x) => [top, top + side].map((y) => map.unproject([x, y])))
  const [lats, lngs] = [corners.map(({ lat }) => lat), corners.map(({ lng }) => lng)]
  return {
    north: Math.max(...lats),
    south: Math.min(...lats),
    east: Math.max(...lngs),
    west: Math.min(...lngs),
  }
}

/** Takes the pictures of the posts for print. */
export function mapCapture(context: MapContext, frames: PrintFrames): MapCapture {
  const { map, store, fields } = context
  const { roadbook } = store.state
  /** Its terrain stays as it is meanwhile. */
  const flags = map as { __vlCaptureActive?: boolean }
  let before: CameraView | undefined

  function beginCaptureSession(): void {
    if (before) return
    // Else the post that is held would get into the picture of another.
    frames.releaseHold()
    map.stop()
    before = cameraOf(map)
    flags.__vlCaptureActive = true
    fields.isCapturing = true
  }

  async function endCaptureSession(): Promise<void> {
    flags.__vlCaptureActive = false
    const view = before
    before = undefined
    fields.isCapturing = false
    if (view) await settleCamera(map, view)
  }

  function calloutsIn(square: PrintSquare, { numbered = [], labels = [] }: CaptureWish): Callout[] {
    const callout = (at: LatLng | null, text: string, style: Callout['style']): Callout[] => {
      const point = at && map.project([at.lng, at.lat])
      if (!text || !point || !isInSquare(point, square, TOLERANCE)) return []
      const { left, top, side } = square
      return [{ fx: (point.x - left) / side, fy: (point.y - top) / side, text, style }]
    }
    const areaName = ({ name, kind }: { name?: string; kind: string }) =>
      name?.trim() || zoneKindSpec(polygonKind({ kind })).name
    return [
      ...numbered.flatMap((item, index) => callout(itemAnchor(item), String(index + 1), 'number')),
      ...labels.flatMap((item) =>
        item.type === 'label' ? callout(itemAnchor(item), item.text, 'label') : [],
      ),
      ...allSafetyItems(roadbook.roadbook)
        .filter(isGeoSafetyPolygon)
        .flatMap((area) => callout(itemAnchor(area), areaName(area), 'label')),
    ]
  }

  async function takePicture(wish: CaptureWish): Promise<CaptureResult | null> {
    const { target, candidates = [], maxPx = LARGEST_PICTURE } = wish
    const square = frames.square()
    if (square.side < SMALLEST_SIDE) return null
    await frames.fitTarget(target, false)
    await waitForIdle(map)
    const image = await grabSquare(map, square, maxPx)
    if (!image) return null
    const isSeen = (item: GeoSafetyItem) =>
      itemCoordinates(item).some(({ lat, lng }) => isInSquare(map.project([lng, lat]), square, TOLERANCE))
    return {
      image,
      callouts: calloutsIn(square, wish),
      bounds: groundIn(map, square),
      insideIds: new Set(candidates.filter(isSeen).map(({ eId }) => eId)),
    }
  }

  return {
    beginCaptureSession,
    endCaptureSession,
    async capture(wish) {
      const isAlone = !before
      beginCaptureSession()
      try {
        return await takePicture(wish)
      } catch (error) {
        console.warn('[safety] map capture failed', error)
        return null
      } finally {
        if (isAlone) await endCaptureSession()
      }
    },
  }
}
