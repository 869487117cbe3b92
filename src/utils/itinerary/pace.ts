import { KM_PER_MILE } from '@/constants'
import type { Route, Units, Waypoint } from '@/model/types'
import { closesStage, opensStage, opensZone } from '../controls/actions'
import { getEventType } from './eventType'
import { legDistanceOf } from './legs'
import { getWaypointActions } from '../controls/waypointActions'

/** In km/h, for a roadbook that states no time at all. */
const ASSUMED_PACE = 60

/** The same in the roadbook's unit: crews are due as early in miles as in kilometres. */
const assumedPace = (units?: Units) => (units === 'statute' ? ASSUMED_PACE / KM_PER_MILE : ASSUMED_PACE)

/** The pace at which road sections without a time of their own are timed. */
export interface EffectivePace {
  /** In the roadbook's unit per hour. */
  speed: number
  source: 'derived' | 'assumed'
}

/**
 * The pace that the times allowed for a road rally's liaisons come down to, or null. Holds say nothing
 * about it; a section that starts with a stage is timed, and measured, from there.
 */
export function derivedPaceFor(waypoints: readonly Waypoint[]): number | null {
  let distance = 0
  let minutes = 0
  let run = 0
  let inStage = false
  for (const waypoint of waypoints) {
    if (waypoint.show === false) continue
    run += legDistanceOf(waypoint)
    const actions = getWaypointActions(waypoint)
    const stated = waypoint.t_sectionTimeAllowed ?? 0
    if (stated > 0 && run > 0 && !inStage && !opensZone(actions)) {
      distance += run
      minutes += stated
      run = 0
    }
    // A section may end at the very control where the next one starts.
    if (waypoint.sectionHeader) run = 0
    inStage = opensStage(actions) || (inStage && !closesStage(actions))
  }
  return distance > 0 && minutes > 0 ? distance / (minutes / 60) : null
}

export function effectivePaceFor(waypoints: readonly Waypoint[], units?: Units): EffectivePace {
  const derived = derivedPaceFor(waypoints)
  return derived === null
    ? { speed: assumedPace(units), source: 'assumed' }
    : { speed: derived, source: 'derived' }
}

/** The pace of every leg that nothing else times: cross-country authors set their speeds themselves. */
export function fallbackPace({
  current_style,
  waypoints,
  settings,
}: Pick<Route, 'current_style' | 'waypoints' | 'settings'>): number {
  return getEventType(current_style) === 'CrossCountry'
    ? assumedPace(settings.units)
    : effectivePaceFor(waypoints, settings.units).speed
}
