/*
 * Turns the shown waypoints of a route into the dataset's roadbook notes, with distances and
 * speeds in kilometres. For each waypoint the loop works out tokens, speed limit and heading, then
 * states limit and heading twice: as annotations and as layers of the tulip. The layers are read
 * from the waypoint's tags, not from its drawing. Drawn elements are only counted, so that a
 * caller can tell what the export leaves behind.
 */
import { KM_PER_MILE } from '@/constants'
import type { LayeredElement, RoadSegment, TrackElement } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import { isNumber } from '@/utils/data/isNumber'
import type { Annotation, ControlLayer, RoadbookNote, TerrainLayer, TulipLayer } from './document'
import { audit, pointAt, waypointKey, type ExportContext } from './identity'
import { SignedLimits } from './speedLimits'
import { hasTag, tagAttribute, tagsOf, tokensFor } from './tags'

/**
 * The first match wins, so the order is a ranking: a waypoint tagged both checkpoint and fuel
 * becomes "cp". Two tags lead to that same subtype.
 */
const CONTROL_SUBTYPES: readonly [tag: string, subtype: ControlLayer['subtype']][] = [
  ['checkpoint', 'cp'],
  ['cp', 'cp'],
  ['fuel', 'fuel'],
  ['neutralization', 'neutralisation'],
  ['dz', 'dz'],
  ['fz', 'fz'],
]

/**
 * Tag and kind share one word here, and a waypoint with several of them gets only the first in
 * this order.
 */
const TERRAIN_KINDS: readonly TerrainLayer['kind'][] = ['erg', 'oued', 'valley', 'chott']

export interface MappedRoadbook {
  /**
   * One for each shown waypoint, in route order.
   */
  notes: RoadbookNote[]
  /** Notes whose tulip is drawn, and all that is drawn in them: the format takes no drawings. */
  notesWithUnmappedDrawing: number
  unmappedElements: number
}

/** The roadbook's entries. Hidden points are the track, which the section's route holds. */
export function mapRoadbook(route: Route, options: ExportContext & { sectionId: string }): MappedRoadbook {
  const { sectionId } = options
  const kmPerUnit = route.settings.units === 'statute' ? KM_PER_MILE : 1
  // A missing distance is written as 0, so kmTotal and kmDelta are present in every note.
  const km = (distance: number | undefined) => (isNumber(distance) ? distance * kmPerUnit : 0)
  const mapped: MappedRoadbook = { notes: [], notesWithUnmappedDrawing: 0, unmappedElements: 0 }
  // One instance serves the whole route and is given the shown waypoints in their order; it must
  // not be created anew inside the loop if a limit is to depend on earlier signs.
  const limits = new SignedLimits()
  for (const waypoint of route.waypoints) {
    // Skipped before anything is counted, so drawings on hidden points do not enter the totals.
    if (!waypoint.show) continue
    const drawn = drawnElementCount(waypoint)
    // A tulip with three drawn elements adds 1 here and 3 to the elements.
    if (drawn) mapped.notesWithUnmappedDrawing++
    mapped.unmappedElements += drawn

    const { lat, lon } = waypoint
    // The section id keeps keys apart between sections, and the location's key is built on the
    // note's.
    const key = `${sectionId}/${waypointKey(waypoint)}`
    const tokens = tokensFor(waypoint)
    const limit = limits.at(waypoint)
    // A limit of 0 passes through as 0 and is still written, because the later checks are against
    // undefined.
    const speedLimit = limit && limit * kmPerUnit
    const annotations = annotationsFor(waypoint, speedLimit)
    // Location, tokens and annotations are left out when there is nothing to state, whereas the
    // tulip is written even with no layers.
    mapped.notes.push({
      ...audit(key, options),
      sectionId,
      kmTotal: km(waypoint.t_distance),
      kmDelta: km(waypoint.t_deltaDistance),
      ...(isNumber(lat) && isNumber(lon) && { location: pointAt(`${key}/at`, lat, lon, options) }),
      ...(tokens.length && { tokens }),
      ...(annotations.length && { annotations }),
      tulip: { size: [400, 400], layers: semanticLayers(waypoint, speedLimit) },
    })
  }
  return mapped
}

/** What nothing follows has no heading. */
const headingOf = ({ t_cap }: Waypoint): number | undefined =>
  isNumber(t_cap) && t_cap >= 0 ? t_cap : undefined

/** Only what the waypoint's signs state: a navigation system acts on every layer. Speeds are kilometres per hour. */
function semanticLayers(waypoint: Waypoint, speedLimit: number | undefined): TulipLayer[] {
  const layers: TulipLayer[] = []
  const control = CONTROL_SUBTYPES.find(([tag]) => hasTag(waypoint, tag))
  if (control) layers.push({ type: 'control', subtype: control[1] })
  const level = dangerLevel(waypoint)
  // Anything else, such as 0 for no sign, a 4 or NaN from an unreadable attribute, gives no hazard
  // layer.
  if (level === 1 || level === 2 || level === 3) layers.push({ type: 'hazard', level })
  if (speedLimit !== undefined) layers.push({ type: 'speedLimit', value: speedLimit })
  const cap = headingOf(waypoint)
  if (cap !== undefined) layers.push({ type: 'direction', mode: 'cap', value: cap })
  const kind = TERRAIN_KINDS.find((tag) => hasTag(waypoint, tag))
  if (kind) layers.push({ type: 'terrain', kind })
  return layers
}

/** The catalogue's signs hold their level as text, "<danger>3</danger>"; the worst one counts. */
function dangerLevel(waypoint: Waypoint): number {
  // A level given as an attribute decides alone; the text signs are then not looked at.
  const stated = tagAttribute(waypoint, 'danger', 'level')
  if (stated !== null) return Number(stated)
  // Signs of 1 and 3 give 3. The leading 0 keeps the result from being -Infinity when no sign
  // matches.
  return Math.max(
    0,
    ...Array.from(tagsOf(waypoint).matchAll(/<danger>(\d+)</g), ([, level]) => Number(level)),
  )
}

function annotationsFor(waypoint: Waypoint, speedLimit: number | undefined): Annotation[] {
  const annotations: Annotation[] = []
  if (speedLimit !== undefined) annotations.push({ type: 'speedLimit', value: speedLimit })
  const cap = headingOf(waypoint)
  if (cap !== undefined) annotations.push({ type: 'cap', value: cap })
  return annotations
}

/**
 * An untouched track does not count, but every element of another type does.
 */
export const drawnElementCount = ({ tulip }: Waypoint): number =>
  (tulip?.elements ?? []).filter(
    (element: LayeredElement) => element.type !== 'Track' || isDrawnTrack(element),
  ).length

/**
 * The default covers a road that is absent; an empty list of handles is no shape either.
 */
const isShaped = ({ start, end, handles }: Partial<RoadSegment> = {}): boolean =>
  !!start || !!end || !!handles?.length

/** Every tulip has a track; an untouched one has no shape of its own. */
export const isDrawnTrack = ({ roadIn, roadOut }: TrackElement): boolean =>
  isShaped(roadIn) || isShaped(roadOut)
