import type { RouteFlag, Waypoint } from '@/model/types'
import type { Command } from './command'
import { editSettingCommand } from './editSetting'
import { editWaypointsCommand } from './editWaypoints'

/** Settings that a waypoint can have otherwise for itself. */
export const SETTING_TO_WAYPOINT_PROPERTY = {
  showCoordinates: 'showCoordinates',
  showHeadings: 'showHeading',
} as const satisfies Partial<Record<RouteFlag, keyof Waypoint>>

/** Every waypoint follows the roadbook's setting again. */
function clearOverrides(property: 'showCoordinates' | 'showHeading'): Command {
  return editWaypointsCommand((waypoints) =>
    waypoints.flatMap((waypoint, index): [number, Partial<Waypoint>][] =>
      waypoint[property] == null ? [] : [[index, { [property]: undefined }]],
    ),
  )
}

/** Switches a setting of the roadbook on or off, for all waypoints alike. */
export function toggleRoadbookSettingCommand(setting: RouteFlag): Command {
  const toggle = editSettingCommand(setting, (on) => !on)
  if (setting !== 'showCoordinates' && setting !== 'showHeadings') return toggle
  const overrides = clearOverrides(SETTING_TO_WAYPOINT_PROPERTY[setting])
  return {
    execute(state, view) {
      toggle.execute(state, view)
      overrides.execute(state, view)
    },
    undo(state, view) {
      overrides.undo(state, view)
      toggle.undo(state, view)
    },
  }
}
