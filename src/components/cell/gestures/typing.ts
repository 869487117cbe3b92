import { Textbox, type Canvas, type TPointerEvent } from 'fabric'
import { emitter } from '@/emitter'
import type { Point, TextElement } from '@/model/elements'
import { storeWhileTyped } from '@/page/undo/typedWords'
import type { Command } from '@/utils/route/commands/command'
import { notesPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
import { addElements, elementOf } from '@/utils/drawing/edits/elements'
import { ORGANIZER_TEXT } from '@/utils/drawing/edits/organizerNotes'
import { changeSign } from '@/utils/drawing/edits/sign'
import { writeText } from '@/utils/drawing/edits/writeText'
import type { DrawingBase } from '../DrawingBase'
import { scaleTextToFit } from '../render/surroundings'
import { absoluteTransform } from './transforming'
import { rearrange } from './rearrange'
import { fitTyped, hugsText } from './typedText'

const MAX_TEXT = { maxWidth: 180, maxHeight: 100 }
/** What a text placed by hand leaves of the notes' width. */
const NOTE_INSET = 56

const PLACEHOLDER = 'Text'

/** A text goes into the roadbook while it is typed, for the copy that outlives the program. */
const STORE_EVERY_MS = 3000

/** The text placed last, until it has been typed. */
let fresh: { eId: string; step?: Command } | undefined

/** Typing into the texts of a drawing; the result ends it. */
export function bindTyping(cell: DrawingBase, canvas: Canvas): () => void {
  let before = ''
  /** The text before `step`. */
  let unedited = ''
  /** The text is in the roadbook already, but the canvas still shows it as typed. */
  let isStored = false
  /** The one step of all that is typed, however often it is stored. */
  let step: Command | undefined
  let nextStore: ReturnType<typeof setTimeout> | undefined
  /** The text box is as wide as its text, and stays so. */
  let hugs = false
  let height = 0
  canvas.on('text:editing:entered', ({ target }) => {
    before = unedited = target.text
    step = fresh?.eId === target.eId ? fresh?.step : undefined
    height = target.getScaledHeight()
    hugs = target instanceof Textbox && target.kind === 'Text' && hugsText(target)
  })
  canvas.on('text:changed', ({ target }) => {
    if (!(target instanceof Textbox)) return
    const { scene } = cell
    const sign = target.kind === 'Sign' && scene?.waypoint.notes.sign
    const place = sign && notesPlaces(scene).sign
    if (place) scaleTextToFit(target, sign, place)
    else fitTyped(cell, target, { hugs, height })
    height = target.getScaledHeight()
    canvas.requestRenderAll()
    if (isTakenBack(target)) return storeTyping()
    nextStore ??= setTimeout(() => {
      nextStore = undefined
      // A text that is being written anew must not go while it is empty.
      if (target.text.trim()) storeTyping()
    }, STORE_EVERY_MS)
  })
  const { roadbook } = cell.store.state
  /** Stored before, and now again as it was. */
  const isTakenBack = ({ text, eId }: Textbox) =>
    text === unedited && text !== before && fresh?.eId !== eId && step === roadbook.commandHistory.lastStep
  const store = (target: Textbox) => {
    if (target.text === before) return
    if (isTakenBack(target)) cell.store.commit('takeBackEdit', step)
    else {
      if (step !== roadbook.commandHistory.lastStep) unedited = before
      step = storeTyped(cell, target, step)
      if (fresh && fresh.eId === target.eId) fresh.step = step
    }
    before = target.text
  }
  canvas.on('text:editing:exited', ({ target }) => {
    // A press that has selected letters must not go on as one that moves the text.
    canvas._currentTransform = null
    if (!(target instanceof Textbox)) return
    if (isStored && target.eId) cell.redraw([target.eId])
    isStored = false
    const placed = fresh?.eId === target.eId ? fresh : undefined
    const says = target.text.trim()
    const isUnwritten = placed?.step === roadbook.commandHistory.lastStep && (!says || says === PLACEHOLDER)
    // Placed and left again: the word "Text" must not stay on the paper.
    if (placed && isUnwritten) cell.store.commit('takeBackEdit', placed.step)
    else store(target)
    if (placed) fresh = undefined
  })
  const storeTyping = () => {
    const target = canvas.getActiveObject()
    if (!(target instanceof Textbox) || !target.isEditing || target.text === before) return
    if (target.hiddenTextarea)
      storeWhileTyped(target.hiddenTextarea, roadbook.commandHistory, () => store(target))
    isStored = true
  }
  const release = emitter.on('store-typing', storeTyping)
  bindTextTool(cell, canvas)
  return () => {
    clearTimeout(nextStore)
    storeTyping()
    release()
  }
}

/** Makes what was typed part of the step; returns it for what is typed next. */
function storeTyped(cell: DrawingBase, target: Textbox, step: Command | undefined): Command | undefined {
  const { kind, eId = '', text } = target
  const element = cell.waypoint && elementOf(cell.waypoint, cell.kind, eId)
  // An undo that takes the text away ends the typing as well.
  if (kind !== 'Sign' && !element) return step
  const typed = { ...absoluteTransform(target), text }
  // What is shown while it is typed is the layout's place for it: its own tells what it is read after.
  if (cell.kind === 'notes' && element)
    Object.assign(typed, { x: element.x ?? typed.x, y: element.y ?? typed.y })
  // Placing a text and typing it is one step: an undo must not leave the word "Text" on the paper.
  return cell.store.state.roadbook.commandHistory.amend(step, () =>
    cell.edit((waypoint) =>
      kind === 'Sign'
        ? changeSign(waypoint, () => ({ text }))
        : rearrange(cell, writeText(waypoint, cell.kind, eId, typed), eId),
    ),
  )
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
  const step = cell.edit((waypoint) => rearrange(cell, addElements(waypoint, cell.kind, text)))
  fresh = { eId: text.eId, step }
}
