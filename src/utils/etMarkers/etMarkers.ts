import type { EtMarker, EtMarkerType } from '../../model/elements'
import type { OldEtSlot, Waypoint } from '../../model/types'

/** Translation keys. */
const LABELS: Readonly<Record<EtMarkerType, string>> = {
  distance: '@ Distance',
  icon: '@ Distance + ICON',
  cap: 'ET DISTANCE CAP',
  capA: 'ET DISTANCE CAPa',
  capC: 'ET DISTANCE CAPc',
}

export function etMarkerLabel(type: string): string {
  return (LABELS as Partial<Record<string, string>>)[type] ?? type
}

/** The types that give a heading beside the distance. */
export function isEtCapType(type: string | undefined): boolean {
  return type === 'cap' || type === 'capA' || type === 'capC'
}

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

/** The same waypoint with these markers, and without the two old slots. */
export function withEtMarkers<T extends EtBearer>(waypoint: T, markers: EtMarker[]): T {
  const { etFirstDistanceCapIcon: _first, etSecondDistanceCapIcon: _second, ...rest } = waypoint
  return { ...rest, etDistanceMarkers: markers } as T
}

/** Brings a waypoint as an older version stored it to the present form. */
export function migrateWaypointEtMarkers<T extends EtBearer>(waypoint: T): T {
  const { etDistanceMarkers, etFirstDistanceCapIcon: first, etSecondDistanceCapIcon: second } = waypoint
  if (!etDistanceMarkers && !first && !second) return waypoint
  const markers = getEtMarkers(waypoint)
  if (markers.length || etDistanceMarkers) return withEtMarkers(waypoint, markers.map(normalizeEtMarker))
  const { etFirstDistanceCapIcon: _first, etSecondDistanceCapIcon: _second, ...rest } = waypoint
  return rest as T
}

export function getEtMarker(waypoint: EtBearer | undefined, index: number): EtMarker | undefined {
  return getEtMarkers(waypoint).find((marker) => marker.index === index)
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
