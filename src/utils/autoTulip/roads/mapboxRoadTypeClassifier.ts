import {
  DUAL_CARRIAGEWAY,
  SMALL_TRACK_PISTE,
  TARMAC_ROAD,
  TRACK_PISTE,
  words,
  type DraftedRoadType,
} from '../roadTypes'
import { trackGrade } from './trackGrades'

export interface TileRoadKind {
  class?: string
  surface?: string
  tracktype?: string
  smoothness?: string
}

const PAVED_ROAD_CLASSES = words(
  'motorway_link trunk_link primary primary_link secondary secondary_link tertiary tertiary_link ' +
    'street street_limited residential living_street service driveway parking_aisle',
)
const SMALL_TRACK_CLASSES = words('path footway pedestrian steps bridleway cycleway construction')
const NOT_NAVIGABLE = words('pedestrian footway steps corridor construction')

const SURFACES: Partial<Record<string, DraftedRoadType>> = {
  paved: TARMAC_ROAD,
  asphalt: TARMAC_ROAD,
  concrete: TARMAC_ROAD,
  unpaved: TRACK_PISTE,
  gravel: TRACK_PISTE,
  dirt: SMALL_TRACK_PISTE,
  sand: SMALL_TRACK_PISTE,
}

/** How a road of the vector tiles is drawn in a tulip. */
export function classifyMapboxRoadType(road: TileRoadKind): DraftedRoadType {
  const roadClass = road.class?.toLowerCase() ?? ''
  const surface = road.surface?.toLowerCase() ?? ''
  if (roadClass === 'motorway' || roadClass === 'trunk') return DUAL_CARRIAGEWAY
  if (SMALL_TRACK_CLASSES.has(roadClass)) return SMALL_TRACK_PISTE
  const bySurface = Object.hasOwn(SURFACES, surface) && SURFACES[surface]
  if (bySurface) return bySurface
  const isPaved = PAVED_ROAD_CLASSES.has(roadClass)
  // A poor grade makes no dirt road of a street; a service road may be either.
  const grade = !isPaved || roadClass === 'service' ? trackGrade(road.tracktype, road.smoothness) : undefined
  return grade ?? (isPaved ? TARMAC_ROAD : TRACK_PISTE)
}

/** False for what no car can take. */
export const isNavigableMapboxClass = (roadClass = ''): boolean => !NOT_NAVIGABLE.has(roadClass.toLowerCase())
