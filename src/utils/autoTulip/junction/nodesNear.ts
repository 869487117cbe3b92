import { distanceToLine } from '../roads/northUp'
import type { MappedRoad } from './mappedRoads'
import { findMeetings, reachable, roadNetwork, type Node } from './roadNetwork'

/** A route that keeps farther from every road drives beside them. */
const ON_ROAD_METERS = 20

/** Where roads pass the waypoint: the route takes one of them. */
export function nodesNear(roads: readonly MappedRoad[]): Node[] {
  const met = findMeetings(roads)
  const known = new Set<MappedRoad>()
  return roads.flatMap((road) => {
    if (known.has(road) || distanceToLine(road.line) > ON_ROAD_METERS) return []
    const network = reachable(road, met)
    for (const one of network) known.add(one)
    return roadNetwork(network, met).filter(({ place }) => Math.hypot(place.x, place.y) <= ON_ROAD_METERS)
  })
}
