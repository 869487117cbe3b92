import { longitudeNear, type Position } from '@/utils/route/track/greatCircle'
import type { ImportPoint } from './importPoint'

/** A place by time is a detour when it lies this many times farther off than the nearest stretch ... */
const TIMESTAMP_DETOUR_RATIO = 5
/** ... and more than this off its own stretch, ... */
const TIMESTAMP_DETOUR_MIN_METERS = 50
/** ... or, whatever the ratio, this far. */
const TIMESTAMP_DETOUR_METERS = 500
const DEG_TO_METERS = (Math.PI / 180) * 6_371_000

/** Degrees by which a pass may lie farther off than the nearest one, five metres: so much does a receiver err between two. */
const AS_NEAR = 5 / DEG_TO_METERS
/** Every so many stretches one is looked at first, to know how near the nearest lies at least. */
const SAMPLE = 100

/** Where a waypoint may stand on its track. */
export interface Pass {
  /** The track point at or before it; -1 in front of the track. */
  index: number
  /** How much of the way to the next point lies behind it; nothing where it is the track point itself. */
  share?: number
  /** What speaks against it, from 0 to 1. */
  doubt: number
}

/**
 * Distance in degrees of latitude from a point to a stretch, and where along it the nearest place
 * lies (0 at the start, 1 at the end). For ranking only.
 */
function projectToSegment(point: Position, start: Position, end: Position): { dist: number; t: number } {
  const scale = Math.cos((((start.lat + end.lat) / 2) * Math.PI) / 180)
  const endX = (longitudeNear(start.lon, end.lon) - start.lon) * scale
  const endY = end.lat - start.lat
  const x = (longitudeNear(start.lon, point.lon) - start.lon) * scale
  const y = point.lat - start.lat
  const squared = endX * endX + endY * endY
  if (!squared) return { dist: Math.hypot(x, y), t: 0 }
  const t = Math.min(1, Math.max(0, (x * endX + y * endY) / squared))
  return { dist: Math.hypot(x - t * endX, y - t * endY), t }
}

/** The stretches that come as near to a waypoint as any, in the order of the track, and how near the nearest is. */
function nearestStretches(track: readonly Position[], waypoint: Position) {
  let nearest = Infinity
  for (let i = 0; i < track.length - 1; i += SAMPLE)
    nearest = Math.min(nearest, projectToSegment(waypoint, track[i]!, track[i + 1]!).dist)

  const stretches: { index: number; dist: number; t: number }[] = []
  let end = track[0]!.lat - waypoint.lat
  for (let index = 0; index < track.length - 1; index++) {
    const start = end
    end = track[index + 1]!.lat - waypoint.lat
    const most = nearest + AS_NEAR
    // Most stretches lie farther north or south than that.
    if (start > most ? end > most : start < -most && end < -most) continue
    const { dist, t } = projectToSegment(waypoint, track[index]!, track[index + 1]!)
    if (dist <= most) stretches.push({ index, dist, t })
    nearest = Math.min(nearest, dist)
  }
  return { nearest, stretches: stretches.filter(({ dist }) => dist <= nearest + AS_NEAR) }
}

/** Each time that the track comes by a waypoint, as near as ever, in its order. */
export function passesBy(track: readonly Position[], waypoint: Position): Pass[] {
  const last = track.length - 1
  if (last < 1) return [{ index: last, share: 0, doubt: 0 }]
  const { nearest, stretches } = nearestStretches(track, waypoint)
  const passes: Pass[] = []
  let end = 0
  for (const { index, dist, t } of stretches) {
    const doubt = (dist - nearest) / AS_NEAR
    const pass = passOn(track, index, t, doubt)
    const corner = track[index]!
    const goesOn = index === end && projectToSegment(waypoint, corner, corner).dist <= nearest + AS_NEAR
    if (!goesOn || !passes.length) passes.push(pass)
    else if (doubt < passes.at(-1)!.doubt) passes[passes.length - 1] = pass
    end = index + 1
  }
  return passes
}

/** The place that the time of a waypoint tells, unless it leads far away from where the waypoint lies. */
export function passAt(track: readonly ImportPoint[], waypoint: ImportPoint): Pass | undefined {
  const time = waypoint.timestamp!
  let low = 0
  let high = track.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (track[middle]!.timestamp! <= time) low = middle + 1
    else high = middle
  }
  const last = track.length - 1
  if (last < 1) return { index: low - 1, share: 0, doubt: 0 }
  const stretchAt = (index: number) => projectToSegment(waypoint, track[index]!, track[index + 1]!)
  let index = Math.min(Math.max(low - 1, 0), last - 1)
  if (isDetour(track, waypoint, stretchAt(index).dist * DEG_TO_METERS)) return undefined
  for (const step of [-1, 1])
    while (index + step >= 0 && index + step < last && stretchAt(index + step).dist < stretchAt(index).dist)
      index += step
  return passOn(track, index, stretchAt(index).t, 0)
}

function isDetour(track: readonly ImportPoint[], waypoint: ImportPoint, byTime: number): boolean {
  if (byTime > TIMESTAMP_DETOUR_METERS) return true
  if (byTime <= TIMESTAMP_DETOUR_MIN_METERS) return false
  return byTime > TIMESTAMP_DETOUR_RATIO * nearestStretches(track, waypoint).nearest * DEG_TO_METERS
}

/** Before the first point or beyond the last one, going through a waypoint on the track would lead it back. */
function passOn(track: readonly Position[], index: number, share: number, doubt: number): Pass {
  if (index === 0 && share === 0) return { index: -1, share, doubt }
  if (index === track.length - 2 && share === 1) return { index: index + 1, share: 0, doubt }
  return { index, share, doubt }
}
