import { DEFAULT_ICON_WIDTH } from '../../../constants'
import type { LayeredElement } from '../../../model/elements'
import { placeWithin } from '../notesLayout/boxes'
import { fitText } from '../notesLayout/fitText'
import { measure, wrap } from '../notesLayout/textMeasure'
import type { Size } from '../tulip/frame'

const MARGIN = 4
const TEXT_SIZE = 18

/** The element at its place or, where it would stick out of the cell, as near to that as it is whole. */
export function keepInside(element: LayeredElement, { width, height }: Size): LayeredElement {
  const area = { left: MARGIN, top: MARGIN, right: width - MARGIN, bottom: height - MARGIN }
  const { x = 0, y = 0 } = element
  if (element.type === 'Icon') {
    const w = Number(element.w) || DEFAULT_ICON_WIDTH
    const size = {
      width: w * (element.scaleX ?? 1),
      height: (Number(element.h) || w) * (element.scaleY ?? 1),
    }
    return { ...element, ...placeWithin(area, size, { x, y }) }
  }
  if (element.type !== 'Text' || !element.text || element.angle || (element.scaleX ?? 1) !== 1) return element
  const largest = Number(element.fontSize) || TEXT_SIZE
  const lineHeight = Number(element.lineHeight) || 1.25
  const natural = wrap(measure(element.text), Infinity).longest * largest + 2
  const own = Number(element.width) || natural
  const home = { x, width: Math.min(own, width - 2 * MARGIN), lineHeight, y: () => y }
  return { ...element, ...fitText(element.text, largest, home, area, []) }
}
