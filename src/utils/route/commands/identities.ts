import { getEmptyWaypoint, newWaypointUuid } from '@/model/emptyWaypoint'
import type { OldEtSlot, Waypoint } from '@/model/types'

/** What no waypoint is without. The slots for distance markers belong to an older form. */
const NEEDED = Object.entries(getEmptyWaypoint()).flatMap(([key, value]) =>
  value === undefined || key.startsWith('et') ? [] : [key as keyof Waypoint],
)

/** A waypoint of its own with a new waypoint's fields for those it lacks. */
export function completeWaypoint(given: Partial<Waypoint>): Waypoint {
  if (NEEDED.every((key) => given[key] !== undefined)) return { ...(given as Waypoint) }
  const fields = Object.entries(given).filter(([, value]) => value !== undefined)
  return Object.assign(getEmptyWaypoint(), Object.fromEntries(fields))
}

/** The identities that some points have already, on the route or twice among themselves. */
export function takenIdentities(points: readonly Waypoint[], route: readonly Waypoint[]): Set<string> {
  const own = new Set<string>()
  const taken = new Set<string>()
  for (const { t_uuid } of points) (own.has(t_uuid) ? taken : own).add(t_uuid)
  for (const { t_uuid } of route) if (own.has(t_uuid)) taken.add(t_uuid)
  return taken
}

/**
 * Gives new identities to points about to be inserted where theirs are `taken`, and has what refers to
 * these points among the inserted ones follow. The points are changed: they are not in a route yet.
 */
export function renewIdentities(points: Waypoint[], taken: ReadonlySet<string>): void {
  if (taken.size === 0) return
  const renewed = new Map<string, string>()
  for (const point of points) {
    if (!taken.has(point.t_uuid)) continue
    const uuid = newWaypointUuid()
    if (!renewed.has(point.t_uuid)) renewed.set(point.t_uuid, uuid)
    point.t_uuid = uuid
    // A safety item is looked up by its own identity, wherever it stands.
    if (point.geoSafetyItems)
      point.geoSafetyItems = point.geoSafetyItems.map((item) => ({ ...item, eId: crypto.randomUUID() }))
  }

  const now = (uuid: string) => renewed.get(uuid) ?? uuid
  const follow = <T extends OldEtSlot>(marker: T): T =>
    marker.trackPointId ? { ...marker, trackPointId: now(marker.trackPointId) } : marker
  for (const point of points) {
    if (point.etDistanceMarkers) point.etDistanceMarkers = point.etDistanceMarkers.map(follow)
    if (point.etFirstDistanceCapIcon) point.etFirstDistanceCapIcon = follow(point.etFirstDistanceCapIcon)
    if (point.etSecondDistanceCapIcon) point.etSecondDistanceCapIcon = follow(point.etSecondDistanceCapIcon)
    if (point.geoSafetyItems)
      point.geoSafetyItems = point.geoSafetyItems.map((item) => ({ ...item, waypointId: point.t_uuid }))
    if (point.safetyData?.covers)
      point.safetyData = { ...point.safetyData, covers: point.safetyData.covers.map(now) }
  }
}
