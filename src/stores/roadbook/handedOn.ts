import { FOLLOWING, SHARED_CONTROL, TAKEN_OVER } from '@/model/sections'
import type { FollowingField, SectionHeader } from '@/model/types'
import type { ProgramStore } from '@/stores'

const isTypedIn = ({ typed }: SectionHeader, field: FollowingField): boolean =>
  typed?.includes(field) ?? false

/** Whether a header has taken a text over from what was typed in headers right before it, the nearest one last. */
function isFrom(before: readonly SectionHeader[], field: FollowingField): boolean {
  const end = SHARED_CONTROL.find(({ start }) => start === field)?.end
  return end ? isTypedIn(before.at(-1)!, end) : before.some((header) => isTypedIn(header, field))
}

/**
 * A section that goes takes nothing from those behind it: once the first stage of day 2 is cancelled, the next one is
 * still on day 2. What it had typed for them becomes the next header's own. The result looks for headers that are
 * gone after a change of the route, unless that only brings back an earlier state.
 */
export function keepHandedOn(store: ProgramStore): (isNew: boolean) => void {
  const { roadbook: state } = store.state
  let known: ReadonlyMap<string, SectionHeader> = new Map()

  function keep(uuid: string, before: SectionHeader, gone: readonly SectionHeader[]): void {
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
    const now = new Map(
      revisions.shown.flatMap((index) => {
        const { t_uuid, sectionHeader } = roadbook.waypoints[index]!
        return sectionHeader ? [[t_uuid, sectionHeader]] : []
      }),
    )
    known = now
    if (!isNew) return
    let gone: SectionHeader[] = []
    for (const [uuid, header] of before) {
      if (!now.has(uuid)) gone.push(header)
      else if (gone.length) {
        keep(uuid, header, gone)
        gone = []
      }
    }
  }
}
