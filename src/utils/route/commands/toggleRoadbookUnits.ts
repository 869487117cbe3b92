import type { Units } from '@/model/types'
import { speedIn, withSpeeds, type ConvertSpeed } from '../authorSpeeds'
import type { Command, OpenRoadbook } from './command'
import { editSettingCommand } from './editSetting'

function convertSpeeds({ roadbook }: OpenRoadbook, convert: ConvertSpeed): void {
  const { waypoints, stageSpeed } = roadbook
  if (stageSpeed) roadbook.stageSpeed = convert(stageSpeed)
  waypoints.forEach((waypoint, index) => {
    const converted = withSpeeds(waypoint, convert)
    if (converted !== waypoint) waypoints[index] = converted
  })
}

/** The author's average speeds are kept in the roadbook's unit, and stay as fast as they are. */
export function toggleRoadbookUnitsCommand(units: Units = 'metric'): Command {
  const toggle = editSettingCommand('units', () => units)
  /** Exactly as they were, by what they have become. Speeds are typed without a step of their own. */
  const before = new Map<number, number>()
  return {
    execute(state, view) {
      if (toggle.execute(state, view) === false) return false
      const convert = speedIn(units)
      convertSpeeds(state, (speed) => {
        const converted = convert(speed)
        before.set(converted, speed)
        return converted
      })
    },
    undo(state, view) {
      toggle.undo(state, view)
      const convert = speedIn(state.roadbook.settings.units)
      convertSpeeds(state, (speed) => before.get(speed) ?? convert(speed))
    },
  }
}
