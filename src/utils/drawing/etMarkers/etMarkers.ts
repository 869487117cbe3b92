import {
  isIcon,
  type EtMarker,
  type EtMarkerType,
  type IconElement,
  type LayeredElement,
} from '@/model/elements'
import type { OldEtSlot, Waypoint } from '@/model/types'

/** Translation keys. */
export const ET_MARKER_LABELS: Readonly<Record<EtMarkerType, string>> = {
  distance: '@ Distance',
  icon: '@ Distance + ICON',
  cap: 'ET DISTANCE CAP',
  capA: 'ET DISTANCE CAPa',
  capC: 'ET DISTANCE CAPc',
}

export function etMarkerLabel(type: string): string {
  return (ET_MARKER_LABELS as Partial<Record<string, string>>)[type] ?? type
}

/** The types that give a heading beside the distance. */
export function isEtCapType(type: string | undefined): boolean {
  return type === 'cap' || type === 'capA' || type === 'capC'
}

const CAP_SUFFIXES: Partial<Record<string, string>> = { capA: 'A', capC: 'C' }

/** The letter behind the heading. */
export const etCapSuffixOf = (type: string | undefined): string => CAP_SUFFIXES[type ?? ''] ?? ''

type EtBearer = Partial<
  Pick<Waypoint, 'etDistanceMarkers' | 'etFirstDistanceCapIcon' | 'etSecondDistanceCapIcon'>
>

/** The track point's identity once stood under another name. */
export function normalizeEtMarker<T extends OldEtSlot>(marker: T): Omit<T, 'trackPointUUID'> {
  if (!('trackPointUUID' in marker)) return marker
  const { trackPointUUID, ...rest } = marker
  return rest.trackPointId || !trackPointUUID ? rest : { ...rest, trackPointId: trackPointUUID }
}

const NO_MARKERS: readonly EtMarker[] = []

/** A waypoint's distance markers, also those of the older form with two slots. */
export function getEtMarkers(waypoint: EtBearer | undefined): readonly EtMarker[] {
  if (!waypoint) return NO_MARKERS
  if (waypoint.etDistanceMarkers) return waypoint.etDistanceMarkers
  const { etFirstDistanceCapIcon: first, etSecondDistanceCapIcon: second } = waypoint
  if (!first?.type && !second?.type) return NO_MARKERS
  return [first, second].flatMap((slot, position) =>
    slot?.type ? [{ ...normalizeEtMarker(slot), index: position + 1 }] : [],
  )
}

/** The waypoint's own list, to be changed: one with the two old slots gets it in their place. */
export function ensureEtMarkers(waypoint: EtBearer): EtMarker[] {
  if (waypoint.etDistanceMarkers) return waypoint.etDistanceMarkers
  const markers = [...getEtMarkers(waypoint)]
  delete waypoint.etFirstDistanceCapIcon
  delete waypoint.etSecondDistanceCapIcon
  return (waypoint.etDistanceMarkers = markers)
}

/** Brings a waypoint as an older version stored it to the present form. */
export function migrateWaypointEtMarkers(waypoint: EtBearer | undefined): void {
  if (!waypoint) return
  if (waypoint.etDistanceMarkers || hasEtMarkers(waypoint))
    waypoint.etDistanceMarkers = ensureEtMarkers(waypoint).map(normalizeEtMarker)
  // Older roadbooks have empty slots on every point, and a long route of records with deleted fields is slow.
  else if (waypoint.etFirstDistanceCapIcon || waypoint.etSecondDistanceCapIcon)
    waypoint.etFirstDistanceCapIcon = waypoint.etSecondDistanceCapIcon = undefined
}

export function getEtMarker(waypoint: EtBearer | undefined, index: number): EtMarker | undefined {
  return getEtMarkers(waypoint).find((marker) => marker.index === index)
}

/** The picture that stands beside a marker's distance in the notes. */
export function etMarkerIcon(
  { notes }: Waypoint,
  { type, iconEId, index }: EtMarker,
): IconElement | undefined {
  if (type !== 'icon' || !iconEId) return undefined
  return notes?.elements.filter(isIcon).find((icon) => icon.etGroup && icon.etDistanceIndex === index)
}

export function findEtMarkerByTrackpoint(
  waypoint: EtBearer | undefined,
  trackPointUuid: string,
): EtMarker | undefined {
  return getEtMarkers(waypoint).find((marker) => marker.trackPointId === trackPointUuid)
}

/** Numbers are never used again, so a removed marker's elements cannot turn up under a new one. */
export function nextEtMarkerIndex(waypoint: EtBearer | undefined): number {
  return Math.max(0, ...getEtMarkers(waypoint).map(({ index }) => index || 0)) + 1
}

export function countEtMarkers(waypoint: EtBearer | undefined): number {
  return getEtMarkers(waypoint).filter(({ type }) => type).length
}

export function hasEtMarkers(waypoint: EtBearer | undefined): boolean {
  return countEtMarkers(waypoint) > 0
}

/** True for what a distance marker consists of in the notes. */
export function drawsMarker(element: LayeredElement): boolean {
  const { etGroup, etDistanceIndex } = element as Partial<IconElement>
  return etGroup === true || etDistanceIndex !== undefined
}

/** @public The same by the names of the waypoint's menu and dialogs. */
export { countEtMarkers as countWaypointEtMarkers, hasEtMarkers as waypointHasEtMarkers }
