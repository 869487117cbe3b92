import { angularDiff } from '../bearings'
import type { JunctionArm } from '../junction/junctionArm'
import { isPath } from '../junction/mappedRoads'
import {
  DUAL_CARRIAGEWAY,
  SMALL_TRACK_PISTE,
  TARMAC_ROAD,
  TRACK_PISTE,
  words,
  type DraftedRoadType,
} from '../roadTypes'

export const ARM_MATCH_TOLERANCE_DEG = 18
/** A road that goes on beyond the turn lies this nearly opposite to the one taken. */
const COLLINEAR_THROUGHROAD_TOLERANCE_DEG = 30

const UNAMBIGUOUS_PAVED_CLASSES = words(
  'motorway motorway_link trunk trunk_link primary primary_link secondary secondary_link tertiary tertiary_link',
)
/** Streets that may be paved or not: there the picture knows better. */
const SATELLITE_PAVED_PROMOTABLE_CLASSES = words(
  'street street_limited residential living_street service unclassified road',
)

/** A road that the pictures show. */
export interface DetectedRoad {
  bearing: number
  /** As the picture from the air shows its surface. */
  satelliteTypeId?: number
  role: 'no_go' | 'track_in' | 'track_out'
}

/** What arbitration needs of a road of the map. */
export type MapArm = Pick<JunctionArm, 'bearing' | 'typeId' | 'source' | 'hasSurface' | 'roadClass'>

export interface ArbiterVerdict<Arm extends MapArm = MapArm> {
  typeId: DraftedRoadType
  /** Who has decided. */
  source: 'osm' | 'digital' | 'satellite' | 'none' | 'paveLean'
  matchedArm?: Arm
  /** The road is left out. */
  suppress?: boolean
}

export const isPavedTypeId = (typeId?: number): typeId is DraftedRoadType =>
  typeId === TARMAC_ROAD || typeId === DUAL_CARRIAGEWAY
const isTrackTypeId = (typeId?: number): typeId is DraftedRoadType =>
  typeId === TRACK_PISTE || typeId === SMALL_TRACK_PISTE

/** The road of the map in the direction of a detected one. One that cars use is preferred to a nearer path. */
export function matchArm<Arm extends MapArm>(bearing: number, arms: readonly Arm[]): Arm | undefined {
  const near = arms
    .map((arm) => ({ arm, difference: angularDiff(arm.bearing, bearing) }))
    .filter(({ difference }) => difference <= ARM_MATCH_TOLERANCE_DEG)
    .sort((a, b) => a.difference - b.difference)
  return (near.find(({ arm }) => arm.typeId !== SMALL_TRACK_PISTE) ?? near[0])?.arm
}

function decide<Arm extends MapArm>(
  { bearing, satelliteTypeId: seen, role }: DetectedRoad,
  arms: readonly Arm[],
  paveLean: boolean,
): ArbiterVerdict<Arm> {
  const arm = matchArm(bearing, arms)
  const dirt = seen === SMALL_TRACK_PISTE ? SMALL_TRACK_PISTE : TRACK_PISTE
  const isSmallTrack = arm?.typeId === SMALL_TRACK_PISTE
  // Road rally keeps to tarmac: a dirt road that no map backs would only confuse.
  if (paveLean && role === 'no_go' && !isPavedTypeId(seen) && (!arm || isSmallTrack))
    return { typeId: dirt, source: arm?.source ?? 'none', matchedArm: arm, suppress: true }
  if (!arm)
    return isPavedTypeId(seen) ? { typeId: seen, source: 'satellite' } : { typeId: dirt, source: 'none' }

  const byMap = { source: arm.source, matchedArm: arm }
  const byPicture = { source: 'satellite', matchedArm: arm } as const
  if (isSmallTrack && isPavedTypeId(seen) && (paveLean || isPath(arm))) return { typeId: seen, ...byPicture }
  const isTrusted =
    arm.hasSurface || arm.typeId === DUAL_CARRIAGEWAY || UNAMBIGUOUS_PAVED_CLASSES.has(arm.roadClass)
  if (!isTrusted) {
    const mayBePaved = SATELLITE_PAVED_PROMOTABLE_CLASSES.has(arm.roadClass)
    if (mayBePaved && isPavedTypeId(seen)) return { typeId: seen, ...byPicture }
    if (mayBePaved && isPavedTypeId(arm.typeId)) return { typeId: arm.typeId, ...byMap }
    return { typeId: dirt, ...byPicture }
  }
  if (isPavedTypeId(arm.typeId) || isSmallTrack) return { typeId: arm.typeId, ...byMap }
  return { typeId: isTrackTypeId(seen) ? seen : TRACK_PISTE, ...byMap }
}

/**
 * The type of a detected road: the map's where it is sure, else what the pictures show, else dirt. With
 * `paveLean` the route's own roads count as paved unless the map says otherwise.
 */
export function arbitrateRoadType<Arm extends MapArm>(
  detected: DetectedRoad,
  arms: readonly Arm[],
  paveLean: boolean,
): ArbiterVerdict<Arm> {
  const verdict = decide(detected, arms, paveLean)
  const { typeId, source, matchedArm } = verdict
  if (!paveLean || detected.role === 'no_go' || !isTrackTypeId(typeId)) return verdict
  const isByMap = source === 'osm' || source === 'digital'
  if (isByMap && (matchedArm?.hasSurface || typeId === SMALL_TRACK_PISTE)) return verdict
  return { typeId: TARMAC_ROAD, source: 'paveLean', matchedArm }
}

/** Where the route turns off a paved road, the road going on beyond the turn is paved as well. */
export function promoteCollinearThroughRoad(
  bearing: number,
  typeId: DraftedRoadType,
  trackBearing: number,
  trackTypeId: number | undefined,
): DraftedRoadType {
  if (!isPavedTypeId(trackTypeId) || isPavedTypeId(typeId)) return typeId
  const isThrough = angularDiff(bearing, trackBearing + 180) <= COLLINEAR_THROUGHROAD_TOLERANCE_DEG
  return isThrough ? trackTypeId : typeId
}
