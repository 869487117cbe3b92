import type { LayeredElement, WaypointDrawing } from '../../model/elements'

/**
 * Elements that an undo or a redo has brought back. Their own `rerender` says that they are drawn,
 * and so they were, before the edit; it stays as it is, so that undo gives back the same document.
 */
const broughtBack = new WeakSet<LayeredElement>()

/** Whether a cell has to draw the element again. */
export function needsDrawing(element: LayeredElement): boolean {
  return element.rerender !== false || broughtBack.has(element)
}

/** The cell shows the element as it is now. A flag of the canvas, so the record stays the same one. */
export function markDrawn(element: LayeredElement): void {
  broughtBack.delete(element)
  element.rerender = false
}

export function askForDrawing(element: LayeredElement): void {
  broughtBack.add(element)
}

/** Asks for what the drawing holds and the one in its place did not. */
export function askForNewElements(drawing?: WaypointDrawing, replaced?: WaypointDrawing): void {
  if (drawing === replaced) return
  const known = new Set(replaced?.elements)
  for (const element of drawing?.elements ?? []) if (!known.has(element)) askForDrawing(element)
}
