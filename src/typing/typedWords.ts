import { nextTick } from 'vue'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { cmdOrCtrl, isTextField, keyOf } from '@/utils/keyTarget'
import type { CommandHistory } from '@/utils/route/commands/commandHistory'
import { FieldHistory, type Typed } from './fieldHistory'
import { DRAWN_TEXT, focusedField } from './textField'

/** Fields whose typing is itself a step in the roadbook's history. */
const HAS_NO_WORDS = '[data-undo="roadbook"]'

type TextField = HTMLInputElement | HTMLTextAreaElement

const histories = new WeakMap<TextField, FieldHistory>()

/** What a field held when the focus came, or when it last told of a change. */
const told = new WeakMap<TextField, string>()
/** Fields in which a step has shown another text: the browser tells only of what was typed. */
const steppedIn = new WeakSet<TextField>()

/** Its parts are typed one by one, and each gives another date at once. */
const isDate = ({ type }: TextField) => type === 'date'

const typedField = (event: Event): TextField | undefined => {
  const [target] = event.composedPath()
  return isTextField(target) && !target.matches(HAS_NO_WORDS) ? target : undefined
}

/** Looks at a field before something is typed in it. */
function begin(field: TextField): void {
  const now = { text: field.value, caret: field.selectionStart }
  const history = histories.get(field)
  if (history) history.begin(now)
  else histories.set(field, new FieldHistory(now, isDate(field)))
}

function show(field: TextField, typed: Typed): void {
  const { text, caret } = typed
  histories.get(field)?.goTo(typed)
  field.value = text
  if (caret !== null) field.setSelectionRange(caret, caret)
  field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  if (isDate(field)) tellChange(field)
  else steppedIn.add(field)
}

/** Many fields store their text only then. */
const tellChange = (field: TextField) => field.dispatchEvent(new Event('change', { bubbles: true }))

function nextWord(field: TextField | undefined, command: 'undo' | 'redo', { lastStep }: CommandHistory) {
  return field && histories.get(field)?.next(command, field.value, lastStep)
}

export const canUndoInField = (command: 'undo' | 'redo', history: CommandHistory): boolean =>
  nextWord(focusedField(), command, history) !== undefined

/** Takes back the last word typed in a field, or types it again. False where it is the roadbook's turn. */
export function undoInField(
  command: 'undo' | 'redo',
  history: CommandHistory,
  field = focusedField(),
): boolean {
  const typed = nextWord(field, command, history)
  if (typed) show(field!, typed)
  return typed !== undefined
}

/** Stores what is being typed, and leaves it to be taken back word by word. */
export function storeWhileTyped(field: TextField, history: CommandHistory, store: () => void): void {
  const { lastStep } = history
  store()
  if (history.lastStep !== lastStep) histories.get(field)?.follow(lastStep, history.lastStep)
}

/**
 * A drawn text closes before an undo goes back further than its own words. They become a step all the same, so that
 * they can be redone.
 */
export function leaveDrawnText(): void {
  const field = focusedField()
  if (!field?.matches(DRAWN_TEXT)) return
  begin(field)
  const typed = histories.get(field)!.takenBack
  if (!typed) return
  if (typed.text !== field.value) show(field, typed)
  emitter.emit('deselect-all')
}

/**
 * Keeps what is typed in each field. The browser has one history for all of them, and an undo would change a field
 * that the user has left long ago.
 */
export function keepTypedWords(store: ProgramStore): void {
  const { roadbook } = store.state
  const listen = <K extends keyof DocumentEventMap>(type: K, act: (event: DocumentEventMap[K]) => void) =>
    document.addEventListener(type, act, true)

  const look = (event: Event) => {
    const field = typedField(event)
    if (field) begin(field)
  }
  const add = (event: Event) => {
    const field = typedField(event)
    const read = async () => {
      await nextTick()
      const { value: text, selectionStart: caret } = field!
      histories.get(field!)?.add({ text, caret, after: roadbook.commandHistory.lastStep })
    }
    // Behind the field's own listeners, since some write what was typed in their own way.
    field?.addEventListener(event.type, () => void read(), { once: true })
  }
  const note = ({ target }: Event) => isTextField(target) && told.set(target, target.value)
  listen('focusin', note)
  listen('change', note)
  listen('blur', ({ target }) => {
    if (isTextField(target) && steppedIn.delete(target) && told.get(target) !== target.value)
      tellChange(target)
  })
  listen('focusin', look)
  listen('focusout', (event) => histories.get(event.target as TextField)?.endWord())
  listen('compositionstart', look)
  listen('beforeinput', (event) => {
    if (!event.inputType.startsWith('history')) return event.isComposing ? undefined : look(event)
    event.preventDefault()
    undoInField(event.inputType === 'historyUndo' ? 'undo' : 'redo', roadbook.commandHistory)
  })
  listen('input', (event) => (event as InputEvent).isComposing || add(event))
  listen('compositionend', add)
  // At once, since the next letter may follow; and in dialogs, where the menu has no keys.
  listen('keydown', (event) => {
    const letter = keyOf(event)
    const field = cmdOrCtrl(event) && /^[yz]$/.test(letter) && typedField(event)
    const command = letter === 'y' || event.shiftKey ? 'redo' : 'undo'
    if (!field || !undoInField(command, roadbook.commandHistory, field)) return
    event.preventDefault()
    event.stopPropagation()
  })
}
