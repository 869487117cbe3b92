/*
 * Writes each shown waypoint of a route as a Placemark and pairs the XML with the names of the
 * folders it goes into. What holds for the whole route, the name prefix and the pass numbers, is
 * worked out once before the loop. The description and the table data both take their heading from
 * the same helper, so the two agree on when it appears and how it is rounded. The results keep the
 * route's order.
 */
import type { Route, Waypoint } from '@/model/types'
import { passElement } from '@/serializers/kml/passElement'
import { passNumbers } from '@/serializers/trackImport/passNumbers'
import { composeWaypointName, resolveWaypointPrefix, waypointNumber } from '@/serializers/waypointNaming'
import { unitShort } from '@/utils/route/distanceTexts'
import { element, iconStyle, point, styleUrl, text } from './elements'
import {
  waypointControlTypeFolders,
  waypointFolderCategories,
  type WaypointPlacemark,
} from './waypointFolders'

/** Whole degrees, where the roadbook shows a heading. */
function headingOf({ t_cap, showHeading }: Waypoint, { settings }: Route): number | undefined {
  // A waypoint's own setting wins even when it is false; only a missing one falls back to the
  // route's.
  const shows = showHeading ?? settings.showHeadings
  // Compared with undefined because a heading of 0 is valid: 0 stays 0, 87.5 becomes 88, and a
  // negative one gives none.
  return shows && t_cap !== undefined && t_cap >= 0 ? Math.round(t_cap) : undefined
}

export function buildDescription(waypoint: Waypoint, route: Route): string {
  const { t_ordinal, t_controlOrdinal = 0, t_distance, lat, lon, ele } = waypoint
  const heading = headingOf(waypoint, route)
  return [
    t_ordinal !== undefined && `Waypoint: ${t_ordinal}`,
    t_controlOrdinal > 0 && `Control Point: ${t_controlOrdinal}`,
    t_distance !== undefined && `Distance: ${t_distance.toFixed(2)} ${unitShort(route.settings.units)}`,
    heading !== undefined && `Heading: ${heading}deg`,
    lat && lon && `Coordinates: ${lat.toFixed(6)}, ${lon.toFixed(6)}`,
    ele && `Elevation: ${Math.floor(ele)}m`,
  ]
    .filter(Boolean)
    .join('\n')
}

/** The same figures for programs that read tables, and the pass for our own import. */
function extendedData(waypoint: Waypoint, route: Route, pass: number | undefined): string {
  const { t_ordinal, t_controlOrdinal = 0, t_distance } = waypoint
  const data: [name: string, value: string | number | undefined, displayName: string][] = [
    ['distance', t_distance?.toFixed(2), `Distance (${unitShort(route.settings.units)})`],
    ['heading', headingOf(waypoint, route), 'Heading (degrees)'],
    ['ordinal', t_ordinal, 'Waypoint Number'],
    ['control', t_controlOrdinal > 0 ? t_controlOrdinal : undefined, 'Control Point'],
  ]
  // Only undefined drops an entry, so a heading of 0 is still written.
  const written = data.flatMap(([name, value, displayName]) =>
    value === undefined
      ? []
      : `<Data name="${name}">${text('value', value)}${text('displayName', displayName)}</Data>`,
  )
  const inner = [...written, passElement(pass)].join('')
  // Empty text is returned as it is, which avoids an ExtendedData element with nothing in it.
  return inner && element('ExtendedData', inner)
}

/** The roadbook's entries. `pictures` holds the id of the packed picture by the waypoint's `t_uuid`. */
export function waypointPlacemarks(route: Route, pictures: ReadonlyMap<string, string>): WaypointPlacemark[] {
  const prefix = resolveWaypointPrefix(route)
  // Taken over all waypoints, hidden ones included, since `passes[index]` below uses the index in
  // the full list; filtering beforehand would shift the numbers.
  const passes = passNumbers(route.waypoints)
  return route.waypoints.flatMap((waypoint, index) => {
    if (!waypoint.show) return []
    const picture = pictures.get(waypoint.t_uuid)
    // Used only where the waypoint has no packed picture; a missing control ordinal counts as 0.
    const pin = (waypoint.t_controlOrdinal ?? 0) > 0 ? 'controlPointStyle' : 'waypointStyle'
    const xml = element(
      'Placemark',
      text('name', composeWaypointName(waypoint, waypointNumber(waypoint), prefix)),
      text('description', buildDescription(waypoint, route)),
      extendedData(waypoint, route, passes[index]),
      styleUrl(picture ? iconStyle(picture) : pin),
      point(waypoint.lat, waypoint.lon, waypoint.ele),
    )
    return {
      categories: waypointFolderCategories(waypoint),
      controlTypes: waypointControlTypeFolders(waypoint),
      xml,
    }
  })
}
