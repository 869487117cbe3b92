/*
 * Turns an arrow's points into one shape with two sets of marks, one for the canvas and one for
 * print, or into an empty list when there is nothing to draw.
 */
import type { FabricObject } from 'fabric'
import type { ArrowDistanceElement } from '@/model/elements'
import { arrowMarks } from '@/utils/drawing/tulip/arrowMarks'
import { MarksShape } from '../shapes/MarksShape'

export function renderArrow({ points }: ArrowDistanceElement): FabricObject[] {
  // A single NaN or missing coordinate drops the whole arrow.
  if (!Array.isArray(points) || points.some(({ x, y }) => !Number.isFinite(x) || !Number.isFinite(y)))
    return []
  const marks = arrowMarks(points, false)
  if (!marks.length) return []
  const arrow = new MarksShape(marks, {
    hasBorders: false,
    controls: {},
    cornerSize: 14,
    cornerColor: 'rgba(255, 0, 0, 0.8)',
  })
  arrow.printedMarks = arrowMarks(points, true)
  return [arrow]
}
