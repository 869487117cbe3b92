import type { LayeredElement } from '../../../model/elements'
import { placeWithin } from '../notesLayout/boxes'
import { fitText } from '../notesLayout/fitText'
import { boxOf, placedIcon } from '../notesLayout/iconBox'
import { measure, wrap } from '../notesLayout/textMeasure'
import type { Size } from '../tulip/frame'

const MARGIN = 4
const TEXT_SIZE = 18

/** The element at its place or, where it would stick out of the cell, as near to that as it is whole. */
export function keepInside(
  element: LayeredElement,
  { width, height }: Size,
  margin = MARGIN,
): LayeredElement {
  const area = { left: margin, top: margin, right: width - margin, bottom: height - margin }
  const { x = 0, y = 0 } = element
  if (element.type === 'Icon') {
    const { left, top, right, bottom } = boxOf(placedIcon(element))
    return { ...element, ...placeWithin(area, { width: right - left, height: bottom - top }, { x, y }) }
  }
  if (element.type !== 'Text' || !element.text || element.angle || (element.scaleX ?? 1) !== 1) return element
  const largest = Number(element.fontSize) || TEXT_SIZE
  const lineHeight = Number(element.lineHeight) || 1.25
  const natural = wrap(measure(element.text), Infinity).longest * largest + 2
  const own = Number(element.width) || natural
  const home = { x, width: Math.min(own, width - 2 * MARGIN), lineHeight, y: () => y }
  return { ...element, ...fitText(element.text, largest, home, area, []) }
}
