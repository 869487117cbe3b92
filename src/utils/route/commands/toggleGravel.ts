import type { GravelLine, Waypoint } from '@/model/types'
import { neighbourEntry } from '../neighbourEntry'
import type { Command } from './command'
import { editWaypointsCommand } from './editWaypoints'

type GravelEdit = [index: number, fields: { gravelLine: GravelLine }]

/** The edits by which the rows above and below go on from a row's gravel column. */
function adjustGravel(
  waypoints: readonly Waypoint[],
  wpId: number,
  { top, bottom }: GravelLine,
): GravelEdit[] {
  const edits: GravelEdit[] = []
  const lineAt = (index: number): GravelLine => ({ top: 0, bottom: 0, ...waypoints[index]?.gravelLine })
  const above = neighbourEntry(waypoints, wpId, -1)
  if (waypoints[above] && lineAt(above).bottom !== top)
    edits.push([above, { gravelLine: { ...lineAt(above), bottom: top } }])
  const below = neighbourEntry(waypoints, wpId, 1)
  if (waypoints[below] && lineAt(below).top !== bottom)
    edits.push([below, { gravelLine: { ...lineAt(below), top: bottom } }])
  return edits
}

/** The gravel column of a row that comes between two others: it goes on from theirs. */
export function gravelBetween(waypoints: readonly Waypoint[], index: number): GravelLine {
  const lineAt = (step: 1 | -1) => waypoints[neighbourEntry(waypoints, index, step)]?.gravelLine
  return { top: lineAt(-1)?.bottom ?? 0, bottom: lineAt(1)?.top ?? 0 }
}

/** Sets a row's gravel column. */
export function toggleGravelCommand({ wpId, gravel }: { wpId: number; gravel: GravelLine }): Command {
  return editWaypointsCommand((waypoints): GravelEdit[] =>
    waypoints[wpId] ? [[wpId, { gravelLine: { ...gravel } }], ...adjustGravel(waypoints, wpId, gravel)] : [],
  )
}
