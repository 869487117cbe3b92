import type { Waypoint } from '../../model/types'
import type { ItineraryRow } from '../../types/itinerary'
import { getWaypointAction } from '../controls/waypointActions'
import { cumulativeDistances } from './neutralisations'

/** The longest stretch without fuel, start and finish of the route included. */
export function calculateLongestRefuelDistance(
  rows: readonly ItineraryRow[],
  totalRouteDistance: number,
  waypoints: readonly Waypoint[] = [],
): number {
  const { km } = cumulativeDistances(waypoints)
  const stations = waypoints.filter((waypoint) => getWaypointAction(waypoint) === 'PetrolStation')
  const points = [
    ...rows.filter(({ rowType }) => rowType === 'refuel').map(({ totalDistanceKm }) => totalDistanceKm),
    ...stations.map(({ t_uuid }) => km.get(t_uuid)),
  ]
    .filter((point) => point != null)
    .sort((a, b) => a - b)
  const ends = [...points, totalRouteDistance]
  return Math.max(...ends.map((end, index) => end - (ends[index - 1] ?? 0)))
}
