import type { DerivedWaypointFields, Waypoint } from '../../model/types'
import type { MeasuredTrack } from '../track/measuredTrack'
import type { Entry } from './entries'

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

/** What only a roadbook entry carries; a type check keeps the list whole. */
const ENTRY_FIELDS: Record<Exclude<keyof DerivedWaypointFields, KeptOnTrackPoint>, true> = {
  t_ordinal: true,
  t_distance: true,
  t_partialDistance: true,
  t_deltaDistance: true,
  t_reset: true,
  t_headingChange: true,
  t_speed: true,
  t_tsdSeconds: true,
  t_controlOrdinal: true,
  t_controlId: true,
  t_cp: true,
  t_cpn: true,
  t_ss: true,
  t_ssDistanceCountdown: true,
  t_ssDistanceToNextSSCountdown: true,
  t_sectionHeader: true,
  t_sectionTimeAllowed: true,
  t_next_has_header: true,
  t_next_is_close: true,
  t_next_has_danger_3: true,
  t_has_any_danger: true,
  t_danger_number: true,
  t_danger2: true,
  t_danger3: true,
  t_dz: true,
  t_fz: true,
  t_dn: true,
  t_fn: true,
  t_midZone: true,
  t_midZoneDN: true,
  t_close: true,
  t_wpc: true,
  t_wpe: true,
  t_wpm: true,
  t_wpn: true,
  t_wps: true,
  t_wpv: true,
}

/** A waypoint that was turned back into a track point would go on counting in distances and zones. */
function withoutEntryFields(waypoint: Waypoint): Waypoint {
  return Object.fromEntries(
    Object.entries(waypoint).filter(([field]) => !(field in ENTRY_FIELDS)),
  ) as Waypoint & object
}

/** Gives the hidden points their heading and the colours of the track, which the map draws. */
export function paintTrackPoints(points: Waypoint[], entries: readonly Entry[], track: MeasuredTrack): void {
  entries.forEach(({ position, waypoint }, index) => {
    const { t_baseColor, t_orangeActive, t_yellowActive } = waypoint
    const end = entries[index + 1]?.position ?? points.length
    for (let i = position + 1; i < end; i++) {
      const point = points[i]!
      const t_cap = track.cap(i)
      const leftover = point.t_ordinal !== undefined
      if (
        point.t_cap === t_cap &&
        point.t_baseColor === t_baseColor &&
        point.t_orangeActive === t_orangeActive &&
        point.t_yellowActive === t_yellowActive &&
        !leftover
      )
        continue
      const kept = leftover ? withoutEntryFields(point) : point
      points[i] = { ...kept, t_cap, t_baseColor, t_orangeActive, t_yellowActive }
    }
  })
}
