import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { requestEtMarkerConfirm } from '@/stores/roadbook/actions/questions'
import { keepEtMarkers } from '@/utils/drawing/etMarkers/editMarkers'
import { hasEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { gravelBetween } from '@/utils/route/commands/toggleGravel'

/**
 * Makes a track point an entry of the roadbook, or an entry a track point. The route begins with an entry.
 * Answers the new entry, if it has become one.
 */
export async function toggleEntry(store: ProgramStore, index: number): Promise<Waypoint | undefined> {
  const { roadbook: state } = store.state
  const asked = state.roadbook.waypoints[index]
  if (!asked || index === 0) return undefined
  const losesMarkers = asked.show && hasEtMarkers(asked)
  if (losesMarkers && !(await requestEtMarkerConfirm('demote'))) return undefined

  // As it is now: the question took its time.
  const waypoint = state.roadbook.waypoints[state.revisions.indexOf(asked.t_uuid)]
  if (!waypoint || waypoint.show !== asked.show) return undefined
  const show = !waypoint.show
  const markers = losesMarkers ? keepEtMarkers(waypoint, () => false) : undefined
  const gravel = show && { gravelLine: gravelBetween(state.roadbook.waypoints, waypoint.waypointid) }
  store.commit('updateWaypoint', { ...waypoint, ...markers, ...gravel, show })
  store.commit('scrollRoadbookTo', waypoint.waypointid)
  return show ? waypoint : undefined
}
