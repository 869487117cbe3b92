import type { Command } from './command'
import { deletionCommand } from './deletion'

/** Deletes the waypoints that the map's box has selected. */
export function deleteBboxSelectionCommand(indices: readonly number[]): Command {
  const deletion = deletionCommand(
    new Set(indices),
    ({ selectedWptId, selectedWptUuid, multiSelectEnd }) => ({
      selectedWptId,
      selectedWptUuid,
      multiSelectEnd,
      boundingBoxSelection: [...indices],
    }),
  )
  return {
    ...deletion,
    execute(state, view) {
      if (deletion.execute(state, view) === false) return false
      state.boundingBoxSelection = []
    },
  }
}
