import type { Waypoint } from '@/model/types'
import { showsInNotesOnly } from '@/utils/controls/organizerNotes'
import type { ProgramStore } from '..'
import type { RoadbookState } from './types'

/** The selected waypoint, or all from it to the other end of a range. */
export function selectedRange({ roadbook, selectedWptId, multiSelectEnd }: RoadbookState): Waypoint[] {
  if (selectedWptId < 0) return []
  const end = multiSelectEnd < 0 ? selectedWptId : multiSelectEnd
  return roadbook.waypoints.slice(Math.min(selectedWptId, end), Math.max(selectedWptId, end) + 1)
}

/** Positions of the waypoints that have a row in the list. Most edits leave them as they are. */
export function listedEntries({ state: { roadbook, view } }: ProgramStore): readonly number[] {
  const { revisions } = roadbook
  if (!view.showOrganizerNotes || !view.showOrganizerPlanOnly) return revisions.shown
  void revisions.route
  return revisions.shown.filter((index) => showsInNotesOnly(roadbook.roadbook.waypoints[index]!))
}

/** Whether the list marks a row. What is selected may be a track point, which only the map shows. */
export function hasRowSelected(store: ProgramStore): boolean {
  const selected = new Set(selectedRange(store.state.roadbook).map(({ waypointid }) => waypointid))
  return listedEntries(store).some((index) => selected.has(index))
}

/** Selects the route from its first point to its last. */
export function selectWholeRoute(store: ProgramStore): void {
  const last = store.state.roadbook.roadbook.waypoints.length - 1
  if (last < 0) return
  store.commit('waypointSelected', 0)
  store.commit('setState', { multiSelectEnd: last })
}

/** Deletes what the map's box has selected, or else the selected waypoint or range. */
export async function deleteSelection(store: ProgramStore): Promise<void> {
  const hasBox = store.state.roadbook.boundingBoxSelection.length > 0
  await store.dispatch(hasBox ? 'deleteBoundingBoxSelection' : 'deleteSelectedWaypoint')
}
