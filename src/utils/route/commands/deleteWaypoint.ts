import type { Command } from './command'
import { deletionCommand } from './deletion'

/** Deletes a waypoint, or the range from it to the other end of a selection (-1 for none). */
export function deleteWaypointCommand(index: number, selection = -1): Command {
  const other = index < 0 || selection < 0 ? index : selection
  const [from, to] = [Math.min(index, other), Math.max(index, other)]
  const deletion = deletionCommand((position) => from <= position && position <= to)
  return {
    ...deletion,
    undo(state, view) {
      deletion.undo(state, view)
      state.multiSelectEnd = -1
    },
  }
}
