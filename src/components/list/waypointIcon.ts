import type { IconRecord } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'

/** The waypoint with a copy of this record as its icon. */
export function withWaypointIcon(waypoint: Waypoint, record: IconRecord): Waypoint {
  const waypointIcon = { ...structuredClone(record), eId: crypto.randomUUID() }
  waypointIcon.options ??= {}
  return { ...waypoint, waypointIcon }
}

/** Marks a row as changed or new since the roadbook was handed out; the same mark again takes it off. */
export function withModification(waypoint: Waypoint, type: string | undefined): Waypoint {
  if (type !== 'modif' && type !== 'newnote') return waypoint
  return { ...waypoint, modType: waypoint.modType === type ? undefined : type }
}
