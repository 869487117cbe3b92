import type { Point } from '@/model/elements'
import type { DraftedRoadType } from '../roadTypes'
import { classifyMapboxRoadType, isNavigableMapboxClass } from '../roads/mapboxRoadTypeClassifier'
import type { MapboxRoadFeature } from '../roads/tileRoads'
import { nearestPlace, northUpMeters, type Position } from '../roads/northUp'
import { classifyRoadType, isNavigableHighway } from '../roads/osmRoadTypeClassifier'
import type { OSMRoad } from '../roads/osmRoad'
import { normalizeGrade, type RoadGrade } from './roadGrade'

/** A road of the map near a waypoint, whatever the source. */
export interface MappedRoad {
  source: 'osm' | 'digital'
  /** OpenStreetMap's `highway`, or the class in a vector tile. */
  roadClass: string
  /** Its number, or else its name. */
  name?: string
  typeId: DraftedRoadType
  /** The map names the surface; elsewhere the type rests on the class alone. */
  hasSurface: boolean
  grade: RoadGrade
  /** One of two carriageways, as a rule. */
  isOneWay: boolean
  /** Part of a roundabout's ring. */
  isRing: boolean
  /** In metres from the waypoint, with north up. */
  line: Point[]
}

/** Beyond this a road matters to no junction; some go on for kilometres. */
const NEIGHBOURHOOD_METERS = 130

/** The part of a line around the waypoint. */
function nearPart(line: Point[], reach: number): Point[] {
  const isFar = ({ x, y }: Point) => Math.hypot(x, y) > reach
  const { next } = nearestPlace(line)
  const before = line.slice(0, next).findLastIndex(isFar)
  const after = line.slice(next).findIndex(isFar)
  return line.slice(Math.max(0, before), after < 0 ? undefined : next + after + 1)
}

/** The roads that a car can take, with the more detailed source first. `paveLean`: see the classifier. */
export function mappedRoads(
  ways: readonly OSMRoad[],
  tileRoads: readonly MapboxRoadFeature[],
  center: Position,
  paveLean: boolean,
  reach = NEIGHBOURHOOD_METERS,
): MappedRoad[] {
  const lineOf = ({ geometry }: { geometry: Position[] }) =>
    nearPart(
      geometry.map((position) => northUpMeters(position, center)),
      reach,
    )
  return [
    ...ways
      .filter(({ tags }) => isNavigableHighway(tags.highway))
      .map((way): MappedRoad => ({
        source: 'osm',
        roadClass: way.tags.highway?.toLowerCase() ?? '',
        name: way.tags.ref ?? way.tags.name,
        typeId: classifyRoadType(way.tags, paveLean),
        hasSurface: !!way.tags.surface,
        grade: normalizeGrade(way.tags),
        isOneWay: way.tags.oneway === 'yes',
        isRing: way.tags.junction === 'roundabout' || way.tags.junction === 'circular',
        line: lineOf(way),
      })),
    ...tileRoads
      .filter((road) => isNavigableMapboxClass(road.class))
      .map((road): MappedRoad => ({
        source: 'digital',
        roadClass: road.class.toLowerCase(),
        name: road.name,
        typeId: classifyMapboxRoadType(road),
        hasSurface: !!road.surface,
        grade: normalizeGrade(road),
        isOneWay: !!road.isOneWay,
        isRing: false,
        line: lineOf(road),
      })),
  ].filter(({ line }) => line.length > 1)
}
