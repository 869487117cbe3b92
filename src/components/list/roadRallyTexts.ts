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

const PLACES = [
  { x: 22, left: 5 },
  { x: 63, left: 45 },
  { x: 513, left: 495 },
]

export function distanceColumns(waypoint: Waypoint, settings: RouteSettings): DistanceColumn[] {
  const decimals = roadRallyDecimals(settings.hundredthsStyle)
  const { t_reset, t_distance, t_partialDistance, t_ssDistanceToNextSSCountdown: left = 0 } = waypoint
  /** The figures add up in each unit by itself. */
  const inUnit = (convert: (distance: number) => number) => {
    const total = t_distance === undefined ? undefined : convert(t_distance)
    const partial = t_partialDistance === undefined ? undefined : convert(t_partialDistance)
    return [
      total,
      printedPartial(total, partial, decimals),
      printedAhead({ t_distance: total, t_reset }, convert(left), decimals),
    ]
  }
  const alternates = inUnit((distance) => inOtherUnit(distance, settings))
  return inUnit((distance) => distance).map((distance, index) => ({
    text: distance === undefined ? '---' : boxDistance(distance, decimals),
    alternate: boxDistance(alternates[index] ?? 0, decimals),
    ...PLACES[index]!,
  }))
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
