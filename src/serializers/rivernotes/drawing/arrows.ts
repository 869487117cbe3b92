/*
 * Finds single-headed black arrows in a drawing and relates them to the step pictures beside them.
 * Strokes are first reduced to tip and tail in canvas coordinates; the nearest one to a picture
 * then gives either a direction or the primitive it was drawn from. Both uses share one search, so
 * they agree on which arrow belongs to a step.
 */
import type { Point } from '@/model/elements'
import { hashFpictureElement } from '../pictures/hash'
import { RIVERNOTES_STEP_GLYPH_HASH } from '../pictures/pictureMap'
import { hasSymbol, isBlack, isOpenStroke } from './classify'
import { drawnPictureFrom } from './pictures'
import { canvasPoints, type DrawnPrimitive, type Frame, type GlyphBox } from './primitives'

/** A black arrow with one head. */
export interface ArrowStroke {
  tip: Point
  tail: Point
}

export interface Arrow {
  stroke: ArrowStroke
  prim: DrawnPrimitive
}

export function collectArrowStrokes(primitives: readonly DrawnPrimitive[], frame: Frame): Arrow[] {
  return primitives.flatMap((prim) => {
    const { element } = prim
    const atEnd = hasSymbol(element, 'end', 'arrow')
    // The inequality asks for a head at exactly one end: a line with two heads or none has no
    // single direction.
    const isArrow =
      isOpenStroke(element) && isBlack(element) && atEnd !== hasSymbol(element, 'start', 'arrow')
    const points = isArrow ? canvasPoints(prim, frame) : []
    if (points.length < 2) return []
    const [first, last] = [points[0]!, points.at(-1)!]
    return [{ prim, stroke: atEnd ? { tip: last, tail: first } : { tip: first, tail: last } }]
  })
}

/** How far from a step an arrow may stand that belongs to it. */
const STEP_ARROW_MAX_DISTANCE = 45

function nearestArrowIndex(picture: GlyphBox, arrows: readonly ArrowStroke[]): number {
  let nearest = -1
  let least = STEP_ARROW_MAX_DISTANCE
  arrows.forEach(({ tip, tail }, index) => {
    // Measures from the edge of the picture, not its centre. With the centre at 100 and a size of
    // 40, a point at 130 is 10 away, and one at 115 is 0 away.
    const away = (at: number, center: number, size: number) => Math.max(0, Math.abs(at - center) - size / 2)
    const distance = Math.hypot(
      away((tip.x + tail.x) / 2, picture.centerX, picture.w),
      away((tip.y + tail.y) / 2, picture.centerY, picture.h),
    )
    // The first arrow may stand at exactly the greatest distance, but a later one must be strictly
    // nearer, so the earlier wins a tie.
    if (nearest < 0 ? distance > least : distance >= least) return
    least = distance
    nearest = index
  })
  return nearest
}

/** Which way the arrow beside a step points, if there is one. */
export function nearestArrowVerticalDirection(
  picture: GlyphBox,
  arrows: readonly ArrowStroke[],
): 'up' | 'down' | undefined {
  const arrow = arrows[nearestArrowIndex(picture, arrows)]
  // Y grows downwards, so a smaller y at the tip means up. A level arrow counts as "down".
  return arrow && (arrow.tip.y < arrow.tail.y ? 'up' : 'down')
}

/** The arrows that stand beside a step: its icon says the same. */
export function matchedStepArrowPrims(
  primitives: readonly DrawnPrimitive[],
  arrows: readonly Arrow[],
  frame: Frame,
): Set<DrawnPrimitive> {
  const matched = new Set<DrawnPrimitive>()
  // Keeps the order of the arrows, so that an index found among the strokes also fits the arrows.
  const strokes = arrows.map(({ stroke }) => stroke)
  for (const primitive of strokes.length ? primitives : []) {
    const { element } = primitive
    if (element.localName !== 'fpicture' || hashFpictureElement(element) !== RIVERNOTES_STEP_GLYPH_HASH)
      continue
    const [picture] = drawnPictureFrom(primitive, frame)
    const arrow = picture && arrows[nearestArrowIndex(picture, strokes)]
    if (arrow) matched.add(arrow.prim)
  }
  return matched
}
