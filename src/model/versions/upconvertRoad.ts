/*
 * Gathers loose coordinates into points; a road with only its first handle complete ends up with
 * one handle, not a gap.
 */
import type { Point } from '@/model/elements'
import type { OldRoad, Road3 } from './older'

function pointAt(x?: number, y?: number): Point | undefined {
  // Zero is a valid coordinate, so only undefined counts as missing.
  return x === undefined || y === undefined ? undefined : { x, y }
}

/** A road whose points are records. */
export function upconvertRoad({ startX, startY, x1, y1, x2, y2, x3, y3, typeId, z }: OldRoad): Road3 {
  return {
    start: pointAt(startX, startY),
    end: pointAt(x3, y3),
    handles: [pointAt(x1, y1), pointAt(x2, y2)].filter((handle) => handle !== undefined),
    typeId,
    z,
  }
}
