import { ActiveSelection, Textbox, util, type Canvas, type FabricObject } from 'fabric'
import type { Waypoint } from '@/model/types'
import { markersAsShown } from '@/utils/drawing/edits/arrangeNotes'
import { deleteElements } from '@/utils/drawing/edits/deleteElements'
import { changeElement } from '@/utils/drawing/edits/elements'
import { isOutside, placeElement, type Placement } from '@/utils/drawing/edits/moveElement'
import type { DrawingBase } from '../DrawingBase'
import type { Scene } from '../scene'
import { MarksShape } from '../shapes/MarksShape'
import { draggedArrow } from './bending'

/** Moving, turning and resizing by hand. A whole selection is one gesture. */
export function bindTransforming(cell: DrawingBase, canvas: Canvas): void {
  // Shift frees the proportions of a picture, never those of letters.
  canvas.on('before:transform', ({ transform }) => {
    canvas.uniScaleKey = transform.target instanceof Textbox ? null : 'shiftKey'
  })
  canvas.on('object:modified', ({ action }) => {
    // Ends of a text edit and of a bend have handlers of their own.
    if (action && action !== 'bend') canvasObjModified(cell, canvas, { mayLeave: true })
  })
}

/** Writes the selected objects' places into the drawing; where they `mayLeave` the cell, one outside it is deleted. */
export function canvasObjModified(
  cell: DrawingBase,
  canvas: Canvas,
  { mayLeave }: { mayLeave: boolean },
): void {
  const { scene, store } = cell
  if (!scene) return
  // The layout assistant would move back what was placed by hand.
  if (store.state.view.layoutAssistant) store.commit('setLayoutAssistant', false)
  const objects = canvas.getActiveObjects()
  const eIds = (some: FabricObject[]) => some.map(({ eId }) => eId ?? '')
  const fixed = objects.filter((object) => hasFixedPlace(object, scene))
  const moved = objects.filter((object) => !fixed.includes(object))

  // A line keeps its place in its points, not as an object: it is drawn anew.
  const shown = moved.filter((object) => !(object instanceof MarksShape))
  cell.editAsShown(eIds(shown), (waypoint) =>
    moved.reduce(
      (edited, object) => applyModifiedObject(edited, object, scene, mayLeave),
      scene.kind === 'notes' && moved.length ? markersAsShown(waypoint, scene) : waypoint,
    ),
  )
  if (fixed.length) cell.redraw(eIds(fixed))
}

/** Puts back what is being dragged, or lifts the pencil off its stroke; false when nothing goes on. */
export function takeBackDrag(cell: DrawingBase, canvas: Canvas): boolean {
  if (canvas['_isCurrentlyDrawing']) {
    canvas['_isCurrentlyDrawing'] = false
    canvas.clearContext(canvas.contextTop)
    return true
  }
  const transform = canvas._currentTransform
  if (!transform) return false
  const { target, original } = transform
  canvas._currentTransform = null
  target.set(original)
  target.setCoords()
  canvas.requestRenderAll()
  // A bent road and a text of another width have more to put back than their place.
  if (target.eId) cell.redraw([target.eId])
  return true
}

function applyModifiedObject(
  waypoint: Waypoint,
  object: FabricObject,
  { kind, size }: Scene,
  mayLeave: boolean,
): Waypoint {
  const { eId = '' } = object
  if (object instanceof MarksShape)
    return changeElement(waypoint, kind, eId, (element) => draggedArrow(element, object.moved))
  const at = absoluteTransform(object)
  if (mayLeave && isOutside(at, size, kind !== 'tulip')) return deleteElements(waypoint, kind, [eId])
  return changeElement(waypoint, kind, eId, (element) => placeElement(element, at))
}

/** Lines don't move along with a selection, and a distance marker stands in the row of its own. */
function hasFixedPlace(object: FabricObject, scene: Scene): boolean {
  if (object instanceof MarksShape) return isInActiveSelection(object)
  const element = scene.elements.find(({ eId }) => eId === object.eId)
  return element?.type === 'Icon' && element.etGroup === true
}

function isInActiveSelection(object: FabricObject): boolean {
  return object.group instanceof ActiveSelection
}

/** The place on the canvas, also of a member of a selection, which keeps its own relative to that. */
export function absoluteTransform(object: FabricObject): Placement {
  const { width, height } = object
  const size = { width, height, ...(object instanceof Textbox && { fontSize: object.fontSize }) }
  if (!isInActiveSelection(object)) {
    const { left, top, angle, scaleX, scaleY } = object
    return { x: left, y: top, angle, scaleX, scaleY, ...size }
  }
  const { translateX, translateY, angle, scaleX, scaleY } = util.qrDecompose(object.calcTransformMatrix())
  return { x: translateX, y: translateY, angle, scaleX, scaleY, ...size }
}
