/*
 * Builds the safety plan of one section from the items on its map, and reports what is left out or
 * looks misplaced. Polygons become spectator areas or car parks; markers become personnel, safety
 * features or media positions, depending on their icon id. The helpers add to one shared plan and
 * one shared list of problems instead of returning results. Media positions wait in a list of
 * their own until every item has been seen, since they are stored inside the spectator area
 * nearest to them.
 */
import { contactInfoText } from '@/model/safety/contacts'
import { hasPosition, isGeoSafetyPolygon, itemCoordinates, meanPosition } from '@/model/safety/items'
import type {
  GeoSafetyItem,
  SafetyAreaItem,
  SafetyIconItem,
  SafetyRoadbookIconItem,
} from '@/model/safety/types'
import { polygonKind, zoneKindSpec } from '@/model/safety/vocabularies'
import type { LatLng } from '@/model/types'
import { getCachedTrackData, type TrackPosition } from '@/utils/route/trackDistance/trackData'
import { offsetFromTrack, polygonOffsetFromTrack } from '@/utils/safetyPlan/geometry'
import {
  areaMarshalCount,
  areaMarshalCountIsTyped,
  missingSpectatorAreaFields,
} from '@/utils/safetyPlan/spectatorAreas'
import type { MediaLocation, SafetyPlan, SpectatorArea } from './document'
import { audit, pointAt, type ExportContext } from './identity'
import { MEDIA_TYPES, PERSONNEL_ROLES, SAFETY_FEATURE_TYPES } from './safetyVocabulary'

/** Metres; a marker farther from the route is usually misplaced. */
const OFF_TRACK = 2000

export interface SafetyProblem {
  /**
   * "off-track" is only a warning: the marker is still mapped. "unmapped-icon" also serves for
   * areas without an equivalent and for media positions without an area.
   */
  kind: 'no-track' | 'incomplete-area' | 'off-track' | 'unmapped-icon'
  item: string
  message: string
  /** What the organiser still has to state about an area. */
  missing?: string[]
}

export interface SafetyOptions extends ExportContext {
  sectionId: string
  /**
   * An empty track stops the mapping as soon as there is any item.
   */
  track: readonly TrackPosition[]
  /** Where the posts stand on the track, by the ids of their items. */
  posts?: ReadonlyMap<string, number>
}

/**
 * Going back through Number drops trailing zeros: 20.04 at one decimal becomes 20.
 */
const round = (value: number, decimals: number): number => Number(value.toFixed(decimals))

/** An area without a name is told by its kind. */
const nameOf = (item: GeoSafetyItem): string =>
  item.name?.trim() ||
  (item.type === 'polygon' ? zoneKindSpec(polygonKind(item)).name : `${item.type} ${item.eId}`)

/**
 * Used for areas and markers alike; `what` opens the sentence, so it is passed with its article or
 * quotes.
 */
const unmapped = (item: GeoSafetyItem, what: string): SafetyProblem => ({
  kind: 'unmapped-icon',
  item: nameOf(item),
  message: `${what} has no FIA equivalent, so "${nameOf(item)}" is not in the dataset.`,
})

/** Kilometres along the track to one of its points. */
export function distanceAlongTrackKm(track: readonly TrackPosition[], index: number): number {
  const { cumulativeDistances } = getCachedTrackData(track)
  // An index past the end is taken as the last point, and a track without distances gives 0. The
  // distances are in metres, so 2,050 becomes 2.05.
  return (cumulativeDistances[Math.min(index, cumulativeDistances.length - 1)] ?? 0) / 1000
}

export const polygonCentroid = (area: SafetyAreaItem): LatLng | null => meanPosition(itemCoordinates(area))

/** The area with the corner nearest to a media position. */
export function nearestArea(
  { location }: Pick<MediaLocation, 'location'>,
  areas: readonly SpectatorArea[],
): SpectatorArea | undefined {
  // Stays undefined when there are no areas.
  let nearest: SpectatorArea | undefined
  let least = Infinity
  for (const area of areas)
    for (const { lat, lon } of area.geometry.points) {
      // Squared degrees, good for comparing but not a distance to show. At equal values the
      // earlier area keeps its place.
      const apart = (lat - location.lat) ** 2 + (lon - location.lon) ** 2
      if (apart < least) [nearest, least] = [area, apart]
    }
  return nearest
}

/**
 * The safety plan of a section, and what keeps items out of it. Nothing is made up: an area that lacks a
 * statement is left out, and a section without anything to show has no plan.
 */
export function mapSafetyPlan(
  items: readonly GeoSafetyItem[],
  options: SafetyOptions,
): { plan?: SafetyPlan; problems: SafetyProblem[] } {
  // One problem stands for the whole section rather than one for each item. Without items the code
  // goes on and ends with no plan and no problems.
  if (!options.track.length && items.length) return { problems: [NO_TRACK] }
  const { sectionId } = options
  const plan: SafetyPlan = {
    ...audit(`${sectionId}/safety`, options),
    sectionId,
    spectatorAreas: [],
    safetyFeatures: [],
    personnel: [],
  }
  const problems: SafetyProblem[] = []
  // Held back because an icon may come before its area in the list; attaching it at once would
  // make the result depend on the order of items.
  const media: MediaLocation[] = []
  for (const item of items) {
    // Items that are neither a polygon nor placed somewhere, such as labels, pass without a
    // problem.
    if (isGeoSafetyPolygon(item)) addArea(item, items, plan, problems, options)
    else if (hasPosition(item) && itemCoordinates(item).length)
      addMarker(item, plan, media, problems, options)
  }
  for (const place of media) {
    const area = nearestArea(place, plan.spectatorAreas)
    // The list is created with its first entry, so an area without media has no such field.
    if (area) (area.specialMediaLocations ??= []).push(place)
    else problems.push({ kind: 'unmapped-icon', item: place.description ?? place.id, message: NO_AREA })
  }
  const { spectatorAreas, safetyFeatures, personnel } = plan
  // Media need no count of their own, as they are kept only inside an area. The problems are
  // returned either way, so an empty plan can still be explained.
  return spectatorAreas.length + safetyFeatures.length + personnel.length ? { plan, problems } : { problems }
}

const NO_TRACK: SafetyProblem = {
  kind: 'no-track',
  item: 'this section',
  message: 'No route geometry, so distances along and away from the stage cannot be measured.',
}

const NO_AREA =
  'A media position has no spectator area to attach to, and the FIA model gives media locations nowhere else to live.'

/**
 * Both kinds become the same type of feature; only the description tells them apart.
 */
const PARKING = ['spectator-parking', 'officials-parking']

function addArea(
  area: SafetyAreaItem,
  items: readonly GeoSafetyItem[],
  plan: SafetyPlan,
  problems: SafetyProblem[],
  options: SafetyOptions,
): void {
  const kind = polygonKind(area)
  const kindName = zoneKindSpec(kind).name
  if (PARKING.includes(kind)) {
    const middle = polygonCentroid(area)
    const name = area.name?.trim()
    // Without a middle there is no location to write, so the car park is left out.
    if (!middle) return
    plan.safetyFeatures.push({
      ...audit(area.eId, options),
      type: 'carPark',
      location: pointAt(`${area.eId}/at`, middle.lat, middle.lng, options),
      description: name ? `${kindName} – ${name}` : kindName,
    })
    return
  }
  if (kind !== 'spectator') {
    problems.push(unmapped(area, `A ${kindName.toLowerCase()}`))
    return
  }

  // The count takes in all items of the section, because marshals are markers of their own and not
  // part of the area.
  const marshals = areaMarshalCount(area, items)
  const missing: string[] = missingSpectatorAreaFields(area)
  // A 0 that was typed is a statement and passes; a 0 that merely results from finding no marshals
  // is a gap. It is put first, ahead of the fields named by the other check.
  if (!marshals && !areaMarshalCountIsTyped(area)) missing.unshift('predictedMarshalCount')
  if (missing.length) {
    const message = `"${nameOf(area)}" cannot be published until ${missing.join(', ')} are set. These are safety statements and cannot be derived from the shape.`
    problems.push({ kind: 'incomplete-area', item: nameOf(area), message, missing })
    return
  }
  // The nearest corner: what matters is how close to the road a spectator can get.
  const offset = polygonOffsetFromTrack(area, options.track, options.posts?.get(area.eId))
  // The post's place on the track, if the caller gave one for this area, goes along with the
  // search. An area for which no offset is found is not added.
  if (offset) plan.spectatorAreas.push(spectatorArea(area, offset, marshals, options))
}

function spectatorArea(
  area: SafetyAreaItem,
  offset: { metres: number; index: number },
  marshals: number,
  options: SafetyOptions,
): SpectatorArea {
  // The two requirements are asserted as present further down. That holds only because addArea
  // turns back areas with missing fields, so this must not be called without that check.
  const { eId, spectatorArea: stated = {} } = area
  const { postNumber, heightM, radioPointDistance, explanatoryNotes } = stated
  // Height and radio distance are kept when they are 0, since they are tested as finite numbers,
  // while an empty post number or note is left out. Distance from the start is rounded to whole
  // metres, distance from the road to 10 centimetres.
  return {
    ...audit(eId, options),
    distanceFromStageStartKm: round(distanceAlongTrackKm(options.track, offset.index), 3),
    distanceFromRoadM: round(offset.metres, 1),
    geometry: {
      ...audit(`${eId}/geometry`, options),
      type: 'Polygon',
      points: itemCoordinates(area).map(({ lat, lng }, i) =>
        pointAt(`${eId}/geometry/${i}`, lat, lng, options),
      ),
    },
    predictedMarshalCount: marshals,
    tapingRequirement: stated.tapingRequirement!,
    barrierRequirement: stated.barrierRequirement!,
    prohibitedAreaSigns: [],
    noSpectatorNotices: [],
    ...(postNumber && { postNumber }),
    ...(Number.isFinite(heightM) && { heightM }),
    ...(Number.isFinite(radioPointDistance) && { radioPointDistance }),
    ...(explanatoryNotes && { explanatoryNotes }),
  }
}

function addMarker(
  item: SafetyIconItem | SafetyRoadbookIconItem,
  plan: SafetyPlan,
  media: MediaLocation[],
  problems: SafetyProblem[],
  options: SafetyOptions,
): void {
  const { eId, name, lat, lng } = item
  // Where no offset can be found, 0 is assumed, so the marker is not reported as too far away.
  const metres = offsetFromTrack(item, options.track)?.metres ?? 0
  // There is no return here: a marker 2,500 metres away is reported as "2.5 km" and then mapped
  // like any other. Exactly 2,000 metres is still accepted.
  if (metres > OFF_TRACK) {
    const message = `"${nameOf(item)}" sits ${(metres / 1000).toFixed(1)} km from the route, which is usually a misplaced marker rather than a real position.`
    problems.push({ kind: 'off-track', item: nameOf(item), message })
  }
  // The two types of item keep their icon id in different fields.
  const iconId = (item.type === 'icon' ? item.iconId : item.roadbookIconId) || ''
  // Functions, so that the audit fields and the location are built only in the branch that uses
  // them.
  const head = () => audit(eId, options)
  const location = () => pointAt(`${eId}/at`, lat, lng, options)
  const description = name ? { description: name } : {}

  // The branches are tried in this order, so an id listed in more than one table would count as
  // personnel first, then media, then a feature.
  const role = PERSONNEL_ROLES.get(iconId)
  const mediaType = MEDIA_TYPES.get(iconId)
  const feature = SAFETY_FEATURE_TYPES.get(iconId)
  if (role) {
    // Roadbook icons carry no contact here; their person is known by the item's name alone.
    const contact = item.type === 'icon' ? item.contact : undefined
    // The contact's name goes before the marker's own, and a blank one gives way to it: " Ann " is
    // written as "Ann".
    const person = contact?.name?.trim() || name
    const callSign = contact?.callSign?.trim()
    const contactInfo = contactInfoText(contact)
    plan.personnel.push({
      ...head(),
      role,
      location: location(),
      ...(person && { name: person }),
      ...(callSign && { callSign }),
      ...(contactInfo && { contactInfo }),
    })
  } else if (mediaType) media.push({ ...head(), type: mediaType, location: location(), ...description })
  else if (feature) {
    // 0 stands for no rotation as well as for a rotation of 0, and in both cases no direction is
    // written; 135 is kept.
    const direction = item.type === 'icon' && Number.isFinite(item.rotation) ? item.rotation : 0
    plan.safetyFeatures.push({
      ...head(),
      type: feature,
      location: location(),
      ...description,
      ...(direction && { direction }),
    })
  } else problems.push(unmapped(item, iconId ? `"${iconId}"` : 'an icon with no id'))
}
