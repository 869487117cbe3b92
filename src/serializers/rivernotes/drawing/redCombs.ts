/*
 * Tells red hatchings from single red strokes. Each red stroke is reduced to its middle, length
 * and direction, then compared with all others. Groups are applied but the cell's scale is not, so
 * the limits are in units of the drawing frame.
 */
import type { Point } from '@/model/elements'
import { isRedHashMark } from './classify'
import { apply, rawStrokePoints, type DrawnPrimitive } from './primitives'

interface Mark {
  primitive: DrawnPrimitive
  middle: Point
  length: number
  /** Degrees, the same both ways along the line. */
  direction: number
}

const MIN_LENGTH = 2

function markOf(primitive: DrawnPrimitive): Mark[] {
  const [a, b] = rawStrokePoints(primitive.element).map((point) => apply(primitive.matrix, point))
  if (!a || !b) return []
  const length = Math.hypot(b.x - a.x, b.y - a.y)
  const degrees = (Math.atan2(b.y - a.y, b.x - a.x) * 180) / Math.PI
  const middle = { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
  // Brings opposite ways together: -90 and 90 both give 90, 0 and 180 both give 0.
  return length < MIN_LENGTH ? [] : [{ primitive, middle, length, direction: (degrees + 180) % 180 }]
}

/**
 * Directions of 2 and 178 are 4 apart, not 176. The reach depends on `mark` alone: length 20
 * reaches 40, length 10 reaches 20, so the answer may differ when the two are swapped.
 */
function areNeighbours(mark: Mark, other: Mark): boolean {
  const turn = Math.abs(mark.direction - other.direction)
  const ratio = other.length / mark.length
  const distance = Math.hypot(other.middle.x - mark.middle.x, other.middle.y - mark.middle.y)
  return (
    other !== mark &&
    Math.min(turn, 180 - turn) <= 15 &&
    ratio >= 0.5 &&
    ratio <= 2 &&
    distance <= Math.max(20, 2 * mark.length)
  )
}

/** The red hatchings of a tulip. Single red lines are marks of the organiser's, not part of the drawing. */
export function redCombPrims(primitives: readonly DrawnPrimitive[]): Set<DrawnPrimitive> {
  const marks = primitives.filter(({ element }) => isRedHashMark(element)).flatMap(markOf)
  // Two neighbours are needed besides the mark itself, so a pair of strokes is no comb.
  const inCombs = marks.filter((mark) => marks.filter((other) => areNeighbours(mark, other)).length >= 2)
  return new Set(inCombs.map(({ primitive }) => primitive))
}
