import type { EtMarker } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { keepEtMarkers } from '@/utils/drawing/etMarkers/editMarkers'
import { getEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import type { Command } from './command'
import { editWaypointsCommand } from './editWaypoints'
import { selectBefore, selectionOf, type Selection } from './selection'
import { renumber } from './waypointList'

/**
 * Puts removed waypoints back to where they stood in the old order. A recording may have cleared some of the
 * others since, and what it has added stays behind them.
 */
function putBack(
  rest: readonly Waypoint[],
  removed: ReadonlyMap<string, Waypoint>,
  order: readonly string[],
): Waypoint[] {
  const all: Waypoint[] = []
  let next = 0
  for (const uuid of order) {
    const waypoint = removed.get(uuid)
    if (waypoint) all.push(waypoint)
    else if (rest[next]?.t_uuid === uuid) all.push(rest[next++]!)
  }
  return all.concat(rest.slice(next))
}

/** The waypoints that stay have no way to a deleted point any more: the distance markers that told it go. */
function takeMarkersOff(isDeleted: (position: number) => boolean): Command {
  return editWaypointsCommand((waypoints) => {
    const marked = waypoints.filter((one, position) => getEtMarkers(one).length && !isDeleted(position))
    if (!marked.length) return []
    const deleted = new Set(waypoints.flatMap(({ t_uuid }, position) => (isDeleted(position) ? t_uuid : [])))
    const isKept = ({ trackPointId }: EtMarker) => !trackPointId || !deleted.has(trackPointId)
    return marked
      .filter((one) => !getEtMarkers(one).every(isKept))
      .map((one) => [one.waypointid, keepEtMarkers(one, isKept)])
  })
}

/** The undoable deletion of the waypoints at some positions. */
export function deletionCommand(isDeleted: (position: number) => boolean): Command {
  const markers = takeMarkersOff(isDeleted)
  let removed: ReadonlyMap<string, Waypoint> | undefined
  let order: readonly string[]
  let selection: Selection

  return {
    execute(state, view) {
      markers.execute(state, view)
      const { waypoints } = state.roadbook
      const gone: Waypoint[] = []
      const rest: Waypoint[] = []
      waypoints.forEach((waypoint, index) => {
        // A recording may have moved them by the time of a redo.
        const isGone = removed ? removed.has(waypoint.t_uuid) : isDeleted(index)
        ;(isGone ? gone : rest).push(waypoint)
      })
      removed = new Map(gone.map((waypoint) => [waypoint.t_uuid, waypoint]))
      if (gone.length === 0) return false

      order = waypoints.map(({ t_uuid }) => t_uuid)
      selection = selectionOf(state)
      const boxed = state.boundingBoxSelection.flatMap((index) => waypoints[index] ?? [])
      state.roadbook.waypoints = rest
      renumber(rest)
      state.boundingBoxSelection = boxed.flatMap((waypoint) =>
        rest[waypoint.waypointid] === waypoint ? waypoint.waypointid : [],
      )
      selectBefore(state, gone[0]!.waypointid)
    },
    undo(state, view) {
      if (!removed) return
      state.roadbook.waypoints = putBack(state.roadbook.waypoints, removed, order)
      renumber(state.roadbook.waypoints)
      markers.undo(state, view)
      Object.assign(state, selection)
    },
  }
}
