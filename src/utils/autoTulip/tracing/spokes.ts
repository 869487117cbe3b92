import type { Point } from '@/model/elements'
import { angularDiff, directionOf, normalizeBearing } from '../bearings'
import type { DetectorParams } from './detectorParams'
import { findSeed, floodFillRoad, isOnRoad, type RoadMask } from './roadPixels'

/** A road crossing a ring around the waypoint. */
export interface SpokeHit {
  bearing: number
  /** How much road there is at this bearing. */
  strength: number
}

/** What one ring meets of the roads that hang together with the seed, by rising bearing. */
function sampleRingHits(roads: RoadMask, seed: Point, radius: number, params: DetectorParams): SpokeHit[] {
  const { ringBandPx, angularStepDeg } = params
  const mask = floodFillRoad(roads, seed, radius + ringBandPx + 2)
  const hits: SpokeHit[] = []
  for (let bearing = 0; bearing < 360; bearing += angularStepDeg) {
    const direction = directionOf(bearing)
    let strength = 0
    for (let reach = Math.max(1, radius - ringBandPx); reach <= radius + ringBandPx; reach++)
      if (isOnRoad(mask, mask.width / 2 + direction.x * reach, mask.height / 2 + direction.y * reach))
        strength++
    if (strength > 0) hits.push({ bearing, strength })
  }
  return hits
}

/** Groups hits into roads; the first group may reach across north. */
function buildHitClusters(hits: readonly SpokeHit[], tolerance: number): SpokeHit[][] {
  const clusters: SpokeHit[][] = []
  for (const hit of hits.toSorted((a, b) => a.bearing - b.bearing)) {
    const current = clusters.at(-1)
    if (current && angularDiff(current.at(-1)!.bearing, hit.bearing) <= tolerance) current.push(hit)
    else clusters.push([hit])
  }
  const [first, last] = [clusters[0], clusters.at(-1)]
  if (first && last && first !== last && angularDiff(last.at(-1)!.bearing, first[0]!.bearing) <= tolerance)
    return [[...last, ...first], ...clusters.slice(1, -1)]
  return clusters
}

/** The middle of a road's hits, the strong ones counting more. */
function clusterCenterBearing(hits: readonly SpokeHit[]): number {
  let [x, y] = [0, 0]
  for (const { bearing, strength } of hits) {
    const direction = directionOf(bearing)
    x += strength * direction.x
    y += strength * direction.y
  }
  return normalizeBearing((Math.atan2(x, -y) * 180) / Math.PI)
}

/** The bearings of the roads that the hits belong to. */
export const clusterHits = (hits: readonly SpokeHit[], tolerance: number): number[] =>
  buildHitClusters(hits, tolerance).map(clusterCenterBearing)

/**
 * Looks for roads on several rings. The baseline ring decides the roads that it sees; the others only
 * add roads at new bearings, such as one that begins far out or ends early.
 */
export function sampleSpokes(roads: RoadMask, params: DetectorParams): SpokeHit[] {
  const half = roads.width / 2
  const given = params.outerRadiusFractions.filter((fraction) => Number.isFinite(fraction) && fraction > 0)
  const fractions = (given.length ? given : [params.outerRadiusFraction]).filter(
    (fraction) => Math.round(half * fraction) > 0,
  )
  const seed = findSeed(roads, Math.round(half * params.seedSearchRadiusFraction))
  if (!fractions.length || !seed) return []
  const baseline = fractions.includes(params.outerRadiusFraction)
    ? params.outerRadiusFraction
    : fractions[Math.floor((fractions.length - 1) / 2)]!
  const ring = (fraction: number) => sampleRingHits(roads, seed, Math.round(half * fraction), params)

  const tolerance = params.clusterToleranceDeg
  const hits = ring(baseline)
  const arms = clusterHits(hits, tolerance)
  const added: SpokeHit[] = []
  for (const fraction of fractions) {
    if (fraction === baseline) continue
    for (const cluster of buildHitClusters(ring(fraction), tolerance)) {
      const bearing = clusterCenterBearing(cluster)
      const strength = Math.max(...cluster.map((hit) => hit.strength))
      if (arms.some((arm) => angularDiff(arm, bearing) <= tolerance)) continue
      const same = nearestBearing(added, bearing, (hit) => hit.bearing)
      if (same && angularDiff(same.bearing, bearing) <= tolerance)
        same.strength = Math.max(same.strength, strength)
      else added.push({ bearing, strength })
    }
  }
  return [...hits, ...added].sort((a, b) => a.bearing - b.bearing)
}

/** The first of those nearest to a bearing. */
export function nearestBearing<T>(
  list: readonly T[],
  bearing: number,
  bearingOfItem: (item: T) => number,
): T | undefined {
  let nearest: T | undefined
  let least = Infinity
  for (const item of list) {
    const difference = angularDiff(bearingOfItem(item), bearing)
    if (difference >= least) continue
    nearest = item
    least = difference
  }
  return nearest
}
