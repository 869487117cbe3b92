import type { LayeredElement } from '@/model/elements'
import type { ZoneType } from '@/model/icons/iconRecord'
import type { Waypoint } from '@/model/types'
import type { SafetyPost } from '@/utils/safetyPlan/posts'
import type { OrganiserEntityNote, SupplementaryItem } from './document'
import { audit, pointAt, waypointKey, type ExportContext } from './identity'
import { zonesOf } from './itinerary'
import { postRecordNote } from './postRecord'

/** Zones that are a place on the map rather than controls of the schedule. */
const ZONE_SUPPLEMENTARY_CATEGORIES: Partial<Record<ZoneType, SupplementaryItem['category']>> = {
  tfz: 'tyreFittingZone',
  technical: 'technicalZone',
  flexi_service: 'servicePark',
}

/** The roadbook note of a waypoint, if it has one. */
type NoteIdOf = (waypoint: Waypoint) => string | undefined

export interface MappedOrganiserNotes {
  notes: OrganiserEntityNote[]
  /** Waypoints whose notes hold no typed text. */
  drawnOnly: number
  /** What stands beside the typed texts that were taken. */
  droppedElements: number
}

/** In the order of writing, wherever the author has dragged the lines. */
const typedLines = (elements: readonly LayeredElement[]): string[] =>
  elements.flatMap((element) => (element.type === 'Text' && element.text?.trim()) || [])

export function mapOrganiserNotes(
  waypoints: readonly Waypoint[],
  noteIdOf: NoteIdOf,
  context: ExportContext,
): MappedOrganiserNotes {
  const mapped: MappedOrganiserNotes = { notes: [], drawnOnly: 0, droppedElements: 0 }
  for (const waypoint of waypoints) {
    const elements = waypoint.organizerNotes?.elements ?? []
    const entityId = noteIdOf(waypoint)
    if (!elements.length || !entityId) continue
    const lines = typedLines(elements)
    if (!lines.length) {
      mapped.drawnOnly++
      continue
    }
    mapped.droppedElements += elements.length - lines.length
    mapped.notes.push({
      ...audit(`${waypointKey(waypoint)}/organiser-note`, context),
      type: 'OrganiserEntityNote',
      entityId,
      note: lines.join('\n'),
    })
  }
  return mapped
}

/** The format has no place for a post's record but a note. */
export function mapPostRecords(
  posts: readonly Pick<SafetyPost, 'waypoint' | 'index'>[],
  noteIdOf: NoteIdOf,
  context: ExportContext,
): OrganiserEntityNote[] {
  return posts.flatMap(({ waypoint }) => {
    const note = postRecordNote(waypoint.safetyData)
    const entityId = noteIdOf(waypoint)
    if (!note || !entityId) return []
    const fields = audit(`${waypointKey(waypoint)}/post-record`, context)
    return { ...fields, type: 'OrganiserEntityNote', entityId, note, category: 'information' }
  })
}

/** Where one end of such a zone lies. */
export interface ZonePlace {
  waypointKey: string
  type: ZoneType
  label: string
  lat: number
  lon: number
}

export const zonePlacesOf = (waypoint: Waypoint, stageName: string): ZonePlace[] =>
  zonesOf(waypoint)
    .filter(({ type }) => ZONE_SUPPLEMENTARY_CATEGORIES[type])
    .map(({ type, label }) => ({
      waypointKey: waypointKey(waypoint),
      type,
      label: label || stageName,
      lat: waypoint.lat,
      lon: waypoint.lon,
    }))

export function mapZoneSupplementaryItems(
  zones: readonly ZonePlace[],
  context: ExportContext,
): SupplementaryItem[] {
  return zones.flatMap(({ type, label, lat, lon, ...zone }) => {
    const category = ZONE_SUPPLEMENTARY_CATEGORIES[type]
    if (!category) return []
    const key = `${zone.waypointKey}/${type}`
    return {
      ...audit(`${key}/item`, context),
      category,
      location: pointAt(`${key}/at`, lat, lon, context),
      ...(label && { name: label }),
    }
  })
}
