import type { Route, Waypoint } from '../../model/types'
import type { CellKind } from '../../utils/tulip/frame'

/** A cell drawn without a row. */
export interface DrawnCell {
  /** SVG of twice the cell's size in drawing units. */
  svg: string
  /** PNG data URL. */
  png: string
}

/** Draws a waypoint's cell off screen, for exports that need no row; `scale` pixels to the unit. */
export async function drawCell(
  route: Route,
  waypoint: Waypoint,
  kind: CellKind,
  scale = 2,
): Promise<DrawnCell> {
  throw new Error(`Not drawn yet: ${kind} of ${waypoint.t_uuid} in ${route.name} at ${scale}`)
}
