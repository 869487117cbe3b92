import type { Waypoint } from '@/model/types'

type Legs = Pick<Waypoint, 'show' | 't_partialDistance' | 't_deltaDistance' | 'sectionHeader'>

/**
 * The distance driven to reach a waypoint. The printed one restarts at a section header, where only the raw
 * leg tells it. A track point has none, whatever it still carries: the next entry's leg leads past it.
 */
export function legDistanceOf({ show, t_partialDistance, t_deltaDistance, sectionHeader }: Legs): number {
  if (show === false) return 0
  if (t_partialDistance && t_partialDistance > 0) return t_partialDistance
  return (sectionHeader && t_deltaDistance) || 0
}
