import type { FilePoint } from './importPoint'

/**
 * A recorder that stands still writes its place over and over, and the lines of a map begin where the one before
 * ends. As many points are left there as there are waypoints: between two points at one place the track has no
 * heading.
 */
export function withoutStandstill(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  const waypointsAt = new Map<string, number>()
  for (const { key } of waypoints) waypointsAt.set(key, (waypointsAt.get(key) ?? 0) + 1)
  let repeats = 0
  return track.filter(({ key }, index) => {
    repeats = key === track[index - 1]?.key ? repeats + 1 : 0
    return repeats < (waypointsAt.get(key) ?? 1)
  })
}
