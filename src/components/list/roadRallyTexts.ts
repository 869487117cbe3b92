import type { RouteSettings, Waypoint } from '@/model/types'
import { printedAhead, printedPartial } from '@/utils/route/printedPartial'
import { boxDistance, inOtherUnit, roadRallyDecimals } from '@/utils/route/distanceTexts'
import { metresOrFeet } from '@/utils/route/trackDistance/formatDistances'

/** One of a row's distances: total, partial and what is left to the next section. */
export interface DistanceColumn {
  text: string
  /** The same distance in the unit that the roadbook does not measure in. */
  alternate: string
  /** Middle of the column. */
  x: number
  /** Where the lines of a long distance begin. */
  left: number
}

export function distanceColumns(waypoint: Waypoint, settings: RouteSettings): DistanceColumn[] {
  const { t_distance: total, t_partialDistance: partial, t_ssDistanceToNextSSCountdown: left = 0 } = waypoint
  const decimals = roadRallyDecimals(settings.hundredthsStyle)
  const column = (
    x: number,
    left: number,
    distance: number | undefined,
    exact = distance,
  ): DistanceColumn => ({
    text: distance === undefined ? '---' : boxDistance(distance, decimals),
    alternate: boxDistance(inOtherUnit(exact ?? 0, settings), decimals),
    x,
    left,
  })
  return [
    column(22, 5, total),
    column(63, 45, printedPartial(total, partial, decimals), partial),
    column(513, 495, printedAhead(waypoint, left, decimals), left),
  ]
}

/** What is left of the special stage; empty outside of one. */
export function stageCountdown(waypoint: Waypoint, { hundredthsStyle }: RouteSettings): string {
  const decimals = roadRallyDecimals(hundredthsStyle)
  const left = printedAhead(waypoint, waypoint.t_ssDistanceCountdown, decimals)
  return waypoint.t_ss && left !== undefined ? left.toFixed(decimals).replace('.', ',') : ''
}

/** The largest size at which a distance fits its column. */
export function distanceSize(text: string): number {
  return [19, 19, 19, 17, 17, 14, 12][text.length] ?? 10
}

export function elevationText({ ele }: Waypoint, { units }: RouteSettings): string {
  return ele === null || ele === undefined ? '' : `ALT: ${metresOrFeet(ele, units)}`
}
