/*
 * Writes a route as KML that `deserialize` can read back. Shown waypoints become placemarks, while
 * the line takes every point, hidden ones too, so the track survives whole.
 */
import type { Route, Waypoint } from '@/model/types'
import { composeWaypointName, resolveWaypointPrefix, waypointNumber } from '@/serializers/waypointNaming'
import { passNumbers } from '@/serializers/trackImport/passNumbers'
import { escapeXmlText } from '@/serializers/xml/writeXml'
import { passElement } from './passElement'

/**
 * KML wants longitude first; a missing elevation is written as 0.
 */
const coordinates = ({ lon, lat, ele }: Waypoint) => `${lon},${lat},${ele || 0}`

/** The roadbook as a KML document: a folder of numbered waypoints and one with the whole track. */
export function serialize(route: Route): string {
  const prefix = resolveWaypointPrefix(route)
  const passes = passNumbers(route.waypoints)
  const placemarks = route.waypoints.flatMap((waypoint, index) => {
    // Hidden points are skipped inside the loop, not filtered out before it, because `index` must
    // still match `passes`, which is counted over all points.
    if (!waypoint.show) return []
    const name = escapeXmlText(composeWaypointName({}, waypointNumber(waypoint), prefix))
    const pass = passElement(passes[index])
    // Without a pass number `pass` is an empty string, and so is `data`: no empty element is
    // written.
    const data = pass && `<ExtendedData>${pass}</ExtendedData>`
    return `<Placemark><name>${name}</name>${data}<Point><coordinates>${coordinates(waypoint)}</coordinates></Point></Placemark>\n`
  })
  const track = route.waypoints.map((waypoint) => `${coordinates(waypoint)} `).join('')
  return `<?xml version="1.0" encoding="UTF-8"?>
<kml xmlns="http://www.opengis.net/kml/2.2"><Document><Folder><name>Waypoints</name>
${placemarks.join('')}</Folder><Folder><name>Track</name><Placemark><name>${escapeXmlText(route.name) || 'Track'}</name>
    <LineString>
        <tessellate>1</tessellate>
        <coordinates>
            ${track}
        </coordinates>
    </LineString>
</Placemark></Folder></Document></kml>`
}
