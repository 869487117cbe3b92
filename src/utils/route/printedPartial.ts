import type { Waypoint } from '@/model/types'

const rounded = (value: number, decimals: number) => Number(value.toFixed(decimals))

/**
 * The partial distance as printed: the difference of the two printed totals, so that a crew that
 * adds up the partials arrives at the printed total.
 */
export function printedPartial(
  total: number | undefined,
  partial: number | undefined,
  decimals = 2,
): number | undefined {
  if (partial === undefined || !Number.isFinite(partial)) return partial
  if (total === undefined || !Number.isFinite(total)) return partial
  // Nine decimals take away the noise of the subtraction.
  const previous = rounded(total - partial, 9)
  return rounded(rounded(total, decimals) - rounded(previous, decimals), decimals)
}

/**
 * What lies ahead of a row as printed, such as the way to the next row or to the end of a stage: with the total,
 * from which the odometer goes on, it makes up the printed whole.
 */
export function printedAhead(
  row: Pick<Waypoint, 't_distance' | 't_reset'> | undefined,
  way: number | undefined,
  decimals = 2,
): number | undefined {
  const total = (!row?.t_reset && row?.t_distance) || 0
  return way === undefined ? undefined : printedPartial(total + way, way, decimals)
}
