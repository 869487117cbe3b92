import type { Point } from '@/model/elements'
import { angularDiff, bearingOf, normalizeBearing } from '../bearings'
import type { Junction } from '../junction/junction'
import type { JunctionArm } from '../junction/junctionArm'
import { isPath } from '../junction/mappedRoads'
import { distanceBetween, placeAfter } from '../junction/paths'
import { REACH_METERS } from '../junction/routeAround'
import type { EncodedCurve, NoGoDetectResult } from '../messages'
import { SMALL_TRACK_PISTE } from '../roadTypes'
import { DRAFTED_REACH } from '../tracing/encodeCurve'
import {
  ARM_MATCH_TOLERANCE_DEG,
  arbitrateRoadType,
  promoteCollinearThroughRoad,
  type ArbiterVerdict,
  type DetectedRoad,
} from './arbitrateRoadType'
import { rotateByCap } from './headings'

/** A road that the route does not take. */
export interface SideRoad extends EncodedCurve {
  /** Where it leaves the route, if that is not at the junction itself. */
  start?: Point
}

export type Side = 'left' | 'right'

/** The roads of a tulip, with north up. */
export interface DraftedRoads {
  /** The direction of arrival, which is up in the tulip. */
  heading: number
  sideRoads: SideRoad[]
  /** Undefined where neither map nor pictures show it: the tulip then shows the route's own direction. */
  trackOut?: EncodedCurve
  trackInTypeId?: number
  isRoundabout: boolean
  /** The side of the way in on which the way out lies; undefined where the route turns back. */
  outSide?: Side
  /** How it came about, for the log. */
  notes: string[]
}

const isNear = (bearing: number, others: readonly number[]): boolean =>
  others.some((other) => angularDiff(other, bearing) <= ARM_MATCH_TOLERANCE_DEG)

function describeVerdict(road: DetectedRoad, verdict: ArbiterVerdict): string {
  const { typeId, source, matchedArm: arm, suppress } = verdict
  return (
    `hybrid role=${road.role} matchedSource=${arm?.source ?? 'none'} vectorClass=${arm?.roadClass || 'none'} ` +
    `vectorTypeId=${arm?.typeId ?? 'none'} satelliteTypeId=${road.satelliteTypeId ?? 'none'} final=${typeId} ` +
    `winner=${source}${suppress ? ' suppressed=true' : ''} detected=${road.bearing.toFixed(1)}` +
    (arm ? ` matchedBearing=${arm.bearing.toFixed(1)}` : '')
  )
}

/** Roads that begin this close together begin at one place. */
const ONE_PLACE_METERS = 7
const STRAIGHT_ON_DEG = 30
const UNITS_PER_METER = DRAFTED_REACH / REACH_METERS

const moved = ({ end, handles, typeId }: EncodedCurve, by: Point): EncodedCurve => {
  const move = ({ x, y }: Point) => ({ x: x + by.x, y: y + by.y })
  return { end: move(end), handles: handles.map(move), typeId }
}

/** Where a road begins in the tulip, if that is away from the junction's middle. */
function beginning({ start }: JunctionArm, { place, isRoundabout }: Junction): Point | undefined {
  if (isRoundabout || distanceBetween(start, place) < ONE_PLACE_METERS) return undefined
  return { x: (start.x - place.x) * UNITS_PER_METER, y: (start.y - place.y) * UNITS_PER_METER }
}

/** A side road from where it leaves the route: two roads that are staggered must not look like a crossroads. */
function sideRoad(arm: JunctionArm, junction: Junction): SideRoad {
  const start = beginning(arm, junction)
  return start ? { ...moved(arm.curve, start), start } : arm.curve
}

/** The way out by the map: where it begins to one side, the track leads there first. */
function wayOut(arm: JunctionArm, junction: Junction): EncodedCurve {
  const start = beginning(arm, junction)
  if (!start || angularDiff(bearingOf(start), arm.startBearing) < STRAIGHT_ON_DEG) return arm.curve
  const { end, handles, typeId } = moved(arm.curve, start)
  // The point after the corner keeps the curve from swinging out.
  const next = { x: start.x + (end.x - start.x) / 3, y: start.y + (end.y - start.y) / 3 }
  return { end, handles: [start, ...(handles.length ? handles : [next])], typeId }
}

/** Puts together what the map and the pictures know of one junction. */
class RoadsDraft {
  readonly notes: string[] = []
  private readonly inBearing: number
  private readonly outBearing: number

  constructor(
    private readonly junction: Junction,
    private readonly detected: NoGoDetectResult | undefined,
    private readonly paveLean: boolean,
  ) {
    const { arms, roadIn, roadOut, route } = junction
    this.inBearing = roadIn?.startBearing ?? normalizeBearing(route.entryBearing + 180)
    this.outBearing = roadOut?.bearing ?? route.exitBearing
    const listed = arms.map((arm) => `${arm.bearing.toFixed(1)}/${arm.roadClass || '?'}/t${arm.typeId}`)
    const [entry, exit] = [route.entryBearing, route.exitBearing].map((bearing) => bearing.toFixed(1))
    this.notes.push(`arm_inventory entry=${entry} exit=${exit} arms=[${listed.join(' ')}]`)
  }

  finish(): DraftedRoads {
    const { roadIn, roadOut, route, isRoundabout } = this.junction
    const { detected } = this
    const outType = this.routeType('track_out', detected?.trackOut?.typeId, roadOut)
    const inType = this.routeType('track_in', detected?.trackInTypeId, roadIn)
    const trackOut = roadOut ? wayOut(roadOut, this.junction) : detected?.trackOut
    return {
      heading: normalizeBearing(this.inBearing + 180),
      sideRoads: this.sideRoads(outType),
      trackOut: trackOut && outType ? { ...trackOut, typeId: outType } : undefined,
      // Where the route begins, nobody arrives.
      trackInTypeId: inType ?? (route.before.length < 2 ? outType : undefined),
      isRoundabout,
      outSide: this.outSide(),
      notes: this.notes,
    }
  }

  /** Behind a hairpin the roads may cross the line on which one arrives, so their places tell and no bearings. */
  private outSide(): Side | undefined {
    const { roadIn, roadOut } = this.junction
    if (!roadIn || !roadOut || roadIn === roadOut) return undefined
    const [out, into] = [roadOut, roadIn].map(({ path }) => placeAfter(path, REACH_METERS / 2)!) as [
      Point,
      Point,
    ]
    const apart = rotateByCap({ x: out.x - into.x, y: out.y - into.y }, this.inBearing + 180)
    return apart.x > 0 ? 'right' : 'left'
  }

  private settle(road: DetectedRoad, arms = this.junction.arms): ArbiterVerdict<JunctionArm> {
    const verdict = arbitrateRoadType(road, arms, this.paveLean)
    this.notes.push(describeVerdict(road, verdict))
    return verdict
  }

  private routeType(role: 'track_in' | 'track_out', seen?: number, arm?: JunctionArm): number | undefined {
    if (!seen && !arm) return undefined
    const bearing = arm?.bearing ?? (role === 'track_in' ? this.inBearing : this.outBearing)
    return this.settle({ bearing, satelliteTypeId: seen ?? arm?.typeId, role }, arm && [arm]).typeId
  }

  /** The roads that the pictures show, and those of the map that they miss. */
  private sideRoads(outType?: number): SideRoad[] {
    const { arms, roadIn, roadOut, mappedBearings } = this.junction
    const own = [roadIn, roadOut]
    const known = [...mappedBearings, this.inBearing, this.outBearing]
    const seen = new Map<JunctionArm, ArbiterVerdict>()
    const unmapped: SideRoad[] = []
    for (const curve of this.detected?.curves ?? []) {
      const bearing = bearingOf(curve.end)
      const verdict = this.settle({ bearing, satelliteTypeId: curve.typeId, role: 'no_go' })
      const { matchedArm: arm, suppress } = verdict
      const typeId = arm?.hasSurface
        ? verdict.typeId
        : promoteCollinearThroughRoad(bearing, verdict.typeId, this.outBearing, outType)
      if (arm) seen.set(arm, { ...verdict, typeId })
      else if (!suppress && !isNear(bearing, known)) unmapped.push({ ...curve, typeId })
    }

    const mapped = arms.filter((arm) => {
      if (own.includes(arm) || seen.get(arm)?.suppress) return false
      return seen.has(arm) || this.isWorthShowing(arm)
    })
    // A trace may bow where the road does not, or take a short cut: the map draws the roads that it knows.
    return [
      ...mapped.map((arm) => ({
        ...sideRoad(arm, this.junction),
        typeId: seen.get(arm)?.typeId ?? arm.typeId,
      })),
      ...unmapped,
    ]
  }

  /** Whether a road counts that no picture shows. */
  private isWorthShowing(arm: JunctionArm): boolean {
    const { arms, roadIn, roadOut, route } = this.junction
    if (isPath(arm)) return false
    // Where the route begins or ends along a road, that only goes on.
    if ((route.before.length < 2 || route.after.length < 2) && arms.length < 3) return false
    if (this.paveLean && arm.typeId === SMALL_TRACK_PISTE) return false
    // Where the route's own road was not made out, it is the one in its direction.
    if (!roadIn && isNear(arm.bearing, [this.inBearing])) return false
    if (!roadOut && isNear(arm.bearing, [this.outBearing])) return false
    this.notes.push(`vector_fallback bearing=${arm.bearing.toFixed(1)} typeId=${arm.typeId} name=none`)
    return true
  }
}

/**
 * Settles which roads a tulip shows. `detected` is what the pictures show; without it the map's roads are all
 * that is known. `paveLean` is for road rally, which keeps to tarmac.
 */
export const draftRoads = (
  junction: Junction,
  detected: NoGoDetectResult | undefined,
  paveLean: boolean,
): DraftedRoads => new RoadsDraft(junction, detected, paveLean).finish()
