import type { Position } from '@/utils/route/track/greatCircle'
import type { MapboxRoadFeature } from '../roads/tileRoads'
import { positionOf } from '../roads/northUp'
import type { OSMRoad } from '../roads/osmRoad'
import { junctionArms, type JunctionRoads } from './junctionArms'
import { mappedRoads } from './mappedRoads'
import { LANES_METERS, ringAt, roundaboutArms, routeThrough } from './roundabout'
import { REACH_METERS, type RouteAround } from './routeAround'
import { markRings } from './unmarkedRings'

/** The roads that the map knows at a waypoint, and how the route passes. */
export interface Junction extends JunctionRoads {
  route: RouteAround
  isRoundabout: boolean
}

export interface MapData {
  ways: readonly OSMRoad[]
  tileRoads: readonly MapboxRoadFeature[]
}

/** As far from a waypoint as the far side of a large roundabout lies. */
const RING_METERS = 170

/**
 * Reads the junction at a waypoint from map data. At a roundabout `askAround` is asked for the roads around the
 * whole ring: its exits may lie far from the waypoint, and the crew counts them.
 */
export async function readJunction(
  data: MapData,
  position: Position,
  route: RouteAround,
  paveLean: boolean,
  askAround: (center: Position, radiusMeters: number) => Promise<MapData>,
): Promise<Junction> {
  const roads = mappedRoads(data.ways, data.tileRoads, position, paveLean)
  const isMarked = data.ways.length > 0
  const roadsAround = async (center: Position, radius: number) => {
    const { ways, tileRoads } = await askAround(center, Math.ceil(radius)).catch(() => data)
    const around = mappedRoads(ways, isMarked ? [] : tileRoads, center, paveLean, radius + REACH_METERS)
    return isMarked ? around : markRings(around)
  }
  const mayHideRing = !isMarked && roads.some(({ isOneWay }) => isOneWay)
  const ring = ringAt(mayHideRing ? await roadsAround(position, RING_METERS) : roads)
  const through = ring && routeThrough(ring, route)
  if (through) {
    const around = await roadsAround(positionOf(ring.center, position), ring.radius + LANES_METERS)
    return {
      ...roundaboutArms(around, ring.radius, through),
      mappedBearings: [],
      route: through,
      isRoundabout: true,
    }
  }
  return { ...junctionArms(roads, route), route, isRoundabout: false }
}
