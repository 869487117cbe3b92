import { PencilBrush, type Canvas, type Path } from 'fabric'
import { watch } from 'vue'
import type { LineElement, PathStep } from '../../../model/elements'
import { elementsOf, withElements } from '../../../utils/drawingEdits/elements'
import type { DrawingCell } from '../DrawingCell'

/** The chosen tool: its cursor, and the pencil's strokes. */
export function bindTools(cell: DrawingCell, canvas: Canvas): () => void {
  const { view } = cell.store.state
  const follow = () => {
    const drawing = view.activeTool.name === 'pencil'
    canvas.defaultCursor = view.activeTool.name === 'text' ? 'text' : 'default'
    canvas.isDrawingMode = drawing
    if (!drawing) return
    const { smoothness, outlineColor, outlineThickness } = view.brushOptions.options
    const brush = new PencilBrush(canvas)
    brush.decimate = smoothness
    brush.color = outlineColor
    brush.width = outlineThickness
    canvas.freeDrawingBrush = brush
  }
  const stop = watch(() => [view.activeTool, { ...view.brushOptions.options }], follow, { immediate: true })

  canvas.on('path:created', ({ path }) => {
    canvas.remove(path)
    canvas.discardActiveObject()
    const { fill, fillColor, outlineColor, outlineThickness } = view.brushOptions.options
    const { pathOffset, path: steps } = path as Path
    const { x, y } = pathOffset
    const line: LineElement = {
      type: 'Line',
      eId: crypto.randomUUID(),
      path: steps as PathStep[],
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
      return withElements(waypoint, cell.kind, elements.toSpliced(index, 0, line))
    })
  })
  return stop
}
