import type { Waypoint } from '@/model/types'
import { copySharing } from '@/utils/data/copySharing'
import { keepEtMarkers } from '@/utils/drawing/etMarkers/editMarkers'
import { hasEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import type { Command } from './command'
import { completeWaypoint, renewIdentities, takenIdentities } from './identities'
import { insertionCommand } from './insertion'

/**
 * A copied post takes in what was copied with it. What a post on the route takes in stays there, or it would
 * stand on the pages of both.
 */
function leaveCoversBehind(copies: readonly Waypoint[], route: readonly Waypoint[]): void {
  const posts = copies.filter(({ safetyData }) => safetyData?.covers?.length)
  if (!posts.length) return
  const copied = new Set(copies.map(({ t_uuid }) => t_uuid))
  const taken = new Set(route.flatMap(({ safetyData }) => safetyData?.covers ?? []))
  for (const post of posts) {
    const covers = post.safetyData!.covers!.filter((uuid) => copied.has(uuid) || !taken.has(uuid))
    post.safetyData = { ...post.safetyData, covers }
  }
}

/**
 * Inserts copies of waypoints at a position. What was cut keeps its identity, and with it the safety post that takes
 * it in; a copy gets one of its own. Of their distance markers those come along whose point lies ahead, among the
 * copies or on the route.
 */
export function insertWaypointsAtCommand(given: readonly Waypoint[], index: number): Command {
  return insertionCommand((route) => {
    const points = copySharing(given).map(completeWaypoint)
    const behind = route[index] ? route.slice(index) : []
    points.forEach((point, position) => {
      point.t_ordinal = undefined
      if (!hasEtMarkers(point)) return
      const ahead = new Set([...points.slice(position + 1), ...behind].map(({ t_uuid }) => t_uuid))
      Object.assign(
        point,
        keepEtMarkers(point, ({ trackPointId }) => !trackPointId || ahead.has(trackPointId)),
      )
    })
    leaveCoversBehind(points, route)
    renewIdentities(points, takenIdentities(points, route))
    return { index, waypoints: points }
  })
}
