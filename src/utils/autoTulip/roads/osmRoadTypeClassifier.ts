/*
 * Sorts a way into one of four drawn road types by its tags, and tells separately whether a car
 * can take it. The checks run from the strongest evidence to the weakest and the first match wins,
 * so their order is part of the result.
 */
import {
  DUAL_CARRIAGEWAY,
  SMALL_TRACK_PISTE,
  TARMAC_ROAD,
  TRACK_PISTE,
  words,
  type DraftedRoadType,
} from '../roadTypes'
import { trackGrade } from './trackGrades'

export interface RoadTags {
  highway?: string
  surface?: string
  tracktype?: string
  smoothness?: string
}

const DUAL_CARRIAGEWAY_HIGHWAYS = words('motorway motorway_link trunk trunk_link')
const PAVED_ROAD_HIGHWAYS = words('primary primary_link secondary secondary_link tertiary tertiary_link')
/** Paved in towns, dirt in the country. */
const URBAN_PAVED_HIGHWAYS = words('residential living_street unclassified service')
const SMALL_TRACK_HIGHWAYS = words('path footway bridleway cycleway steps pedestrian')
const PAVED_SURFACES = words(
  'asphalt paved concrete concrete:plates concrete:lanes paving_stones sett cobblestone metal',
)
const POOR_QUALITY_SURFACES = words('dirt earth mud sand grass grass_paver wood woodchips')
/**
 * 'path' is not listed: it is drawn as a small track, yet stays navigable.
 */
const NOT_NAVIGABLE = words(
  'pedestrian footway steps corridor elevator escalator proposed construction abandoned disused razed',
)

/** How an OpenStreetMap way is drawn in a tulip. `paveLean` takes the usual streets for tarmac. */
export function classifyRoadType(tags: RoadTags, paveLean = false): DraftedRoadType {
  const highway = tags.highway?.toLowerCase() ?? ''
  const surface = tags.surface?.toLowerCase() ?? ''
  if (DUAL_CARRIAGEWAY_HIGHWAYS.has(highway)) return DUAL_CARRIAGEWAY
  // Comes before the surface, so an asphalt path is still a small track.
  if (SMALL_TRACK_HIGHWAYS.has(highway)) return SMALL_TRACK_PISTE
  if (PAVED_SURFACES.has(surface) || PAVED_ROAD_HIGHWAYS.has(highway)) return TARMAC_ROAD
  // Comes before the poor surfaces: a residential street of dirt is 18 with `paveLean` and 4
  // without.
  if (paveLean && URBAN_PAVED_HIGHWAYS.has(highway)) return TARMAC_ROAD
  if (POOR_QUALITY_SURFACES.has(surface)) return SMALL_TRACK_PISTE
  // A surface in neither set, such as gravel, leaves the choice to the grade; with no known grade
  // it is 6.
  return trackGrade(tags.tracktype, tags.smoothness) ?? TRACK_PISTE
}

/** False for what no car can take. */
export const isNavigableHighway = (highway?: string): boolean =>
  !!highway && !NOT_NAVIGABLE.has(highway.toLowerCase())
