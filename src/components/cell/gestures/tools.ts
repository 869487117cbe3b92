/*
 * Carries the store's active tool and brush options over to the canvas, and turns each finished
 * pencil stroke into a line element of the drawing. A watcher sets cursor, drawing mode and brush;
 * a finished stroke reads its colours and width from the same options when it is stored.
 */
import { PencilBrush, type Canvas, type Path } from 'fabric'
import { watch } from 'vue'
import type { LineElement, PathStep } from '@/model/elements'
import type { ViewState } from '@/stores/view/types'
import { elementsOf, withElements } from '@/utils/drawing/edits/elements'
import type { DrawingBase } from '../DrawingBase'

/** The chosen tool: its cursor, and the pencil's strokes. */
export function bindTools(cell: DrawingBase, canvas: Canvas): () => void {
  const { view } = cell.store.state
  canvas.on('path:created', ({ path }) => onPathCreated(cell, canvas, path as Path))
  // Spreading the options reads each of them, so a change to one alone also builds a new brush;
  // `immediate` applies the current tool at once.
  return watch(
    () => [view.activeTool, { ...view.brushOptions.options }],
    () => onToolChange(canvas, view),
    { immediate: true },
  )
}

function onToolChange(canvas: Canvas, { activeTool, brushOptions }: ViewState): void {
  canvas.defaultCursor = activeTool.name === 'text' ? 'text' : 'default'
  canvas.isDrawingMode = activeTool.name === 'pencil'
  if (!canvas.isDrawingMode) return
  const { smoothness, outlineColor, outlineThickness } = brushOptions.options
  const brush = new PencilBrush(canvas)
  brush.decimate = smoothness
  brush.color = outlineColor
  brush.width = outlineThickness
  canvas.freeDrawingBrush = brush
}

/** Stores a stroke of the pencil in place of the library's own object. */
function onPathCreated(cell: DrawingBase, canvas: Canvas, path: Path): void {
  canvas.remove(path)
  canvas.discardActiveObject()
  const { fill, fillColor, outlineColor, outlineThickness } = cell.store.state.view.brushOptions.options
  const { x, y } = path.pathOffset
  const line: LineElement = {
    type: 'Line',
    eId: crypto.randomUUID(),
    path: path.path as PathStep[],
    pathOffset: { x, y },
    left: x,
    top: y,
    fill: fill ? fillColor : 'transparent',
    stroke: outlineColor,
    strokeWidth: outlineThickness,
    strokeLineCap: 'round',
  }
  cell.edit((waypoint) => {
    const elements = elementsOf(waypoint, cell.kind)
    const road = elements.findIndex(({ type }) => type === 'Road' || type === 'Track')
    // In a tulip the ground lies under the roads.
    const index = cell.kind === 'tulip' && road >= 0 ? road : elements.length
    // With a line, the track and an icon in that order, `road` is 1, so a new stroke lands over
    // the older line and under the track. Without a road it goes to the end, on top.
    return withElements(waypoint, cell.kind, elements.toSpliced(index, 0, line))
  })
}
