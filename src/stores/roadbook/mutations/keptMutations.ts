/*
 * Marks rows as drawn or to be drawn anew, and asks for codes, in one set of mutations, and writes
 * fields of waypoints in the other. Requests for a code leave as events on the emitter, not as
 * changes of state. Writes to one waypoint go through changeWaypoint, those to the whole route
 * through a new array. Removing a custom URL runs as a command, and stage safety items are passed
 * on to the mutations in safety.
 */
import { emitter } from '@/emitter'
import type { Waypoint } from '@/model/types'
import type { MutationTree } from '@/stores/store'
import { deleteWaypointCustomURLCommand } from '@/utils/route/commands/deleteWaypointCustomURL'
import { refreshDayFieldWarnings } from '@/utils/route/recalculation/recalculate'
import { countEvent, noteFact } from '@/utils/usage/renderTiming'
import { changeWaypoint, givenOrSelected } from '../changeWaypoint'
import type { KeptPageMutations, KeptRoadbookMutations, RoadbookState } from '../types'
import { context } from './derived'
import { safetyMutations } from './safety'

/** Milliseconds that a row takes to draw its cells anew, and the least to wait for all of them. */
const REDRAW_ROW_MS = 10
const REDRAW_LEAST_MS = 2000

type CodeRequest = 'add-position-code' | 'enter-code-address'

/** The waypoint's notes answer, which draw the code. */
function askForCode(state: RoadbookState, request: CodeRequest, index?: number): void {
  // A given index wins over the selection. A waypoint that is missing or not shown gets no event.
  const waypoint = state.roadbook.waypoints[givenOrSelected(state, index)]
  if (waypoint?.show) emitter.emit(request, waypoint.t_uuid)
}

function setForAll(state: RoadbookState, fields: Partial<Waypoint>): void {
  // Every waypoint becomes a new record in a new array, so references taken before this point to
  // the old ones.
  state.roadbook.waypoints = state.roadbook.waypoints.map((waypoint) => ({ ...waypoint, ...fields }))
}

// Released names that the program itself does not call: callers outside find them here.

/** These edit nothing. */
export const keptPageMutations: MutationTree<RoadbookState, KeptPageMutations> = {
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
      // A missing counter counts as 0, so the first call writes 1. Replacing the entry just
      // visited does not disturb the loop.
      waypoints[index] = { ...waypoint, t_computedKey: (waypoint.t_computedKey ?? 0) + 1 }
    })
    // Up to 200 shown rows the 2000 ms hold; 350 rows give 10 × 350 = 3500 ms.
    const delay = Math.max(REDRAW_ROW_MS * shown, REDRAW_LEAST_MS)
    noteFact(`re-key of ${shown} shown waypoints; callback delayed ${delay} ms`)
    if (callback) setTimeout(callback, delay)
  },
  refreshDayFieldWarnings: ({ roadbook }) => refreshDayFieldWarnings(roadbook, context),
}

export const keptMutations: MutationTree<RoadbookState, KeptRoadbookMutations> = {
  overrideSmartTag(state, { waypointid, overridenSmartTags }) {
    changeWaypoint(state, waypointid, { overridenSmartTags })
  },
  setCustomURL(state, { id, customURL }) {
    changeWaypoint(state, givenOrSelected(state, id), { customURL })
  },
  resetNotes(state) {
    changeWaypoint(state, state.selectedWptId, { notes: { elements: [] } })
  },
  updateWaypointSettings(state, setting) {
    // The new value is the opposite of the route's setting, not of each waypoint's own, so all
    // waypoints end up alike. The setting itself is not touched here.
    setForAll(state, { [setting]: !state.roadbook.settings[setting] })
  },
  updateWaypointHeadingSettings(state) {
    // The setting is called showHeadings but the waypoints' field showHeading, so one name cannot
    // serve for both as it does in updateWaypointSettings.
    setForAll(state, { showHeading: !state.roadbook.settings.showHeadings })
  },
  deleteWaypointCustomURL(state, index) {
    const at = givenOrSelected(state, index)
    if (state.roadbook.waypoints[at]) state.commandHistory.executeCommand(deleteWaypointCustomURLCommand(at))
  },
  updateStageGeoSafetyItem(state, payload) {
    const { stageGeoSafetyItems: items = [] } = state.roadbook
    // Without this check, the search in updateGeoSafetyItem would go on from the stage to the
    // waypoints' lists and could change an item there.
    if (items.some(({ eId }) => eId === payload.itemId)) safetyMutations.updateGeoSafetyItem(state, payload)
  },
}
