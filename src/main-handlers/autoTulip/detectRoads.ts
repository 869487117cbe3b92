import { setImmediate as nextTurn } from 'node:timers/promises'
import { angularDiff, bearingOf, normalizeBearing } from '@/utils/autoTulip/bearings'
import type { EncodedCurve, NoGoDetectRequest, NoGoDetectResult } from '@/utils/autoTulip/messages'
import { detectorParams, type DetectorParams } from '@/utils/autoTulip/tracing/detectorParams'
import { encodeTrace } from '@/utils/autoTulip/tracing/encodeCurve'
import { findSeed, readRoadMask, type DecodedImage } from '@/utils/autoTulip/tracing/roadPixels'
import { classifyRoadSurface } from '@/utils/autoTulip/tracing/surface'
import {
  buildTraceContext,
  traceRoadCenterlines,
  traceRouteRoad,
  type TracedBranch,
} from '@/utils/autoTulip/tracing/traceRoads'

/** A side road this close to one of the route's own roads is that road. */
const ROUTE_ROAD_DEG = 18
/** Two side roads this close are one. */
const SAME_ROAD_DEG = 10

type Bearings = Pick<NoGoDetectRequest, 'entryBearing' | 'exitBearing'>

interface DrawnRoad {
  branch: TracedBranch
  curve: EncodedCurve
}

/** Of side roads that end close together the one with the most shape, in the place of the first. */
function withoutRepeats(roads: readonly DrawnRoad[]): DrawnRoad[] {
  const kept: DrawnRoad[] = []
  for (const road of roads) {
    const same = kept.findIndex(
      ({ curve }) => angularDiff(bearingOf(curve.end), bearingOf(road.curve.end)) <= SAME_ROAD_DEG,
    )
    if (same < 0) kept.push(road)
    else if (road.curve.handles.length > kept[same]!.curve.handles.length) kept[same] = road
  }
  return kept
}

const describe = (road: DrawnRoad | undefined): string =>
  road ? `${Math.round(road.branch.bearing)}@h${road.curve.handles.length}t${road.curve.typeId}` : 'none'

/**
 * Finds the roads around the centre of a street map's picture, and their surface in the aerial picture
 * of the same ground. The second part of the answer tells the log; it is empty where no road passes.
 */
export async function detectRoads(
  streets: DecodedImage,
  satellite: DecodedImage | undefined,
  { entryBearing, exitBearing }: Bearings,
  overrides?: Partial<DetectorParams>,
): Promise<{ result: NoGoDetectResult; summary: string }> {
  const params = detectorParams(overrides)
  const roads = readRoadMask(streets, params)
  const radius = (Math.min(streets.width, streets.height) / 2) * params.seedSearchRadiusFraction
  if (!roads || !findSeed(roads, Math.max(1, Math.round(radius))))
    return { result: { curves: [], trackOut: null }, summary: '' }
  // A picture full of roads takes long: the core's menus and files get their turn in between.
  await nextTurn()
  const context = buildTraceContext(roads, params)
  await nextTurn()

  const draw = (branch: TracedBranch): DrawnRoad => ({
    branch,
    curve: { ...encodeTrace(branch.points), typeId: classifyRoadSurface(satellite, branch.points) },
  })
  const routeRoad = (bearing: number) => {
    const branch = context && traceRouteRoad(context, bearing)
    return branch && draw(branch)
  }
  const trackOut = routeRoad(normalizeBearing(exitBearing))
  const trackIn = routeRoad(normalizeBearing(entryBearing + 180))
  const ownBearings = [trackOut, trackIn].flatMap((road) => (road ? [bearingOf(road.curve.end)] : []))
  const sideRoads = (context ? traceRoadCenterlines(context, entryBearing, exitBearing) : []).map(draw)
  const kept = withoutRepeats(
    sideRoads.filter(({ curve }) =>
      ownBearings.every((own) => angularDiff(own, bearingOf(curve.end)) > ROUTE_ROAD_DEG),
    ),
  )
  return {
    result: {
      curves: kept.map(({ curve }) => curve),
      trackOut: trackOut?.curve ?? null,
      ...(trackIn && { trackInTypeId: trackIn.curve.typeId }),
    },
    summary:
      `entry=${entryBearing.toFixed(1)} exit=${exitBearing.toFixed(1)} ` +
      `curves=${kept.length} [${kept.map(describe).join(',')}] synth=0 [none] ` +
      `trackOut=${describe(trackOut)} trackIn=${trackIn ? `t${trackIn.curve.typeId}` : 'none'}`,
  }
}
