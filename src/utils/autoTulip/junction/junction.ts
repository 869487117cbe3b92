import type { MapboxRoadFeature } from '../roads/tileRoads'
import { positionOf, type Position } from '../roads/northUp'
import type { OSMRoad } from '../roads/osmRoad'
import { junctionArms, type JunctionRoads } from './junctionArms'
import { mappedRoads } from './mappedRoads'
import { ringAt, roundaboutArms, routeThrough } from './roundabout'
import type { RouteAround } from './routeAround'

/** The roads that the map knows at a waypoint, and how the route passes. */
export interface Junction extends JunctionRoads {
  route: RouteAround
  isRoundabout: boolean
}

interface MapData {
  ways: readonly OSMRoad[]
  tileRoads: readonly MapboxRoadFeature[]
}

/**
 * Reads the junction at a waypoint from map data. At a roundabout `askAround` is asked for the ways around the
 * whole ring: its exits may lie far from the waypoint, and the crew counts them.
 */
export async function readJunction(
  { ways, tileRoads }: MapData,
  position: Position,
  route: RouteAround,
  paveLean: boolean,
  askAround: (center: Position, radiusMeters: number) => Promise<readonly OSMRoad[]>,
): Promise<Junction> {
  const roads = mappedRoads(ways, tileRoads, position, paveLean)
  const ring = ringAt(roads)
  const through = ring && routeThrough(ring, route)
  if (through) {
    const center = positionOf(ring.center, position)
    const around = await askAround(center, Math.ceil(ring.radius) + 15).catch(() => ways)
    const roads = roundaboutArms(
      mappedRoads(around, [], center, paveLean, 2 * ring.radius + 60),
      ring.radius,
      through,
    )
    return { ...roads, passing: [], route: through, isRoundabout: true }
  }
  return { ...junctionArms(roads, route), route, isRoundabout: false }
}
