import type { Waypoint } from '@/model/types'
import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { speakingIcons } from './iconTags'

/** Metres within which a control counts as passed; 0 for a waypoint that is not validated. */
function validationRadius(waypoint: Waypoint): number {
  const radii = speakingIcons(waypoint).map(({ gpx_tags, options }) =>
    gpx_tags && typeof options?.open === 'number' ? (options.clear ?? 0) : 0,
  )
  return Math.max(0, ...radii)
}

/**
 * Controls that are not neighbours but whose circles meet, so that a crew could validate one out of
 * turn: `waypointid` to the places, from 1, of the others in the exported list.
 */
export function detectNonAdjacentOverlaps(exported: readonly Waypoint[]): Map<number, number[]> {
  const controls = exported
    .map((waypoint, index) => ({ waypoint, place: index + 1, radius: validationRadius(waypoint) }))
    .filter(({ radius }) => radius > 0)
  const overlaps = new Map<number, number[]>()
  const record = (waypoint: Waypoint, place: number) =>
    overlaps.set(
      waypoint.waypointid,
      [...(overlaps.get(waypoint.waypointid) ?? []), place].sort((a, b) => a - b),
    )
  controls.forEach((one, index) => {
    for (const other of controls.slice(index + 2)) {
      const { lat, lon } = one.waypoint
      const metres =
        greatCircleDistance(lat, lon, other.waypoint.lat, other.waypoint.lon, ROADBOOK_EARTH_RADIUS_KM) * 1000
      if (metres >= one.radius + other.radius) continue
      record(one.waypoint, other.place)
      record(other.waypoint, one.place)
    }
  })
  return overlaps
}
