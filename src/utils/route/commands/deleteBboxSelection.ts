import type { Command } from './command'
import { deletionCommand } from './deletion'

/** Deletes the waypoints that the map's box has selected. */
export function deleteBboxSelectionCommand(indices: readonly number[]): Command {
  const positions = new Set(indices)
  return deletionCommand((position) => positions.has(position))
}
