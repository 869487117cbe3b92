import type { Point } from '@/model/elements'
import { angularDiff, directionOf, normalizeBearing } from '../bearings'
import type { DetectorParams } from './detectorParams'
import { findSeed, floodFillRoad, isOnRoad, type RoadMask } from './roadPixels'
import { clusterHits, nearestBearing, sampleSpokes } from './spokes'

/** Between two directions that a step may take. */
const TURN_STEP_DEG = 5

/** A road followed from the waypoint outwards. */
export interface TracedBranch {
  /** Where it crosses the rings. */
  bearing: number
  /** Its middle in the picture's pixels; the first point is the waypoint. */
  points: Point[]
}

/** What a picture tells about its roads, whichever way the route goes. */
export interface TraceContext {
  /** The roads that hang together with the waypoint. */
  mask: RoadMask
  /** How far roads are followed. */
  reach: number
  /** Bearings of the roads that leave the waypoint. */
  arms: number[]
  params: DetectorParams
}

/** Undefined where no road passes near the waypoint. */
export function buildTraceContext(roads: RoadMask, params: DetectorParams): TraceContext | undefined {
  const half = roads.width / 2
  const seed = findSeed(roads, Math.round(half * params.seedSearchRadiusFraction))
  if (!seed) return undefined
  const reach = Math.round(half * params.traceRadiusFraction)
  return {
    mask: floodFillRoad(roads, seed, reach),
    reach,
    arms: clusterHits(sampleSpokes(roads, params), params.clusterToleranceDeg),
    params,
  }
}

/** The middle of the road beside a point, across the direction of travel; the left one of two equally near. */
function recenterOnRoad(
  mask: RoadMask,
  point: Point,
  direction: Point,
  halfWidth: number,
): Point | undefined {
  const at = (offset: number): Point => ({
    x: point.x - direction.y * offset,
    y: point.y + direction.x * offset,
  })
  let nearest = Infinity
  let middle: number | undefined
  let start: number | undefined
  for (let offset = -halfWidth; offset <= halfWidth + 1; offset++) {
    const { x, y } = at(offset)
    if (offset <= halfWidth && isOnRoad(mask, x, y)) {
      start ??= offset
      continue
    }
    if (start === undefined) continue
    const end = offset - 1
    const distance = start <= 0 && end >= 0 ? 0 : Math.min(Math.abs(start), Math.abs(end))
    if (distance < nearest) {
      nearest = distance
      middle = (start + end) / 2
    }
    start = undefined
  }
  return middle === undefined ? undefined : at(middle)
}

/** Steps of one pixel along a direction before the road ends. */
function clearRun(mask: RoadMask, from: Point, direction: Point, limit: number): number {
  let run = 0
  while (run < limit && isOnRoad(mask, from.x + direction.x * (run + 1), from.y + direction.y * (run + 1)))
    run++
  return run
}

/** Goes straight on where the road does, else where it stays clear the longest. */
function nextHeading(
  mask: RoadMask,
  from: Point,
  heading: number,
  step: number,
  maxTurn: number,
): number | undefined {
  let aligned: number | undefined
  let longest = heading
  let longestRun = 0
  for (let turn = -maxTurn; turn <= maxTurn; turn += TURN_STEP_DEG) {
    const run = clearRun(mask, from, directionOf(heading + turn), 2 * step)
    if (run >= step && (aligned === undefined || Math.abs(turn) < Math.abs(aligned))) aligned = turn
    if (run > longestRun) {
      longestRun = run
      longest = heading + turn
    }
  }
  if (aligned !== undefined) return heading + aligned
  return longestRun < Math.max(1, step / 2) ? undefined : longest
}

/** Follows a road from the waypoint; undefined where there is none at its bearing after all. */
function traceBranch({ mask, reach, params }: TraceContext, bearing: number): TracedBranch | undefined {
  const step = Math.max(1, params.traceStepPx)
  const centre: Point = { x: mask.width / 2, y: mask.height / 2 }
  const start = Math.max(step, Math.round(centre.x * params.seedSearchRadiusFraction))
  const ahead = (from: Point, direction: Point, distance: number): Point => ({
    x: from.x + direction.x * distance,
    y: from.y + direction.y * distance,
  })
  let direction = directionOf(bearing)
  let heading: number | undefined = bearing
  let here = recenterOnRoad(mask, ahead(centre, direction, start), direction, params.traceHalfWidthPx)
  if (!here) return undefined

  const points = [centre, here]
  for (let steps = Math.ceil(reach / step) + 8; steps > 0; steps--) {
    heading = nextHeading(mask, here, heading, step, params.traceMaxTurnDeg)
    if (heading === undefined) break
    direction = directionOf(heading)
    const straight = ahead(here, direction, step)
    here = recenterOnRoad(mask, straight, direction, params.traceHalfWidthPx) ?? straight
    if (!isOnRoad(mask, here.x, here.y)) break
    points.push(here)
    if (Math.hypot(here.x - centre.x, here.y - centre.y) > reach) break
  }
  return { bearing, points }
}

/** The roads that the route neither comes from nor takes. */
export function traceRoadCenterlines(
  context: TraceContext,
  entryBearing: number,
  exitBearing: number,
): TracedBranch[] {
  const { arms, params } = context
  const own = [normalizeBearing(entryBearing + 180), exitBearing].map((bearing) => {
    const arm = nearestBearing(arms, bearing, (armBearing) => armBearing)
    return arm !== undefined && angularDiff(arm, bearing) <= params.entryExitDedupDeg ? arm : undefined
  })
  return arms
    .filter((arm) => !own.includes(arm))
    .map((arm) => traceBranch(context, arm))
    .filter((branch) => branch !== undefined)
}

/** The road that leaves the waypoint at a bearing of the route. */
export function traceRouteRoad(context: TraceContext, bearing: number): TracedBranch | undefined {
  const arm = nearestBearing(context.arms, bearing, (armBearing) => armBearing)
  if (arm === undefined || angularDiff(arm, bearing) > 2 * context.params.entryExitDedupDeg) return undefined
  return traceBranch(context, arm)
}
