import { Textbox, type Canvas, type TPointerEvent } from 'fabric'
import type { Point, TextElement } from '../../../model/elements'
import type { Waypoint } from '../../../model/types'
import { noteFontSize, noteIcons, sizesItself } from '../../../utils/cellTexts/textBox'
import { arrangeNotes } from '../../../utils/drawingEdits/arrangeNotes'
import { addElements, elementOf } from '../../../utils/drawingEdits/elements'
import { writeText } from '../../../utils/drawingEdits/writeText'
import { middleOf, yUnderIcons } from '../../../utils/notesLayout/arrange'
import type { DrawingCell } from '../DrawingCell'
import { fitSignText } from '../paint/surroundings'
import { placementOf } from './transforming'

const MAX_TEXT = { maxWidth: 180, maxHeight: 100 }
/** What a text placed by hand leaves of the notes' width. */
const NOTE_INSET = 56

/** Typing into the texts of a drawing. */
export function bindTyping(cell: DrawingCell, canvas: Canvas): void {
  let before = ''

  canvas.on('text:editing:entered', ({ target }) => (before = target.text))
  canvas.on('text:changed', ({ target }) => {
    if (!(target instanceof Textbox)) return
    if (target.kind === 'Sign') fitSignText(target)
    else fitTyped(cell, target)
    canvas.requestRenderAll()
  })
  canvas.on('text:editing:exited', ({ target }) => {
    if (!(target instanceof Textbox) || target.text === before) return
    if (target.kind === 'Sign') {
      const { text } = target
      cell.edit((waypoint) =>
        waypoint.notes.sign
          ? { ...waypoint, notes: { ...waypoint.notes, sign: { ...waypoint.notes.sign, text } } }
          : waypoint,
      )
      return
    }
    const typed = { ...placementOf(target), text: target.text, fontSize: target.fontSize }
    cell.edit((waypoint) => arranged(cell, writeText(waypoint, cell.kind, target.eId ?? '', typed)))
  })
  canvas.on('mouse:up', ({ e, target, isClick }) => {
    if (cell.store.state.view.activeTool.name !== 'text' || target || !isClick) return
    insertText(cell, canvas, pointIn(canvas, e))
  })
}

/** The notes as the layout assistant wants them, while it is on. */
export function arranged(cell: DrawingCell, waypoint: Waypoint): Waypoint {
  const { view, roadbook } = cell.store.state
  if (cell.kind !== 'notes' || !view.layoutAssistant) return waypoint
  const { current_style: format, settings } = roadbook.roadbook
  return arrangeNotes(waypoint, format, settings)
}

export function pointIn(canvas: Canvas, event: TPointerEvent): Point {
  const { x, y } = canvas.getScenePoint(event)
  return { x, y }
}

/** Places a text that opens for typing. */
export function insertText(cell: DrawingCell, canvas: Canvas, at: Point): void {
  canvas.discardActiveObject()
  const { scene } = cell
  if (!scene) return
  const { width, height } = scene.size
  const inNotes = cell.kind === 'notes'
  const centred = inNotes && cell.store.state.view.layoutAssistant
  const text: TextElement = {
    eId: crypto.randomUUID(),
    type: 'Text',
    text: 'Text',
    width: inNotes ? width - NOTE_INSET : '22',
    ...MAX_TEXT,
    ...(centred ? { x: width / 2, y: height / 2 } : at),
    new: true,
  }
  cell.textToOpen = text.eId
  cell.edit((waypoint) => arranged(cell, addElements(waypoint, cell.kind, text)))
}

/** Keeps a text in shape at every keystroke. */
function fitTyped(cell: DrawingCell, box: Textbox): void {
  const { scene } = cell
  const element = scene && elementOf(scene.waypoint, cell.kind, box.eId ?? '')
  if (!scene || element?.type !== 'Text') return
  if (sizesItself(element, scene)) {
    const fontSize = noteFontSize(box.text, Number(element.width) || 180, scene)
    if (fontSize !== box.fontSize) box.set({ fontSize })
    box.initDimensions()
    const icons = noteIcons(scene.elements)
    if (!icons.length) box.set({ top: middleOf(scene.format) })
    else if (scene.format !== 'road_rally') box.set({ top: yUnderIcons(icons, box.getScaledHeight()) })
  }
  const { maxWidth, maxHeight } = element
  if (maxWidth && box.width > maxWidth)
    box.set({ fontSize: (box.fontSize * maxWidth) / (box.width + 1), width: maxWidth })
  box.initDimensions()
  if (maxHeight && box.height > maxHeight) {
    box.set({ fontSize: (box.fontSize * maxHeight) / (box.height + 1) })
    box.initDimensions()
  }
  box.setCoords()
}
