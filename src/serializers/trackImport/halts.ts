import { metersBetween } from './insertion'
import type { FilePoint } from './merge'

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

/** So many points within so many metres are no drive. */
const HALT_POINTS = 10
const HALT_METERS = 5

/**
 * Who halts to write a note records the drift of his receiver: a knot of points that leads everywhere and adds to
 * the distance. What is left of it are the waypoints on it, or one point.
 */
export function withoutHalts(track: readonly FilePoint[], waypoints: readonly FilePoint[]): FilePoint[] {
  const keys = new Set(waypoints.map(({ key }) => key))
  const kept: FilePoint[] = []
  for (let start = 0; start < track.length;) {
    const end = endOfHalt(track, start)
    const halt = track.slice(start, end)
    const named = halt.filter(({ key }) => keys.has(key))
    kept.push(...(named.length ? named : [halt[halt.length >> 1]!]))
    start = end
  }
  return kept
}

/** The position behind the halt that begins here; that of the next point where none does. */
function endOfHalt(track: readonly FilePoint[], start: number): number {
  const sum = { lat: 0, lon: 0 }
  let end = start
  for (; end < track.length; end++) {
    const { lat, lon } = track[end]!.point
    const count = end - start
    if (count && metersBetween({ lat: sum.lat / count, lon: sum.lon / count }, { lat, lon }) > HALT_METERS)
      break
    sum.lat += lat
    sum.lon += lon
  }
  return end - start < HALT_POINTS ? start + 1 : end
}
