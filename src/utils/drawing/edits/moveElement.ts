import type { LayeredElement, Point } from '@/model/elements'
import type { Size } from '../measure/boxes'

/** Where an object lies on the canvas after a gesture, by its centre. */
export interface Placement {
  x: number
  y: number
  angle: number
  scaleX: number
  scaleY: number
  /** Before scaling. */
  width: number
  height: number
  /** Of a text, as it is shown: the size that fits by itself goes with the layout assistant. */
  fontSize?: number
}

const MARGIN = 10
/** What the row shows over the foot of the notes. */
const NOTES_OVERLAY = 10

/** True when an object has been dragged out of its cell, which deletes it. */
export function isOutside(at: Placement, size: Size, hasOverlay: boolean): boolean {
  const [halfWidth, halfHeight] = [(at.width * at.scaleX) / 2, (at.height * at.scaleY) / 2]
  const bottom = size.height - (hasOverlay ? NOTES_OVERLAY : 0) - MARGIN
  return (
    at.x - halfWidth > size.width - MARGIN ||
    at.x + halfWidth < MARGIN ||
    at.y - halfHeight > bottom ||
    at.y + halfHeight < MARGIN
  )
}

/** The element as it was left by a move, a turn or a change of size. */
export function placeElement(element: LayeredElement, at: Placement): LayeredElement {
  const { x, y, angle, scaleX, scaleY } = at
  switch (element.type) {
    case 'Icon':
      return { ...element, x, y, angle, scaleX, scaleY, width: at.width, height: at.height }
    case 'Text': {
      // Some texts are stored by their upper edge, from which they grow downwards.
      const top = element.originY === 'top' ? (at.height * scaleY) / 2 : 0
      const { width, fontSize = element.fontSize } = at
      return { ...element, x, y: y - top, angle, scaleX, scaleY, width, fontSize }
    }
    case 'Line':
      return { ...element, left: x, top: y, angle, scaleX, scaleY }
    default:
      return element
  }
}

export function movePoints(points: readonly Point[], by: Point): Point[] {
  return points.map(({ x, y }) => ({ x: x + by.x, y: y + by.y }))
}

/** Turns an angle that is nearly a multiple of 45 degrees into it. */
export function snapAngle(angle: number): number {
  const snapped = Math.round(angle / 45) * 45
  return Math.abs(angle - snapped) < 10 ? snapped % 360 : angle
}
