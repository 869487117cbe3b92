import type { Textbox } from 'fabric'
import type { TextElement } from '@/model/elements'
import { notesPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
import { elementOf } from '@/utils/drawing/edits/elements'
import type { TextPlace } from '@/utils/drawing/notesLayout/fitText'
import { breaksWords } from '@/utils/drawing/measure/textMeasure'
import type { Size } from '@/utils/drawing/measure/boxes'
import type { DrawingBase } from '../DrawingBase'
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

/** Up to its limit a text breaks only where its author does; it stays within the cell. */
function growWithText(box: Textbox, cell: Size, limit: number): void {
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

/** Where the layout has a note with what has been typed so far. */
function noteAsTyped(
  element: TextElement,
  box: Textbox,
  scene: Scene,
  assisted: boolean,
): TextPlace | undefined {
  const { text, width } = box
  // From its own place: by hand too, a text comes back there as soon as it has room again.
  const typed: TextElement = { ...element, text, ...(!assisted && { width }) }
  const elements = scene.elements.map((one) => (one === element ? typed : one))
  return notesPlaces({ ...scene, elements, typed: element.eId, assisted }).texts.get(element.eId)
}

/** Keeps a text in shape at every keystroke; `height` is the one that it had before. */
export function fitTyped(
  cell: DrawingBase,
  box: Textbox,
  { hugs, height }: { hugs: boolean; height: number },
): void {
  const { scene } = cell
  const element = scene && elementOf(scene.waypoint, cell.kind, box.eId ?? '')
  if (!scene || element?.type !== 'Text') return
  const upperEdge = box.top - box.getScaledHeight() / 2
  if (hugs) growWithText(box, scene.size, Math.min(element.maxWidth ?? Infinity, scene.size.width))
  // The layout has made it narrower for what it said before.
  else if (Number(element.width)) box.set({ width: Number(element.width) })
  // The boxes below the organiser's notes stay free: texts grow upwards there.
  const growsUp = cell.kind === 'organizerNotes'
  const grow = () => {
    shrinkTo(element, box)
    const half = box.getScaledHeight() / 2
    box.set({ top: growsUp ? upperEdge + height - half : upperEdge + half })
  }
  if (growsUp) grow()
  const place = noteAsTyped(element, box, scene, cell.isAssisted)
  if (place) {
    const { x: left, y: top, ...look } = place
    box.set({ left, top, ...look, splitByGrapheme: breaksWords(box.text) })
    box.initDimensions()
  } else if (!growsUp) grow()
  box.setCoords()
}
