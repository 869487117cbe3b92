/*
 * Carries the safety plan of a dataset section over to a route, which it changes in place.
 * Spectator areas become polygons; safety features, personnel and media locations become icons,
 * their words translated back to icon ids. Both kinds end in `place`, which hangs each item on the
 * nearest visible waypoint and counts it. What can't be read or translated is added in words to
 * the caller's `unmapped` list, so one bad entry doesn't stop the rest.
 */
import { createSafetyIcon, createSafetyPolygon, meanPosition } from '@/model/safety/items'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { GeoSafetyItem, SafetyIconItem, SpectatorAreaDetails } from '@/model/safety/types'
import type { LatLng, Route } from '@/model/types'
import { fieldsOf, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { haversineDistance } from '@/utils/route/trackDistance/haversineDistance'
import { getCachedTrackData } from '@/utils/route/trackDistance/trackData'
import { positionOf } from './positionOf'
import { MEDIA_TYPES, PERSONNEL_ROLES, SAFETY_FEATURE_TYPES } from './safetyVocabulary'

/** The icon that stands for a word of the dataset, where possible one that the planner offers. */
function iconFor(words: ReadonlyMap<string, string>, word: unknown): string | undefined {
  // The map leads from icon id to word, so it is searched backwards, and several ids may share one
  // word. A word that is not in it yields undefined, which addIcon reports as unmapped.
  const ids = [...words].filter(([, known]) => known === word).map(([id]) => id)
  return ids.find(findSafetyIconById) ?? ids[0]
}

const latLngOf = (point: unknown): LatLng | undefined => {
  const position = positionOf(point)
  return position && { lat: position.lat, lng: position.lon }
}

/** Puts a section's safety plan on the waypoints of the roadbook, each item on the nearest one. */
export class SafetyPlanImport {
  /** Items placed so far. */
  placed = 0

  /**
   * Both arguments are kept by reference and written to: the caller finds the items on its own
   * route and the leftovers in its own list.
   */
  constructor(
    private readonly route: Route,
    private readonly unmapped: string[],
  ) {}

  add(plan: Fields): void {
    for (const area of listOf(plan.spectatorAreas)) this.addArea(fieldsOf(area))
    for (const feature of listOf(plan.safetyFeatures).map(fieldsOf)) {
      const rotation = numberOf(feature.direction) ?? 0
      this.addIcon(SAFETY_FEATURE_TYPES, feature, ['safety feature', feature.type], feature.description, {
        rotation,
      })
    }
    for (const person of listOf(plan.personnel).map(fieldsOf))
      this.addIcon(PERSONNEL_ROLES, person, ['personnel role', person.role], person.name)
  }

  private addArea(area: Fields): void {
    // Points without a readable position drop out first, so the test below counts usable corners:
    // five points of which two are unreadable still make a triangle.
    const corners = listOf(fieldsOf(area.geometry).points).flatMap((point) => latLngOf(point) ?? [])
    if (corners.length < 3) {
      this.unmapped.push('spectator area with fewer than three points')
      return
    }
    const spectatorArea = detailsOf(area)
    const { postNumber } = spectatorArea
    const name = postNumber ? `Post ${postNumber}` : ''
    const polygon = createSafetyPolygon(corners, 'safety', { kind: 'spectator', name, spectatorArea })
    // An area is measured from the mean of its corners, which exists because there are at least
    // three. Its distance from the start goes along to settle ties between passes.
    this.place(polygon, meanPosition(corners)!, numberOf(area.distanceFromStageStartKm))
    for (const place of listOf(area.specialMediaLocations).map(fieldsOf))
      this.addIcon(MEDIA_TYPES, place, ['media location', place.type], place.description)
  }

  private addIcon(
    words: ReadonlyMap<string, string>,
    { location }: Fields,
    [what, word]: [what: string, word: unknown],
    name: unknown,
    more: Partial<SafetyIconItem> = {},
  ): void {
    const iconId = iconFor(words, word)
    const at = latLngOf(location)
    // An unknown word and a missing position end alike. The trim matters when the word is no text:
    // "safety feature " loses its trailing space.
    if (!iconId || !at) {
      this.unmapped.push(`${what} ${textOf(word) ?? ''}`.trim())
      return
    }
    // The group of the icon decides, not the list that the entry came from; an icon that the
    // planner does not know counts as safety.
    const category = findSafetyIconById(iconId)?.group === 'media' ? 'media' : 'safety'
    this.place(createSafetyIcon(iconId, at, category, { name: textOf(name) ?? '', ...more }), at)
  }

  /** Where the route passes a place several times, the distance from its start tells which time is meant. */
  private place(item: GeoSafetyItem, at: LatLng, km: number | null = null): void {
    this.placed++
    const { waypoints } = this.route
    // The distances are in metres and run parallel to all waypoints. Hidden ones are therefore
    // skipped inside the loop, since filtering them out beforehand would shift the indexes.
    const { cumulativeDistances } = getCachedTrackData(waypoints)
    let least = { metres: Infinity, away: Infinity }
    let nearest: Route['waypoints'][number] | undefined
    for (const [index, waypoint] of waypoints.entries()) {
      if (!waypoint.show) continue
      // Whole metres let two passes of the same spot tie, so that the distance along the route can
      // decide.
      const metres = Math.round(haversineDistance(at, { lat: waypoint.lat, lng: waypoint.lon }))
      const away = km === null ? 0 : Math.abs(cumulativeDistances[index]! / 1000 - km)
      // With two waypoints 12 m away, at 5 and 42 km, and an item stated at 40 km, `away` is 35
      // and then 2, so the second wins. Without a stated distance it is 0 for both, and the
      // earlier waypoint stays.
      if (metres > least.metres || (metres === least.metres && away >= least.away)) continue
      nearest = waypoint
      least = { metres, away }
    }
    // A route without a visible waypoint keeps the item on the stage itself, with no waypoint id
    // added.
    if (nearest) (nearest.geoSafetyItems ??= []).push({ ...item, waypointId: nearest.t_uuid })
    else (this.route.stageGeoSafetyItems ??= []).push(item)
  }
}

function detailsOf(area: Fields): SpectatorAreaDetails {
  const details = {
    postNumber: textOf(area.postNumber),
    predictedMarshalCount: numberOf(area.predictedMarshalCount),
    tapingRequirement: textOf(area.tapingRequirement),
    barrierRequirement: textOf(area.barrierRequirement),
    heightM: numberOf(area.heightM),
    radioPointDistance: numberOf(area.radioPointDistance),
    explanatoryNotes: textOf(area.explanatoryNotes),
  }
  // Only null is dropped, so a count or height of 0 stays, while a detail that the dataset lacks
  // leaves no key behind.
  return Object.fromEntries(Object.entries(details).filter(([, value]) => value !== null))
}
