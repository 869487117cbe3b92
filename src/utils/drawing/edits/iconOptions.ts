/*
 * Finds an icon by its eId, writes new options into it and takes out an address code left without
 * an address. Each function gives back a waypoint or icon and leaves the given waypoint as it was.
 */
import type { IconElement } from '@/model/elements'
import type { IconOptions } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import type { RowIcon } from '@/utils/controls/waypointIcons'
import { changeElement, elementOf } from './elements'
import { lacksAddress } from './organizerNotes'

const DRAWINGS = ['tulip', 'notes', 'organizerNotes'] as const

type IconPlace = Pick<RowIcon, 'eId'>

/** The icon with this identity, drawn or the waypoint's own. */
export function iconOf(waypoint: Waypoint, { eId }: IconPlace): RowIcon | undefined {
  // The waypoint's own icon comes before the drawings, here and in withIconOptions.
  if (waypoint.waypointIcon?.eId === eId) return waypoint.waypointIcon
  for (const kind of DRAWINGS) {
    const element = elementOf(waypoint, kind, eId)
    if (element) return element as IconElement
  }
  return undefined
}

export function withIconOptions(waypoint: Waypoint, { eId }: IconPlace, options: IconOptions): Waypoint {
  const { waypointIcon } = waypoint
  if (waypointIcon?.eId === eId) return { ...waypoint, waypointIcon: { ...waypointIcon, options } }
  // The edited waypoint passes from drawing to drawing; changeElement hands it on unchanged where
  // the eId is missing.
  return DRAWINGS.reduce(
    (edited, kind) => changeElement(edited, kind, eId, (icon) => ({ ...icon, options }) as IconElement),
    waypoint,
  )
}

/** An address code that never got an address goes: whoever scans it would be led nowhere. */
export function withoutBlankCode(waypoint: Waypoint, { eId }: IconPlace): Waypoint {
  // A code that has its address is returned as it is, so the same waypoint comes back.
  return DRAWINGS.reduce(
    (edited, kind) => changeElement(edited, kind, eId, (code) => (lacksAddress(code) ? null : code)),
    waypoint,
  )
}
