import type { ReviewStatus } from '@/model/elements'
import type { Waypoint } from '@/model/types'

const STATUSES: readonly unknown[] = ['auto', 'approved', 'edited'] satisfies ReviewStatus[]

/** True for a tulip with a road drafted from road data. */
export function hasDraftedRoads({ tulip }: Pick<Waypoint, 'tulip'>): boolean {
  return tulip.elements.some((element) => element.type === 'Road' && element.t_auto)
}

/** Where a tulip's review stands; undefined for one that nobody drafted. */
export function reviewStatus(waypoint: Pick<Waypoint, 'tulip'>): ReviewStatus | undefined {
  const status = waypoint.tulip.t_reviewStatus
  if (STATUSES.includes(status)) return status
  return hasDraftedRoads(waypoint) ? 'auto' : undefined
}

/** The next tulip to review after this one, going on at the start; null when none is left. */
export function nextReviewableUuid(waypoints: readonly Waypoint[], afterUuid: string): string | null {
  const from = waypoints.findIndex(({ t_uuid }) => t_uuid === afterUuid) + 1
  for (let step = 0; step < waypoints.length; step++) {
    const waypoint = waypoints[(from + step) % waypoints.length]!
    if (waypoint.t_uuid !== afterUuid && reviewStatus(waypoint) === 'auto') return waypoint.t_uuid
  }
  return null
}
