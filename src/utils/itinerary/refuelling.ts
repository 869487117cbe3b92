import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { getWaypointActions } from '../controls/waypointActions'
import { createItineraryRow } from './itineraryRow'
import { cumulativeDistances } from './neutralisations'

interface FuelPoint {
  km: number
  /** Driven in stages up to there, where that is known. */
  ssKm?: number
}

/**
 * Where petrol stations stand on the route. The distance that the roadbook prints restarts on the way, so
 * it can't tell.
 */
function petrolStations(waypoints: readonly Waypoint[]): number[] {
  const stations = waypoints.filter(
    (waypoint) => waypoint.show !== false && getWaypointActions(waypoint).includes('PetrolStation'),
  )
  if (!stations.length) return []
  const { km } = cumulativeDistances(waypoints)
  return stations.flatMap(({ t_uuid }) => km.get(t_uuid) ?? [])
}

/** Driven in finished stages up to a point of the route. */
const stageKmTo = (km: number, rows: readonly ItineraryRow[]): number =>
  rows
    .filter(({ rowType, t_mergedStage }) => rowType === 'ass' || t_mergedStage)
    .reduce((sum, { rowType, cumulativeKm, ssDistanceKm }) => {
      const length = ssDistanceKm ?? 0
      const start = rowType === 'ass' ? cumulativeKm - length : cumulativeKm
      return sum + Math.min(length, Math.max(0, km - start))
    }, 0)

const isRefuel = ({ rowType }: ItineraryRow): boolean => rowType === 'refuel'

/** How far it is from a refuelling point to the next one, in stages and on liaisons. */
function infoRow(row: ItineraryRow, next: FuelPoint, count: number, isTyped: boolean): ItineraryRow {
  const distance = next.km - (row.totalDistanceKm ?? 0)
  const isKnown = next.ssKm !== undefined && row.t_ssSoFarKm !== undefined
  const stages = isKnown ? Math.min(distance, Math.max(0, next.ssKm! - row.t_ssSoFarKm!)) : 0
  return createItineraryRow(crypto.randomUUID(), 'Control', 'refuel-info', row.waypointId, {
    controlId: String(count),
    controlIdFixed: true,
    location: 'Distance to Next Refuel',
    locationFixed: true,
    ssDistanceKm: stages,
    liaisonDistanceKm: distance - stages,
    totalDistanceKm: distance,
    ssDistanceParenthesized: true,
    liaisonDistanceParenthesized: true,
    totalDistanceParenthesized: true,
    highlightColor: 'yellow',
    sectionNumber: row.sectionNumber,
    distanceToNextRefuel: distance,
    allotedTimeIsManualOverride: isTyped,
  })
}

/** Follows each refuelling row with the distance to the next fuel, or to the end of the route. */
export function insertRefuelInfoRows(
  rows: readonly ItineraryRow[],
  totalRouteDistance: number,
  waypoints: readonly Waypoint[],
  totalSSDistance: number,
): ItineraryRow[] {
  const refuels = rows.filter(isRefuel)
  if (!refuels.length) return [...rows]
  const typed = new Set(
    waypoints.filter(({ safetyData }) => safetyData?.customAllotedTime).map(({ t_uuid }) => t_uuid),
  )
  const points: FuelPoint[] = [
    ...refuels.map((row) => ({ km: row.totalDistanceKm ?? 0, ssKm: row.t_ssSoFarKm })),
    ...petrolStations(waypoints).map((km) => ({ km, ssKm: stageKmTo(km, rows) })),
  ].sort((a, b) => a.km - b.km)
  const end: FuelPoint = { km: totalRouteDistance, ssKm: totalSSDistance }

  let count = 0
  return rows.flatMap((row) => {
    if (!isRefuel(row)) return row
    const at = row.totalDistanceKm ?? 0
    const next = [...points, end].find(({ km }) => km > at)
    return next ? [row, infoRow(row, next, ++count, typed.has(row.waypointId))] : row
  })
}
