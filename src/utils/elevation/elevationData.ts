import { ELEVATION_ACCUMULATION_THRESHOLD_M } from '@/constants'
import type { Waypoint } from '@/model/types'
import { changedStretch } from '../route/track/changedStretch'
import { MeasuredTrack } from '../route/track/measuredTrack'

/** The ground along a route, in columns: a route has tens of thousands of points. */
export interface ElevationData {
  /** Kilometres along the track from its first point; no roadbook setting changes them. */
  distances: Float64Array
  /** Metres; NaN where no elevation is known. */
  elevations: Float64Array
}

export interface ElevationStats {
  min: number
  max: number
  /** Kilometres to the first point that is as low as any. */
  minDistance: number
  maxDistance: number
  /** Kilometres to the last point with an elevation. */
  totalDistance: number
  totalClimb: number
  totalDescent: number
  accumulatedElevation: number
  startElevation: number
  finishElevation: number
  avgElevation: number
}

/** Profiles leave points at exactly 0 m out: that is what many recorders write when they know nothing. */
export const isUsable = (elevation: number): boolean => elevation !== 0 && !Number.isNaN(elevation)

/** Takes the stretches between the points as they were measured before, if they were. */
export function extractElevationData(
  waypoints: readonly Waypoint[],
  known?: Pick<MeasuredTrack, 'size' | 'lengthTo'>,
): ElevationData {
  const track = known?.size === waypoints.length ? known : measure(waypoints)
  const distances = new Float64Array(waypoints.length)
  const elevations = new Float64Array(waypoints.length)
  for (let i = 0; i < waypoints.length; i++) {
    if (i > 0) distances[i] = distances[i - 1]! + track.lengthTo(i)
    elevations[i] = waypoints[i]!.ele ?? NaN
  }
  return { distances, elevations }
}

function measure(waypoints: readonly Waypoint[]): MeasuredTrack {
  const track = new MeasuredTrack()
  track.follow(waypoints, changedStretch([], waypoints))
  return track
}

/** Null where no point has a usable elevation. */
export function calculateElevationStats({ distances, elevations }: ElevationData): ElevationStats | null {
  let [min, max, minDistance, maxDistance] = [Infinity, -Infinity, 0, 0]
  let [start, finish, sum, count] = [NaN, NaN, 0, 0]
  let [climb, descent, reference, lastDistance] = [0, 0, NaN, -1]

  for (let i = 0; i < elevations.length; i++) {
    const elevation = elevations[i]!
    if (!isUsable(elevation)) continue
    const distance = distances[i]!
    if (elevation < min) [min, minDistance] = [elevation, distance]
    if (elevation > max) [max, maxDistance] = [elevation, distance]
    if (count === 0) start = elevation
    finish = elevation
    sum += elevation
    count++

    if (distance <= lastDistance) continue
    lastDistance = distance
    const step = elevation - reference
    // Small steps add up against the same reference, so a gentle slope counts as well.
    if (Math.abs(step) < ELEVATION_ACCUMULATION_THRESHOLD_M) continue
    if (step > 0) climb += step
    else if (step < 0) descent -= step
    reference = elevation
  }
  if (count === 0) return null

  return {
    min,
    max,
    minDistance,
    maxDistance,
    totalDistance: lastDistance,
    totalClimb: Math.round(climb),
    totalDescent: Math.round(descent),
    accumulatedElevation: Math.round(climb),
    startElevation: start,
    finishElevation: finish,
    avgElevation: Math.round(sum / count),
  }
}
