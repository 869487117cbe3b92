/** How roads are read from a street map's picture; radii are fractions of half its side. */
export const DEFAULT_DETECTOR_PARAMS = {
  /** Minor roads are drawn nearly white. */
  whiteMinLuminance: 241,
  whiteMaxSaturation: 0.05,
  /** Major roads are drawn orange; the hues are degrees. */
  orangeHueMin: 20,
  orangeHueMax: 44,
  orangeMinSaturation: 0.4,
  orangeMinLuminance: 150,
  /** How far from the waypoint its road may lie, and where tracing begins. */
  seedSearchRadiusFraction: 0.12,
  /** The ring that decides which roads there are; the others may add some. */
  outerRadiusFraction: 0.6,
  outerRadiusFractions: [0.45, 0.6, 0.75] as readonly number[],
  /** Between two looks at a ring, in degrees. */
  angularStepDeg: 2,
  /** Half the depth of a ring. */
  ringBandPx: 6,
  /** Hits this close are one road. */
  clusterToleranceDeg: 14,
  /** How far a road may lie from the route's bearing to be the route's own. */
  entryExitDedupDeg: 20,
  traceRadiusFraction: 0.95,
  traceStepPx: 6,
  /** The sharpest turn of one step. */
  traceMaxTurnDeg: 35,
  /** How far to either side the middle of the road is sought. */
  traceHalfWidthPx: 12,
}

export type DetectorParams = typeof DEFAULT_DETECTOR_PARAMS

const FINEST_STEP_DEG = 0.1
/** No measure in degrees, pixels or colours needs more. */
const GREATEST = 1000

/** The settings of one request. They come from a page, and no value may keep the core busy for ever. */
export function detectorParams(given: Partial<DetectorParams> = {}): DetectorParams {
  const params = { ...DEFAULT_DETECTOR_PARAMS }
  for (const name of Object.keys(params) as (keyof DetectorParams)[]) {
    const value = given[name]
    if (name === 'outerRadiusFractions')
      params[name] = Array.isArray(value) ? value.slice(0, 10) : params[name]
    else if (Number.isFinite(value)) params[name] = Math.min(value as number, GREATEST)
  }
  if (params.angularStepDeg < FINEST_STEP_DEG) params.angularStepDeg = DEFAULT_DETECTOR_PARAMS.angularStepDeg
  return params
}
