import type { Route, Waypoint } from '@/model/types'

/** The last three kilometre digits, as drivers read them off: "234,57". */
function dakarDistance(distance: number, decimals: number): string {
  return (distance % 1000).toFixed(decimals).replace('.', ',')
}

/** What stands above a waypoint on the map: its number, or the distance where the format counts by that. */
export function waypointLabel(
  { t_ordinal, t_distance, t_reset }: Waypoint,
  { current_style, settings }: Pick<Route, 'current_style' | 'settings'>,
): string {
  if (current_style !== 'cross_country_dakar') return String(t_ordinal ?? '')
  const decimals = settings.hundredthsStyle === 'off' ? 1 : 2
  if (t_reset) return dakarDistance(0, decimals)
  return t_distance === undefined || t_distance === null ? '' : dakarDistance(t_distance, decimals)
}
