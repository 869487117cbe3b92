import type { DerivedWaypointFields, SectionHeader, Waypoint } from '../../model/types'
import { readIconTags, type IconTags } from './iconTags'

type KeptOnTrackPoint =
  | 't_cap'
  | 't_baseColor'
  | 't_orangeActive'
  | 't_yellowActive'
  | 't_stageSpeed'
  | 't_dssCustomSpeed'
  | 't_allotedTimeOverride'
  | 't_maxTimeOverride'
  | 't_estimatedTimeOverride'
  | 't_firstBikeDueOverride'
  | 't_firstCarDueOverride'

/**
 * What only a roadbook entry carries. Drafts name all of it from the start: records of one shape are read
 * several times faster.
 */
export const ENTRY_FIELDS: Record<Exclude<keyof DerivedWaypointFields, KeptOnTrackPoint>, undefined> = {
  t_ordinal: undefined,
  t_distance: undefined,
  t_partialDistance: undefined,
  t_deltaDistance: undefined,
  t_reset: undefined,
  t_headingChange: undefined,
  t_speed: undefined,
  t_tsdSeconds: undefined,
  t_controlOrdinal: undefined,
  t_controlId: undefined,
  t_cp: undefined,
  t_cpn: undefined,
  t_ss: undefined,
  t_ssDistanceCountdown: undefined,
  t_ssDistanceToNextSSCountdown: undefined,
  t_sectionHeader: undefined,
  t_sectionTimeAllowed: undefined,
  t_next_has_header: undefined,
  t_next_is_close: undefined,
  t_next_has_danger_3: undefined,
  t_has_any_danger: undefined,
  t_danger_number: undefined,
  t_danger2: undefined,
  t_danger3: undefined,
  t_dz: undefined,
  t_fz: undefined,
  t_dn: undefined,
  t_fn: undefined,
  t_midZone: undefined,
  t_midZoneDN: undefined,
  t_close: undefined,
  t_wpc: undefined,
  t_wpe: undefined,
  t_wpm: undefined,
  t_wpn: undefined,
  t_wps: undefined,
  t_wpv: undefined,
}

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

function draft(point: Waypoint, position: number): Waypoint {
  const waypoint: Waypoint = 't_ordinal' in point ? { ...point } : { ...ENTRY_FIELDS, ...point }
  waypoint.show = true
  waypoint.waypointid = position
  if (point.sectionHeader) waypoint.sectionHeader = { ...point.sectionHeader }
  return waypoint
}

/** Drafts of the shown waypoints. A track always begins with one, whatever its first point says. */
export function draftEntries(points: readonly Waypoint[]): Entry[] {
  const entries: Entry[] = []
  for (let position = 0; position < points.length; position++) {
    const point = points[position]!
    if (!point.show && position > 0) continue
    const waypoint = draft(point, position)
    entries.push({ position, number: entries.length + 1, waypoint, tags: readIconTags(point), leg: 0 })
  }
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
