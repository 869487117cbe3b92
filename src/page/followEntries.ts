import { watch, type WatchHandle } from 'vue'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'

/**
 * Reports every entry of the roadbook whose record is new, with the one before. One look at all of them
 * after an edit: an early one replaces hundreds, for which as many watchers would take much longer.
 */
export function followEntries(
  { state }: ProgramStore,
  report: (now: Waypoint, before: Waypoint | undefined) => void,
): WatchHandle {
  const { revisions } = state.roadbook
  let seen = new Map<string, Waypoint>()
  return watch(
    () => revisions.route,
    () => {
      const { waypoints } = state.roadbook.roadbook
      const before = seen
      seen = new Map(revisions.shown.map((index) => [waypoints[index]!.t_uuid, waypoints[index]!]))
      for (const [uuid, waypoint] of seen)
        if (waypoint !== before.get(uuid)) report(waypoint, before.get(uuid))
    },
    { immediate: true },
  )
}
