/*
 * Lets the user reshape a line of the drawing by dragging its points, or by adding and removing
 * points with the wheel. Selecting a bendable shape gives it one control per point. A drag works
 * on a private copy of the scene, `live`, which each move replaces and paints onto the canvas, so
 * the roadbook stays as it was until the pointer is released. Then the bent element alone is
 * written back as one edit. Wheel changes skip the copy and are stored at once.
 */
import { util, type Canvas, type FabricObject } from 'fabric'
import type { LayeredElement, Point } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import { bend, changeHandles, isBendable, pointsOf, type Bendable } from '@/utils/drawing/edits/bend'
import { changeElement, elementOf } from '@/utils/drawing/edits/elements'
import { movePoints } from '@/utils/drawing/edits/moveElement'
import { arrowMarks } from '@/utils/drawing/tulip/arrowMarks'
import { highlightMarks } from '@/utils/drawing/tulip/trackMarks'
import type { DrawingBase } from '../DrawingBase'
import { roadMarks } from '../render/roads'
import type { Scene } from '../scene'
import { Handle } from '../shapes/handles'
import { MarksShape } from '../shapes/MarksShape'

const BEND = 'bend'

/** Roads, the track and distance arrows are bent by the points that they run through. */
export function bindBending(cell: DrawingBase, canvas: Canvas): void {
  /** The drawing as it looks while one of its lines is being bent. */
  let live: Scene | null = null
  /** From the pointer to the point that it holds. */
  let grip: Point = { x: 0, y: 0 }

  const renderHandles = () => {
    const shape = canvas.getActiveObject()
    const { scene } = cell
    const element = shape && scene && bendableOf(shape, scene)
    if (!element) return
    const points = pointsOf(element, shape.part ?? 'road', scene)
    // The first point of a 'track-in' gets no handle, but the others keep their index in
    // `pointsOf`: three points give p1 and p2, never p0.
    const first = shape.part === 'track-in' ? 1 : 0
    shape.controls = Object.fromEntries(
      points.slice(first).map((_, i) => [`p${i + first}`, handle(i + first)]),
    )
    // Fabric finds a control under the pointer by its cached coordinates, which have to be
    // computed anew for the new set.
    shape.setCoords()
  }

  // Reads the live scene first, so that handles travel with the line while it is bent. `moved` is
  // added because a shape can be shown away from where its element's points lie.
  const pointOf = (shape: FabricObject, index: number): Point => {
    const scene = live ?? cell.scene
    const element = scene && bendableOf(shape, scene)
    const point = element && pointsOf(element, shape.part ?? 'road', scene)[index]
    const moved = shape instanceof MarksShape ? shape.moved : { x: 0, y: 0 }
    return { x: (point?.x ?? 0) + moved.x, y: (point?.y ?? 0) + moved.y }
  }

  const handle = (index: number) =>
    new Handle({
      actionName: BEND,
      cursorStyle: 'move',
      positionHandler: (_dim, _matrix, shape) =>
        util.transformPoint(pointOf(shape as FabricObject, index), canvas.viewportTransform),
      actionHandler: (_event, { target, ex, ey }, x, y) => {
        // The first move fixes the grip for the whole drag. A point at x 50 grabbed at 53 gives a
        // grip of -3, so the pointer at 60 puts the point at 57 and nothing jumps.
        if (!live) {
          const held = pointOf(target, index)
          grip = { x: held.x - ex, y: held.y - ey }
          live = cell.scene ?? null
        }
        const element = live && bendableOf(target, live)
        if (!live || !element) return false
        const to = { x: x + grip.x, y: y + grip.y }
        live = withElement(live, bend(element, target.part ?? 'road', index, to, live))
        showLive(canvas, live)
        // Fabric repaints, and fires `object:modified` at the end, only when a move has reported
        // true.
        return true
      },
    })

  canvas.on('selection:created', renderHandles)
  canvas.on('selection:updated', renderHandles)
  // Comes after `object:modified`, which therefore still finds `live`; this clears it when nothing
  // was stored.
  canvas.on('mouse:up', () => (live = null))
  canvas.on('object:modified', ({ target, action }) => {
    const bent = live
    if (action !== BEND || !bent || !target.eId) return
    live = null
    // Every bendable line counts as shown, not just the dragged one, since `showLive` has redrawn
    // them all.
    const shown = bent.elements.filter(isBendable).map(({ eId }) => eId)
    const element = elementOf(bent.waypoint, cell.kind, target.eId)
    if (!element) return
    cell.editAsShown(shown, (waypoint) => changeElement(waypoint, cell.kind, element.eId, () => element))
  })
  canvas.on('mouse:wheel', ({ e, target }) => {
    const { scene } = cell
    const line = [canvas.getActiveObject(), target].find(
      (shape) => shape && scene && bendableOf(shape, scene),
    )
    // Without Alt the event passes untouched, so the page can still scroll.
    if (!e.altKey || !line) return
    e.preventDefault()
    e.stopPropagation()
    addHandles(cell, line, e.deltaY > 0 ? -1 : 1)
  })
}

/** Gives a line one handle more or fewer, which is stored at once; the line stays selected. */
export function addHandles(cell: DrawingBase, shape: FabricObject, by: number): void {
  const { scene } = cell
  const element = scene && bendableOf(shape, scene)
  if (!element) return
  // A plain `edit`, as the canvas does not show the new points yet.
  cell.edit((waypoint) =>
    changeElement(waypoint, cell.kind, element.eId, () =>
      changeHandles(element, shape.part ?? 'road', by, scene),
    ),
  )
}

/** The drawing after a distance arrow has been dragged as a whole. */
export function draggedArrow(element: LayeredElement, by: Point): LayeredElement {
  return element.type === 'ArrowDistance' ? { ...element, points: movePoints(element.points, by) } : element
}

/**
 * Looked up by id each time, because every bend replaces the element with a new object.
 */
function bendableOf(shape: FabricObject, scene: Scene): Bendable | undefined {
  const element = scene.elements.find(({ eId }) => eId === shape.eId)
  return isBendable(element) ? element : undefined
}

/**
 * The changed list goes into both the scene, which is drawn, and its waypoint, from which the
 * finished element is stored. The track is derived again from the same list. All of it is copied,
 * so the scene passed in keeps its elements.
 */
function withElement(scene: Scene, changed: Bendable): Scene {
  const elements = scene.elements.map((element) => (element.eId === changed.eId ? changed : element))
  const waypoint = { ...scene.waypoint, [scene.kind]: { ...scene.waypoint[scene.kind], elements } }
  return { ...scene, elements, waypoint, track: trackOf({ elements }) }
}

/** Draws every line as it now runs: the roads follow the junction while it is dragged. */
function showLive(canvas: Canvas, scene: Scene): void {
  for (const shape of canvas.getObjects()) {
    const element = shape instanceof MarksShape && bendableOf(shape, scene)
    if (!element) continue
    if (element.type === 'ArrowDistance') {
      shape.show(arrowMarks(element.points, false))
      // The printed form is kept separately and has to follow the bend too.
      shape.printedMarks = arrowMarks(element.points, true)
    } else if (shape.part) shape.show(roadMarks(element, shape.part, scene))
    else if (element.type === 'Track') shape.show(highlightMarks(element, scene.look))
  }
}
