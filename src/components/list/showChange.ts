import { emitter } from '@/emitter'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { isInView } from './scrolling'

const isDerived = (field: string): boolean => field.startsWith('t_') || field === 'waypointid'

/** Without what is worked out, which an edit changes far and wide. */
const storedText = (value: unknown): string =>
  JSON.stringify(value, (field, inner: unknown) => (isDerived(field) ? undefined : inner))

function isEdited(before: Waypoint, now: Waypoint): boolean {
  const fields = Object.keys({ ...before, ...now }) as (keyof Waypoint)[]
  return fields.some(
    (field) =>
      !isDerived(field) &&
      before[field] !== now[field] &&
      storedText(before[field]) !== storedText(now[field]),
  )
}

const isMoved = (before: Waypoint, now: Waypoint): boolean => before.lat !== now.lat || before.lon !== now.lon

/** Where two states of the route begin to differ, or -1. */
function firstWhere(
  differs: (one: Waypoint, other: Waypoint) => boolean,
  before: readonly Waypoint[],
  now: readonly Waypoint[],
): number {
  const [longer, shorter] = before.length > now.length ? [before, now] : [now, before]
  return longer.findIndex((one, index) => {
    const other = shorter[index]
    return one !== other && (one.t_uuid !== other?.t_uuid || differs(one, other))
  })
}

/** Brings what a change of the roadbook has touched into view, in the list and on the map: an undo may reach far back. */
export function showChange(store: ProgramStore, change: () => void): void {
  const { roadbook: state } = store.state
  const { revisions } = state
  const { geometry } = revisions
  const before = [...state.roadbook.waypoints]
  change()
  const now = state.roadbook.waypoints
  const edited = firstWhere(isEdited, before, now)
  if (edited < 0) return
  // A track point has no row, and what was taken off the end leaves the last one as the place to look at.
  const row = revisions.shown.find((index) => index >= edited) ?? revisions.shown.at(-1)
  if (row !== undefined && !isInView(now[row]!.t_uuid)) store.commit('scrollRoadbookTo', row)
  if (revisions.geometry === geometry) return
  // A point that moves also changes the distance noted at the waypoint before it.
  const moved = firstWhere(isMoved, before, now)
  const gone = now.length < before.length ? before[moved] : undefined
  // Where a whole track was taken back, there is nothing left to see.
  const place = now[Math.min(moved, now.length - 1)] ?? gone
  if (place) emitter.emit('show-place', place, gone)
}
