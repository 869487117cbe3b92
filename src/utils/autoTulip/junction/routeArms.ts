import type { Point } from '@/model/elements'
import { angularDiff } from '../bearings'
import type { JunctionArm } from './junctionArms'
import { bearingAfter, meanGap, pathLength } from './paths'
import { REACH_METERS, type RouteAround } from './routeAround'

/** A route that leaves a road's direction by more does not follow it. */
const FOLLOWS_DEG = 40
/** Between points that lie far apart, the road may bend. */
const MAY_FOLLOW_DEG = 70

/** The arm that a part of the route runs along. */
function followedArm(arms: readonly JunctionArm[], path: readonly Point[]): JunctionArm | undefined {
  const reach = Math.min(REACH_METERS, pathLength(path))
  const bearing = bearingAfter(path, reach)
  if (bearing === undefined) return undefined
  const isSparse = path.length === 2 && pathLength(path) > REACH_METERS / 2
  const limit = isSparse ? MAY_FOLLOW_DEG : FOLLOWS_DEG
  return arms
    .filter((arm) => angularDiff(bearingAfter(arm.path, reach) ?? arm.bearing, bearing) <= limit)
    .map((arm) => ({ arm, gap: meanGap(arm.path, path, REACH_METERS) }))
    .sort((a, b) => a.gap - b.gap)[0]?.arm
}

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
