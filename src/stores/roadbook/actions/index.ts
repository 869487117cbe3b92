/*
 * Gathers the editing actions into the table that the store dispatches from. Longer ones come from
 * their own modules; the short ones here mostly pass their argument on to a mutation, which does
 * the actual change. Selecting a neighbour and adding a waypoint first work out a position from
 * the current route.
 */
import { platform } from '@/api/platformAPI'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { ProgramStore } from '@/stores'
import type { ActionTree } from '@/stores/store'
import { neighbourEntry } from '@/utils/route/neighbourEntry'
import type { EditingActions } from '../types'
import { changeFormat } from './changeFormat'
import { clearDirectionsCache } from './clearDirectionsCache'
import { deleteBoundingBoxSelection, deleteSelectedWaypoint } from './deletion'
import { chooseHeaderImage } from './headerImage'
import { reverseTrack } from './reverseTrack'

/** Selects the nearest roadbook entry before or after the selected point, and shows it. */
function selectNeighbour(store: ProgramStore, step: 1 | -1): void {
  const { selectedWptId, roadbook } = store.state.roadbook
  const index = neighbourEntry(roadbook.waypoints, selectedWptId, step)
  // Nothing is selected or scrolled when no entry lies in that direction.
  if (index < 0) return
  store.commit('waypointSelected', index)
  store.commit('scrollRoadbookTo', index)
  store.commit('scrollMapTo', index)
}

export const editingActions: ActionTree<ProgramStore, EditingActions> = {
  reverseTrack,
  changeFormat,
  clearDirectionsCache,
  deleteSelectedWaypoint,
  deleteBoundingBoxSelection,
  toggleRoadbookUnits: (store, units) => store.commit('toggleRoadbookUnits', units),
  toggleCoordFormat: (store) => store.commit('toggleCoordFormat'),
  updateWaypoint: (store, waypoint) => store.commit('updateWaypoint', waypoint),
  selectPreviousWaypoint: (store) => selectNeighbour(store, -1),
  selectNextWaypoint: (store) => selectNeighbour(store, 1),
  addWaypoint(store, fields) {
    // The length of the route is the position after its last point. It is spread last, so a
    // waypointid among the fields cannot override it.
    const waypointid = store.state.roadbook.roadbook.waypoints.length
    store.commit('insertWaypoint', { ...getEmptyWaypoint(), ...fields, waypointid })
  },
  chooseHeaderImage,
  chooseQRImage: (store) => store.commit('showCustomQR'),
  removeQRImage: (store) => store.commit('setQRCodeImage', null),
  async clearRecentFiles(store) {
    store.state.view.recentFiles = []
    await platform.app.clearRecentDocuments()
    store.commit('rerenderMenu', [])
    store.commit('saveState')
  },
  toggleWaypointShowNumber(store) {
    const { roadbook, view } = store.state
    const waypoint = roadbook.roadbook.waypoints[roadbook.selectedWptId]
    // Turns over what is in effect: a waypoint without a flag of its own, under a map setting of
    // true, gets false.
    if (waypoint) store.commit('setWaypointShowNumber', !(waypoint.showNumber ?? view.mapWaypointNumber))
  },
}
