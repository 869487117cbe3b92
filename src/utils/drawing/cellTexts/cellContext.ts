import type { Format, RouteSettings, Waypoint } from '@/model/types'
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

/** A distance with the decimals that the roadbook prints. */
export function distanceText(distance: number, { format, settings }: CellContext): string {
  return distance.toFixed(format === 'road_rally' && settings.hundredthsStyle === 'thousandths' ? 3 : 2)
}
