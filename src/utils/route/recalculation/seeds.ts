import type { EtMarker, LayeredElement } from '@/model/elements'
import type { WaypointSafetyData } from '@/model/safety/types'
import type { Route, Waypoint } from '@/model/types'
import { getEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'

type SafetyData = WaypointSafetyData | undefined
type Markers = readonly EtMarker[]
type Elements = readonly LayeredElement[]

interface Change<T> {
  before: T
  after: T
}

/**
 * What a recalculation has stored with one waypoint: a control's time moves to where its discipline keeps it,
 * the first point of a route is always an entry, and a distance marker keeps what it last read when its point is
 * deleted. It goes with the edit that caused it.
 */
export interface Seed {
  uuid: string
  show?: Change<boolean>
  safetyData?: Change<SafetyData>
  markers?: Change<Markers>
  notes?: Change<Elements>
}

const changeOf = <T>(before: T, after: T): Change<T> | undefined =>
  before === after ? undefined : { before, after }

/** Compares a waypoint's record with the one that a recalculation puts in its place. */
export function seedOf(before: Waypoint, after: Waypoint): Seed | undefined {
  const safetyData = changeOf(before.safetyData, after.safetyData)
  const show = changeOf(before.show, after.show)
  const markers = changeOf<Markers>(getEtMarkers(before), getEtMarkers(after))
  const notes = changeOf<Elements>(before.notes.elements, after.notes.elements)
  if (!show && !safetyData && !markers && !notes) return undefined
  return { uuid: after.t_uuid, show, safetyData, markers, notes }
}

/** An item that the author has changed since is another record, and stays. */
function itemBefore<T>(item: T, { before, after }: Change<readonly T[]>): T {
  return before[after.indexOf(item)] ?? item
}

function withoutSeed(
  waypoint: Waypoint,
  { show, safetyData, markers, notes }: Seed,
  points: ReadonlySet<string | undefined>,
): Waypoint {
  const now = { ...waypoint }
  if (show) now.show = show.before
  if (safetyData && now.safetyData === safetyData.after) now.safetyData = safetyData.before
  else if (safetyData && now.safetyData?.customAllotedTime === safetyData.after?.customAllotedTime)
    now.safetyData = { ...now.safetyData, customAllotedTime: safetyData.before?.customAllotedTime }
  if (markers)
    now.etDistanceMarkers = now.etDistanceMarkers?.map((marker) => {
      const older = itemBefore(marker, markers)
      // It keeps its first reading, and the last one when its point is gone.
      return older.distance !== undefined && points.has(marker.trackPointId) ? older : marker
    })
  if (notes)
    now.notes = { ...now.notes, elements: now.notes.elements.map((element) => itemBefore(element, notes)) }
  return now
}

/** Takes seeds back, except where the author has written since. */
export function unseed({ waypoints }: Route, seeds: readonly Seed[]): void {
  if (seeds.length === 0) return
  const byUuid = new Map(seeds.map((seed) => [seed.uuid, seed]))
  const points = new Set(seeds.some(({ markers }) => markers) ? waypoints.map(({ t_uuid }) => t_uuid) : [])
  waypoints.forEach((waypoint, index) => {
    const seed = byUuid.get(waypoint.t_uuid)
    if (seed) waypoints[index] = withoutSeed(waypoint, seed, points)
  })
}

const turned = <T>(change: Change<T> | undefined): Change<T> | undefined =>
  change && { before: change.after, after: change.before }

/** Stores again what `unseed` has taken back. */
export function reseed(route: Route, seeds: readonly Seed[]): void {
  unseed(
    route,
    seeds.map(({ uuid, show, safetyData, markers, notes }) => ({
      uuid,
      show: turned(show),
      safetyData: turned(safetyData),
      markers: turned(markers),
      notes: turned(notes),
    })),
  )
}
