import { itemAnchor, itemCoordinates, type PlacedItem } from '@/model/safety/items'
import type { GeoSafetyItem, PrintFrame } from '@/model/safety/types'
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

/** Metres to a pixel at zoom 0 on the equator, with tiles of 256 pixels. */
const METRES_PER_PIXEL = 156543.03

/** About the ground that a stored frame shows, to tell which items are in the picture. */
export function boundsOfFrame(frame: PrintFrame, nominalSide = 700): Bounds {
  const { lat, lon, zoom, square } = frame
  const side = [square?.side, frame.side].find((length) => length && length > 0) ?? nominalSide
  const half = ((METRES_PER_PIXEL * Math.cos((lat * Math.PI) / 180)) / 2 ** zoom) * (side / 2)
  return boundsAround(lat, lon, half / M_PER_DEG, half / metresPerDegreeLon(lat))
}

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
