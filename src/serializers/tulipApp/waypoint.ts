/*
 * Turns one point of the imported route into a waypoint of the program. An empty waypoint takes
 * the point's plain values first; the control, the road types, and the glyphs and notes are then
 * written into that same object. Codes and names without a counterpart don't stop the import: they
 * are gathered in the shared summary, and the waypoint is still returned.
 */
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { catalogue } from '@/model/icons/catalogue'
import { trackOf } from '@/model/trackTypes'
import type { Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import { numberOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { applyGlyphsAndNotes } from './glyphsAndNotes'
import type { TulipImportSummary } from './importSummary'
import { type PlacedPoint } from './points'

/** The program's road types for the app's. */
const TRACK_TYPE_MAP: ReadonlyMap<string, number> = new Map([
  ['track', 4],
  ['road', 17],
  ['mainRoad', 18],
  ['offPiste', 16],
])
const DEFAULT_TRACK_TYPE_ID = 17

/** The waypoint of a point; `index` is its place in the route. */
export function pointToWaypoint(point: PlacedPoint, index: number, summary: TulipImportSummary): Waypoint {
  // These keys win over the empty waypoint's even where the point has null, which becomes
  // undefined; a distance of 0 or a false stays as it is.
  const wpt: Waypoint = {
    ...getEmptyWaypoint(),
    waypointid: index,
    lat: point.lat,
    lon: point.long,
    show: point.instruction,
    t_distance: point.kmFromStart ?? undefined,
    t_partialDistance: point.kmFromPrev ?? undefined,
    t_cap: point.heading ?? undefined,
    showHeading: point.showHeading ?? undefined,
    showCoordinates: point.showCoordinates ?? undefined,
  }
  const unknownControl = applyControlPoint(wpt, point.notification)
  if (unknownControl) summary.unmappedControlPointTypes.push(unknownControl)
  summary.unmappedTrackTypes.push(...applyTrackTypes(wpt, point))
  applyGlyphsAndNotes(wpt, point, summary)
  return wpt
}

/** Marks the control that the app announces here; returns the code of one that the program doesn't know. */
export function applyControlPoint(wpt: Waypoint, notification: Fields | null): string | undefined {
  const code = textOf(notification?.openrallytype ?? notification?.type)
  if (!notification || !code) return undefined
  const icon = catalogue.findControl(code)
  if (!icon) return code
  const marker = newWaypointIcon(icon)
  // The radius fields come first, and a mod field counts only where its radius gives null, so a
  // radius of 0 is kept. With neither, the icon's own option stands.
  const open = numberOf(notification.openRadius) ?? numberOf(notification.modMax)
  const clear = numberOf(notification.validationRadius) ?? numberOf(notification.modMin)
  marker.options = {
    ...marker.options,
    ...(open === null ? {} : { open }),
    ...(clear === null ? {} : { clear }),
  }
  wpt.waypointIcon = marker
  return undefined
}

/** Gives the track its road types; returns those that the program doesn't know. */
export function applyTrackTypes(
  wpt: Waypoint,
  { entryTrackType, exitTrackType }: Pick<PlacedPoint, 'entryTrackType' | 'exitTrackType'>,
): string[] {
  // The track must already be in the tulip: a missing one is not caught here, and setting a type
  // would throw.
  const track = trackOf(wpt.tulip)!
  const unknown: string[] = []
  // An unknown name is noted and still gives 17; unknown on both roads, it is noted twice.
  const typeOf = (name: string) => {
    const typeId = TRACK_TYPE_MAP.get(name)
    if (typeId === undefined) unknown.push(name)
    return typeId ?? DEFAULT_TRACK_TYPE_ID
  }
  if (entryTrackType) track.roadIn.typeId = typeOf(entryTrackType)
  if (exitTrackType) track.roadOut.typeId = typeOf(exitTrackType)
  return unknown
}
