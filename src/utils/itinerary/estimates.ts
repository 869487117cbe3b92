import type { Route, Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { clockToMinutes, formatMinutesToTime } from './clockTexts'
import { cumulativeDistances, neutralisationZones, type NeutralisationZone } from './neutralisations'
import { fallbackPace } from './pace'
import { ownStageSpeed } from './roadSpeed'

const MINUTES_PER_DAY = 24 * 60

/** The first vehicle's way along the route at the stage speeds in force. Maps are keyed by `t_uuid`. */
export interface RouteProfile {
  km: ReadonlyMap<string, number>
  /** Minutes since the stage start. */
  elapsed: ReadonlyMap<string, number>
  order: readonly string[]
  /** Position in `order`. */
  index: ReadonlyMap<string, number>
  zones: readonly NeutralisationZone[]
}

interface Walks {
  generation: number
  /** By fallback speed. */
  profiles: Map<number, RouteProfile>
  speeds?: SpeedsInForce
  fallbackPace?: number
}

/** The author's speeds; null where none has been set yet. */
interface SpeedsInForce {
  at: ReadonlyMap<string, number | null>
  atEnd: number | null
}

/*
 * Every row of a long roadbook asks for an estimate, so one walk serves them all. Edits keep the list of
 * waypoints, so its identity alone doesn't tell that a walk is out of date.
 */
const walks = new WeakMap<readonly Waypoint[], Walks>()
let profileGeneration = 0

/** Called by every recalculation. */
export function invalidateRouteProfiles(): void {
  profileGeneration++
}

function walksOf(waypoints: readonly Waypoint[]): Walks {
  let cached = walks.get(waypoints)
  if (cached?.generation !== profileGeneration)
    walks.set(waypoints, (cached = { generation: profileGeneration, profiles: new Map() }))
  return cached
}

/** The speed at which a route is driven until a waypoint sets another one. */
export function paceOf(
  route: Pick<Route, 'stageSpeed' | 'current_style' | 'waypoints' | 'settings'>,
): number {
  return route.stageSpeed || (walksOf(route.waypoints).fallbackPace ??= fallbackPace(route))
}

/** The minutes that a leg ending at `km` takes. */
function legMinutes(leg: number, km: number, speed: number, zones: readonly NeutralisationZone[]): number {
  if (leg <= 0) return 0
  const zone = zones.find(({ startKm, endKm }) => startKm < km && km <= endKm)
  if (zone) return (zone.minutes * leg) / zone.span
  return speed > 0 ? (leg / speed) * 60 : 0
}

function buildProfile(waypoints: readonly Waypoint[], fallbackSpeedKmh: number): RouteProfile {
  const distances = cumulativeDistances(waypoints)
  const zones = neutralisationZones(waypoints, distances)
  // A hold between two waypoints at the same place has no leg to be spread over.
  const holds = new Map(zones.filter(({ span }) => span <= 0).map(({ endsAt, minutes }) => [endsAt, minutes]))
  const elapsed = new Map<string, number>()
  const index = new Map<string, number>()
  let speed = fallbackSpeedKmh > 0 ? fallbackSpeedKmh : 0
  let minutes = 0
  let previousKm = 0
  for (const waypoint of waypoints) {
    const km = distances.km.get(waypoint.t_uuid)
    if (km !== undefined) {
      minutes += legMinutes(km - previousKm, km, speed, zones) + (holds.get(waypoint.t_uuid) ?? 0)
      previousKm = km
      index.set(waypoint.t_uuid, index.size)
      elapsed.set(waypoint.t_uuid, minutes)
    }
    speed = ownStageSpeed(waypoint) ?? speed
  }
  return { ...distances, elapsed, index, zones }
}

export function routeProfile(waypoints: readonly Waypoint[], fallbackSpeedKmh: number): RouteProfile {
  const { profiles } = walksOf(waypoints)
  let profile = profiles.get(fallbackSpeedKmh)
  if (!profile) profiles.set(fallbackSpeedKmh, (profile = buildProfile(waypoints, fallbackSpeedKmh)))
  return profile
}

/** The timed neutralisation that a waypoint lies in, its two ends included. */
export function neutralisationAt(
  waypoints: readonly Waypoint[],
  waypointUuid: string | undefined,
  fallbackSpeedKmh = 0,
): NeutralisationZone | null {
  if (!waypointUuid || !waypoints.length) return null
  const { km, zones } = routeProfile(waypoints, fallbackSpeedKmh)
  const at = km.get(waypointUuid)
  if (at === undefined) return null
  return zones.find(({ startKm, endKm }) => startKm <= at && at <= endKm) ?? null
}

function speedsInForce(waypoints: readonly Waypoint[]): SpeedsInForce {
  const at = new Map<string, number | null>()
  let speed: number | null = null
  for (const waypoint of waypoints) {
    speed = ownStageSpeed(waypoint) ?? speed
    if (!at.has(waypoint.t_uuid)) at.set(waypoint.t_uuid, speed)
  }
  return { at, atEnd: speed }
}

/** The stage speed in force at a waypoint; for one that is not on the route, that at its end. */
export function stageSpeedAt(
  waypoints: readonly Waypoint[],
  waypointUuid: string | undefined,
  fallbackKmh: number,
): number {
  const cached = walksOf(waypoints)
  const { at, atEnd } = (cached.speeds ??= speedsInForce(waypoints))
  const speed = waypointUuid !== undefined && at.has(waypointUuid) ? at.get(waypointUuid) : atEnd
  return speed ?? fallbackKmh
}

/** Due times of the itinerary in minutes past midnight, by the waypoint's `t_uuid`. */
export type DueTimeAnchors = ReadonlyMap<string, number>

/** Of two clock times more than half a day apart, one has wrapped past midnight. */
const earlierClockTime = (a: number, b: number): number =>
  Math.abs(a - b) > MINUTES_PER_DAY / 2 ? Math.max(a, b) : Math.min(a, b)

type DueRow = Pick<
  ItineraryRow,
  'waypointId' | 'firstBikeDue' | 'firstCarDue' | 't_finishWpId' | 't_finishDue'
>

export function dueTimeAnchors(rows: readonly DueRow[]): DueTimeAnchors {
  const anchors = new Map<string, number>()
  const anchor = (waypointId: string | undefined, due: number | null): void => {
    if (waypointId && due !== null && !anchors.has(waypointId)) anchors.set(waypointId, due)
  }
  for (const { waypointId, firstBikeDue, firstCarDue, t_finishWpId, t_finishDue } of rows) {
    const bike = clockToMinutes(firstBikeDue)
    const car = clockToMinutes(firstCarDue)
    anchor(waypointId, bike !== null && car !== null ? earlierClockTime(bike, car) : (bike ?? car))
    anchor(t_finishWpId, clockToMinutes(t_finishDue))
  }
  return anchors
}

interface Anchor {
  uuid: string
  /** Past the midnight before the stage start, so that it only moves forward along the route. */
  minutes: number
  index: number
}

interface Unwrapped {
  anchors: DueTimeAnchors
  start: number
  unwrapped: Anchor[]
}

/** As last asked for: every row of the roadbook asks for the same. */
const lastUnwrapped = new WeakMap<RouteProfile, Unwrapped>()

function unwrapAnchors(profile: RouteProfile, anchors: DueTimeAnchors, start: number): readonly Anchor[] {
  const last = lastUnwrapped.get(profile)
  if (last?.anchors === anchors && last.start === start) return last.unwrapped
  const unwrapped: Anchor[] = []
  let previous = start
  profile.order.forEach((uuid, index) => {
    let minutes = anchors.get(uuid)
    if (minutes === undefined) return
    if (minutes < previous) minutes += Math.ceil((previous - minutes) / MINUTES_PER_DAY) * MINUTES_PER_DAY
    unwrapped.push({ uuid, minutes, index })
    previous = minutes
  })
  lastUnwrapped.set(profile, { anchors, start, unwrapped })
  return unwrapped
}

/** Minutes past midnight at which the first vehicle is due at a waypoint of the profile. */
function dueAt(target: string, profile: RouteProfile, anchors: DueTimeAnchors, start: number): number {
  const elapsed = (uuid: string): number => profile.elapsed.get(uuid) ?? 0
  const predicted = start + elapsed(target)
  if (!anchors.size) return predicted

  const position = profile.index.get(target) ?? 0
  const unwrapped = unwrapAnchors(profile, anchors, start)
  const own = unwrapped.find(({ uuid }) => uuid === target)
  if (own) return own.minutes
  const before = unwrapped.findLast(({ index }) => index < position)
  const after = unwrapped.find(({ index }) => index > position)
  if (!before) return after ? Math.min(predicted, after.minutes) : predicted

  const since = elapsed(target) - elapsed(before.uuid)
  if (!after) return before.minutes + since
  const span = elapsed(after.uuid) - elapsed(before.uuid)
  const share = span > 0 ? Math.min(Math.max(since / span, 0), 1) : 0
  return before.minutes + (after.minutes - before.minutes) * share
}

/**
 * When the first vehicle is expected at a waypoint, "HH:MM"; null when the start time cannot be read. The
 * itinerary's due times hold where there are any, and waypoints between two of them share out the time.
 */
export function firstCarEta(
  waypoints: readonly Waypoint[],
  waypointUuid: string | undefined,
  stageStartTime: string | undefined,
  fallbackSpeedKmh: number,
  anchors: DueTimeAnchors | null = null,
): string | null {
  const start = clockToMinutes(stageStartTime)
  if (start === null) return null
  const profile = routeProfile(waypoints, fallbackSpeedKmh)
  const target = waypointUuid && profile.elapsed.has(waypointUuid) ? waypointUuid : profile.order.at(-1)
  return formatMinutesToTime(target ? dueAt(target, profile, anchors ?? new Map(), start) : start)
}
