import type { Textbox } from 'fabric'
import type { LayeredElement } from '../../../model/elements'
import type { Waypoint } from '../../../model/types'
import {
  hasOneNote,
  isSizedByContent,
  noteFontSize,
  noteIcons,
} from '../../../utils/drawing/cellTexts/textBox'
import { elementOf } from '../../../utils/drawing/edits/elements'
import { middleOf, yUnderIcons } from '../../../utils/drawing/notesLayout/arrange'
import { NOTE_TEXT_LINE_BOX_RATIO } from '../../../utils/drawing/notesLayout/noteTextSize'
import type { Size } from '../../../utils/drawing/tulip/frame'
import type { DrawingBase } from '../DrawingBase'
import { unbreak } from '../render/text'
import type { Scene } from '../scene'

/** Where a note that shares the cell with icons at most has its middle; none for all others. */
function lineOf(box: Textbox, { elements, format }: Pick<Scene, 'elements' | 'format'>): number | undefined {
  if (!hasOneNote(elements)) return undefined
  const icons = noteIcons(elements)
  if (!icons.length) return middleOf(format)
  const height = box.textLines.length * box.fontSize * NOTE_TEXT_LINE_BOX_RATIO
  return format === 'road_rally' ? undefined : yUnderIcons(icons, height)
}

/** The layout guesses where a text breaks; one that has just been typed stays where it was seen. */
export function keepLine(
  { scene }: DrawingBase,
  { notes: { elements } }: Waypoint,
  text: LayeredElement,
  box: Textbox,
): LayeredElement {
  if (text.type !== 'Text' || !scene || !isSizedByContent(text, scene) || text.fontSize !== box.fontSize)
    return text
  return { ...text, y: lineOf(box, { ...scene, elements }) ?? text.y }
}

/** True for a box that is just as wide as its text: it stays so while its author types. */
export function hugsText(box: Textbox): boolean {
  const { width } = box
  unbreak(box)
  const hugs = Math.abs(box.width - width) < 2
  box.set({ width })
  box.initDimensions()
  return hugs
}

/** Up to its limit a text breaks only where its author does; it stays within the cell. */
function growWithText(box: Textbox, cell: Size, limit: number): void {
  const upperEdge = box.top - box.getScaledHeight() / 2
  unbreak(box)
  if (box.width > limit) box.set({ width: limit })
  box.initDimensions()
  const half = box.getScaledWidth() / 2
  box.set({
    left: Math.max(half, Math.min(box.left, cell.width - half)),
    top: upperEdge + box.getScaledHeight() / 2,
  })
}

/** Keeps a text in shape at every keystroke. */
export function fitTyped(cell: DrawingBase, box: Textbox, hugs: boolean): void {
  const { scene } = cell
  const element = scene && elementOf(scene.waypoint, cell.kind, box.eId ?? '')
  if (!scene || element?.type !== 'Text') return
  if (isSizedByContent(element, scene)) {
    const fontSize = noteFontSize({ ...element, text: box.text }, scene)
    if (fontSize !== box.fontSize) box.set({ fontSize })
    box.initDimensions()
    const top = lineOf(box, scene)
    if (top !== undefined) box.set({ top })
  }
  const { maxWidth, maxHeight } = element
  if (hugs) growWithText(box, scene.size, Math.min(maxWidth ?? Infinity, scene.size.width))
  if (maxWidth && box.width > maxWidth)
    box.set({ fontSize: (box.fontSize * maxWidth) / (box.width + 1), width: maxWidth })
  box.initDimensions()
  if (maxHeight && box.height > maxHeight) {
    box.set({ fontSize: (box.fontSize * maxHeight) / (box.height + 1) })
    box.initDimensions()
  }
  box.setCoords()
}
