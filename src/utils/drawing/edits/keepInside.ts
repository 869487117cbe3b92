/*
 * Fits one element into a cell. The box from elementBox gives its size and middle, placeWithin
 * finds the new middle, and moved writes that back into the fields its type uses. Texts that may
 * break go through textInside and placeText instead.
 */
import type { LayeredElement, Point, TextElement } from '@/model/elements'
import { round2 } from '@/utils/data/round2'
import { middleOf, placeWithin, sizeOf, type Box, type Size } from '../measure/boxes'
import { placeText } from '../notesLayout/flow'
import { LINE_HEIGHT, measure, TEXT_SIZE, wrap } from '../measure/textMeasure'
import { elementBox, placedStroke } from '../elementBox'

const MARGIN = 4

/**
 * The element at its place or, where it would stick out of the cell, as near to that as it is whole. What
 * is larger than the cell becomes smaller.
 */
export function keepInside(
  element: LayeredElement,
  { width, height }: Size,
  margin = MARGIN,
): LayeredElement {
  const area = { left: margin, top: margin, right: width - margin, bottom: height - margin }
  const box = elementBox(element)
  // What covers nothing, such as a road or an empty text, stays untouched.
  if (!box) return element
  if (element.type === 'Text' && isFreeToBreak(element)) return textInside(element, area)
  const [room, size, middle] = [sizeOf(area), sizeOf(box), middleOf(box)]
  // Never above 1, so nothing grows. A stroke 382 wide in a cell 199 wide has room for 191 and
  // gets 0.5; a flat one of height 0 divides to Infinity, which leaves the choice to the width.
  const ratio = Math.min(1, room.width / size.width, room.height / size.height)
  const place = placeWithin(area, { width: size.width * ratio, height: size.height * ratio }, middle)
  return moved(element, middle, place, ratio)
}

/**
 * Turned, stretched or top-anchored texts are moved and scaled as they are.
 */
const isFreeToBreak = ({ angle, scaleX = 1, originY }: TextElement) =>
  !angle && scaleX === 1 && originY !== 'top'

/** A text breaks into other lines before its letters become smaller. */
function textInside(element: TextElement, area: Box): TextElement {
  const { text, x = 0, y = 0 } = element
  const largest = Number(element.fontSize) || TEXT_SIZE
  const lineHeight = Number(element.lineHeight) || LINE_HEIGHT
  // Wrapping measures in units of the font size, hence the product.
  const natural = wrap(measure(text), Infinity).longest * largest + 2
  const own = Number(element.width) || natural
  const home = { x, y, width: Math.min(own, sizeOf(area).width), fontSize: largest, lineHeight }
  return { ...element, ...placeText(text, home, area, []) }
}

/** The element with its middle at another place and, by the ratio, in another size. */
function moved(element: LayeredElement, from: Point, to: Point, ratio: number): LayeredElement {
  const { x = 0, y = 0, w, h, scaleX, scaleY } = element
  const by = (value: number | undefined) => value && value * ratio
  // Shifts by the difference of the middles, because x and y need not be the middle of the box.
  const at = { x: round2(x + to.x - from.x), y: round2(y + to.y - from.y) }
  switch (element.type) {
    case 'ArrowDistance': {
      const points = element.points.map((point) => ({
        x: round2(to.x + (point.x - from.x) * ratio),
        y: round2(to.y + (point.y - from.y) * ratio),
      }))
      return { ...element, points }
    }
    case 'Line': {
      // Fills in a missing place and scale, without which the products below would be NaN.
      const stroke = placedStroke(element)
      return {
        ...stroke,
        left: to.x,
        top: to.y,
        scaleX: stroke.scaleX * ratio,
        scaleY: stroke.scaleY * ratio,
      }
    }
    case 'Icon':
      if (ratio === 1) return { ...element, ...at }
      // An icon is resized either by w and h or by its scale; doing both would shrink it twice.
      return scaleX === undefined
        ? { ...element, ...at, w: by(w), h: by(h) }
        : { ...element, ...at, scaleX: by(scaleX), scaleY: by(scaleY) }
    default:
      return { ...element, ...at, scaleX: (scaleX ?? 1) * ratio, scaleY: (scaleY ?? 1) * ratio }
  }
}
