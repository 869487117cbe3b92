import { angularDiff } from '../bearings'
import { DUAL_CARRIAGEWAY, SMALL_TRACK_PISTE } from '../roadTypes'
import type { JunctionArm } from './junctionArm'
import { distanceBetween, pathLength, placeAfter } from './paths'

/** Roads that begin at one place and run this close in direction are one in a tulip. */
const SAME_PLACE_METERS = 12
const SAME_DIRECTION_DEG = 12
const SAME_CARRIAGEWAYS_DEG = 25
/** Carriageways that begin farther apart lie side by side. */
const SIDE_BY_SIDE_METERS = 5
/** Roads that come this much farther apart are two, however slowly. */
const PARTED_METERS = 12

/** The two sides of one road, each drawn by the map for itself. */
const areCarriageways = (arm: JunctionArm, other: JunctionArm): boolean =>
  [arm, other].every(({ isOneWay, typeId }) => isOneWay || typeId === DUAL_CARRIAGEWAY)

/** Two roads of one map that part, as where a slip road leaves. A path beside the road stays there. */
function part(arm: JunctionArm, other: JunctionArm): boolean {
  const reach = Math.min(pathLength(arm.path), pathLength(other.path))
  const [end, otherEnd] = [arm, other].map(({ path }) => placeAfter(path, reach))
  const apart = distanceBetween(arm.path[0]!, other.path[0]!)
  return arm.source === other.source && distanceBetween(end!, otherEnd!) - apart > PARTED_METERS
}

function isSameRoad(arm: JunctionArm, other: JunctionArm): boolean {
  if ((arm.isIn && other.isIn) || (arm.isOut && other.isOut)) return true
  if ((arm.isIn && other.isOut) || (arm.isOut && other.isIn)) return false
  const difference = angularDiff(arm.bearing, other.bearing)
  const apart = distanceBetween(arm.path[0]!, other.path[0]!)
  // A slip road begins on the other; carriageways lie side by side, or begin where the road splits.
  const lieApart = apart > SIDE_BY_SIDE_METERS || arm.isEntrance !== other.isEntrance
  if (areCarriageways(arm, other) && lieApart) return difference <= SAME_CARRIAGEWAYS_DEG
  return difference <= SAME_DIRECTION_DEG && apart <= SAME_PLACE_METERS && !part(arm, other)
}

/** Of several arms that are one road the one that the route takes, or else the one that a car would take. */
export function withoutRepeats(arms: readonly JunctionArm[], isSame = isSameRoad): JunctionArm[] {
  const rank = ({ isIn, isOut, source, typeId }: JunctionArm) =>
    (isIn || isOut ? 4 : 0) + (source === 'osm' ? 2 : 0) + (typeId === SMALL_TRACK_PISTE ? 0 : 1)
  const kept: JunctionArm[] = []
  for (const arm of arms.toSorted((a, b) => rank(b) - rank(a)))
    if (!kept.some((other) => isSame(arm, other))) kept.push(arm)
  return kept
}
