import { angularDiff, bearingOf, normalizeBearing } from '../bearings'
import type { Junction } from '../junction/junction'
import type { JunctionArm } from '../junction/junctionArms'
import type { EncodedCurve, NoGoDetectResult } from '../noGoDetection'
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

/** The roads of a tulip, with north up. */
export interface DraftedRoads {
  /** The direction of arrival, which is up in the tulip. */
  heading: number
  sideRoads: EncodedCurve[]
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
  const trackOut = detected?.trackOut ?? roadOut?.curve
  const outType = settleOwn('track_out', detected?.trackOut?.typeId, roadOut, outBearing)?.typeId
  const inType = settleOwn('track_in', detected?.trackInTypeId, roadIn, inBearing)?.typeId

  const sideRoads = seen.map(({ curve, isSurfaceKnown }) => {
    if (isSurfaceKnown) return curve
    const typeId = promoteCollinearThroughRoad(bearingOf(curve.end), curve.typeId, outBearing, outType)
    return { ...curve, typeId }
  })
  const covered = sideRoads.flatMap((curve) => [bearingOf(curve.end), startBearing(curve)])
  if (!roadIn) covered.push(inBearing)
  if (!roadOut) covered.push(outBearing)
  for (const arm of arms) {
    if (own.includes(arm) || NON_VEHICLE_CLASSES.has(arm.roadClass)) continue
    if (isNear(arm.bearing, covered, VECTOR_NOGO_DEDUP_DEG)) continue
    notes.push(`vector_fallback bearing=${arm.bearing.toFixed(1)} typeId=${arm.typeId} name=none`)
    sideRoads.push(arm.curve)
  }
  return {
    heading: normalizeBearing(inBearing + 180),
    sideRoads,
    trackOut: trackOut && outType ? withMapShape(trackOut, roadOut, outType) : undefined,
    trackInTypeId: inType,
    isRoundabout,
    notes,
  }
}
