import { Textbox, type Canvas, type TPointerEvent } from 'fabric'
import { emitter } from '@/emitter'
import type { Point, TextElement } from '@/model/elements'
import { addElements } from '@/utils/drawing/edits/elements'
import { ORGANIZER_TEXT } from '@/utils/drawing/edits/organizerNotes'
import type { DrawingBase } from '../DrawingBase'
import { OpenText, PLACEHOLDER } from './openText'
import { rearrange } from './rearrange'

const MAX_TEXT = { maxWidth: 180, maxHeight: 100 }
/** What a text placed by hand leaves of the notes' width. */
const NOTE_INSET = 56

/** Typing into the texts of a drawing; the result ends it. */
export function bindTyping(cell: DrawingBase, canvas: Canvas): () => void {
  let open: OpenText | undefined
  canvas.on('text:editing:entered', ({ target }) => {
    const { placed } = cell
    cell.placed = undefined
    const step = placed?.eId === target.eId ? placed?.step : undefined
    if (target instanceof Textbox) open = new OpenText(cell, target, step)
  })
  canvas.on('text:changed', () => open?.change())
  canvas.on('text:editing:exited', () => {
    // A press that has selected letters must not go on as one that moves the text.
    canvas._currentTransform = null
    open?.leave()
    open = undefined
  })
  const release = emitter.on('store-typing', (isWindowLeft) => {
    if (!isWindowLeft || open?.saysSomething) open?.storeNow({ isLast: true })
  })
  bindTextTool(cell, canvas)
  return () => {
    open?.storeNow({ isLast: true })
    release()
  }
}

/** With the text tool, a click on the empty paper places a text. */
function bindTextTool(cell: DrawingBase, canvas: Canvas): void {
  let endsTyping = false
  canvas.on('mouse:down:before', () => {
    endsTyping = canvas.getActiveObjects().some((object) => 'isEditing' in object && object.isEditing)
  })
  canvas.on('mouse:up', ({ e, target, isClick }) => {
    if (cell.store.state.view.activeTool.name !== 'text' || target || !isClick || endsTyping) return
    dropText(cell, canvas, pointIn(canvas, e))
  })
}

export function pointIn(canvas: Canvas, event: TPointerEvent): Point {
  const { x, y } = canvas.getScenePoint(event)
  return { x, y }
}

/** Places a text that opens for typing. */
export function dropText(cell: DrawingBase, canvas: Canvas, at: Point): void {
  canvas.discardActiveObject()
  const { scene } = cell
  if (!scene) return
  const { width, height } = scene.size
  const inNotes = cell.kind === 'notes'
  const assisted = cell.isAssisted
  const isFirst = !scene.elements.some(({ type }) => type === 'Text')
  const text: TextElement = {
    eId: crypto.randomUUID(),
    type: 'Text',
    text: PLACEHOLDER,
    width: inNotes ? width - NOTE_INSET : '22',
    ...MAX_TEXT,
    // The layout assistant gives a place to one note alone.
    ...(assisted && isFirst ? { x: width / 2, y: height / 2 } : at),
    ...(assisted && !isFirst && { x: width / 2 }),
    ...(cell.kind === 'organizerNotes' && ORGANIZER_TEXT),
    new: true,
  }
  cell.textToOpen = text.eId
  const step = cell.edit((waypoint) => rearrange(cell, addElements(waypoint, cell.kind, text), text.eId))
  cell.placed = { eId: text.eId, step }
}
