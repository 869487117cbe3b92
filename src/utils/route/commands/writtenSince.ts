import type { Waypoint } from '@/model/types'
import { mergeChanges } from '@/utils/data/mergeChanges'

/** What was found for one place says nothing of another. */
const OF_PLACE: ReadonlySet<string> = new Set(['ele', 'tulip', 'notes', 'organizerNotes'])

/**
 * A record that is about to replace the one standing there `now`, with what has been written in that since a
 * step left it as `known`: elevations that were looked up, drafted tulips and codes are no steps of the history,
 * so nothing else would bring them back.
 */
export function withWrittenSince(record: Waypoint, known: Waypoint, now: Waypoint): Waypoint {
  const isElsewhere = record.lat !== now.lat || record.lon !== now.lon
  const written: Partial<Waypoint> = {}
  for (const field of Object.keys({ ...known, ...now }) as (keyof Waypoint)[]) {
    // What a section header has come by since was only taken over from others.
    if (field.startsWith('t_') || field === 'waypointid' || field === 'sectionHeader') continue
    if (isElsewhere && OF_PLACE.has(field)) continue
    const value = mergeChanges(record[field], known[field], now[field])
    if (value !== record[field]) Object.assign(written, { [field]: value })
  }
  return Object.keys(written).length ? { ...record, ...written } : record
}
