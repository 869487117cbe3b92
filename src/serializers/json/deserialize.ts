import { phrase } from '@/configs/i18n'
import { isIcon } from '@/model/elements'
import { CURRENT_VERSION } from '@/model/emptyRoute'
import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { Route } from '@/model/types'
import { validateRoute } from '@/model/validateRoute'
import { isFields } from '@/utils/data/unknownFields'
import { migrateWaypointEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { dedupeWaypointUuids } from './dedupeWaypointUuids'
import { migrateEtDistanceElements } from './etCapGroups'
import { number, type Reading } from './forms'
import { placeWaypoints } from './placeWaypoints'
import { readOlder, requireParts } from './readOlder'
import { routeForm } from './routeForm'

export interface OpenedRoadbook {
  route: Route
  /** Parts of the file that could not be read and were left out or replaced. */
  skipped: number
  /** Waypoints that had no identity of their own and have got one. */
  renewedIds: number
  /** Icons that this version doesn't know, in whose place a placeholder stands. */
  unknownIcons: number
}

function countPlaceholders({ waypoints }: Route, { MISSING_ICON }: IconLibrary): number {
  let count = 0
  for (const { tulip, notes, waypointIcon } of waypoints) {
    if (waypointIcon?.src === MISSING_ICON.src) count++
    if (notes.sign?.icon && !notes.sign.icon.src) count++
    for (const { elements } of [tulip, notes])
      for (const element of elements) if (isIcon(element) && element.src === MISSING_ICON.src) count++
  }
  return count
}

/**
 * Reads the text of a native roadbook file, of any version. What is broken in it costs no more than the
 * part that is; a file that holds no roadbook throws an error whose message tells the user why.
 */
export function deserialize(text: string, icons: IconLibrary): OpenedRoadbook {
  const file: unknown = JSON.parse(text)
  if (!isFields(file) || !isFields(file.route)) throw new Error(phrase('The file holds no roadbook.'))
  const reading: Reading = { skipped: 0 }
  const isCurrent = number(file.route.version, reading) === CURRENT_VERSION
  const route = routeForm(isCurrent ? file.route : readOlder(file.route, icons, reading), reading) as Route
  requireParts(route)
  route.version = CURRENT_VERSION

  placeWaypoints(route.waypoints, reading)
  const renewedIds = dedupeWaypointUuids(route)
  for (const waypoint of route.waypoints) {
    migrateEtDistanceElements(waypoint, route.current_style)
    migrateWaypointEtMarkers(waypoint)
  }
  validateRoute(route, icons)
  const unknownIcons = countPlaceholders(route, icons)
  return { route, skipped: reading.skipped, renewedIds, unknownIcons }
}
