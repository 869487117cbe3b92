/*
 * Converts text elements of a drawing into captions with canvas position, size and colour. A text
 * is first placed and scaled on its own, then compared with the circles of the same drawing and
 * centred in the first one that holds it. Texts without content or position yield an empty list.
 */
import type { Point } from '@/model/elements'
import { attributeOf } from '../xml'
import { rivernotesColorToCss } from './classify'
import { roundTenth } from './decorations'
import {
  ftextLines,
  ftextSize,
  pointAttribute,
  radiiOf,
  textSize,
  toCanvas,
  type DrawnPrimitive,
  type Frame,
} from './primitives'

/** A text on the cell; `x` and `y` are its upper left corner. */
export interface DrawnText extends Point {
  sourceIndex: number
  text: string
  fontSize: number
  color: string
}

/**
 * Sizes are held within these limits after scaling: 5 becomes 8, and 120 becomes 96.
 */
const MIN_TEXT_SIZE = 8
const MAX_TEXT_SIZE = 96

function drawnTextFrom(primitive: DrawnPrimitive, frame: Frame): DrawnText | undefined {
  const { element, scaleY, sourceIndex } = primitive
  const text = ftextLines(element).join('\n')
  const pos = pointAttribute(element, 'pos')
  if (!text || !pos) return undefined
  const { x, y } = toCanvas(primitive, pos, frame)
  // The sign of the scale is dropped, since a mirrored drawing would otherwise give a negative
  // size.
  const size = ftextSize(element) * Math.abs(scaleY) * frame.scale.y
  return {
    sourceIndex,
    text,
    x: roundTenth(x),
    y: roundTenth(y),
    fontSize: Math.round(Math.min(MAX_TEXT_SIZE, Math.max(MIN_TEXT_SIZE, size))),
    color: rivernotesColorToCss(attributeOf(element, 'color')),
  }
}

/** Puts a text that stands in a circle into its middle: the fonts of the two programs differ. */
function snapCaptionToCircle(
  text: DrawnText,
  primitives: readonly DrawnPrimitive[],
  frame: Frame,
): DrawnText {
  const { w, h } = textSize(text.text.split('\n'), text.fontSize)
  // The middle decides, not the corner, which may lie outside the circle even when the text is
  // well inside.
  const middle = { x: text.x + w / 2, y: text.y + h / 2 }
  for (const primitive of primitives) {
    const { element, scaleX, scaleY } = primitive
    if (element.localName !== 'fcircle') continue
    const [pos, radii] = [pointAttribute(element, 'pos'), radiiOf(element)]
    if (!pos || !radii) continue
    const ring = toCanvas(primitive, pos, frame)
    const rx = radii.x * Math.abs(scaleX) * frame.scale.x
    const ry = radii.y * Math.abs(scaleY) * frame.scale.y
    const isInside =
      rx > 0 && ry > 0 && ((middle.x - ring.x) / rx) ** 2 + ((middle.y - ring.y) / ry) ** 2 <= 1
    // The text may be up to 1.2 times as wide and high as the circle: with a radius of 10 it fits
    // up to 24. A larger one merely overlaps the circle and keeps its place unless a later circle
    // fits.
    if (isInside && w <= 2.4 * rx && h <= 2.4 * ry)
      return { ...text, x: roundTenth(ring.x - w / 2), y: roundTenth(ring.y - h / 2) }
  }
  return text
}

/** The text as it stands on the cell, if it says anything. */
export function captionFrom(
  primitive: DrawnPrimitive,
  primitives: readonly DrawnPrimitive[],
  frame: Frame,
): DrawnText[] {
  const text = drawnTextFrom(primitive, frame)
  return text ? [snapCaptionToCircle(text, primitives, frame)] : []
}
