import type { Point } from '@/model/elements'
import { itemAnchor, itemCoordinates, type PlacedItem } from '@/model/safety/items'
import type { GeoSafetyItem, PrintFrame, PrintSquare } from '@/model/safety/types'
import type { LatLng, Route, Waypoint } from '@/model/types'
import { M_PER_DEG } from './geometry'

/** Degrees. */
export interface Bounds {
  north: number
  south: number
  east: number
  west: number
}

/** What a post's picture shows: the view that the organiser has set, else the ground around the post. */
export type CaptureTarget = { frame: PrintFrame & { bearing: number; pitch: number } } | { bounds: Bounds }

export const isValidFrame = (frame: PrintFrame | undefined): frame is PrintFrame =>
  !!frame && Math.abs(frame.lat) <= 90 && [frame.lon, frame.zoom].every(Number.isFinite) && frame.zoom > 0

const metresPerDegreeLon = (lat: number) => M_PER_DEG * Math.cos((lat * Math.PI) / 180) || M_PER_DEG

const boundsAround = (lat: number, lon: number, halfHeight: number, halfWidth: number): Bounds => ({
  north: lat + halfHeight,
  south: lat - halfHeight,
  east: lon + halfWidth,
  west: lon - halfWidth,
})

/** The ground around a position that shows all the items, with a margin. */
export function frameBoundsFor(
  position: { lat: number; lon: number },
  items: readonly GeoSafetyItem[],
  { minRadiusM = 150, padFraction = 0.15 } = {},
): Bounds {
  const box = boundsAround(position.lat, position.lon, 0, 0)
  for (const { lat, lng } of items.flatMap(itemCoordinates)) {
    box.north = Math.max(box.north, lat)
    box.south = Math.min(box.south, lat)
    box.east = Math.max(box.east, lng)
    box.west = Math.min(box.west, lng)
  }
  const lat = (box.north + box.south) / 2
  const padded = 0.5 + padFraction
  const halfHeight = Math.max((box.north - box.south) * padded, minRadiusM / M_PER_DEG)
  const halfWidth = Math.max((box.east - box.west) * padded, minRadiusM / metresPerDegreeLon(lat))
  return boundsAround(lat, (box.east + box.west) / 2, halfHeight, halfWidth)
}

export function captureTargetFor(waypoint: Waypoint, items: readonly GeoSafetyItem[]): CaptureTarget {
  const frame = waypoint.safetyData?.printFrame
  if (!isValidFrame(frame)) return { bounds: frameBoundsFor(waypoint, items) }
  return { frame: { ...frame, bearing: frame.bearing ?? 0, pitch: frame.pitch ?? 0 } }
}

/** For frames that do not tell the side of their square, in pixels. */
export const USUAL_SIDE = 700

/** The side of the square that a frame was set with; undefined where it does not say. */
export const sideOfFrame = ({ square, side }: PrintFrame): number | undefined =>
  [square?.side, side].find((length) => length && length > 0)

/** How far the square lies from the middle of the map, in pixels to the right and down. */
const offMiddle = ({ left, top, side, width, height }: PrintSquare): Point => ({
  x: left + side / 2 - width / 2,
  y: top + side / 2 - height / 2,
})

/** How a frame shows the same ground in a square of another size, or at another place of the map. */
export function frameInSquare(frame: PrintFrame, square: PrintSquare) {
  const before = sideOfFrame(frame)
  const growth = before && square.side > 0 ? square.side / before : 1
  const now = offMiddle(square)
  // Older frames name the middle of the square in place of the map's.
  const then = frame.square && frame.square.side > 0 ? offMiddle(frame.square) : before ? { x: 0, y: 0 } : now
  return {
    zoom: frame.zoom + Math.log2(growth),
    scale: frame.scale && frame.scale / growth,
    /** Where the frame's own place comes to lie, from the middle of the map. */
    offset: { x: now.x - then.x * growth, y: now.y - then.y * growth },
  }
}

/** Metres to a pixel at zoom 0 on the equator. */
const METRES_PER_PIXEL = 78271.52

/** The ground that a stored frame shows, as far as it is flat. */
function boundsOfFrame(frame: PrintFrame): Bounds {
  const { lat, lon, zoom, square, bearing = 0 } = frame
  const metres = frame.scale || (METRES_PER_PIXEL * Math.cos((lat * Math.PI) / 180)) / 2 ** zoom
  const [sin, cos] = [Math.sin((bearing * Math.PI) / 180), Math.cos((bearing * Math.PI) / 180)]
  const { x, y } = square ? offMiddle(square) : { x: 0, y: 0 }
  const north = lat - ((x * sin + y * cos) * metres) / M_PER_DEG
  const east = lon + ((x * cos - y * sin) * metres) / metresPerDegreeLon(lat)
  const half = ((sideOfFrame(frame) ?? USUAL_SIDE) / 2) * metres * (Math.abs(sin) + Math.abs(cos))
  return boundsAround(north, east, half / M_PER_DEG, half / metresPerDegreeLon(lat))
}

/** The ground of a post's picture, as far as it can be told without one. */
export const groundOf = (target: CaptureTarget): Bounds =>
  'frame' in target ? boundsOfFrame(target.frame) : target.bounds

/** Where the items are that no post holds; null without any. */
export function stageItemsBounds({ stageGeoSafetyItems: items = [] }: Route): Bounds | null {
  const anchor = items.map(itemAnchor).find((position) => position !== null)
  return anchor
    ? frameBoundsFor({ lat: anchor.lat, lon: anchor.lng }, items, { minRadiusM: 60, padFraction: 0.1 })
    : null
}

const boundsContain = ({ north, south, east, west }: Bounds, { lat, lng }: LatLng): boolean =>
  lat >= south && lat <= north && lng >= west && lng <= east

export const itemsWithin = (bounds: Bounds, placed: readonly PlacedItem[]): PlacedItem[] =>
  placed.filter(({ item }) => itemCoordinates(item).some((point) => boundsContain(bounds, point)))
