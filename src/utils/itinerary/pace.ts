import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { closesStage, opensStage } from '../controls/actions'
import { legDistanceOf } from './legs'
import { getWaypointActions } from '../controls/waypointActions'

/** In the roadbook's unit per hour, for a roadbook that states no time at all. */
export const ASSUMED_PACE = 60

/** The pace at which road sections without a time of their own are timed. */
export interface EffectivePace {
  speed: number
  source: 'derived' | 'assumed'
}

/**
 * The pace that the times allowed for a road rally's liaisons come down to, or null. Holds, stage times
 * and whatever is driven inside a stage say nothing about it.
 */
export function derivedPaceFor(waypoints: readonly Waypoint[]): number | null {
  let distance = 0
  let minutes = 0
  let run = 0
  let inStage = false
  for (const waypoint of waypoints) {
    if (waypoint.show === false) continue
    if (!inStage) run += legDistanceOf(waypoint)
    if (waypoint.sectionHeader) run = 0
    const actions = getWaypointActions(waypoint)
    if (actions[0] === 'None') continue
    const wasInStage = inStage
    if (opensStage(actions)) inStage = true
    if (closesStage(actions)) inStage = false
    const stated = waypoint.t_sectionTimeAllowed ?? 0
    const holds = actions.includes('OpenNeutralization') || actions.includes('OpenTransfer')
    if (!(stated > 0) || holds || wasInStage || !(run > 0)) continue
    distance += run
    minutes += stated
    run = 0
  }
  return distance > 0 && minutes > 0 ? distance / (minutes / 60) : null
}

export function effectivePaceFor(waypoints: readonly Waypoint[]): EffectivePace {
  const derived = derivedPaceFor(waypoints)
  return derived === null ? { speed: ASSUMED_PACE, source: 'assumed' } : { speed: derived, source: 'derived' }
}

/** The pace of every leg that nothing else times: cross-country authors set their speeds themselves. */
export function fallbackPace(eventType: EventType, waypoints: readonly Waypoint[]): number {
  return eventType === 'CrossCountry' ? ASSUMED_PACE : effectivePaceFor(waypoints).speed
}
