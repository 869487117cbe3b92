import type { Waypoint } from '@/model/types'
import type { RoadbookState } from './types'

/** Puts a copy with these fields in the place of the waypoint at a position; false when none is there. */
export function changeWaypoint(
  { roadbook: { waypoints } }: Pick<RoadbookState, 'roadbook'>,
  index: number,
  fields: Partial<Waypoint>,
): boolean {
  const waypoint = waypoints[index]
  if (waypoint) waypoints[index] = { ...waypoint, ...fields }
  return waypoint !== undefined
}

/** The given position, or that of the selected waypoint where none is given. */
export const givenOrSelected = (
  { selectedWptId }: Pick<RoadbookState, 'selectedWptId'>,
  index = -1,
): number => (index < 0 ? selectedWptId : index)

/** How callers from outside name a waypoint: by its identity, or by its place in the route. */
export interface WaypointReference {
  t_uuid?: string
  waypointId?: number
}

/** A place in the route holds until the next edit only: what goes on for longer keeps the identity. */
export function identityOf(
  { roadbook }: Pick<RoadbookState, 'roadbook'>,
  name: string | number | undefined = '',
): string {
  return typeof name === 'number' ? (roadbook.waypoints[name]?.t_uuid ?? '') : name
}

/** Position of the waypoint with this identity, or -1. */
export function findWaypoint(
  { roadbook }: Pick<RoadbookState, 'roadbook'>,
  uuid: string | undefined,
): number {
  return uuid ? roadbook.waypoints.findIndex(({ t_uuid }) => t_uuid === uuid) : -1
}
