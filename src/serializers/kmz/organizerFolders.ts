/*
 * Turns the organizer's notes at waypoints into placemarks, sorted into folders by keywords in the
 * icons' names and tags. The work has two stages with the packing of pictures between them:
 * `collectOrganizerPlacemarks` gathers plain records, their icon ids tell `packImages` what to
 * read, and `organizerNotesFolderXml` then writes the records, given the ids of the pictures that
 * were found.
 */
import type { IconElement } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import { hasOrganizerNotes } from '@/utils/controls/organizerNotes'
import { firstDueAt, type StageFacts } from '@/utils/itinerary/stageFacts'
import { unitShort } from '@/utils/route/distanceTexts'
import { element, escapeHtml, folder, FOLDERS_BESIDE_ROUTE, iconStyleUrl, point, text } from './elements'

type OrganizerFolder = (typeof ORGANIZER_FOLDER_ORDER)[number]
/**
 * Also the order in which the folders are written. A folder added here but not to the keywords
 * below would stay empty.
 */
const ORGANIZER_FOLDER_ORDER = ['Safety', 'Media', 'Course Organizer'] as const

/** Words in an icon's name or tags, the first that is found deciding. */
const FOLDER_KEYWORDS: readonly [folder: OrganizerFolder, ...words: string[]][] = [
  [
    'Safety',
    'marshal',
    'medic',
    'ambulance',
    'doctor',
    'helicopter',
    'rescue',
    'safety',
    'danger',
    'no passage',
  ],
  ['Media', 'media', 'photo', 'camera', 'press', 'tv', 'spectator'],
]

/**
 * Words match inside longer ones and regardless of case: "Photographer" contains "photo" and goes
 * to Media. The Safety row is searched first, so "Press marshal" goes to Safety. Without a match,
 * or without name and tags, the icon belongs to the Course Organizer.
 */
export function organizerFolderFor({ name = '', gpx_tags = '' }: Partial<IconElement>): OrganizerFolder {
  const words = `${name} ${gpx_tags}`.toLowerCase()
  const found = FOLDER_KEYWORDS.find(([, ...keywords]) => keywords.some((keyword) => words.includes(keyword)))
  return found?.[0] ?? 'Course Organizer'
}

/** One icon of the organiser's notes at a waypoint, or notes without icons. */
export interface OrganizerPlacemark {
  waypoint: Waypoint
  folder: OrganizerFolder
  text: string
  /** "HH:MM"; null when the stage's start time cannot be read. */
  firstDue: string | null
  iconId?: string
  iconName?: string
}

export function collectOrganizerPlacemarks(stage: StageFacts): OrganizerPlacemark[] {
  const isPlaced = ({ lat, lon }: Waypoint) => Number.isFinite(lat) && Number.isFinite(lon)
  // Hidden waypoints are left out, as are those without finite coordinates, which could not be
  // placed on a map. The check for notes is what allows the `!` below.
  return stage.route.waypoints
    .filter((waypoint) => waypoint.show && hasOrganizerNotes(waypoint) && isPlaced(waypoint))
    .flatMap((waypoint): OrganizerPlacemark[] => {
      const { elements } = waypoint.organizerNotes!
      // Shared by all placemarks of the waypoint, so its text is repeated at each icon. Blank
      // texts drop out before joining, so no stray " / " appears.
      const notes = {
        waypoint,
        text: elements.flatMap((one) => (one.type === 'Text' && one.text?.trim()) || []).join(' / '),
        firstDue: firstDueAt(waypoint.t_uuid, stage),
      }
      const icons = elements.filter((one): one is IconElement => one.type === 'Icon' && !!one.id)
      // Notes of text alone still get one placemark, without an icon id. With icons there is one
      // for each, so three icons at a waypoint make three placemarks at the same spot.
      if (!icons.length) return [{ ...notes, folder: 'Course Organizer' }]
      return icons.map((icon) => ({
        ...notes,
        folder: organizerFolderFor(icon),
        iconId: icon.id,
        iconName: icon.name || 'Icon',
      }))
    })
}

function placemarkXml(placemark: OrganizerPlacemark, packed: ReadonlySet<string>, unit: string): string {
  const { waypoint, firstDue, iconId, iconName = 'Note' } = placemark
  const { lat, lon, t_ordinal = 0, t_distance } = waypoint
  // Lines that are undefined, null, false or empty are filtered out before joining. A distance of
  // 0 is kept, since only undefined is tested: it reads "0.00".
  const lines = [
    `Waypoint: ${t_ordinal}`,
    t_distance !== undefined && `Distance: ${t_distance.toFixed(2)} ${unit}`,
    firstDue && `First due: ${firstDue}`,
    // Viewers show a description as HTML.
    placemark.text && `Note: ${escapeHtml(placemark.text)}`,
    `Coordinates: ${lat.toFixed(6)}, ${lon.toFixed(6)}`,
  ]
  return element(
    'Placemark',
    text('name', `${t_ordinal} - ${iconName}`),
    text('description', lines.filter(Boolean).join('\n')),
    iconStyleUrl(iconId, packed),
    point(lat, lon),
  )
}

/** The organiser's column as folders by whom it concerns; empty without notes. */
export function organizerNotesFolderXml(
  placemarks: readonly OrganizerPlacemark[],
  packed: ReadonlySet<string>,
  { settings }: Pick<Route, 'settings'>,
): string {
  if (!placemarks.length) return ''
  const unit = unitShort(settings.units)
  const folders = ORGANIZER_FOLDER_ORDER.map((name) => {
    const held = placemarks.filter((placemark) => placemark.folder === name)
    return held.length ? folder(name, '', ...held.map((one) => placemarkXml(one, packed, unit))) : ''
  })
  return folder(
    FOLDERS_BESIDE_ROUTE.organizerNotes,
    `The organizer-notes column: ${placemarks.length} item(s)`,
    ...folders,
  )
}
