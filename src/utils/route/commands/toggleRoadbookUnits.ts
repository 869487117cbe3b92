/*
 * Joins two edits into one step: the first sets the unit, the second converts the stage speed and
 * the speeds in the waypoints to it.
 */
import type { Route, Units } from '@/model/types'
import { speedIn, withSpeeds, type ConvertSpeed } from '../authorSpeeds'
import type { Command } from './command'
import { editRouteCommand } from './editRoute'
import { editSettingCommand } from './editSetting'

function convertSpeeds(route: Route, convert: ConvertSpeed): void {
  const { waypoints, stageSpeed } = route
  // A stage speed that is missing or 0 is left as it is.
  if (stageSpeed) route.stageSpeed = convert(stageSpeed)
  waypoints.forEach((waypoint, index) => {
    const converted = withSpeeds(waypoint, convert)
    // An unchanged waypoint comes back as the same object, so only converted records are replaced.
    if (converted !== waypoint) waypoints[index] = converted
  })
}

/** The author's average speeds are kept in the roadbook's unit, and stay as fast as they are. */
export function toggleRoadbookUnitsCommand(units: Units = 'metric'): Command {
  const toggle = editSettingCommand('units', () => units)
  const speeds = editRouteCommand((route) => convertSpeeds(route, speedIn(units)))
  return {
    execute(state, view) {
      // A refused unit change ends the step here, or speeds would be converted although the unit
      // stayed the same.
      if (toggle.execute(state, view) === false) return false
      speeds.execute(state, view)
    },
    undo(state, view) {
      toggle.undo(state, view)
      speeds.undo(state, view)
    },
  }
}
