import type { Position } from '@/utils/route/track/greatCircle'
import { bearing, destinationPoint } from '../gps/geometry'

/** Metres behind the exit that tell where it leads. */
const BEHIND_EXIT = 20
/** Metres from the entry to the point that gives its heading: so near that the ring keeps its length. */
const POINTER = 2
/** Degrees by which the road turns out of the ring at the exit, against the way that the ring turns. */
const TURN_OUT = 10

const turnAt = (road: readonly Position[], i: number) =>
  ((bearing(road[i]!, road[i + 1]!) - bearing(road[i - 1]!, road[i]!) + 540) % 360) - 180

/**
 * A roundabout's entry looks at the exit that is taken, whichever way the ring leads there: a point right behind the
 * entry points to it, and the ring keeps its length. Nothing where the road has no exit.
 */
export function withExit<P extends Position>(
  road: readonly P[],
  pointAt: (position: Position) => P,
): P[] | undefined {
  const entry = road[0]!
  const side = Math.sign(
    road.slice(1, 4).reduce((sum, _, i) => sum + (road[i + 2] ? turnAt(road, i + 1) : 0), 0),
  )
  const exit = road.findIndex((_, i) => i > 1 && i < road.length - 1 && turnAt(road, i) * side < -TURN_OUT)
  if (exit < 0) return undefined
  const behind = destinationPoint(road[exit]!, bearing(road[exit]!, road[exit + 1]!), BEHIND_EXIT)
  return [entry, pointAt(destinationPoint(entry, bearing(entry, behind), POINTER)), ...road.slice(1)]
}
