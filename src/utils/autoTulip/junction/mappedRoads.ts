import type { Point } from '@/model/elements'
import type { Position } from '@/utils/route/track/greatCircle'
import { words, type DraftedRoadType } from '../roadTypes'
import { classifyMapboxRoadType, isNavigableMapboxClass } from '../roads/mapboxRoadTypeClassifier'
import type { MapboxRoadFeature } from '../roads/tileRoads'
import { distanceToLine, northUpMeters } from '../roads/northUp'
import { classifyRoadType, isNavigableHighway } from '../roads/osmRoadTypeClassifier'
import type { OSMRoad } from '../roads/osmRoad'
import { isSamePlace } from './paths'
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

/** A road as a source tells of it. */
interface MapRoad extends Omit<MappedRoad, 'line'> {
  geometry: readonly Position[]
}

const AGAINST_ITS_POINTS = '-1'
const ONE_WAY = words(`yes true 1 ${AGAINST_ITS_POINTS}`)

const PATHS = words('path footway cycleway steps pedestrian bridleway')

/** A road that cars don't use, though some could. */
export const isPath = ({ roadClass }: Pick<MappedRoad, 'roadClass'>): boolean => PATHS.has(roadClass)

/** Beyond this a road matters to no junction; some go on for kilometres. */
const NEIGHBOURHOOD_METERS = 130

/**
 * The parts of a road around the waypoint, since it may leave and come back. One that comes back to itself is cut
 * there: roads only meet others.
 */
function nearParts(line: readonly Point[], reach: number): Point[][] {
  const isPassedAgain = (point: Point) => line.some((other) => other !== point && isSamePlace(other, point))
  const parts: Point[][] = []
  for (let i = 1; i < line.length; i++) {
    const [from, to] = [line[i - 1]!, line[i]!]
    if (distanceToLine([from, to]) > reach) continue
    const part = parts.at(-1)
    if (part?.at(-1) === from && !isPassedAgain(from)) part.push(to)
    else parts.push([from, to])
  }
  return parts
}

function fromWay({ tags, geometry }: OSMRoad, paveLean: boolean): MapRoad {
  return {
    source: 'osm',
    roadClass: tags.highway?.toLowerCase() ?? '',
    name: tags.ref ?? tags.name,
    typeId: classifyRoadType(tags, paveLean),
    hasSurface: !!tags.surface,
    grade: normalizeGrade(tags),
    isOneWay: ONE_WAY.has(tags.oneway ?? ''),
    isRing: tags.junction === 'roundabout' || tags.junction === 'circular',
    geometry: tags.oneway === AGAINST_ITS_POINTS ? geometry.toReversed() : geometry,
  }
}

const fromTile = (road: MapboxRoadFeature): MapRoad => ({
  source: 'digital',
  roadClass: road.class.toLowerCase(),
  name: road.name,
  typeId: classifyMapboxRoadType(road),
  hasSurface: !!road.surface,
  grade: normalizeGrade(road),
  isOneWay: !!road.isOneWay,
  isRing: false,
  geometry: road.geometry,
})

/** The roads that a car can take, with the more detailed source first. `paveLean`: see the classifier. */
export function mappedRoads(
  ways: readonly OSMRoad[],
  tileRoads: readonly MapboxRoadFeature[],
  center: Position,
  paveLean: boolean,
  reach = NEIGHBOURHOOD_METERS,
): MappedRoad[] {
  const roads = [
    ...ways.filter(({ tags }) => isNavigableHighway(tags.highway)).map((way) => fromWay(way, paveLean)),
    ...tileRoads.filter((road) => isNavigableMapboxClass(road.class)).map(fromTile),
  ]
  return roads.flatMap(({ geometry, ...road }) => {
    const line = geometry.map((position) => northUpMeters(position, center))
    return nearParts(line, reach).map((part) => ({ ...road, line: part }))
  })
}
