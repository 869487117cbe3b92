import { stageNumberOf } from '@/model/sections'
import type { Waypoint } from '@/model/types'

/**
 * What is known of every waypoint as a post, from one walk along the route: the planner asks for it after
 * every edit, for all posts at once.
 */
export interface PostIndex {
  /** Position of the post that covers a waypoint, by the waypoint's `t_uuid`; where two do, the first. */
  coverOf: ReadonlyMap<string, number>
  /** Position of every waypoint that some post covers, by `t_uuid`. */
  positionOf: ReadonlyMap<string, number>
  /** The number of shown waypoints up to each point, itself included. */
  ordinals: Int32Array
  /** The number of the special stage that was last begun at each point; empty before the first. */
  stages: readonly string[]
}

function walk(waypoints: readonly Waypoint[]): PostIndex {
  const coverOf = new Map<string, number>()
  const positionOf = new Map<string, number>()
  const ordinals = new Int32Array(waypoints.length)
  const stages: string[] = []
  let ordinal = 0
  let stage = ''
  waypoints.forEach(({ show, sectionHeader, safetyData }, index) => {
    if (show) {
      ordinal++
      stage = stageNumberOf(sectionHeader) || stage
    }
    ordinals[index] = ordinal
    stages.push(stage)
    for (const uuid of safetyData?.covers ?? []) if (!coverOf.has(uuid)) coverOf.set(uuid, index)
  })
  if (coverOf.size)
    waypoints.forEach(({ t_uuid }, index) => {
      if (coverOf.has(t_uuid) && !positionOf.has(t_uuid)) positionOf.set(t_uuid, index)
    })
  return { coverOf, positionOf, ordinals, stages }
}

/** A page has one route, and asks for it again and again. */
let last: { waypoints: readonly Waypoint[]; index: PostIndex } | undefined

/** An edit keeps the list but puts a changed record in its place. */
const isLast = (waypoints: readonly Waypoint[]): boolean =>
  last?.waypoints.length === waypoints.length &&
  last.waypoints.every((waypoint, index) => waypoint === waypoints[index])

export function postIndexOf(waypoints: readonly Waypoint[]): PostIndex {
  if (!last || !isLast(waypoints)) last = { waypoints: waypoints.slice(), index: walk(waypoints) }
  return last.index
}
