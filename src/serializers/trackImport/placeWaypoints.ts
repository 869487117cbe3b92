import { placesAlong } from '@/utils/route/track/placesAlong'
import { choosePasses, placeOf, SIDE_BY_SIDE } from './choosePasses'
import type { FilePoint, ImportPoint } from './importPoint'
import { passNumbers, roundedKey } from './passNumbers'
import { passAt, passesBy, type Pass } from './passes'

/**
 * Puts waypoints into their track, each on the pass that it was noted on. One at the position of a track point shows
 * that point, any other one adds a point; two at one position on the same pass are one.
 */
export function placeWaypoints(
  track: readonly FilePoint[],
  waypoints: readonly FilePoint[],
  isRecorded: boolean,
): { points: ImportPoint[]; added: ReadonlySet<ImportPoint> } {
  const points = track.map(({ point }) => point)
  const places = placesAlong(points)
  const candidates = findPasses(track, points, places, waypoints, isRecorded)
  const added: { point: ImportPoint; key: string; pass: Pass }[] = []
  /** The waypoints that are track points themselves. */
  const keyAt = new Map<number, string>()
  choosePasses(candidates, places).forEach((chosen, i) => {
    const { key, point } = waypoints[i]!
    const isFree = ({ index, share }: Pass) => share === undefined && !keyAt.has(index)
    const pass = isFree(chosen) ? chosen : (candidates[i]!.passes.find(isFree) ?? chosen)
    if (pass.share === undefined && (keyAt.get(pass.index) ?? key) === key) {
      keyAt.set(pass.index, key)
      Object.assign(points[pass.index]!, { lat: point.lat, lon: point.lon, show: true })
      return
    }
    const isKnown = (other: (typeof added)[number]) =>
      other.key === key && Math.abs(placeOf(other.pass, places) - placeOf(pass, places)) <= SIDE_BY_SIDE
    if (!added.some(isKnown)) added.push({ key, pass, point: { ...point, show: true } })
  })

  const behind = new Map<number, typeof added>()
  for (const one of added.sort((a, b) => (a.pass.share ?? 0) - (b.pass.share ?? 0))) {
    const there = behind.get(one.pass.index)
    if (there) there.push(one)
    else behind.set(one.pass.index, [one])
  }
  const addedBehind = (index: number) => (behind.get(index) ?? []).map(({ point }) => point)
  return {
    points: [...addedBehind(-1), ...points.flatMap((point, index) => [point, ...addedBehind(index)])],
    added: new Set(added.map(({ point }) => point)),
  }
}

/** Where each waypoint may stand. Its time tells that alone, if the track has times too, or the file does. */
function findPasses(
  track: readonly FilePoint[],
  points: readonly ImportPoint[],
  places: ArrayLike<number>,
  waypoints: readonly FilePoint[],
  isRecorded: boolean,
) {
  const pointsAt = new Map<string, Pass[]>()
  for (const { key, point } of waypoints) pointsAt.set(key, []).set(roundedKey(point), [])
  track.forEach(({ key, point }, index) => {
    // A recorder comes by a place without being there.
    const keys = new Set(isRecorded ? [key] : [key, roundedKey(point)])
    for (const known of keys) pointsAt.get(known)?.push({ index, doubt: 0 })
  })
  // Of several track points at one position, the last one is meant where nothing tells.
  for (const passes of pointsAt.values()) passes.reverse()

  const numbers = waypoints.some(({ pass }) => pass) ? passNumbers(points) : []
  return waypoints.map(({ key, folder, point, pass: number }) => {
    const own = pointsAt.get(key)!
    const all = own.length ? own : pointsAt.get(roundedKey(point))!
    const told = number ? all.filter(({ index }) => numbers[index] === number) : []
    const there = told.length ? told : all
    const time = isRecorded ? point.timestamp : undefined
    if (time === undefined) return { key, folder, passes: there.length ? there : passesBy(points, point) }
    const apart = ({ index }: Pass) => Math.abs(points[index]!.timestamp! - time)
    const here = there.length
      ? there.reduce((best, next) => (apart(next) < apart(best) ? next : best))
      : undefined
    const then = passAt(points, point)
    // The recorder may have written this very place on another pass.
    const isSame = here && (!then || Math.abs(placeOf(then, places) - placeOf(here, places)) <= SIDE_BY_SIDE)
    const pass = isSame ? here : then
    return { key, folder, passes: pass ? [pass] : passesBy(points, point) }
  })
}
