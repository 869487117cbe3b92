/*
 * Collects the distance markers of a route for export, each with its card and the position of the
 * track point it measures to, not that of the waypoint that owns it. Markers are gathered first,
 * then their points are looked up by id in one go.
 */
import type { EtMarker } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import { etMarkerIcon, getEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { etMarkerTexts } from '@/utils/map/etMarkersOnMap'

/** What a distance marker's card shows beside the distance. */
export type EtCard = { labelText: string } & (
  { variant: 'distance' } | { variant: 'icon'; iconId: string } | { variant: 'cap'; capText: string }
)

/** A distance marker at the point of the track that it measures to. */
export type EtMarkerExport = EtCard & { key: string; lat: number; lon: number; trackPointId: string }

function cardOf(marker: EtMarker, waypoint: Waypoint): EtCard {
  const { label: labelText, cap: capText } = etMarkerTexts(marker)
  // A cap wins over an icon, and an empty cap text still counts as a cap.
  if (capText !== undefined) return { variant: 'cap', labelText, capText }
  const iconId = etMarkerIcon(waypoint, marker)?.id
  return iconId ? { variant: 'icon', labelText, iconId } : { variant: 'distance', labelText }
}

export function collectEtMarkers({ waypoints }: Pick<Route, 'waypoints'>): EtMarkerExport[] {
  const found = waypoints.flatMap((waypoint) =>
    getEtMarkers(waypoint).flatMap((marker) => {
      const { type, trackPointId } = marker
      return type && trackPointId ? [{ waypoint, marker, trackPointId }] : []
    }),
  )
  if (!found.length) return []
  const wanted = new Set(found.map(({ trackPointId }) => trackPointId))
  // Holding just the wanted points in a map spares a search through the route for each marker.
  const points = new Map(
    waypoints.filter(({ t_uuid }) => wanted.has(t_uuid)).map((point) => [point.t_uuid, point]),
  )
  return found.flatMap(({ waypoint, marker, trackPointId }) => {
    // The point may have been deleted since.
    const point = points.get(trackPointId)
    // The loose comparison catches a missing point as well as null or undefined coordinates, but
    // lets 0 pass, which is a valid latitude or longitude.
    if (point?.lat == null || point.lon == null) return []
    const { lat, lon } = point
    // Built from the owning waypoint and the marker's index, since several markers may measure to
    // the same point.
    const key = `${waypoint.waypointid}_${marker.index}`
    return [{ ...cardOf(marker, waypoint), key, lat, lon, trackPointId }]
  })
}
