import type { Point } from '@/model/elements'
import { angularDiff, bearingOf, normalizeBearing } from '../bearings'
import type { Junction } from '../junction/junction'
import type { JunctionArm } from '../junction/junctionArms'
import { distanceBetween } from '../junction/paths'
import { REACH_METERS } from '../junction/routeAround'
import type { EncodedCurve, NoGoDetectResult } from '../noGoDetection'
import { distanceToLine } from '../roads/northUp'
import { DRAFTED_REACH } from '../tracing/encodeCurve'
import {
  ARM_MATCH_TOLERANCE_DEG,
  arbitrateRoadType,
  NON_VEHICLE_CLASSES,
  promoteCollinearThroughRoad,
  type ArbiterVerdict,
  type DetectedRoad,
} from './arbitrateRoadType'

/** A road of the map this close to a detected one is that road. */
const VECTOR_NOGO_DEDUP_DEG = 22

/** A road that the route does not take. */
export interface SideRoad extends EncodedCurve {
  /** Where it leaves the route, if that is not at the junction itself. */
  start?: Point
}

/** The roads of a tulip, with north up. */
export interface DraftedRoads {
  /** The direction of arrival, which is up in the tulip. */
  heading: number
  sideRoads: SideRoad[]
  /** Undefined where neither map nor pictures show it: the tulip then keeps what it has. */
  trackOut?: EncodedCurve
  trackInTypeId?: number
  isRoundabout: boolean
  /** How it came about, for the log. */
  notes: string[]
}

const startBearing = ({ handles, end }: EncodedCurve): number => bearingOf(handles[0] ?? end)

function describeVerdict(road: DetectedRoad, verdict: ArbiterVerdict): string {
  const { typeId, source, matchedArm: arm, suppress } = verdict
  return (
    `hybrid role=${road.role} matchedSource=${arm?.source ?? 'none'} vectorClass=${arm?.roadClass || 'none'} ` +
    `vectorTypeId=${arm?.typeId ?? 'none'} satelliteTypeId=${road.satelliteTypeId ?? 'none'} final=${typeId} ` +
    `winner=${source}${suppress ? ' suppressed=true' : ''} detected=${road.bearing.toFixed(1)}` +
    (arm ? ` matchedBearing=${arm.bearing.toFixed(1)}` : '')
  )
}

/** The shape of a detected road: where the map knows it, the map's, since a trace may bow where the road does not. */
function withMapShape(curve: EncodedCurve, arm: JunctionArm | undefined, typeId: number): EncodedCurve {
  if (!arm || !curve.handles.length || arm.line.length < 3) return { ...curve, typeId }
  return { ...arm.curve, typeId }
}

/** Roads that begin this close together begin at one place. */
const ONE_PLACE_METERS = 7
const STRAIGHT_ON_DEG = 30
const UNITS_PER_METER = DRAFTED_REACH / REACH_METERS

const moved = ({ end, handles, typeId }: EncodedCurve, by: Point): EncodedCurve => {
  const move = ({ x, y }: Point) => ({ x: x + by.x, y: y + by.y })
  return { end: move(end), handles: handles.map(move), typeId }
}

/** Where a road begins in the tulip, if that is away from where the others do. */
function beginning({ path }: JunctionArm, others: Point): Point | undefined {
  const place = path[0]!
  if (distanceBetween(place, others) < ONE_PLACE_METERS) return undefined
  return { x: (place.x - others.x) * UNITS_PER_METER, y: (place.y - others.y) * UNITS_PER_METER }
}

/**
 * Draws a side road from where it leaves the route, seen from the nearest one: two roads that are staggered
 * must not look like a crossroads.
 */
function staggered({ arms, roadIn, roadOut, isRoundabout }: Junction): (arm: JunctionArm) => SideRoad {
  const own = [roadIn, roadOut]
  const sides = arms.filter((arm) => !own.includes(arm)).map(({ path }) => path[0]!)
  const nearest = sides.toSorted((a, b) => Math.hypot(a.x, a.y) - Math.hypot(b.x, b.y))[0]
  return (arm) => {
    const isOnRoute = own.some((road) => road && distanceToLine(road.path, arm.path[0]) < 3)
    const start = !isRoundabout && isOnRoute && nearest && beginning(arm, nearest)
    return start ? { ...moved(arm.curve, start), start } : arm.curve
  }
}

/** The way out by the map: where it begins to one side, the track leads there first. */
function wayOut(arm: JunctionArm): EncodedCurve {
  const start = beginning(arm, { x: 0, y: 0 })
  if (!start || angularDiff(bearingOf(start), arm.startBearing) < STRAIGHT_ON_DEG) return arm.curve
  const curve = moved(arm.curve, start)
  return { ...curve, handles: [start, ...curve.handles] }
}

/**
 * Settles which roads a tulip shows. `detected` is what the pictures show; without it the map's roads are all
 * that is known. `paveLean` is for road rally, which keeps to tarmac.
 */
export function draftRoads(
  junction: Junction,
  detected: NoGoDetectResult | undefined,
  paveLean: boolean,
): DraftedRoads {
  const { arms, roadIn, roadOut, passing, route, isRoundabout } = junction
  const inBearing = roadIn?.startBearing ?? normalizeBearing(route.entryBearing + 180)
  const outBearing = roadOut?.bearing ?? route.exitBearing
  const describeArm = (arm: JunctionArm) => `${arm.bearing.toFixed(1)}/${arm.roadClass || '?'}/t${arm.typeId}`
  const notes = [
    `arm_inventory entry=${route.entryBearing.toFixed(1)} exit=${route.exitBearing.toFixed(1)} ` +
      `arms=[${arms.map(describeArm).join(' ')}]`,
  ]
  const settle = (road: DetectedRoad, known = arms) => {
    const verdict = arbitrateRoadType(road, known, paveLean)
    notes.push(describeVerdict(road, verdict))
    return verdict
  }
  const isNear = (bearing: number, others: number[], limit: number) =>
    others.some((other) => angularDiff(other, bearing) <= limit)

  const own = [roadIn, roadOut]
  const seen: { curve: EncodedCurve; isSurfaceKnown?: boolean }[] = []
  for (const curve of detected?.curves ?? []) {
    const bearing = bearingOf(curve.end)
    const verdict = settle({ bearing, satelliteTypeId: curve.typeId, role: 'no_go' })
    const isBridge = !verdict.matchedArm && isNear(bearing, passing, ARM_MATCH_TOLERANCE_DEG)
    if (verdict.suppress || isBridge || (verdict.matchedArm && own.includes(verdict.matchedArm))) continue
    const isSurfaceKnown = verdict.matchedArm?.hasSurface
    seen.push({ curve: withMapShape(curve, verdict.matchedArm, verdict.typeId), isSurfaceKnown })
  }

  const settleOwn = (role: 'track_in' | 'track_out', satellite?: number, arm?: JunctionArm, bearing = 0) =>
    satellite || arm
      ? settle(
          { bearing: arm?.bearing ?? bearing, satelliteTypeId: satellite ?? arm?.typeId, role },
          arm && [arm],
        )
      : undefined
  const trackOut = detected?.trackOut ?? (roadOut && wayOut(roadOut))
  const outType = settleOwn('track_out', detected?.trackOut?.typeId, roadOut, outBearing)?.typeId
  const inType = settleOwn('track_in', detected?.trackInTypeId, roadIn, inBearing)?.typeId

  const sideRoads: SideRoad[] = seen.map(({ curve, isSurfaceKnown }) => {
    if (isSurfaceKnown) return curve
    const typeId = promoteCollinearThroughRoad(bearingOf(curve.end), curve.typeId, outBearing, outType)
    return { ...curve, typeId }
  })
  const covered = sideRoads.flatMap((curve) => [bearingOf(curve.end), startBearing(curve)])
  if (!roadIn) covered.push(inBearing)
  if (!roadOut) covered.push(outBearing)
  const drawSideRoad = staggered(junction)
  for (const arm of arms) {
    if (own.includes(arm) || NON_VEHICLE_CLASSES.has(arm.roadClass)) continue
    if (isNear(arm.bearing, covered, VECTOR_NOGO_DEDUP_DEG)) continue
    notes.push(`vector_fallback bearing=${arm.bearing.toFixed(1)} typeId=${arm.typeId} name=none`)
    sideRoads.push(drawSideRoad(arm))
  }
  return {
    heading: normalizeBearing(inBearing + 180),
    sideRoads,
    trackOut: trackOut && outType ? withMapShape(trackOut, detected && roadOut, outType) : undefined,
    // Where the route begins, nobody arrives.
    trackInTypeId: inType ?? (route.before.length < 2 ? outType : undefined),
    isRoundabout,
    notes,
  }
}
