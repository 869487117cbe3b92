import type { Format, Waypoint } from '@/model/types'
import { cellSize } from './tulip/frame'
import type { Box } from './measure/boxes'

/** Of the coloured frames around dangers, zones and checkpoints. */
export const FRAME = 6

/** The part of the tulip that the row's frames leave free. */
export function tulipRoom(waypoint: Waypoint, format: Format): Box {
  const { width, height } = cellSize('tulip', format)
  const cell = { left: 0, top: 0, right: width, bottom: height }
  if (format === 'road_rally') return cell
  const { t_danger3, t_dz, t_fz, t_dn, t_fn, t_midZoneDN, t_cp } = waypoint
  const sides = t_dn || t_fn || t_midZoneDN || t_cp ? FRAME : 0
  return {
    left: sides,
    top: t_danger3 || t_dz || t_dn || t_cp ? FRAME : 0,
    right: width - sides,
    bottom: height - (t_danger3 || t_fz || t_fn || t_cp ? FRAME : 0),
  }
}
