import type { SectionHeader, Waypoint } from '@/model/types'
import { mergeChanges } from '@/utils/data/mergeChanges'

/** The stored fields that are others in a record now. */
function changedSince<T extends SectionHeader | Waypoint>(known: T, now: T): (keyof T & string)[] {
  const fields = Object.keys({ ...known, ...now }) as (keyof T & string)[]
  return fields.filter((field) => !field.startsWith('t_') && now[field] !== known[field])
}

const pick = <T extends object>(record: T, fields: readonly (keyof T)[]): Partial<T> =>
  Object.fromEntries(fields.map((field) => [field, record[field]])) as Partial<T>

/** These have rules of their own; the codes in the other drawings follow the waypoint. */
const APART: ReadonlySet<keyof Waypoint> = new Set([
  'waypointid',
  'lat',
  'lon',
  'ele',
  'tulip',
  'notes',
  'organizerNotes',
  'sectionHeader',
])

/**
 * A record that is about to replace the one standing there `now`, with what has been written in that since a
 * step left it as `known`: what the step itself has not touched, the texts of a section header, and an elevation
 * or a tulip found for the same place. They are no steps of the history, so nothing else would bring them back.
 */
export function withWrittenSince(record: Waypoint, known: Waypoint, now: Waypoint): Waypoint {
  let kept = record
  const written = changedSince(known, now).filter(
    (field) => !APART.has(field) && record[field] === known[field],
  )
  if (written.length > 0) kept = { ...kept, ...pick(now, written) }
  if (record.sectionHeader && known.sectionHeader && now.sectionHeader) {
    const typed = changedSince(known.sectionHeader, now.sectionHeader)
    if (typed.length > 0)
      kept = { ...kept, sectionHeader: { ...record.sectionHeader, ...pick(now.sectionHeader, typed) } }
  }
  if (record.lat !== now.lat || record.lon !== now.lon) return kept
  if (now.ele !== known.ele) kept = { ...kept, ele: now.ele }
  // What the step itself has drawn in the tulip stays apart from what was drafted or approved since.
  return { ...kept, tulip: mergeChanges(record.tulip, known.tulip, now.tulip) }
}
