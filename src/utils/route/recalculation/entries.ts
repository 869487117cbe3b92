import type { DerivedWaypointFields, SectionHeader, Waypoint } from '@/model/types'
import { waypointMeaning, type SignMeaning } from '@/model/icons/meaning'
import { seedOf, type Seed } from './seeds'

type KeptOnTrackPoint = 't_cap' | 't_baseColor' | 't_orangeActive' | 't_yellowActive' | 't_stageSpeed'

type EntryField = Exclude<keyof DerivedWaypointFields, KeptOnTrackPoint>

/**
 * A copy that names from the start what only a roadbook entry carries. Named one by one and in front, these
 * fields give all entries one layout, and make a copy of one ten times faster than behind the others.
 */
function withEntryFields(point: Waypoint): Waypoint & Record<EntryField, unknown> {
  return {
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
    t_onTheWay: undefined,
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
    ...point,
  }
}

const ENTRY_FIELDS = Object.keys(withEntryFields({} as Waypoint)) as EntryField[]

/** A waypoint that was turned back into a track point would go on counting in distances and zones. */
export function withoutEntryFields(waypoint: Waypoint): Waypoint {
  const point = { ...waypoint }
  for (const field of ENTRY_FIELDS) delete point[field]
  return point
}

/**
 * One roadbook entry on its way through a recalculation. `waypoint` and its header are copies that
 * only this run knows; everything below them is shared with the route and must be replaced, never changed.
 */
export interface EntryDraft {
  /** In the route. */
  position: number
  /** Among the roadbook entries, from 1: the number that warnings name. */
  number: number
  waypoint: Waypoint
  tags: SignMeaning
  /** Track distance from the entry before, as printed but never restarted. */
  leg: number
}

function draft(point: Waypoint, position: number): Waypoint {
  // Copied in either case: copies share a layout that is not the one of their first original.
  const waypoint: Waypoint = { ...('t_ordinal' in point ? point : withEntryFields(point)) }
  waypoint.show = true
  waypoint.waypointid = position
  if (point.sectionHeader) waypoint.sectionHeader = { ...point.sectionHeader }
  return waypoint
}

/** Drafts of the waypoints at these positions. */
export function draftEntries(points: readonly Waypoint[], positions: readonly number[]): EntryDraft[] {
  return positions.map((position, index) => {
    const point = points[position]!
    return {
      position,
      number: index + 1,
      waypoint: draft(point, position),
      tags: waypointMeaning(point),
      leg: 0,
    }
  })
}

/** A draft began as a copy, so it has every field of its record. */
function sameFields<T extends object>(draft: T, stored: T): boolean {
  for (const key in draft) if (draft[key] !== stored[key]) return false
  return true
}

/** Puts a changed copy in the place of a point of the route. */
export type Replace = (position: number, waypoint: Waypoint) => void

/**
 * Puts the drafts that differ from their records into the route; the others leave theirs in place. The
 * result is what the route now stores besides what is derived.
 */
export function publishEntries(
  entries: readonly EntryDraft[],
  points: readonly Waypoint[],
  replace: Replace,
): Seed[] {
  const seeds: Seed[] = []
  const published = new Map<SectionHeader, SectionHeader>()
  for (const { position, waypoint } of entries) {
    const stored = points[position]!
    const { sectionHeader } = waypoint
    if (sectionHeader && stored.sectionHeader && sameFields(sectionHeader, stored.sectionHeader)) {
      published.set(sectionHeader, stored.sectionHeader)
      waypoint.sectionHeader = stored.sectionHeader
    }
    const inForce = waypoint.t_sectionHeader
    if (inForce) waypoint.t_sectionHeader = published.get(inForce) ?? inForce
    if (sameFields(waypoint, stored)) continue
    const seed = seedOf(stored, waypoint)
    if (seed) seeds.push(seed)
    replace(position, waypoint)
  }
  return seeds
}
