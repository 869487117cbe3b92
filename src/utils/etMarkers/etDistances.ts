import { KM_PER_MILE } from '../../constants'
import type { EtMarker } from '../../model/elements'
import type { Units, Waypoint } from '../../model/types'
import { greatCircleDistance, initialBearing, ROADBOOK_EARTH_RADIUS_KM } from '../track/greatCircle'
import { wholeHeading, type MeasuredTrack } from '../track/measuredTrack'
import { getEtMarkers, withEtMarkers } from './etMarkers'

/** What a marker prints while it cannot be told. */
export const NO_ET_DISTANCE = '---'

const YARDS_PER_MILE = 1760

/** Up from a remainder of 2 on, else down. */
export function roundToNearest5(value: number): number {
  return Math.floor(value / 5) * 5 + (value % 5 >= 2 ? 5 : 0)
}

/** A distance in the roadbook's unit as markers print it: "350m", "380yd". */
export function etDistanceText(distance: number, units: Units): string {
  const [small, name] = units === 'metric' ? [1000, 'm'] : [YARDS_PER_MILE, 'yd']
  return `${roundToNearest5(distance * small)}${name}`
}

/** The track as markers see it. */
export interface EtSight {
  points: readonly Waypoint[]
  /** Positions of the roadbook entries. */
  shown: readonly number[]
  track: MeasuredTrack
  units: Units
  calibration: number
}

interface Reading {
  distance: string
  heading: number | undefined
  /** Goes on to the next marker, since the oldest ones borrow it. */
  bearing: number
}

const unitsPerKm = (units: Units): number => (units === 'metric' ? 1 : 1 / KM_PER_MILE)

/** Looks ahead of the marker's waypoint first, since its point lies a few steps on. */
function findPoint(points: readonly Waypoint[], uuid: string, from: number): number {
  for (let position = from + 1; position < points.length; position++)
    if (points[position]!.t_uuid === uuid) return position
  return points.findIndex((point) => point.t_uuid === uuid)
}

/** Distance along the track from the roadbook entry before a point. */
function legTo(position: number, { points, track, units, calibration }: EtSight): number {
  let from = Math.max(position - 1, 0)
  while (from > 0 && !points[from]!.show) from--
  return track.lengthBetween(from, position) * unitsPerKm(units) * calibration
}

function readToTrackPoint(
  marker: EtMarker,
  at: number,
  order: number,
  sight: EtSight,
  bearing: number,
): Reading {
  const { shown, track, units } = sight
  const distance = etDistanceText(legTo(at, sight), units)
  if (marker.type === 'cap') {
    const heading = track.cap(at)
    return heading < 0 ? { distance, heading: undefined, bearing } : { distance, heading, bearing: heading }
  }
  const next = shown[order + 1]
  if (next === undefined) return { distance: NO_ET_DISTANCE, heading: undefined, bearing }
  const toNext = track.bearingBetween(at, next)
  return { distance, heading: wholeHeading(toNext), bearing: toNext }
}

/** Markers of the oldest roadbooks look at the next entries, straight and without calibration. */
function readToNextEntries(marker: EtMarker, order: number, sight: EtSight, bearing: number): Reading {
  const { shown, track, units } = sight
  const [own, ...ahead] = shown.slice(order, order + 4)
  const hops = marker.index === 2 ? 2 : 1
  const [from, to] = [ahead[hops - 1], ahead[hops]]
  const stops = [own!, ...ahead.slice(0, hops)]
  let length = 0
  if (stops.length > hops)
    stops.slice(1).forEach((stop, index) => (length += track.distanceBetween(stops[index]!, stop)))
  const heading = from !== undefined && to !== undefined ? track.bearingBetween(from, to) : bearing
  return {
    distance: etDistanceText(length * unitsPerKm(units), units),
    heading: wholeHeading(heading),
    bearing: heading,
  }
}

/**
 * Measures the markers of roadbook entry number `order`, counted from 0. The waypoint comes back as it is
 * when its markers read the same as before, else as a copy.
 */
export function applyEtDistanceCaps(
  waypoint: Waypoint,
  order: number,
  sight: EtSight,
  runningBearing: number,
): { waypoint: Waypoint; bearing: number } {
  const markers = getEtMarkers(waypoint)
  let bearing = runningBearing
  let isNew = markers.length > 0 && !waypoint.etDistanceMarkers
  const measured = markers.map((marker) => {
    if (!marker.type) return marker
    let reading: Reading
    if (marker.trackPointId) {
      const at = findPoint(sight.points, marker.trackPointId, sight.shown[order]!)
      // The point was deleted: its marker keeps what it last read.
      if (at < 0) return marker
      reading = readToTrackPoint(marker, at, order, sight, bearing)
    } else reading = readToNextEntries(marker, order, sight, bearing)
    bearing = reading.bearing
    const { distance, heading } = reading
    if (marker.distance === distance && marker.heading === heading) return marker
    isNew = true
    return { ...marker, distance, heading }
  })
  return { waypoint: isNew ? withEtMarkers(waypoint, measured) : waypoint, bearing }
}

/** What a marker would read if its track point lay elsewhere, as while that point is being dragged. */
export function computeEtDistanceForPosition(
  points: readonly Waypoint[],
  waypointIndex: number,
  trackPointUuid: string,
  lat: number,
  lon: number,
  units: Units,
  distanceCalibration: number | undefined,
  isCap: boolean,
): { distance: string; heading: number | undefined } {
  const at = points.findIndex((point) => point.t_uuid === trackPointUuid)
  if (waypointIndex < 0 || at <= waypointIndex) return { distance: NO_ET_DISTANCE, heading: undefined }
  let length = 0
  for (let i = waypointIndex + 1; i <= at; i++) {
    const from = points[i - 1]!
    const to = i === at ? { lat, lon } : points[i]!
    length += greatCircleDistance(from.lat, from.lon, to.lat, to.lon, ROADBOOK_EARTH_RADIUS_KM)
  }
  const target = isCap ? points[at + 1] : points.find((point, index) => index > waypointIndex && point.show)
  return {
    distance: etDistanceText(length * unitsPerKm(units) * (Number(distanceCalibration) || 1), units),
    heading: target && wholeHeading(initialBearing(lat, lon, target.lat, target.lon)),
  }
}
