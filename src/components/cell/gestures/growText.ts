import type { Textbox } from 'fabric'
import type { TextElement } from '@/model/elements'
import type { Size } from '@/utils/drawing/measure/boxes'
import { unbreak } from '../render/text'
import type { Scene } from '../scene'

/** True for a box that is just as wide as its text: it stays so while its author types. */
export function hugsText(box: Textbox): boolean {
  const { width } = box
  unbreak(box)
  const hugs = Math.abs(box.width - width) < 2
  box.set({ width })
  box.initDimensions()
  return hugs
}

/** How a text was before its last letter. */
export interface Shape {
  /** As wide as its text, and so it stays. */
  hugs: boolean
  height: number
}

/**
 * Keeps a text in shape that no layout sees to. It grows downwards; in the organiser's column upwards, where the boxes
 * below stay free.
 */
export function growText(
  box: Textbox,
  element: TextElement,
  { kind, size }: Scene,
  { hugs, height }: Shape,
): void {
  // The canvas library has held the upper edge.
  const upperEdge = box.top - box.getScaledHeight() / 2
  if (hugs) growInWidth(box, size, Math.min(element.maxWidth ?? Infinity, size.width))
  shrinkTo(element, box)
  const half = box.getScaledHeight() / 2
  box.set({ top: kind === 'organizerNotes' ? upperEdge + height - half : upperEdge + half })
}

/** Up to its limit a text breaks only where its author does; it stays within the cell. */
function growInWidth(box: Textbox, cell: Size, limit: number): void {
  unbreak(box)
  if (box.width > limit) box.set({ width: limit })
  box.initDimensions()
  const half = box.getScaledWidth() / 2
  box.set({ left: Math.max(half, Math.min(box.left, cell.width - half)) })
}

function shrinkTo({ maxWidth, maxHeight }: TextElement, box: Textbox): void {
  if (maxWidth && box.width > maxWidth)
    box.set({ fontSize: (box.fontSize * maxWidth) / (box.width + 1), width: maxWidth })
  box.initDimensions()
  if (maxHeight && box.height > maxHeight) {
    box.set({ fontSize: (box.fontSize * maxHeight) / (box.height + 1) })
    box.initDimensions()
  }
}
