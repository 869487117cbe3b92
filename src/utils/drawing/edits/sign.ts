/*
 * Changes or takes out the road sign in a copy of the waypoint.
 */
import type { NotesSign } from '@/model/elements'
import type { Waypoint } from '@/model/types'

/** Changes the notes' road sign, where there is one. */
export function changeSign(waypoint: Waypoint, change: (sign: NotesSign) => Partial<NotesSign>): Waypoint {
  const { notes } = waypoint
  if (!notes.sign) return waypoint
  // Fields that the change leaves out keep their values.
  return { ...waypoint, notes: { ...notes, sign: { ...notes.sign, ...change(notes.sign) } } }
}

export function deleteSign(waypoint: Waypoint): Waypoint {
  // The copy has no sign key at all.
  const { sign: _, ...notes } = waypoint.notes
  return { ...waypoint, notes }
}
