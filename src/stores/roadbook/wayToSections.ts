import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { arrangeNotes, makeWay } from '@/utils/drawing/edits/arrangeNotes'
import { withoutWayToNext, withWayToNext } from '@/utils/drawing/edits/dropControl'
import { keepPlaces } from '@/utils/drawing/notesLayout/notesPlaces'

/**
 * Whatever edit has put the start of a section on the row after a time control, the control tells the way to it; as
 * the last row it no longer does. The result looks for both after a change of the route, unless that only brings
 * back an earlier state.
 */
export function followSections(store: ProgramStore): (isNew: boolean) => void {
  const { roadbook: state, view } = store.state
  /** Whether a section begins on the next row, of all rows that have one. */
  let known: ReadonlyMap<string, boolean | undefined> = new Map()

  function withWay(waypoint: Waypoint, next: Waypoint): Waypoint {
    const { current_style: format, settings } = state.roadbook
    const surroundings = { kind: 'notes', format, settings, next } as const
    const told = withWayToNext(waypoint, surroundings)
    if (told === waypoint) return waypoint
    return view.layoutAssistant && !keepPlaces(waypoint.notes.elements)
      ? arrangeNotes(told, surroundings)
      : makeWay(told, told.notes.elements.at(-1)!.eId, surroundings)
  }

  function edited(row: Waypoint, next: Waypoint | undefined, before: typeof known): Waypoint {
    if (!next) return before.has(row.t_uuid) ? withoutWayToNext(row) : row
    return row.t_next_has_header && !before.get(row.t_uuid) ? withWay(row, next) : row
  }

  return (isNew) => {
    const { commandHistory, revisions, roadbook } = state
    const rows = revisions.shown.map((index) => roadbook.waypoints[index]!)
    const before = known
    known = new Map(rows.slice(0, -1).map((row) => [row.t_uuid, row.t_next_has_header]))
    if (!isNew) return
    const changed = rows.flatMap((row, index) => {
      const told = edited(row, rows[index + 1], before)
      return told === row ? [] : [told]
    })
    for (const row of changed)
      commandHistory.amend(commandHistory.lastStep, () => store.commit('updateWaypoint', row))
  }
}
