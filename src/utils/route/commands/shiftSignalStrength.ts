import { SIGNAL_STRENGTH_MAX } from '@/constants'
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

/** One bar less, and from none (-1) back to the top. */
export function shiftSignalStrengthCommand(index: number): Command {
  return editWaypointCommand(index, ({ signalStrength }) => ({
    signalStrength: signalStrength === -1 ? SIGNAL_STRENGTH_MAX : (signalStrength ?? SIGNAL_STRENGTH_MAX) - 1,
  }))
}
