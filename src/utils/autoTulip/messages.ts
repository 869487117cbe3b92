import type { Point } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { DetectorParams } from './tracing/detectorParams'

/**
 * A road as it is drawn in a tulip, but with north up: it begins at the junction, the origin, and
 * passes through its handles.
 */
export interface EncodedCurve {
  end: Point
  handles: Point[]
  typeId: number
}

/** What the core needs to look for the roads around a waypoint. Bearings are those of travel. */
export interface NoGoDetectRequest {
  waypoint: CropRequest
  /** From the route's point before the waypoint. */
  entryBearing: number
  /** Towards the route's next point. */
  exitBearing: number
  params?: Partial<DetectorParams>
}

/** The roads that the map's pictures show around a waypoint. */
export interface NoGoDetectResult {
  /** Those that the route does not take. */
  curves: EncodedCurve[]
  trackOut: EncodedCurve | null
  /** Absent where the road on which the route arrives was not found. */
  trackInTypeId?: number
  /** The aerial picture could not be had: every road counts as a track. */
  isPartial?: boolean
}

export interface CropRequest {
  t_uuid: string
  lat: number
  lon: number
}

export type CropLayer = 'satellite' | 'streets'

/** A picture of the map around a waypoint, with north up. */
export interface LayerCrop {
  layer: CropLayer
  filePath: string
  styleId: string
  /** It was there already. */
  cacheHit: boolean
}

export interface WaypointCropResult {
  t_uuid: string
  spec: { zoom: number; width: number; height: number }
  center: { lat: number; lon: number }
  satellite: LayerCrop
  streets: LayerCrop
}

/** What the review's own window shows of a waypoint. */
export type ReviewedWaypoint = Pick<
  Waypoint,
  't_uuid' | 'lat' | 'lon' | 't_cap' | 't_headingChange' | 'tulip'
>

export interface ReviewContext {
  waypoints: ReviewedWaypoint[]
}
