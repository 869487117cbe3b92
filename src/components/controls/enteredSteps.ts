import { onMounted, watch, type Ref } from 'vue'
import { keepDialogSteps } from '@/typing/dialogSteps'
import { focusedField } from '@/typing/textField'
import { copySharing } from '@/utils/data/copySharing'
import { sameData } from '@/utils/data/sameData'
import type { Command } from '@/utils/route/commands/command'

/** Makes what is entered in a dialog steps for an undo: each press, and each field as a whole. */
export function useEnteredSteps<T>(
  element: Readonly<Ref<Element | null>>,
  entered: { get: () => T; show: (state: T) => void; opener?: Command },
) {
  let states = [copySharing(entered.get())]
  let at = 0
  let lastField: Element | undefined

  function add(): void {
    const now = copySharing(entered.get())
    // Shown by a step.
    if (sameData(now, states[at])) return
    const field = focusedField()
    const goesOn = at > 0 && field !== undefined && field === lastField
    states.length = at + (goesOn ? 0 : 1)
    if (!sameData(now, states.at(-1))) states.push(now)
    at = states.length - 1
    lastField = field
  }
  watch(entered.get, add, { deep: true })

  onMounted(() =>
    keepDialogSteps(element.value!, {
      opener: entered.opener,
      next(command) {
        const to = command === 'undo' ? at - 1 : at + 1
        const state = states[to]
        if (state === undefined) return undefined
        return () => {
          at = to
          lastField = undefined
          entered.show(copySharing(state))
          // As by hand: the menu then tells what is next.
          element.value?.dispatchEvent(new Event('input'))
        }
      },
    }),
  )

  return {
    /** Nothing has been entered, or all of it was taken back. */
    isUntouched: () => at === 0,
    /** The dialog shows something new of its own accord. */
    reset() {
      states = [copySharing(entered.get())]
      at = 0
    },
  }
}
