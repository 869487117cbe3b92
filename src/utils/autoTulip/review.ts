import type { ReviewStatus } from '@/model/elements'
import type { Waypoint } from '@/model/types'

const STATUSES: readonly unknown[] = ['auto', 'approved', 'edited'] satisfies ReviewStatus[]

type Reviewed = Pick<Waypoint, 'tulip'>

/** True for a tulip with a road drafted from road data. */
export function hasDraftedRoads({ tulip }: Reviewed): boolean {
  return tulip.elements.some((element) => element.type === 'Road' && element.t_auto)
}

/** Where a tulip's review stands; undefined for one that nobody drafted. */
export function reviewStatusOf(waypoint: Reviewed | undefined): ReviewStatus | undefined {
  if (!waypoint) return undefined
  const status = waypoint.tulip.t_reviewStatus
  if (STATUSES.includes(status)) return status
  return hasDraftedRoads(waypoint) ? 'auto' : undefined
}

/** The next tulip to review after this one, going on at the start; null when none is left. */
export function nextReviewableUuid(
  waypoints: readonly (Reviewed & Pick<Waypoint, 't_uuid'>)[],
  afterUuid: string,
): string | null {
  const from = waypoints.findIndex(({ t_uuid }) => t_uuid === afterUuid) + 1
  for (let step = 0; step < waypoints.length; step++) {
    const waypoint = waypoints[(from + step) % waypoints.length]!
    if (waypoint.t_uuid !== afterUuid && reviewStatusOf(waypoint) === 'auto') return waypoint.t_uuid
  }
  return null
}

/** A tulip that its author has seen is never drafted over. */
export function shouldRegenerateTulip(status: ReviewStatus | undefined): boolean {
  return status !== 'approved' && status !== 'edited'
}

export type ReviewAction = 'approve' | 'edit' | 'skip' | 'prev' | 'close'

const KEYS: Partial<Record<string, ReviewAction>> = {
  Enter: 'approve',
  ' ': 'skip',
  ArrowRight: 'skip',
  ArrowLeft: 'prev',
  Escape: 'close',
  a: 'approve',
  A: 'approve',
  e: 'edit',
  E: 'edit',
}

/** What a key does while drafted tulips are reviewed. */
export function keymapAction(key = ''): ReviewAction | null {
  return (Object.hasOwn(KEYS, key) && KEYS[key]) || null
}

/** Adds waypoints to those being drafted, and to all of this run, where each counts once. */
export function markGenerating(
  active: readonly string[],
  seen: readonly string[],
  add: readonly string[],
): { active: string[]; seen: string[]; total: number } {
  const added = add.filter(Boolean)
  const all = new Set([...seen, ...added])
  return { active: [...new Set([...active, ...added])], seen: [...all], total: all.size }
}

/** Takes waypoints off the list of those being drafted; `drained` ends the run. */
export function unmarkGenerating(
  active: readonly string[],
  remove: readonly string[],
): { active: string[]; drained: boolean } {
  const done = new Set(remove)
  const rest = active.filter((uuid) => !done.has(uuid))
  return { active: rest, drained: !rest.length }
}
