/*
 * Gathers the positions of the route and its overlays, puts a box around them and eases the camera
 * so that the box fits. Positions that are not numbers are skipped, and without any usable one the
 * camera stays put.
 */
import type { LngLatBoundsLike } from 'maplibre-gl'
import { placeOf } from '@/utils/map/place'
import { longitudeNear } from '@/utils/route/track/greatCircle'
import type { MapContext } from '../context'

const MARGIN = 32
/** The field for searches stands at the map's upper edge. */
const PADDING = { top: MARGIN + 38, right: MARGIN, bottom: MARGIN, left: MARGIN }
const DEEPEST_ZOOM = 12.5

type Box = [west: number, south: number, east: number, north: number]

/** The box around all positions that can be drawn, or nothing where there is none. It may lie across 180 degrees. */
export function boxAround(positions: Iterable<readonly [lon: unknown, lat: unknown]>): Box | undefined {
  // Starts inside out, so the first usable position sets all four sides; a west still infinite at
  // the end means there was none.
  const box: Box = [Infinity, Infinity, -Infinity, -Infinity]
  let before: number | undefined
  for (const [lon, lat] of positions) {
    // Each longitude is taken near the previous usable one, so 179 followed by -179 counts as 181
    // and the box spans 2 degrees, not 358. Null becomes NaN first, because Number(null) would be
    // 0, a real place.
    const x = longitudeNear(before ?? 0, Number(lon ?? NaN))
    const y = Number(lat ?? NaN)
    if (!Number.isFinite(x) || !Number.isFinite(y)) continue
    before = x
    if (x < box[0]) box[0] = x
    if (y < box[1]) box[1] = y
    if (x > box[2]) box[2] = x
    if (y > box[3]) box[3] = y
  }
  return box[0] === Infinity ? undefined : box
}

function* positionsOf({ store }: MapContext): Iterable<readonly [unknown, unknown]> {
  const { view, roadbook } = store.state
  for (const waypoint of roadbook.roadbook.waypoints) yield placeOf(waypoint)
  for (const { markers } of view.overlayMarkers) for (const { position } of markers) yield position
  for (const { coordinates } of view.overlayTracks) yield* coordinates
}

/** Shows the whole route with all overlays. */
export function panToRoute(context: MapContext, animate = true): void {
  const { map } = context
  const box = boxAround(positionsOf(context))
  if (!box) return
  const [west, south, east, north] = box
  // A box without extent gives no zoom to fit, so a single place is only centred, at the present
  // zoom.
  if (west === east && south === north) return void map.easeTo({ center: [west, south], animate })
  const bounds: LngLatBoundsLike = [west, south, east, north]
  const fitting = map.cameraForBounds(bounds, { padding: PADDING, bearing: map.getBearing() })
  if (!fitting) return
  // A short route that would fit at zoom 15 is shown at 12.5; one that needs 9 keeps 9.
  map.easeTo({ ...fitting, animate, pitch: 0, zoom: Math.min(fitting.zoom ?? DEEPEST_ZOOM, DEEPEST_ZOOM) })
}
