import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import type { JunctionArm } from './junctionArms'
import { bearingAfter, meanGap, pathLength } from './paths'
import { REACH_METERS, type RouteAround } from './routeAround'

/** A route that leaves a road's direction by more does not follow it. */
const FOLLOWS_DEG = 40
/** On the way to a point that lies far beyond what is known of a road, the road may bend. */
const MAY_FOLLOW_DEG = 70
/** For each metre that a road is too short to be compared: a long one is the likelier. */
const SHORTNESS = 0.1

/** How badly a road fits a part of the route; undefined where the route does not run along it. */
function misfit({ path: road }: JunctionArm, path: readonly Point[]): number | undefined {
  const [known, length] = [pathLength(road), pathLength(path)]
  const isSparse = path.length === 2 && length > REACH_METERS / 2
  const reach = Math.min(isSparse ? Infinity : REACH_METERS, known, length)
  // The route begins or ends here.
  if (reach === 0) return undefined
  const [wanted, bearing] = [bearingAfter(path, reach), bearingAfter(road, reach)]
  if (wanted === undefined || bearing === undefined) return undefined
  const limit = isSparse && length > 2 * known ? MAY_FOLLOW_DEG : FOLLOWS_DEG
  if (angularDiff(wanted, bearing) > limit) return undefined
  return meanGap(road, path, REACH_METERS) + SHORTNESS * Math.max(0, REACH_METERS - known)
}

/** The arm that a part of the route runs along. */
const followedArm = (arms: readonly JunctionArm[], path: readonly Point[]): JunctionArm | undefined =>
  arms
    .flatMap((arm) => {
      const rated = misfit(arm, path)
      return rated === undefined ? [] : [{ arm, misfit: rated }]
    })
    .sort((a, b) => a.misfit - b.misfit)[0]?.arm

/** The arms on which the route arrives and leaves; one and the same where it turns back. */
export function routeArms(
  arms: readonly JunctionArm[],
  { before, after }: RouteAround,
): { roadIn?: JunctionArm; roadOut?: JunctionArm } {
  const roadIn = followedArm(arms, before)
  const back = bearingAfter(before, REACH_METERS)
  const out = bearingAfter(after, REACH_METERS)
  const turnsBack = back !== undefined && out !== undefined && angularDiff(back, out) < 15
  return { roadIn, roadOut: followedArm(turnsBack ? arms : arms.filter((arm) => arm !== roadIn), after) }
}
