import type { WaypointSafetyData } from '../../../model/safety/types'
import type { Route, SectionHeader, Waypoint } from '../../../model/types'

type HeaderFields = Partial<Record<keyof SectionHeader, unknown>>
type SafetyData = WaypointSafetyData | undefined

interface Change<T> {
  before: T
  after: T
}

/**
 * What a recalculation has stored with one waypoint: a header's blank fields are filled from the one before
 * it, a control's time moves to where its discipline keeps it, and the first point of a route is always an
 * entry. It goes with the edit that caused it.
 */
export interface Seed {
  uuid: string
  show?: Change<boolean>
  header?: Change<HeaderFields>
  safetyData?: Change<SafetyData>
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

const changeOf = <T>(before: T, after: T): Change<T> | undefined =>
  before === after ? undefined : { before, after }

/** Compares a waypoint's record with the one that a recalculation puts in its place. */
export function seedOf(before: Waypoint, after: Waypoint): Seed | undefined {
  const headers = before.sectionHeader !== after.sectionHeader && before.sectionHeader && after.sectionHeader
  const header = headers ? seededHeader(before.sectionHeader!, after.sectionHeader!) : undefined
  const safetyData = changeOf(before.safetyData, after.safetyData)
  const show = changeOf(before.show, after.show)
  return show || header || safetyData ? { uuid: after.t_uuid, show, header, safetyData } : undefined
}

function withoutSeed(waypoint: Waypoint, { show, header, safetyData }: Seed): Waypoint {
  const now = { ...waypoint }
  if (show) now.show = show.before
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

const turned = <T>(change: Change<T> | undefined): Change<T> | undefined =>
  change && { before: change.after, after: change.before }

/** Stores again what `unseed` has taken back. */
export function reseed(route: Route, seeds: readonly Seed[]): void {
  unseed(
    route,
    seeds.map(({ uuid, show, header, safetyData }) => ({
      uuid,
      show: turned(show),
      header: turned(header),
      safetyData: turned(safetyData),
    })),
  )
}
