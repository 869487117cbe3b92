/*
 * Turns a stored pencil stroke into one Fabric path, or into nothing when no usable step is left.
 */
import { Path, type FabricObject, type TSimplePathData } from 'fabric'
import type { LineElement } from '@/model/elements'

/**
 * How many numbers must follow each letter; a step with a letter not listed here is dropped.
 */
const STEP_NUMBERS: Record<string, number> = { M: 2, L: 2, Q: 4, C: 6, Z: 0 }

/** A pencil stroke. */
export function renderLine(line: LineElement): FabricObject[] {
  // ['Q', 1, 2, 3, 4] stays, while ['L', 5] and ['L', 5, NaN] go without costing the rest of the
  // stroke.
  const path = (Array.isArray(line.path) ? line.path : []).filter(
    ([letter, ...numbers]) => numbers.length === STEP_NUMBERS[letter] && numbers.every(Number.isFinite),
  )
  if (!path.length) return []
  const stroke = new Path(path as TSimplePathData, {
    stroke: line.stroke || 'black',
    strokeWidth: line.strokeWidth ?? 2,
    strokeLineCap:
      line.strokeLineCap === 'square' || line.strokeLineCap === 'butt' ? line.strokeLineCap : 'round',
    strokeLineJoin: 'round',
    strokeDashArray: line.strokeDashArray ? [...line.strokeDashArray] : null,
    fill: line.fill && line.fill !== 'transparent' ? line.fill : null,
  })
  // A stroke without a place of its own lies where its path says.
  stroke.set({
    left: line.left ?? stroke.pathOffset.x,
    top: line.top ?? stroke.pathOffset.y,
    angle: line.angle ?? 0,
    scaleX: line.scaleX || 1,
    scaleY: line.scaleY || 1,
  })
  // Fabric finds objects under the pointer by stored corners, which set() leaves as they were.
  stroke.setCoords()
  return [stroke]
}
