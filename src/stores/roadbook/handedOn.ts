import { FOLLOWING, SHARED_CONTROL, TAKEN_OVER } from '@/model/sections'
import type { FollowingField, SectionHeader, Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'

const isTypedIn = ({ typed }: SectionHeader, field: FollowingField): boolean =>
  typed?.includes(field) ?? false

/** Sections that went from right before another one. */
interface Gone {
  headers: SectionHeader[]
  /** The last of them, if the control where it ended is still there. */
  ended?: SectionHeader
}

/** Whether a header still takes a text over that was typed in those. */
function isFrom({ headers, ended }: Gone, field: FollowingField): boolean {
  const end = SHARED_CONTROL.find(({ start }) => start === field)?.end
  return end
    ? ended !== undefined && isTypedIn(ended, end)
    : headers.some((header) => isTypedIn(header, field))
}

/**
 * A section that goes takes nothing from those behind it: once the first stage of day 2 is cancelled, the next one is
 * still on day 2. What it had typed for them becomes the next header's own. The result looks for headers that are
 * gone after a change of the route, unless that only brings back an earlier state.
 */
export function keepHandedOn(store: ProgramStore): (isNew: boolean) => void {
  const { roadbook: state } = store.state
  let known: readonly Waypoint[] = []

  function keep(uuid: string, before: SectionHeader, gone: Gone): void {
    const { commandHistory, revisions, roadbook } = state
    const waypoint = roadbook.waypoints[revisions.indexOf(uuid)]!
    const header = waypoint.sectionHeader!
    const kept: readonly FollowingField[] = TAKEN_OVER.filter(
      (field) =>
        before[field] && before[field] !== header[field] && !isTypedIn(header, field) && isFrom(gone, field),
    )
    if (!kept.length) return
    const texts = Object.fromEntries(kept.map((field) => [field, before[field]]))
    const typed = FOLLOWING.filter((field) => kept.includes(field) || isTypedIn(header, field))
    const sectionHeader = { ...header, ...texts, typed }
    commandHistory.amend(commandHistory.lastStep, () =>
      store.commit('updateWaypoint', { ...waypoint, sectionHeader }),
    )
  }

  return (isNew) => {
    const { revisions, roadbook } = state
    const before = known
    known = revisions.shown.map((index) => roadbook.waypoints[index]!)
    if (!isNew) return
    const now = new Map(known.map((row) => [row.t_uuid, row]))
    let gone: Gone = { headers: [] }
    for (const row of before) {
      const { t_uuid, t_controlId, sectionHeader: header } = row
      const there = now.get(t_uuid)
      if (!header) {
        if (t_controlId && !there?.t_controlId && !row.t_onTheWay) gone.ended = undefined
      } else if (there?.sectionHeader) {
        if (gone.headers.length) keep(t_uuid, header, gone)
        gone = { headers: [] }
      } else gone = { headers: [...gone.headers, header], ended: header }
    }
  }
}
