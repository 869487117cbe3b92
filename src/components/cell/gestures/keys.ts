import { ActiveSelection, type Canvas } from 'fabric'
import { cmdOrCtrl } from '@/utils/keyTarget'
import type { Command } from '@/utils/route/commands/command'
import { deleteElements } from '@/utils/drawing/edits/deleteElements'
import { deleteSign } from '@/utils/drawing/edits/sign'
import { hotKeyRoads } from '@/utils/drawing/tulip/hotKeyRoads'
import type { DrawingBase } from '../DrawingBase'
import { onWaypointNotice } from '../events'
import { onCanvasCopy, onCanvasPaste } from './clipboard'
import { addRoads, newRoad } from './roadTools'
import { canvasObjModified, takeBackDrag } from './transforming'

const ARROWS: Partial<Record<string, { x: number; y: number }>> = {
  ArrowUp: { x: 0, y: -1 },
  ArrowDown: { x: 0, y: 1 },
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
}

export function bindKeys(cell: DrawingBase, canvas: Canvas): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (!handleKey(cell, canvas, event)) return
    event.preventDefault()
    event.stopPropagation()
  }
  // The library keeps the page from giving the cell the focus by itself.
  const takeFocus = () => {
    if (!canvas.getActiveObjects().some((object) => 'isEditing' in object && object.isEditing))
      cell.container.focus({ preventScroll: true, focusVisible: false })
  }
  canvas.on('mouse:down', takeFocus)
  canvas.on('text:editing:exited', takeFocus)
  cell.container.addEventListener('keydown', onKeyDown)
  const release = onWaypointNotice('delete-selected-objects-', cell.uuid, () =>
    deleteSelectedObjects(cell, canvas),
  )
  return () => {
    cell.container.removeEventListener('keydown', onKeyDown)
    release()
  }
}

/** True when the key was for the cell. Undo and redo belong to the program's menu. */
function handleKey(cell: DrawingBase, canvas: Canvas, event: KeyboardEvent): boolean {
  if (cmdOrCtrl(event)) {
    switch (event.key.toLowerCase()) {
      case 'c':
        void onCanvasCopy(cell, canvas)
        return true
      case 'x':
        void onCanvasCut(cell, canvas)
        return true
      case 'v':
        void onCanvasPaste(cell)
        return true
      case 'a':
        selectAll(canvas)
        return true
      default:
        return false
    }
  }
  if (event.key === 'Escape') {
    if (!takeBackDrag(cell, canvas)) cell.onDeselectAll()
    return true
  }
  if (event.key === 'Delete' || event.key === 'Backspace') {
    deleteSelectedObjects(cell, canvas)
    return true
  }
  // The number pad draws roads, whether Num Lock is on or not.
  if (event.key in ARROWS && !event.code.startsWith('Numpad')) {
    nudgeObject(cell, canvas, event)
    return true
  }
  // Whoever types has the text in mind that is selected, or about to open.
  const hasText = canvas.getActiveObjects().some(({ kind }) => kind === 'Text' || kind === 'Sign')
  if (hasText || cell.textToOpen) return false
  return addRoadsWithHotKeys(cell, event)
}

function addRoadsWithHotKeys(cell: DrawingBase, { key, code, altKey }: KeyboardEvent): boolean {
  const ends = hotKeyRoads(key === '+' ? 'NumpadAdd' : code, cell.waypoint?.t_headingChange ?? 0)
  if (!ends || altKey) return false
  const roads = ends.map((end) => newRoad(end))
  cell.edit((waypoint) => addRoads(waypoint, roads))
  return true
}

export function deleteSelectedObjects(
  cell: DrawingBase,
  canvas: Canvas,
  objects = canvas.getActiveObjects(),
): void {
  if (!objects.length) return
  canvas.discardActiveObject()
  cell.edit((waypoint) => {
    const edited = deleteElements(
      waypoint,
      cell.kind,
      objects.flatMap(({ eId }) => eId ?? []),
    )
    return objects.some(({ kind }) => kind === 'Sign') ? deleteSign(edited) : edited
  })
  canvas.requestRenderAll()
}

export async function onCanvasCut(cell: DrawingBase, canvas: Canvas): Promise<void> {
  // A quick hand has pasted already, or selected something else, by the time that the clipboard has them.
  const objects = canvas.getActiveObjects()
  if (await onCanvasCopy(cell, canvas)) deleteSelectedObjects(cell, canvas, objects)
}

/** Selects everything that can be moved; a tulip has no such selection. */
function selectAll(canvas: Canvas): void {
  canvas.discardActiveObject()
  const objects = canvas.selection ? canvas.getObjects().filter((one) => one.selectable && one.eId) : []
  if (objects.length > 1) canvas.setActiveObject(new ActiveSelection(objects, { canvas }))
  else if (objects[0]) canvas.setActiveObject(objects[0])
  canvas.requestRenderAll()
}

/** The step of a key that is being held, which grows with each repeat. */
let heldStep: Command | undefined

/** Moves what is selected; with nothing selected, goes to the roadbook's next or previous entry. */
function nudgeObject(cell: DrawingBase, canvas: Canvas, event: KeyboardEvent): void {
  const direction = ARROWS[event.key]!
  const target = canvas.getActiveObject()
  if (!target) {
    if (direction.y)
      void cell.store.dispatch(direction.y < 0 ? 'selectPreviousWaypoint' : 'selectNextWaypoint')
    return
  }
  if (!canvas.getActiveObjects().some(({ kind }) => kind === 'Icon' || kind === 'Text')) return
  const step = event.shiftKey ? 10 : 1
  target.set({ left: target.left + direction.x * step, top: target.top + direction.y * step })
  target.setCoords()
  canvas.requestRenderAll()
  const { commandHistory } = cell.store.state.roadbook
  heldStep = commandHistory.amend(event.repeat ? heldStep : undefined, () =>
    canvasObjModified(cell, canvas, { mayLeave: false }),
  )
}
