/*
 * Changes single fields of waypoints, settings and the route. Waypoint edits settle on an index,
 * by id, by uuid or from the selection, and hand the new fields to changeWaypoint, while settings
 * and icon assets are replaced by extended copies. Render flags are the exception: they are
 * written into the existing element. updateField reaches any other field by a dotted path.
 */
import type { Waypoint } from '@/model/types'
import type { MutationTree } from '@/stores/store'
import { countEvent } from '@/utils/usage/renderTiming'
import { changeWaypoint, findWaypoint, givenOrSelected } from '../changeWaypoint'
import type { DirectMutations, ElevationUpdate, RoadbookState } from '../types'
import { updateWaypointHeader } from './sectionHeader'

type Fields = Record<string, unknown>

function setSetting(state: RoadbookState, fields: Partial<RoadbookState['roadbook']['settings']>): void {
  state.roadbook.settings = { ...state.roadbook.settings, ...fields }
}

function setForAll(state: RoadbookState, fields: Partial<Waypoint>): void {
  state.roadbook.waypoints = state.roadbook.waypoints.map((waypoint) => ({ ...waypoint, ...fields }))
}

function setElevation(state: RoadbookState, { wpId, ele }: ElevationUpdate): void {
  // An unchanged height is skipped, so that repeated look-ups do not touch the waypoint.
  if (state.roadbook.waypoints[wpId]?.ele !== ele) changeWaypoint(state, wpId, { ele })
}

/** Writes at a path, in copies of the records on the way. */
function writeAt(record: Fields, [key, ...rest]: string[], value: unknown): void {
  // An empty path writes nothing; it also ends the destructuring case where no key is left.
  if (key === undefined) return
  if (rest.length === 0) {
    record[key] = value
    return
  }
  const inner = record[key]
  // A list stays a list and a missing record starts as an empty one. For settings.showHeadings,
  // the settings are copied, the flag is set in the copy and the copy then replaces the old
  // settings.
  const copy = (Array.isArray(inner) ? [...inner] : { ...(inner as Fields | undefined) }) as Fields
  writeAt(copy, rest, value)
  record[key] = copy
}

/** @public What `updateField` writes: `getField(state)('roadbook.startlocation')`. */
export const getField =
  (state: RoadbookState) =>
  (path: string): unknown =>
    path.split('.').reduce<unknown>((record, key) => (record as Fields | undefined)?.[key], state)

/** Edits that are no steps of the history. */
export const directMutations: MutationTree<RoadbookState, DirectMutations> = {
  updateWaypointLight(state, { waypointid, ...fields }) {
    const there = state.roadbook.waypoints[waypointid ?? -1]
    // The id is only a hint: it counts if the waypoint at that index has the given uuid. If the
    // point has moved from 7 to 9, the uuid at 7 differs and the search finds it.
    const index = there && there.t_uuid === fields.t_uuid ? waypointid! : findWaypoint(state, fields.t_uuid)
    if (changeWaypoint(state, index, fields)) state.needsSave = true
  },
  updateWaypointHeader,
  setTulipReviewStatus(state, { t_uuid, status }) {
    const index = findWaypoint(state, t_uuid)
    const tulip = state.roadbook.waypoints[index]?.tulip
    if (tulip) changeWaypoint(state, index, { tulip: { ...tulip, t_reviewStatus: status } })
  },
  overrideSmartTag(state, { waypointid, overridenSmartTags }) {
    changeWaypoint(state, waypointid, { overridenSmartTags })
  },
  setCustomURL(state, { id, customURL }) {
    changeWaypoint(state, givenOrSelected(state, id), { customURL })
  },
  addWaypointLatLonQRCode(state, index) {
    changeWaypoint(state, givenOrSelected(state, index), { isAddingLatLonQRCode: true })
  },
  addWaypointCustomURL(state, index) {
    // With no waypoint given or selected, the index is negative and the dialog stays shut.
    if (givenOrSelected(state, index) >= 0) setSetting(state, { showCustomUrlInputModal: true })
  },
  setShowCustomUrlInputModal(state, show) {
    setSetting(state, { showCustomUrlInputModal: show })
  },
  setActiveDraggingIcon({ roadbook }, icon) {
    roadbook.activeDraggingIcon = icon
  },
  resetNotes(state) {
    // The notes are replaced as a whole, so a sign in them goes too.
    if (changeWaypoint(state, state.selectedWptId, { notes: { elements: [] } })) state.needsSave = true
  },
  markAsRendered({ roadbook }, { waypointId, type, elementIdx }) {
    const element = roadbook.waypoints[waypointId]?.[type]?.elements[elementIdx]
    // Set on the element itself: the drawing is done, and no new waypoint is made for it.
    if (element) element.rerender = false
    countEvent('store.markAsRendered')
  },
  markSignAsRendered({ roadbook }, { waypointId }) {
    const sign = roadbook.waypoints[waypointId]?.notes.sign
    if (sign) sign.rerender = false
  },
  updateWaypointElevation: setElevation,
  updateWaypointElevations(state, updates) {
    if (Array.isArray(updates)) for (const update of updates) setElevation(state, update)
  },
  addIconAsset({ roadbook }, { hash, src }) {
    // An asset already stored under this hash is kept, so adding it again changes nothing.
    if (!hash || !src || roadbook.iconAssets?.[hash]) return
    roadbook.iconAssets = { ...roadbook.iconAssets, [hash]: src }
  },
  updateWaypointSettings(state, setting) {
    // Waypoints get the opposite of the setting as it stands: if it is true, all get false. The
    // setting itself is not written here, so a second call alone gives the same result.
    setForAll(state, { [setting]: !state.roadbook.settings[setting] })
  },
  updateWaypointHeadingSettings(state) {
    // The names differ by one letter: showHeading on the waypoint, showHeadings in the settings.
    setForAll(state, { showHeading: !state.roadbook.settings.showHeadings })
  },
  updateRoadbookMetadata({ roadbook }, fields) {
    // Fields go into the route object itself, because a running save recognises the open roadbook
    // by that object's identity.
    Object.assign(roadbook, fields)
  },
  updateField(state, { path, value }) {
    const [first, ...rest] = path.split('.')
    // The route keeps its identity; all else on the way is replaced.
    if (first === 'roadbook' && rest.length > 0) writeAt(state.roadbook as unknown as Fields, rest, value)
    else writeAt(state as unknown as Fields, path.split('.'), value)
  },
}
