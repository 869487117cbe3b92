import { tulipWidthFor } from '@/formatGeometry'
import type { Format } from './types'

export const FORMATS: readonly Format[] = ['cross_country', 'road_rally', 'cross_country_dakar']

/** Translation keys. */
export const FORMAT_LABELS: Readonly<Record<Format, string>> = {
  cross_country: 'Cross Country',
  road_rally: 'Road / Stage Rally',
  cross_country_dakar: 'FIA Dakar',
}

export function isFormat(value: unknown): value is Format {
  return typeof value === 'string' && (FORMATS as readonly string[]).includes(value)
}

/** How far a tulip's content moves to stay centred when the roadbook changes its format. */
export function tulipShift(from: Format, to: Format): number {
  return (tulipWidthFor(to) - tulipWidthFor(from)) / 2
}
