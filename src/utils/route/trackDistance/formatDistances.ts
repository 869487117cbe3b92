/*
 * Turns measured metres into the texts of a roadbook: `getFormattedDistances` passes three
 * distances through `formatDistance` and the offset through `formatOffset`. `metresPerUnit` also
 * serves the modules that turn printed distances back into metres or space out markers.
 */
import { FEET_PER_METER, KM_PER_MILE } from '@/constants'
import type { Units } from '@/model/types'
import { unitShort } from '../distanceTexts'
import type { Side } from './perpendicularOffset'
import { MIN_OFFSET_DISPLAY_THRESHOLD_METERS, type TrackDistanceResult } from './trackDistances'

/** A measurement as it is shown. */
export interface FormattedDistances {
  fromStart: string
  fromPrev: string
  toFinish: string
  /** "15m LEFT"; null on the track. */
  offset: string | null
}

const METERS_PER_MILE = KM_PER_MILE * 1000

/**
 * Units other than `statute` count as kilometres.
 */
export const metresPerUnit = (units: Units): number => (units === 'statute' ? METERS_PER_MILE : 1000)

export function formatDistance(metres: number, units: Units): string {
  return `${(metres / metresPerUnit(units)).toFixed(2)} ${unitShort(units)}`
}

/** A height or a short length: "12 m" or "39 ft". */
export const metresOrFeet = (metres: number, units: Units): string =>
  units === 'statute' ? `${Math.round(metres * FEET_PER_METER)} ft` : `${Math.round(metres)} m`

/**
 * The limit applies before the rounding: 4.9 m would round to 5 but gives null, while 14.5 m to
 * the left becomes "15m LEFT". The offset stays in metres in a statute roadbook too.
 */
export function formatOffset(metres: number, side: Side | null): string | null {
  return side && metres >= MIN_OFFSET_DISPLAY_THRESHOLD_METERS ? `${Math.round(metres)}m ${side}` : null
}

export function getFormattedDistances(result: TrackDistanceResult, units: Units): FormattedDistances {
  return {
    fromStart: formatDistance(result.distanceFromStartMeters, units),
    fromPrev: formatDistance(result.distanceFromPrevMeters, units),
    toFinish: formatDistance(result.distanceToFinishMeters, units),
    offset: formatOffset(result.perpendicularOffsetMeters, result.offsetDirection),
  }
}
