import type { OpenRoadbook } from './command'

export type Selection = Pick<
  OpenRoadbook,
  'selectedWptId' | 'selectedWptUuid' | 'multiSelectEnd' | 'boundingBoxSelection'
>

export function selectionOf(state: OpenRoadbook): Selection {
  const { selectedWptId, selectedWptUuid, multiSelectEnd, boundingBoxSelection } = state
  return { selectedWptId, selectedWptUuid, multiSelectEnd, boundingBoxSelection }
}

/** Selects the waypoint before a position from which others have gone; in an empty route nothing. */
export function selectBefore(state: OpenRoadbook, position: number): void {
  const { waypoints } = state.roadbook
  state.selectedWptId = waypoints.length === 0 ? -1 : Math.max(0, position - 1)
  state.selectedWptUuid = waypoints[state.selectedWptId]?.t_uuid ?? '-1'
  state.multiSelectEnd = -1
}

/**
 * Keeps the same waypoints selected after others have come or gone: a position that went on naming whatever
 * has moved there would have the next deletion take the wrong ones. `moved` tells a waypoint's new position,
 * and nothing for one that has gone; the first that has gone was at `gap`.
 */
export function moveSelection(
  state: OpenRoadbook,
  moved: (position: number) => number | undefined,
  gap = 0,
): void {
  if (state.boundingBoxSelection.length > 0)
    state.boundingBoxSelection = state.boundingBoxSelection.flatMap((position) => moved(position) ?? [])
  if (state.selectedWptId < 0) return
  const selected = moved(state.selectedWptId)
  if (selected === undefined) return selectBefore(state, gap)
  state.selectedWptId = selected
  if (state.multiSelectEnd >= 0) state.multiSelectEnd = moved(state.multiSelectEnd) ?? -1
}
