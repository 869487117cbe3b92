/*
 * Checks a dataset for missing required parts and for ids that don't match, and lists the stages
 * that still lack a section. Nothing is thrown for what is found: each check returns plain texts,
 * and an empty list means that it found nothing. The input may be partial, so a list left
 * undefined is treated as empty.
 */
import type { FiaDataset } from './document'

const REQUIRED_INFORMATION_KEYS = [
  'createdAt',
  'createdBy',
  'eventEndDate',
  'eventName',
  'eventStartDate',
  'id',
  'iocCountryCode',
  'location',
  'modifiedAt',
  'modifiedBy',
  'revision',
  'timeZone',
  'version',
] as const

/** What the document lacks of its required shape. */
export function validateStructure({ information, stages }: Partial<FiaDataset>): string[] {
  const problems: string[] = []
  // Without the information block this is the only problem reported about it; the loop below then
  // runs over an empty list instead of naming 13 fields.
  if (!information) problems.push('missing required property: information')
  // An empty list of stages passes, since only its presence is required.
  if (!Array.isArray(stages)) problems.push('missing required property: stages')
  // Null, undefined and an empty text all count as missing, but a 0 does not, so a revision of 0
  // is accepted.
  for (const key of information ? REQUIRED_INFORMATION_KEYS : [])
    if ((information![key] ?? '') === '') problems.push(`information is missing required field: ${key}`)
  return problems
}

/** Ids that lead nowhere, or elsewhere than to where the entity stands. */
export function validateReferences(dataset: Partial<FiaDataset>): string[] {
  const { stages = [], sections = [], itineraries = [] } = dataset
  const stageIds = new Set(stages.map(({ id }) => id))
  const sectionIds = new Set(sections.map(({ id }) => id))
  const problems: string[] = []
  // A stage without a route id is no error here, only one whose id is not found.
  for (const { name, routeId } of stages)
    if (routeId && !sectionIds.has(routeId))
      problems.push(`stage "${name}" claims route ${routeId}, which is not in sections`)
  for (const { name, stageId } of sections)
    if (stageId && !stageIds.has(stageId))
      problems.push(`section "${name}" claims stage ${stageId}, which is not in stages`)
  for (const { id, legs } of itineraries)
    for (const leg of legs) {
      // Unlike the checks above, a missing id is reported too, because it differs from the
      // parent's.
      if (leg.itineraryId !== id)
        problems.push(`leg "${leg.name}" claims itinerary ${leg.itineraryId}, but sits under ${id}`)
      for (const { name, legId } of leg.sections)
        if (legId !== leg.id)
          problems.push(`itinerary section "${name}" claims leg ${legId}, but sits under ${leg.id}`)
    }
  return problems
}

/** Names of the stages that no section belongs to. */
export function stagesAwaitingRoute({ stages = [], sections = [] }: Partial<FiaDataset>): string[] {
  const routed = new Set(sections.map(({ stageId }) => stageId))
  return stages.filter(({ id }) => !routed.has(id)).map(({ name }) => name)
}
