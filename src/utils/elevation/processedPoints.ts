import { isUsable, type ElevationData } from './elevationData'
import type { ProfilePoint } from './profileLine'

/** Points of a profile as it is shown and printed. */
export const MAX_POINTS = 150
/** Metres by which a point may leave its neighbours' mean before it counts as a wrong measurement. */
const OUTLIER_DEVIATION = 200

/** The points that a profile is drawn from, in order along the track, each further on than the one before. */
export function getProcessedPoints({ distances, elevations }: ElevationData): ProfilePoint[] {
  const usable = new Int32Array(elevations.length)
  let count = 0
  let lastDistance = -1
  for (let i = 0; i < elevations.length; i++) {
    if (!isUsable(elevations[i]!) || distances[i]! <= lastDistance) continue
    usable[count++] = i
    lastDistance = distances[i]!
  }
  const positions = usable.subarray(0, count)
  const pointAt = (i: number): ProfilePoint => ({
    distance: distances[i]!,
    elevation: elevations[i]!,
    waypointIndex: i,
  })
  if (positions.length <= MAX_POINTS) return filterOutliers(Array.from(positions, pointAt))

  const { lowest, highest } = extremes(positions, elevations)
  const chosen = spread(positions.length, [lowest, highest]).map((index) => pointAt(positions[index]!))
  return filterOutliers(chosen, [elevations[positions[lowest]!]!, elevations[positions[highest]!]!])
}

function extremes(positions: Int32Array, elevations: Float64Array) {
  let lowest = 0
  let highest = 0
  for (let index = 1; index < positions.length; index++) {
    const elevation = elevations[positions[index]!]!
    if (elevation < elevations[positions[lowest]!]!) lowest = index
    if (elevation > elevations[positions[highest]!]!) highest = index
  }
  return { lowest, highest }
}

/** Indices spread evenly over a list, among them its ends and the given ones. */
function spread(length: number, given: readonly number[]): number[] {
  const taken = new Set([0, length - 1, ...given])
  const free = MAX_POINTS - taken.size
  const step = (length - 1) / (free + 1)
  for (let i = 1; i <= free; i++) taken.add(Math.min(Math.round(i * step), length - 1))
  return [...taken].sort((a, b) => a - b)
}

/** Brings single spikes down to their neighbours; real summits and valleys may be told as `kept` elevations. */
export function filterOutliers(
  points: readonly ProfilePoint[],
  kept: readonly number[] = [],
): ProfilePoint[] {
  return points.map((point, index) => {
    const before = points[index - 1]?.elevation
    const after = points[index + 1]?.elevation
    if (before === undefined || after === undefined || kept.includes(point.elevation)) return point
    const expected = (before + after) / 2
    const allowed = Math.max(OUTLIER_DEVIATION, Math.abs(after - before) / 2)
    return Math.abs(point.elevation - expected) <= allowed ? point : { ...point, elevation: expected }
  })
}
