import type { SectionHeader, Waypoint } from '../../model/types'
import { readIconTags, type IconTags } from './iconTags'

/**
 * One roadbook entry on its way through a recalculation. `waypoint` and its header are copies that
 * only this run knows; everything below them is shared with the route and must be replaced, never changed.
 */
export interface Entry {
  /** In the route. */
  position: number
  /** Among the roadbook entries, from 1: the number that warnings name. */
  number: number
  waypoint: Waypoint
  tags: IconTags
  /** Track distance from the entry before, as printed but never restarted. */
  leg: number
}

/** Drafts of the shown waypoints. A track always begins with one, whatever its first point says. */
export function draftEntries(points: readonly Waypoint[]): Entry[] {
  const entries: Entry[] = []
  points.forEach((point, position) => {
    if (!point.show && position > 0) return
    const waypoint: Waypoint = { ...point, show: true, waypointid: position }
    if (point.sectionHeader) waypoint.sectionHeader = { ...point.sectionHeader }
    entries.push({ position, number: entries.length + 1, waypoint, tags: readIconTags(point), leg: 0 })
  })
  return entries
}

function sameFields<T extends object>(draft: T, stored: T): boolean {
  for (const key in draft) if (draft[key] !== stored[key]) return false
  for (const key in stored) if (!(key in draft) && stored[key] !== undefined) return false
  return true
}

/** Puts the drafts that differ from their records into the route; the others leave theirs in place. */
export function publishEntries(entries: readonly Entry[], points: Waypoint[]): void {
  const published = new Map<SectionHeader, SectionHeader>()
  for (const { position, waypoint } of entries) {
    const stored = points[position]!
    if (waypoint.sectionHeader) {
      if (stored.sectionHeader && sameFields(waypoint.sectionHeader, stored.sectionHeader)) {
        published.set(waypoint.sectionHeader, stored.sectionHeader)
        waypoint.sectionHeader = stored.sectionHeader
      }
    }
    const inForce = waypoint.t_sectionHeader
    if (inForce) waypoint.t_sectionHeader = published.get(inForce) ?? inForce
    if (!sameFields(waypoint, stored)) points[position] = waypoint
  }
}
