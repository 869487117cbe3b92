import { emitter } from '@/emitter'
import type { MutationTree } from '@/stores/store'
import { countEvent, noteFact } from '@/utils/usage/renderTiming'
import { givenOrSelected } from '../changeWaypoint'
import type { PageMutations, RoadbookState } from '../types'

/** Milliseconds that a row takes to draw its cells anew, and the least to wait for all of them. */
const REDRAW_ROW_MS = 10
const REDRAW_LEAST_MS = 2000

type CodeRequest = 'add-position-code' | 'enter-code-address'

/** The waypoint's notes answer, which draw the code. */
function askForCode(state: RoadbookState, request: CodeRequest, index?: number): void {
  const waypoint = state.roadbook.waypoints[givenOrSelected(state, index)]
  if (waypoint?.show) emitter.emit(request, waypoint.t_uuid)
}

/** What the page notes in the route for itself: what is being dragged, typed or drawn. */
export const pageMutations: MutationTree<RoadbookState, PageMutations> = {
  addWaypointLatLonQRCode: (state, index) => askForCode(state, 'add-position-code', index),
  addWaypointCustomURL: (state, index) => askForCode(state, 'enter-code-address', index),
  setShowCustomUrlInputModal: (state, show) => show && askForCode(state, 'enter-code-address'),
  setActiveDraggingIcon({ roadbook }, icon) {
    roadbook.activeDraggingIcon = icon
  },
  markAsRendered({ roadbook }, { waypointId, type, elementIdx }) {
    const element = roadbook.waypoints[waypointId]?.[type]?.elements[elementIdx]
    if (element) element.rerender = false
    countEvent('store.markAsRendered')
  },
  markSignAsRendered({ roadbook }, { waypointId }) {
    const sign = roadbook.waypoints[waypointId]?.notes.sign
    if (sign) sign.rerender = false
  },
  updateWaypointsComputedKey({ roadbook: { waypoints } }, callback) {
    emitter.emit('deselect-all')
    let shown = 0
    waypoints.forEach((waypoint, index) => {
      if (!waypoint.show) return
      shown++
      waypoints[index] = { ...waypoint, t_computedKey: (waypoint.t_computedKey ?? 0) + 1 }
    })
    const delay = Math.max(REDRAW_ROW_MS * shown, REDRAW_LEAST_MS)
    noteFact(`re-key of ${shown} shown waypoints; callback delayed ${delay} ms`)
    if (callback) setTimeout(callback, delay)
  },
}
