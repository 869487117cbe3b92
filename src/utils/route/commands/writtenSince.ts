import type { SectionHeader, Waypoint } from '../../../model/types'

/** The stored texts that are others in a header now. */
function typedSince(known: SectionHeader, now: SectionHeader): Partial<SectionHeader> {
  const fields = (Object.keys(now) as (keyof SectionHeader)[]).filter(
    (field) => !field.startsWith('t_') && now[field] !== known[field],
  )
  return Object.fromEntries(fields.map((field) => [field, now[field]]))
}

/**
 * A record that is about to replace the one standing there `now`, with what has been written in that since a
 * step left it as `known`: the texts of a section header, and an elevation or a tulip found for the same
 * place, are no steps of the history, so nothing else would bring them back.
 */
export function withWrittenSince(record: Waypoint, known: Waypoint, now: Waypoint): Waypoint {
  let kept = record
  if (record.sectionHeader && known.sectionHeader && now.sectionHeader) {
    const typed = typedSince(known.sectionHeader, now.sectionHeader)
    if (Object.keys(typed).length > 0)
      kept = { ...kept, sectionHeader: { ...record.sectionHeader, ...typed } }
  }
  if (record.lat !== now.lat || record.lon !== now.lon) return kept
  if (now.ele !== known.ele) kept = { ...kept, ele: now.ele }
  // The step itself has not drawn in the tulip, so what stands there was drafted or approved since.
  return record.tulip === known.tulip ? { ...kept, tulip: now.tulip } : kept
}
