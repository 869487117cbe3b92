import { KM_PER_MILE } from '@/constants'
import type { Units, Waypoint } from '@/model/types'

export type ConvertSpeed = (speed: number) => number

/**
 * Brings the speeds of a roadbook in the other unit into this one. Not rounded, so that crews stay due to the
 * minute, but for the dust of a way there and back.
 */
export function speedIn(units: Units): ConvertSpeed {
  const factor = units === 'statute' ? 1 / KM_PER_MILE : KM_PER_MILE
  return (speed) => {
    const exact = speed * factor
    const rounded = Math.round(exact * 10) / 10
    return Math.abs(exact - rounded) < 1e-9 ? rounded : exact
  }
}

/** The waypoint with the average speeds that its author has set converted, or itself where there are none. */
export function withSpeeds(waypoint: Waypoint, convert: ConvertSpeed): Waypoint {
  const { t_stageSpeed, organizerNotesSpeed, safetyData } = waypoint
  const stored = safetyData?.dssCustomSpeed
  if (!t_stageSpeed && !organizerNotesSpeed && !stored) return waypoint
  return {
    ...waypoint,
    ...(t_stageSpeed && { t_stageSpeed: convert(t_stageSpeed) }),
    ...(organizerNotesSpeed && { organizerNotesSpeed: convert(organizerNotesSpeed) }),
    ...(stored && { safetyData: { ...safetyData, dssCustomSpeed: convert(stored) } }),
  }
}
