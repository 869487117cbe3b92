/*
 * Works out where a picture stands on its cell. The middle between its two corners goes through
 * the whole matrix, while sides, angle and flip are derived separately, so the sides are those
 * before turning. A picture with an unreadable corner gives an empty list, which callers can
 * spread.
 */
import type { Point } from '@/model/elements'
import { attributeOf } from '../xml'
import { pointAttribute, toCanvas, type DrawnPrimitive, type Frame, type GlyphBox } from './primitives'

/** A mirrored picture means another symbol: top to bottom, left to right, or both. */
export type FlipState = '1 0' | '0 1' | '1 1'

/** A picture on the cell. `w` and `h` are its own sides, however it is turned. */
export interface DrawnPicture extends GlyphBox {
  sourceIndex: number
  element: Element
  angleDeg: number
  flip?: FlipState
}

/**
 * Reads the first two words only: "1 0 5" gives '1 0', while "0 0" or a single word gives
 * undefined.
 */
export function normalizeFpictureFlip(text: string): FlipState | undefined {
  const state = text.trim().split(/\s+/).slice(0, 2).join(' ')
  return state === '1 0' || state === '0 1' || state === '1 1' ? state : undefined
}

export function drawnPictureFrom(primitive: DrawnPrimitive, frame: Frame): DrawnPicture[] {
  const { element, scaleX, scaleY, rotationRad, sourceIndex } = primitive
  const [from, to] = [pointAttribute(element, 'pos'), pointAttribute(element, 'endpos')]
  if (!from || !to) return []
  const center = toCanvas(primitive, { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }, frame)
  // The frame scales x and y differently, so a side's stretch depends on its direction. After a
  // quarter turn the width runs down the cell and takes the y scale.
  const stretch = (along: Point) => Math.hypot(frame.scale.x * along.x, frame.scale.y * along.y)
  const [cos, sin] = [Math.cos(rotationRad), Math.sin(rotationRad)]
  return [
    {
      sourceIndex,
      element,
      centerX: center.x,
      centerY: center.y,
      w: Math.abs((to.x - from.x) * scaleX) * stretch({ x: cos, y: sin }),
      h: Math.abs((to.y - from.y) * scaleY) * stretch({ x: sin, y: cos }),
      angleDeg: Math.round((rotationRad * 180) / Math.PI),
      flip: normalizeFpictureFlip(attributeOf(element, 'flip')),
    },
  ]
}
