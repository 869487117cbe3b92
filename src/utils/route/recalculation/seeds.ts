import type { WaypointSafetyData } from '../../../model/safety/types'
import type { Route, SectionHeader, Waypoint } from '../../../model/types'

type HeaderFields = Partial<Record<keyof SectionHeader, unknown>>
type SafetyData = WaypointSafetyData | undefined

/**
 * What a recalculation has stored with one waypoint: a header's blank fields are filled from the one before
 * it, and a control's time moves to where its discipline keeps it. It goes with the edit that caused it.
 */
export interface Seed {
  uuid: string
  header?: { before: HeaderFields; after: HeaderFields }
  safetyData?: { before: SafetyData; after: SafetyData }
}

const isStored = (field: string): boolean => !field.startsWith('t_')

function seededHeader(before: SectionHeader, after: SectionHeader): Seed['header'] {
  const fields = (Object.keys(after) as (keyof SectionHeader)[]).filter(
    (field) => isStored(field) && after[field] !== before[field],
  )
  if (fields.length === 0) return undefined
  const pick = (header: SectionHeader): HeaderFields =>
    Object.fromEntries(fields.map((field) => [field, header[field]]))
  return { before: pick(before), after: pick(after) }
}

/** Compares a waypoint's record with the one that a recalculation puts in its place. */
export function seedOf(before: Waypoint, after: Waypoint): Seed | undefined {
  const headers = before.sectionHeader !== after.sectionHeader && before.sectionHeader && after.sectionHeader
  const header = headers ? seededHeader(before.sectionHeader!, after.sectionHeader!) : undefined
  const safetyData =
    before.safetyData === after.safetyData
      ? undefined
      : { before: before.safetyData, after: after.safetyData }
  return header || safetyData ? { uuid: after.t_uuid, header, safetyData } : undefined
}

function withoutSeed(waypoint: Waypoint, { header, safetyData }: Seed): Waypoint {
  const now = { ...waypoint }
  if (header && now.sectionHeader) {
    const fields = (Object.keys(header.before) as (keyof SectionHeader)[]).filter(
      (field) => now.sectionHeader![field] === header.after[field],
    )
    const before = Object.fromEntries(fields.map((field) => [field, header.before[field]]))
    now.sectionHeader = { ...now.sectionHeader, ...before }
  }
  if (safetyData && now.safetyData === safetyData.after) now.safetyData = safetyData.before
  else if (safetyData && now.safetyData?.customAllotedTime === safetyData.after?.customAllotedTime)
    now.safetyData = { ...now.safetyData, customAllotedTime: safetyData.before?.customAllotedTime }
  return now
}

/** Takes seeds back, except where the author has written since. */
export function unseed({ waypoints }: Route, seeds: readonly Seed[]): void {
  if (seeds.length === 0) return
  const byUuid = new Map(seeds.map((seed) => [seed.uuid, seed]))
  waypoints.forEach((waypoint, index) => {
    const seed = byUuid.get(waypoint.t_uuid)
    if (seed) waypoints[index] = withoutSeed(waypoint, seed)
  })
}
