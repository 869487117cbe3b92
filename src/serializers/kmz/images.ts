import type { Bytes } from '@/api/platformAPI'
import { isIcon } from '@/model/elements'
import { findSafetyIconById } from '@/model/safety/safetyIcons'
import type { Route, Waypoint } from '@/model/types'
import { stringToPath } from '@/utils/files/fileNames'
import type { EtCard, EtMarkerExport } from './etIconMarkers'
import type { OrganizerPlacemark } from './organizerFolders'
import { safetyIconImageId, type SafetyPlacemark } from './safetyFolders'

/** Reads and draws the pictures. Each answers null where there is none; that never stops the export. */
export interface KmzArtwork {
  /** PNG of an icon of the catalogue. */
  icon(id: string): Promise<Bytes | null>
  /** PNG of the safety plan, by the name of its file. */
  safetyIcon(fileName: string): Promise<Bytes | null>
  sideBySide(pictures: Bytes[]): Promise<Bytes | null>
  etCard(card: EtCard, icon: Bytes | null): Promise<Bytes | null>
}

/** PNGs by the id of their style, in the order in which they are packed. */
export type PackedImages = ReadonlyMap<string, Bytes>

export interface KmzImages {
  packed: PackedImages
  /** The id of a waypoint's picture by its `t_uuid`. */
  ofWaypoints: ReadonlyMap<string, string>
}

/** The icons that a waypoint is known by on a map. */
function showOnMapIcons({ waypointIcon, notes, tulip }: Waypoint): string[] {
  const drawn = [...notes.elements, ...tulip.elements].filter(isIcon)
  const icons = [waypointIcon, ...drawn].filter((icon) => icon?.show_on_map === true && icon.id)
  return [...new Set(icons.map((icon) => icon!.id!))]
}

interface Placemarks {
  markers: readonly EtMarkerExport[]
  organizer: readonly OrganizerPlacemark[]
  safety: readonly SafetyPlacemark[]
}

/** Reads or draws every picture that the document names, each once. */
export async function packImages(
  { waypoints }: Pick<Route, 'waypoints'>,
  { markers, organizer, safety }: Placemarks,
  artwork: KmzArtwork,
): Promise<KmzImages> {
  const packed = new Map<string, Bytes>()
  const ofWaypoints = new Map<string, string>()
  const icons = new Map<string, Promise<Bytes | null>>()
  const readIcon = (id: string): Promise<Bytes | null> => {
    let icon = icons.get(id)
    if (!icon) icons.set(id, (icon = artwork.icon(id)))
    return icon
  }
  const pack = (id: string, picture: Bytes | null): boolean => {
    if (picture && !packed.has(id)) packed.set(id, picture)
    return picture !== null
  }

  for (const waypoint of waypoints) {
    const ids = waypoint.show ? showOnMapIcons(waypoint) : []
    const found: [id: string, picture: Bytes][] = []
    for (const id of ids) {
      const picture = await readIcon(id)
      if (picture) found.push([id, picture])
    }
    if (!found.length) continue
    const [first] = found
    const several = found.length > 1
    const picture = several ? await artwork.sideBySide(found.map(([, one]) => one)) : first![1]
    const id = several ? compositeId(waypoint) : first![0]
    if (pack(id, picture)) ofWaypoints.set(waypoint.t_uuid, id)
  }
  for (const marker of markers) {
    const icon = marker.variant === 'icon' ? await readIcon(marker.iconId) : null
    pack(etMarkerImageId(marker), await artwork.etCard(marker, icon))
  }
  for (const { iconId } of organizer) if (iconId) pack(iconId, await readIcon(iconId))
  for (const { item } of safety)
    if (item.type === 'icon') {
      const id = safetyIconImageId(item.iconId)
      if (!packed.has(id)) pack(id, await artwork.safetyIcon(safetyIconFile(item.iconId)))
    }
  for (const { item } of safety)
    if (item.type === 'roadbook-icon' && item.roadbookIconId)
      pack(item.roadbookIconId, await readIcon(item.roadbookIconId))
  return { packed, ofWaypoints }
}

/** Becomes a file name wherever the archive is unpacked; the identity is that of any document. */
const compositeId = ({ t_uuid }: Waypoint): string => `composite_${stringToPath(t_uuid)}`

export const etMarkerImageId = ({ key }: EtMarkerExport): string => `etmarker_${key}`

function safetyIconFile(iconId: string): string {
  const src = findSafetyIconById(iconId)?.src ?? `${iconId}.svg`
  return src.slice(src.lastIndexOf('/') + 1).replace(/\.svg$/, '.png')
}

/** Where a picture lies in the archive. */
export const imagePath = (id: string): string => `images/${id}.png`
