import type { Command } from '@/utils/route/commands/command'
import type { CommandHistory } from '@/utils/route/commands/commandHistory'

/** Letters that are typed without a longer pause are one step of undo. */
const TYPING_PAUSE_MS = 2000

/** Runs the edits of one field that stores every letter at once. */
export function typedSteps(history: () => CommandHistory): (edit: () => void) => void {
  let last: { step?: Command; time: number } | undefined
  return (edit) => {
    const time = performance.now()
    const goesOn = last && time - last.time < TYPING_PAUSE_MS
    last = { step: history().amend(goesOn ? last?.step : undefined, edit), time }
  }
}
