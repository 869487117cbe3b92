import { KM_PER_MILE } from '@/constants'
import type { Units, Waypoint } from '@/model/types'
import type { Command, OpenRoadbook } from './command'
import { editSettingCommand } from './editSetting'

type Convert = (speed: number) => number

/** Not rounded, so that crews stay due to the minute, but for the dust of a way there and back. */
const speedIn = (units: Units): Convert => {
  const factor = units === 'statute' ? 1 / KM_PER_MILE : KM_PER_MILE
  return (speed) => {
    const exact = speed * factor
    const rounded = Math.round(exact * 10) / 10
    return Math.abs(exact - rounded) < 1e-9 ? rounded : exact
  }
}

function withSpeeds(waypoint: Waypoint, convert: Convert): Waypoint {
  const { t_stageSpeed, t_dssCustomSpeed, safetyData } = waypoint
  const stored = safetyData?.dssCustomSpeed
  if (!t_stageSpeed && !t_dssCustomSpeed && !stored) return waypoint
  return {
    ...waypoint,
    ...(t_stageSpeed && { t_stageSpeed: convert(t_stageSpeed) }),
    ...(t_dssCustomSpeed && { t_dssCustomSpeed: convert(t_dssCustomSpeed) }),
    ...(stored && { safetyData: { ...safetyData, dssCustomSpeed: convert(stored) } }),
  }
}

function convertSpeeds({ roadbook }: OpenRoadbook, convert: Convert): void {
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
