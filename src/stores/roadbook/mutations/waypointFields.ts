/*
 * Writes fields of single waypoints through changeWaypoint, after finding them by identity where
 * positions may be out of date.
 */
import type { MutationTree } from '@/stores/store'
import { writeAsStep } from '../asSteps'
import { changeWaypoint, findWaypoint } from '../changeWaypoint'
import type { RoadbookState, WaypointFieldMutations } from '../types'
import { updateWaypointHeader } from './sectionHeader'

/** Writes in waypoints. Only what is typed in a section header is a step of the history. */
export const waypointFieldMutations: MutationTree<RoadbookState, WaypointFieldMutations> = {
  updateWaypointLight(state, { waypointid, ...fields }) {
    const there = state.roadbook.waypoints[waypointid ?? -1]
    // The given position is a shortcut that holds only if the identity there matches; otherwise
    // the waypoint is searched by t_uuid. The -1 above stands for no position and finds nothing.
    const index = there && there.t_uuid === fields.t_uuid ? waypointid! : findWaypoint(state, fields.t_uuid)
    changeWaypoint(state, index, fields)
  },
  updateWaypointHeader: (state, change) =>
    writeAsStep(state, (edited) => updateWaypointHeader(edited, change)),
  setTulipReviewStatus(state, { t_uuid, status }) {
    const index = findWaypoint(state, t_uuid)
    const tulip = state.roadbook.waypoints[index]?.tulip
    if (tulip) changeWaypoint(state, index, { tulip: { ...tulip, t_reviewStatus: status } })
  },
  putDraftedTulips(state, drafts) {
    // Each draft is placed by identity, so it still reaches its waypoint when positions have
    // changed since it was begun.
    for (const { t_uuid, tulip } of drafts) changeWaypoint(state, state.revisions.indexOf(t_uuid), { tulip })
  },
}
