import type { Command } from './command'
import { deletionCommand } from './deletion'

/** Deletes the waypoints that the map's box has selected. */
export const deleteBboxSelectionCommand = (indices: readonly number[]): Command =>
  deletionCommand(new Set(indices))
