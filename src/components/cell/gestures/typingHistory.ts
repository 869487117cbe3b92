import { IText, type Canvas } from 'fabric'
import { emitter } from '@/emitter'
import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'

interface Typed {
  text: string
  caret: number
}

const typedIn = (target: IText): Typed => ({ text: target.text, caret: target.selectionStart })

/** Whether a letter has only gone on with the word before it, or has only taken one more away. */
function goesOn(earlier: Typed | undefined, last: Typed, now: Typed): boolean {
  const grown = now.text.length - last.text.length
  if (now.caret !== last.caret + grown) return false
  if (!earlier || Math.abs(grown) !== 1) return false
  // A letter may have taken the place of many that were selected.
  const wasTyped = last.text.length > earlier.text.length || last.caret > earlier.caret
  if (wasTyped !== grown > 0) return false
  const beginsWord = /\s\S$/.test(now.text.slice(0, now.caret))
  return grown < 0 || !beginsWord
}

/** Undo and redo while a text is being typed: word by word, back to what it was when it was opened. */
export function bindTypingHistory(canvas: Canvas): () => void {
  let states: Typed[] = []
  let at = 0
  let isStepping = false

  canvas.on('text:editing:entered', ({ target }) => {
    states = [typedIn(target)]
    at = 0
    // The menu takes these keys only while the roadbook itself has something to take back.
    target.hiddenTextarea?.addEventListener('keydown', (event) => {
      const letter = event.key.toLowerCase()
      if (!cmdOrCtrl(event) || !/^[zy]$/.test(letter)) return
      event.preventDefault()
      event.stopPropagation()
      step(letter === 'y' || event.shiftKey ? 'redo' : 'undo')
    })
  })
  canvas.on('text:changed', ({ target }) => {
    if (isStepping) return
    const now = typedIn(target)
    states.length = at + 1
    if (goesOn(states[at - 1], states[at]!, now)) states[at] = now
    else at = states.push(now) - 1
  })
  const step = (command: 'undo' | 'redo') => {
    const target = canvas.getActiveObject()
    const next = command === 'undo' ? at - 1 : at + 1
    const state = states[next]
    if (!(target instanceof IText) || !target.isEditing || !target.hiddenTextarea || !state) return
    at = next
    isStepping = true
    target.hiddenTextarea.value = state.text
    target.hiddenTextarea.setSelectionRange(state.caret, state.caret)
    target.updateFromTextArea()
    target.fire('changed')
    canvas.fire('text:changed', { target })
    isStepping = false
  }
  return emitter.on('undo-typing', step)
}
