import type { FilePoint } from './importPoint'
import { roundedKey } from './passNumbers'

/**
 * A recorder that stands still writes its place over and over. As many points are left there as there are waypoints:
 * between two points at one place the track has no heading.
 */
export function withoutStandstill(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  const waypointsAt = new Map<string, number>()
  for (const { key, point } of waypoints)
    for (const known of new Set([key, roundedKey(point)]))
      waypointsAt.set(known, (waypointsAt.get(known) ?? 0) + 1)
  let repeats = 0
  return track.filter(({ key }, index) => {
    repeats = key === track[index - 1]?.key ? repeats + 1 : 0
    return repeats < (waypointsAt.get(key) ?? 1)
  })
}
