import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { arrangeNotes, makeWay } from '@/utils/drawing/edits/arrangeNotes'
import { withoutWayToNext, withWayToNext } from '@/utils/drawing/edits/dropControl'
import { keepPlaces } from '@/utils/drawing/notesLayout/notesPlaces'

/**
 * A time control tells the way to a section for as long as that begins on the next row, whatever edits bring them
 * together and part them. The result looks for both after a change of the route, unless that only brings back an
 * earlier state.
 */
export function followSections(store: ProgramStore): (isNew: boolean) => void {
  const { roadbook: state, view } = store.state
  /** All rows, and whether a section begins on the next one. */
  let known: ReadonlyMap<string, boolean> = new Map()

  function arranged(waypoint: Waypoint, next: Waypoint | undefined, isBefore: boolean): Waypoint {
    const { current_style: format, settings } = state.roadbook
    const surroundings = { kind: 'notes', format, settings, next } as const
    const edited = isBefore ? withWayToNext(waypoint, surroundings) : withoutWayToNext(waypoint)
    if (edited === waypoint) return waypoint
    const added = isBefore ? edited.notes.elements.at(-1)?.eId : undefined
    return view.layoutAssistant && !keepPlaces(waypoint.notes.elements)
      ? arrangeNotes(edited, surroundings)
      : makeWay(edited, added, surroundings)
  }

  return (isNew) => {
    const { commandHistory, revisions, roadbook } = state
    const rows = revisions.shown.map((index) => roadbook.waypoints[index]!)
    const before = known
    known = new Map(rows.map((row) => [row.t_uuid, row.t_next_has_header === true]))
    if (!isNew) return
    const changed = rows.flatMap((row, index) => {
      const isBefore = known.get(row.t_uuid)!
      // A row that was pasted may tell the way that it had where it was copied.
      if (isBefore === before.get(row.t_uuid)) return []
      const edited = arranged(row, rows[index + 1], isBefore)
      return edited === row ? [] : [edited]
    })
    for (const row of changed)
      commandHistory.amend(commandHistory.lastStep, () => store.commit('updateWaypoint', row))
  }
}
