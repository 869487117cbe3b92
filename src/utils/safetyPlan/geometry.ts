import { hasPosition, itemCoordinates } from '@/model/safety/items'
import type { GeoSafetyItem, SafetyAreaItem } from '@/model/safety/types'
import type { LatLng } from '@/model/types'
import { haversineDistance } from '@/utils/route/trackDistance/haversineDistance'
import { getCachedTrackData, type TrackData, type TrackPosition } from '@/utils/route/trackDistance/trackData'
import { besideTrack } from '@/utils/route/trackDistance/trackDistances'

/** Metres to a degree of latitude, and to one of longitude at the equator. */
export const M_PER_DEG = 111320

/** Metres around an area that still count as inside: a marshal stands on its tape. */
const EDGE_TOLERANCE_M = 2

const RADIANS = Math.PI / 180

export interface Metres {
  /** East. */
  x: number
  /** North. */
  y: number
}

/** A position on the plane around the origin; well within a percent over a stage's areas. */
export function localMetres(point: LatLng, origin: LatLng): Metres {
  return {
    x: (point.lng - origin.lng) * M_PER_DEG * Math.cos(origin.lat * RADIANS),
    y: (point.lat - origin.lat) * M_PER_DEG,
  }
}

export function pointToSegmentM(point: Metres, from: Metres, to: Metres): number {
  const [x, y] = [to.x - from.x, to.y - from.y]
  const squared = x * x + y * y
  const along = squared && ((point.x - from.x) * x + (point.y - from.y) * y) / squared
  const t = Math.min(1, Math.max(0, along))
  return Math.hypot(point.x - from.x - t * x, point.y - from.y - t * y)
}

/** Metres to the nearest point of the ring's edges, from inside as from outside. */
export function distanceToRingM(point: LatLng, ring: readonly LatLng[]): number {
  const corners = ring.map((corner) => localMetres(corner, point))
  const here = { x: 0, y: 0 }
  return Math.min(...corners.map((corner, i) => pointToSegmentM(here, corners.at(i - 1)!, corner)))
}

/** On any plane: each edge that lies to the right of the point takes it in or out. */
export function isInside({ x, y }: Metres, ring: readonly Metres[]): boolean {
  let inside = false
  ring.forEach((corner, i) => {
    const before = ring.at(i - 1)!
    if (corner.y > y === before.y > y) return
    const share = (y - corner.y) / (before.y - corner.y)
    if (x < (before.x - corner.x) * share + corner.x) inside = !inside
  })
  return inside
}

const inDegrees = ({ lat, lng }: LatLng): Metres => ({ x: lng, y: lat })

/** Whether a point can be in the ring or on its edge at all: quick to tell for most of many points. */
export function isNearRing(ring: readonly LatLng[]): (point: LatLng) => boolean {
  const lats = ring.map(({ lat }) => lat)
  const lngs = ring.map(({ lng }) => lng)
  const [south, north, west, east] = [
    Math.min(...lats),
    Math.max(...lats),
    Math.min(...lngs),
    Math.max(...lngs),
  ]
  const high = (2 * EDGE_TOLERANCE_M) / M_PER_DEG
  const wide = high / Math.max(0.01, Math.cos(north * RADIANS))
  return ({ lat, lng }) =>
    lat >= south - high && lat <= north + high && lng >= west - wide && lng <= east + wide
}

export const pointInPolygon = (
  point: LatLng,
  ring: readonly LatLng[],
  edgeTolerance = EDGE_TOLERANCE_M,
): boolean =>
  isInside(inDegrees(point), ring.map(inDegrees)) ||
  (edgeTolerance > 0 && distanceToRingM(point, ring) <= edgeTolerance)

const COMPASS_POINTS = ['N', 'NE', 'E', 'SE', 'S', 'SW', 'W', 'NW'] as const
export type CompassPoint = (typeof COMPASS_POINTS)[number]

export function compassPoint(bearing: number): CompassPoint {
  const turned = ((bearing % 360) + 360) % 360
  return COMPASS_POINTS[Math.round(turned / 45) % 8]!
}

/** Metres along the points, in their order. */
export function lengthMetres(points: readonly LatLng[]): number {
  return points.reduce((sum, point, i) => (i ? sum + haversineDistance(points[i - 1]!, point) : 0), 0)
}

/** How far beside the track something is, and the nearest point of the track. */
export interface TrackOffsetM {
  metres: number
  index: number
}

function offsetFrom(data: TrackData, point: LatLng, heldBy?: number): TrackOffsetM | null {
  if (!data.waypointIndices.length) return null
  const { metres, index, t } = besideTrack(point, data, heldBy)
  return { metres, index: data.waypointIndices[t > 0.5 ? index + 1 : index]! }
}

export const offsetFromCoordinate = (
  lat: number,
  lng: number,
  track: readonly TrackPosition[],
): TrackOffsetM | null => offsetFrom(getCachedTrackData(track), { lat, lng })

export const offsetFromTrack = (item: GeoSafetyItem, track: readonly TrackPosition[]): TrackOffsetM | null =>
  hasPosition(item) ? offsetFromCoordinate(item.lat, item.lng, track) : null

/** An area is as far from the road as its nearest corner. `heldBy` is the position of its post on the track. */
export function polygonOffsetFromTrack(
  area: SafetyAreaItem,
  track: readonly TrackPosition[],
  heldBy?: number,
): TrackOffsetM | null {
  const data = getCachedTrackData(track)
  let nearest: TrackOffsetM | null = null
  for (const corner of itemCoordinates(area)) {
    const offset = offsetFrom(data, corner, heldBy)
    if (offset && (!nearest || offset.metres < nearest.metres)) nearest = offset
  }
  return nearest
}
