import type { Waypoint } from '@/model/types'

type Legs = Pick<Waypoint, 't_partialDistance' | 't_deltaDistance' | 'sectionHeader'>

/**
 * The distance driven to reach a waypoint. The printed one restarts at a section header, where only the raw
 * leg tells it.
 */
export function legDistanceOf({ t_partialDistance, t_deltaDistance, sectionHeader }: Legs): number {
  if (t_partialDistance && t_partialDistance > 0) return t_partialDistance
  return (sectionHeader && t_deltaDistance) || 0
}
