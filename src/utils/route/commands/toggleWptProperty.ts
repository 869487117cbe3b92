import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

type WaypointFlag = 'showHeading' | 'showCoordinates' | 'showDistanceTickMark'

/** Flips a waypoint's own flag; one without a value counts as off. */
export function toggleWptPropertyCommand(index: number, property: WaypointFlag): Command {
  return editWaypointCommand(index, (waypoint) => ({ [property]: !waypoint[property] }))
}

/** Flips what a row shows: a waypoint without a flag of its own follows the roadbook's. */
export function toggleWptPropertyWithFlag(index: number, property: WaypointFlag, flag: boolean): Command {
  return editWaypointCommand(index, (waypoint) => ({ [property]: !(waypoint[property] ?? flag) }))
}
