import type { WaypointDrawing } from './elements'
import type { Waypoint } from './types'

function hasTaggedIcon(drawing: WaypointDrawing | undefined): boolean {
  return (drawing?.elements ?? []).some((element) => element.type === 'Icon' && !!element.gpx_tags)
}

/** Whether a waypoint is a control, by its own icon alone or also by what is drawn in its cells. */
export function isControlPoint(waypoint: Waypoint, includeTulip = true): boolean {
  if (!waypoint.show) return false
  if (waypoint.waypointIcon || waypoint.modType) return true
  return includeTulip && (hasTaggedIcon(waypoint.tulip) || hasTaggedIcon(waypoint.notes))
}
