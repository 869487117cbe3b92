import type { Command } from './command'
import { deletionCommand } from './deletion'

/** Deletes a waypoint, or the range from it to the other end of a selection (-1 for none). */
export function deleteWaypointCommand(index: number, selection = -1): Command {
  const other = selection < 0 ? index : selection
  const from = Math.min(index, other)
  const range = new Set(Array.from({ length: Math.abs(index - other) + 1 }, (_, i) => from + i))
  const deletion = deletionCommand(range)
  return {
    ...deletion,
    undo(state, view) {
      deletion.undo(state, view)
      state.multiSelectEnd = -1
    },
  }
}
