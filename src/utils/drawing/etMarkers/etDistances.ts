import { KM_PER_MILE } from '@/constants'
import type { EtMarker } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { neighbourEntry } from '@/utils/route/neighbourEntry'
import {
  greatCircleDistance,
  initialBearing,
  ROADBOOK_EARTH_RADIUS_KM,
} from '@/utils/route/track/greatCircle'
import { wholeHeading } from '@/utils/route/track/measuredTrack'
import { ensureEtMarkers, hasEtMarkers } from './etMarkers'

/** What a marker prints while it cannot be told. */
export const NO_ET_DISTANCE = '---'

export type DistanceUnit = 'kilometers' | 'miles'

const milesToYards = (miles: number): number => miles * 1760

/** Up from a remainder of 2 on, else down. */
export function roundToNearest5(value: number): number {
  return Math.floor(value / 5) * 5 + (value % 5 >= 2 ? 5 : 0)
}

/** A distance in the roadbook's unit as markers print it: "350m", "380yd". */
function etDistanceText(distance: number, unit: DistanceUnit): string {
  return unit === 'kilometers'
    ? `${roundToNearest5(distance * 1000)}m`
    : `${roundToNearest5(milesToYards(distance))}yd`
}

type Place = Pick<Waypoint, 'lat' | 'lon'>

const bearing = (from: Place, to: Place): number => initialBearing(from.lat, from.lon, to.lat, to.lon)

function distance(from: Place, to: Place, unit: DistanceUnit): number {
  const km = greatCircleDistance(from.lat, from.lon, to.lat, to.lon, ROADBOOK_EARTH_RADIUS_KM)
  return unit === 'kilometers' ? km : km / KM_PER_MILE
}

const nextEntry = (points: readonly Waypoint[], position: number): Waypoint | undefined =>
  points[neighbourEntry(points, position, 1)]

/** The way along the track, in the roadbook's unit: a track point knows its distance from the entry before it. */
function wayBetween(points: readonly Waypoint[], from: number, to: number): number {
  let way = points[to]!.t_deltaDistance ?? 0
  for (let i = from + 1; i < to; i++) if (points[i]!.show) way += points[i]!.t_deltaDistance ?? 0
  return way
}

/**
 * Writes what a marker reads into it. `runningHeading` goes from marker to marker, since the oldest ones borrow it
 * where they have none of their own; the result is what the next one gets.
 */
function applyOneEtMarker(
  waypoint: Waypoint,
  points: readonly Waypoint[],
  marker: EtMarker,
  unit: DistanceUnit,
  runningHeading: number,
): number {
  const { trackPointId, type } = marker
  if (!trackPointId) return readToNextEntries(waypoint, points, marker, unit, runningHeading)
  const from = waypoint.waypointid
  const at = points.findIndex((point, position) => position > from && point.t_uuid === trackPointId)
  if (at < 0) {
    // A file may hold a marker whose point is gone: it keeps what it last read.
    if (points.some(({ t_uuid }) => t_uuid === trackPointId))
      Object.assign(marker, { distance: NO_ET_DISTANCE, heading: undefined })
    return runningHeading
  }
  const point = points[at]!
  const isMeasured = type === 'cap' || nextEntry(points, from)
  marker.distance = isMeasured ? etDistanceText(wayBetween(points, from, at), unit) : NO_ET_DISTANCE
  if (type === 'cap') {
    const hasWayOn = (point.t_cap ?? -1) >= 0
    marker.heading = hasWayOn ? point.t_cap : undefined
    return hasWayOn ? point.t_cap! : runningHeading
  }
  const next = nextEntry(points, at)
  const heading = next && bearing(point, next)
  marker.heading = heading === undefined ? undefined : wholeHeading(heading)
  return heading ?? runningHeading
}

/** Markers of the oldest roadbooks look at the next entries, straight and without calibration. */
function readToNextEntries(
  waypoint: Waypoint,
  points: readonly Waypoint[],
  marker: EtMarker,
  unit: DistanceUnit,
  runningHeading: number,
): number {
  const stops = [waypoint]
  const hops = marker.index === 2 ? 2 : 1
  while (stops.length < hops + 2) {
    const next = nextEntry(points, stops.at(-1)!.waypointid)
    if (!next) break
    stops.push(next)
  }
  let length = 0
  if (stops.length > hops)
    for (let hop = 1; hop <= hops; hop++) length += distance(stops[hop - 1]!, stops[hop]!, unit)
  const heading = stops.length === hops + 2 ? bearing(stops[hops]!, stops[hops + 1]!) : runningHeading
  Object.assign(marker, { distance: etDistanceText(length, unit), heading: wholeHeading(heading) })
  return heading
}

/**
 * Measures the markers of a roadbook entry, and writes them into it anew where they read otherwise than
 * before. The points have their distances and headings already. Returns the running heading.
 */
export function applyEtDistanceCaps(
  waypoint: Waypoint,
  points: readonly Waypoint[],
  unit: DistanceUnit,
  runningHeading: number,
): number {
  if (!hasEtMarkers(waypoint)) return runningHeading
  const before = ensureEtMarkers(waypoint)
  let heading = runningHeading
  const measured = before.map((marker) => {
    if (!marker.type) return marker
    const now = { ...marker }
    heading = applyOneEtMarker(waypoint, points, now, unit, heading)
    return now.distance === marker.distance && now.heading === marker.heading ? marker : now
  })
  if (measured.some((marker, index) => marker !== before[index])) waypoint.etDistanceMarkers = measured
  return heading
}

/** What a marker would read if its track point lay elsewhere, as while that point is being dragged. */
export function computeEtDistanceForPosition(
  points: readonly Waypoint[],
  waypointIndex: number,
  trackPointUuid: string,
  here: { lat: number; lon: number },
  { unit, distanceCalibration, isCap }: { unit: DistanceUnit; distanceCalibration?: number; isCap: boolean },
): { distance: string; heading: number | undefined } {
  const at = points.findIndex((point) => point.t_uuid === trackPointUuid)
  if (waypointIndex < 0 || at <= waypointIndex) return { distance: NO_ET_DISTANCE, heading: undefined }
  let length = 0
  for (let i = waypointIndex + 1; i <= at; i++)
    length += distance(points[i - 1]!, i === at ? here : points[i]!, unit)
  const target = isCap ? points[at + 1] : nextEntry(points, at)
  return {
    distance: etDistanceText(length * (Number(distanceCalibration) || 1), unit),
    heading: target && wholeHeading(bearing(here, target)),
  }
}
