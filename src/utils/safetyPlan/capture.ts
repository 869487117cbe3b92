import type { GeoSafetyItem } from '@/model/safety/types'
import type { Bounds, CaptureTarget } from './frames'

/** A text over the picture, which is printed as a text. */
export interface Callout {
  /** Shares of the picture's side, from its left and its top. */
  fx: number
  fy: number
  text: string
  style: 'number' | 'label'
}

export interface CaptureResult {
  /** JPEG data URL, square. */
  image: string
  callouts: Callout[]
  /** The ground that the picture shows. */
  bounds: Bounds
  /** `eId`s of the candidates that are in the picture. */
  insideIds: Set<string>
}

export interface CaptureWish {
  target: CaptureTarget
  /** Get their place in this list as a number. */
  numbered?: readonly GeoSafetyItem[]
  labels?: readonly GeoSafetyItem[]
  candidates?: readonly GeoSafetyItem[]
  /** The largest side of the picture in pixels. */
  maxPx?: number
}
