import { TICK_ANGLE_INCREMENT } from '@/constants'
import type { Command } from './command'
import { editWaypointCommand } from './editWaypoints'

const DEFAULT_ANGLE = 135

/** The next place of the distance tick: never 180, where the track comes in, and 360 in place of 0. */
export function nextTickAngle(angle: number | undefined): number {
  const next = ((angle || DEFAULT_ANGLE) + TICK_ANGLE_INCREMENT) % 360
  return (next === 180 ? next + TICK_ANGLE_INCREMENT : next) || 360
}

export function rotateWaypointTickCommand(index: number): Command {
  return editWaypointCommand(index, ({ distanceTickMarkAngle }) => ({
    distanceTickMarkAngle: nextTickAngle(distanceTickMarkAngle),
  }))
}
