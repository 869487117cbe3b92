import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM, type Position } from './greatCircle'

/** So many points within so many kilometres are no drive ... */
const HALT_POINTS = 10
const HALT_KM = 0.005
/** ... until the track has left them this far behind: the longer a halt, the farther the receiver drifts. */
const LEFT_KM = 0.008

/**
 * Who halts to write a note records the drift of his receiver: a knot of points that leads everywhere and adds to
 * the distance. What is left of it are the points to keep, or a single one. The track's ends stay.
 */
export function withoutHalts<P extends Position>(track: readonly P[], isKept: (point: P) => boolean): P[] {
  const ends = new Set([track[0], track.at(-1)])
  const left: P[] = []
  for (let start = 0; start < track.length;) {
    const end = endOfHalt(track, start)
    const halt = track.slice(start, end)
    const kept = halt.filter((point) => ends.has(point) || isKept(point))
    left.push(...(kept.length ? kept : [halt[halt.length >> 1]!]))
    start = end
  }
  return left
}

/** The position behind the halt that begins here; that of the next point where none does. */
function endOfHalt(track: readonly Position[], start: number): number {
  let [north, east] = [0, 0]
  let end = start
  for (; end < track.length; end++) {
    const { lat, lon } = track[end]!
    const count = end - start
    const reach = count < HALT_POINTS ? HALT_KM : LEFT_KM
    const isAway =
      count > 0 &&
      greatCircleDistance(north / count, east / count, lat, lon, ROADBOOK_EARTH_RADIUS_KM) > reach
    if (isAway) break
    north += lat
    east += lon
  }
  return end - start < HALT_POINTS ? start + 1 : end
}
