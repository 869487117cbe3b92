import type { Point, TrackElement } from '@/model/elements'
import { ROAD_IN_LENGTH, ROAD_OUT_LENGTH, TRACK_START, TULIP_HEIGHT } from '@/constants'
import { notesWidthFor, tulipWidthFor } from '@/formatGeometry'
import { trackOf } from '@/model/trackTypes'
import type { Format, Waypoint } from '@/model/types'
import type { Size } from '../measure/boxes'

/** A waypoint's drawings, by the field that holds them. */
export type CellKind = 'tulip' | 'notes' | 'organizerNotes'

export const CELL_HEIGHT = TULIP_HEIGHT
export const ORGANIZER_NOTES_WIDTH = 232

/** Size of a drawing cell, in drawing units: one unit is one pixel of the page. */
export function cellSize(field: CellKind, format: Format): Size {
  const width =
    field === 'tulip'
      ? tulipWidthFor(format)
      : field === 'notes'
        ? notesWidthFor(format)
        : ORGANIZER_NOTES_WIDTH
  return { width, height: CELL_HEIGHT }
}

/** The centre nearest to the given one at which this length fits into the room; the middle where none does. */
export const centerWithin = (center: number, length: number, room: number): number =>
  length >= room ? room / 2 : Math.min(Math.max(center, length / 2), room - length / 2)

/** How far below the junction a default road-out may end. */
const ROAD_OUT_LOWEST = 35

/** Where the roads meet, in drawing units; every other stored point of track and roads is relative to it. */
export function junctionOf(track: TrackElement | undefined, format: Format): Point {
  return track?.roadOut.start ?? { x: tulipWidthFor(format) / 2, y: TRACK_START.y }
}

export const DEFAULT_ROAD_IN_END: Point = { x: 0, y: ROAD_IN_LENGTH }

/** Where the road-out ends that nobody has drawn: up is the direction of arrival. */
export function defaultRoadOutEnd(headingChange: number): Point {
  const angle = (headingChange * Math.PI) / 180
  return {
    x: Math.sin(angle) * ROAD_OUT_LENGTH,
    y: Math.min(ROAD_OUT_LOWEST, -Math.cos(angle) * ROAD_OUT_LENGTH),
  }
}

/** Where a waypoint's road-out ends, from the junction. */
export const roadOutEnd = ({ tulip, t_headingChange = 0 }: Waypoint): Point =>
  trackOf(tulip)?.roadOut.end ?? defaultRoadOutEnd(t_headingChange)
