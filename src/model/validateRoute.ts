import type { IconElement, LayeredElement } from './elements'
import { NO_SMART_TAGS } from './emptyWaypoint'
import type { IconLibrary } from './icons/iconLibrary'
import type { IconRecord } from './icons/iconRecord'
import { TrackColor, type Route, type WaypointIcon } from './types'

/** Road type of plain tracks in roadbooks that do not name one; new roadbooks start with another. */
const OLDER_DEFAULT_TRACK_TYPE = 4

/** What the controls of older road-rally roadbooks lack, by the drop action that their icon names. */
const CONTROL_FIELDS: [action: string, fields: Partial<IconRecord>][] = [
  ['startSpecialStage', { smartTag: 'dss', section_header_type: 'special', control_point: true }],
  ['finishSpecialStage', { smartTag: 'ass', control_point: true }],
  ['timeControl', { smartTag: 'tc', section_header_type: 'transit', control_point: true }],
  ['stop', { smartTag: 'stop', control_point: true }],
]

/**
 * The marker as the catalogue has it today, with what the author has stated about it. One that this version
 * doesn't know stays what it is, under the placeholder's picture.
 */
function currentWaypointIcon(icon: WaypointIcon, icons: IconLibrary): WaypointIcon {
  const { options, eId = crypto.randomUUID(), location, maximumTime } = icon
  const known = icons.findById(icon.id)
  // One of the user's own icons brings its picture along.
  if (!known)
    return icon.src?.startsWith('data:')
      ? { ...icon, eId }
      : { ...icons.MISSING_ICON, ...icon, src: icons.MISSING_ICON.src, eId }
  const typed = { ...(location && { location }), ...(maximumTime && { maximumTime }) }
  return { ...known, eId, options: { ...(options ?? known.options) }, ...typed }
}

function completeControl(element: LayeredElement): void {
  if (element.type !== 'Icon' || !element.postRender || (element.control_point && element.smartTag)) return
  const { postRender } = element
  const fields = CONTROL_FIELDS.find(([action]) => postRender.includes(action))?.[1]
  Object.assign(element satisfies IconElement, fields)
}

/** Brings a roadbook just read up to what the program relies on. */
export function validateRoute(route: Route, icons: IconLibrary): void {
  const { settings } = route
  settings.defaultTrackType ||= OLDER_DEFAULT_TRACK_TYPE
  // A black track with its highlight was once a colour of its own, which no menu can change.
  if (settings.trackColor === TrackColor.highlight)
    Object.assign(settings, { trackColor: TrackColor.black, showHighlight: true })
  const isRoadRally = route.current_style === 'road_rally'
  for (const waypoint of route.waypoints) {
    waypoint.overridenSmartTags ??= NO_SMART_TAGS
    if (waypoint.waypointIcon) waypoint.waypointIcon = currentWaypointIcon(waypoint.waypointIcon, icons)
    if (!isRoadRally) continue
    // Once stood for an elevation that nobody had looked up.
    if (waypoint.show && waypoint.ele === 0) waypoint.ele = null
    waypoint.notes.elements.forEach(completeControl)
  }
}
