import type { Textbox } from 'fabric'
import type { Waypoint } from '@/model/types'
import { storeWhileTyped } from '@/typing/typedWords'
import { elementOf } from '@/utils/drawing/edits/elements'
import { changeSign } from '@/utils/drawing/edits/sign'
import { writeText } from '@/utils/drawing/edits/writeText'
import { notesPlaces } from '@/utils/drawing/notesLayout/notesPlaces'
import { textBox } from '@/utils/drawing/textBox'
import type { Command } from '@/utils/route/commands/command'
import type { DrawingBase } from '../DrawingBase'
import { scaleTextToFit } from '../render/surroundings'
import { growText, hugsText, type Shape } from './growText'
import { rearrange } from './rearrange'
import { absoluteTransform } from './transforming'

/** A text goes into the roadbook while it is typed, for the copy that outlives the program. */
const STORE_EVERY_MS = 3000

export const PLACEHOLDER = 'Text'

/** A text of a cell from when its author begins to type until he leaves it. */
export class OpenText {
  /** As the roadbook has it. */
  private stored: string
  /** As it was before `step`. */
  private unedited: string
  private shape: Shape
  /** A note grows downwards from here. */
  private readonly top: number
  private nextStore: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly cell: DrawingBase,
    private readonly box: Textbox,
    /** The one step of all that is typed, however often it is stored; a text that was just placed begins with one. */
    private step?: Command,
    private readonly isNew = step !== undefined,
  ) {
    this.stored = this.unedited = box.text
    this.top = box.getCenterPoint().y - box.getScaledHeight() / 2
    this.shape = { hugs: box.kind === 'Text' && hugsText(box), height: box.getScaledHeight() }
  }

  /** Keeps the text in shape after a letter, and the notes around it. */
  change(): void {
    const { box, cell } = this
    this.fit()
    this.shape.height = box.getScaledHeight()
    cell.canvas?.requestRenderAll()
    if (this.isTakenBack) return this.storeNow()
    this.nextStore ??= setTimeout(() => this.saysSomething && this.storeNow(), STORE_EVERY_MS)
  }

  /** A text that is being written anew must not go while it is empty. */
  get saysSomething(): boolean {
    return this.box.text.trim() !== ''
  }

  /**
   * Stores what was typed so far, and leaves it to be taken back word by word. Before a command it may be the last
   * time: the notes are tidied then, since later that would be a step of its own.
   */
  storeNow({ isLast = false } = {}): void {
    clearTimeout(this.nextStore)
    this.nextStore = undefined
    const { hiddenTextarea: field } = this.box
    const { commandHistory } = this.cell.store.state.roadbook
    if (field) storeWhileTyped(field, commandHistory, () => this.store({ isLast }))
  }

  leave(): void {
    clearTimeout(this.nextStore)
    const { box, cell, isNew } = this
    const says = box.text.trim()
    // Placed and left again: the word "Text" must not stay on the paper.
    if (isNew && this.isLastStep && (!says || says === PLACEHOLDER))
      cell.store.commit('takeBackEdit', this.step)
    else this.store({ isLast: true })
    if (box.eId) cell.redraw([box.eId])
  }

  /** Stored before, and now again as it was. */
  private get isTakenBack(): boolean {
    const { text } = this.box
    return text === this.unedited && text !== this.stored && !this.isNew && this.isLastStep
  }

  private get isLastStep(): boolean {
    return this.cell.store.state.roadbook.commandHistory.isLast(this.step)
  }

  private store({ isLast = false } = {}): void {
    const { box, cell } = this
    const { commandHistory } = cell.store.state.roadbook
    // Even then the notes are tidied once more when their author has done.
    if (box.text === this.stored && !(isLast && this.isLastStep)) return
    if (this.isTakenBack) {
      cell.store.commit('takeBackEdit', this.step)
      this.step = undefined
    } else {
      if (!this.isLastStep) this.unedited = this.stored
      // Placing a text and typing it is one step: an undo must not leave the word "Text" on the paper.
      this.step = commandHistory.amend(this.step, () => cell.edit((waypoint) => this.typed(waypoint, isLast)))
    }
    this.stored = box.text
  }

  /** The waypoint with what was typed so far. An undo that takes the text away ends the typing as well. */
  private typed(waypoint: Waypoint, isLast = false): Waypoint {
    const { box, cell } = this
    const { text, kind, eId = '' } = box
    if (kind === 'Sign') return changeSign(waypoint, () => ({ text }))
    if (!elementOf(waypoint, cell.kind, eId)) return waypoint
    // In the notes a text has its place by the layout, and none of its own from where it is shown.
    const at = cell.kind === 'notes' ? {} : absoluteTransform(box)
    return rearrange(cell, writeText(waypoint, cell.kind, eId, { ...at, text }), eId, !isLast, this.top)
  }

  private fit(): void {
    const { box, cell, shape } = this
    const { scene, waypoint } = cell
    const element = waypoint && elementOf(waypoint, cell.kind, box.eId ?? '')
    if (!scene || !waypoint) return
    const { sign } = waypoint.notes
    const place = box.kind === 'Sign' && notesPlaces(scene).sign
    if (sign && place) return scaleTextToFit(box, sign, place)
    if (element?.type !== 'Text') return
    if (cell.kind !== 'notes') return growText(box, element, scene, shape)
    if (!box.text.trim()) return
    const typed = this.typed(waypoint)
    const shown = cell.preview(typed)
    const written = elementOf(typed, 'notes', element.eId)
    if (!shown || written?.type !== 'Text') return
    const { x, y, width, fontSize, lineHeight, scaleX, scaleY, splitByGrapheme } = textBox(written, shown)
    box.set({ left: x, top: y, width, fontSize, lineHeight, scaleX, scaleY, splitByGrapheme })
    box.initDimensions()
    box.setCoords()
  }
}
