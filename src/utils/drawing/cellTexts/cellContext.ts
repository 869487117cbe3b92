import type { Format, RouteSettings, Waypoint } from '@/model/types'
import { roadRallyDecimals } from '@/utils/route/distanceTexts'
import { printedAhead } from '@/utils/route/printedPartial'
import type { CellKind } from '../tulip/frame'

/** What the texts of a cell are worked out from. */
export interface CellContext {
  kind: CellKind
  format: Format
  settings: RouteSettings
  waypoint: Waypoint
  /** The roadbook entry after this one. */
  next?: Waypoint
}

const decimalsOf = ({ format, settings }: Omit<CellContext, 'waypoint'>): number =>
  format === 'road_rally' ? roadRallyDecimals(settings.hundredthsStyle) : 2

/** A distance with the decimals that the roadbook prints. */
export const distanceText = (distance: number, context: Omit<CellContext, 'waypoint'>): string =>
  distance.toFixed(decimalsOf(context))

/** The way to the next row, as that one prints it. */
export const wayToNext = (context: CellContext): number | undefined =>
  context.next && printedAhead(context.waypoint, context.next.t_deltaDistance, decimalsOf(context))
