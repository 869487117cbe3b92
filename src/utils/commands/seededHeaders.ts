import type { Route, SectionHeader, Waypoint } from '../../model/types'

type Fields = Partial<Record<keyof SectionHeader, unknown>>

/** What a recalculation filled into the header of one waypoint, and what stood there. */
interface Seed {
  uuid: string
  before: Fields
  after: Fields
}

type Headers = ReadonlyMap<string, SectionHeader>

export function sectionHeaders({ waypoints }: Route): Headers {
  const headers = new Map<string, SectionHeader>()
  for (const { t_uuid, sectionHeader } of waypoints) if (sectionHeader) headers.set(t_uuid, sectionHeader)
  return headers
}

const isStored = (field: string): boolean => !field.startsWith('t_')

/**
 * A recalculation fills the blank fields of a header from the one before it, and these are stored. What
 * it filled after an edit goes with the edit.
 */
export function seededSince(before: Headers, route: Route): Seed[] {
  const seeds: Seed[] = []
  for (const [uuid, header] of sectionHeaders(route)) {
    const old = before.get(uuid)
    if (!old || old === header) continue
    const fields = (Object.keys(header) as (keyof SectionHeader)[]).filter(
      (field) => isStored(field) && header[field] !== old[field],
    )
    if (fields.length === 0) continue
    const pick = (record: SectionHeader): Fields =>
      Object.fromEntries(fields.map((field) => [field, record[field]]))
    seeds.push({ uuid, before: pick(old), after: pick(header) })
  }
  return seeds
}

/** Takes seeds back, except where the author has written since. */
export function unseed({ waypoints }: Route, seeds: readonly Seed[]): void {
  if (seeds.length === 0) return
  const byUuid = new Map(seeds.map((seed) => [seed.uuid, seed]))
  waypoints.forEach((waypoint: Waypoint, index) => {
    const seed = byUuid.get(waypoint.t_uuid)
    if (!seed || !waypoint.sectionHeader) return
    const header: SectionHeader = { ...waypoint.sectionHeader }
    for (const field of Object.keys(seed.before) as (keyof SectionHeader)[])
      if (header[field] === seed.after[field]) Object.assign(header, { [field]: seed.before[field] })
    waypoints[index] = { ...waypoint, sectionHeader: header }
  })
}
