import type { EtMarker } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { etCapSuffixOf, getEtMarkers, isEtCapType } from '../drawing/etMarkers/etMarkers'

export interface EtMarkerOnMap {
  owner: Waypoint
  marker: EtMarker
  /** The track point that it measures to. */
  point: Waypoint
}

const notesOf = ({ notes }: Waypoint) => notes?.elements as { etDistanceIndex?: number }[] | undefined

/** Its place in the notes may have been deleted; then it is drawn nowhere. */
const hasPlaceInNotes = (owner: Waypoint, { index }: EtMarker): boolean =>
  notesOf(owner)?.some(({ etDistanceIndex }) => etDistanceIndex === index) ?? true

/** The distance markers that the map shows, one at a track point: the first in the order of the track. */
export function etMarkersOnMap(
  waypoints: readonly Waypoint[],
  entries: readonly number[],
  indexOf: (uuid: string) => number,
): EtMarkerOnMap[] {
  const found = new Map<string, EtMarkerOnMap>()
  for (const entry of entries) {
    const owner = waypoints[entry]!
    for (const marker of getEtMarkers(owner)) {
      if (!marker.type || !marker.trackPointId || found.has(marker.trackPointId)) continue
      if (!hasPlaceInNotes(owner, marker)) continue
      const point = waypoints[indexOf(marker.trackPointId)]
      if (point) found.set(marker.trackPointId, { owner, marker, point })
    }
  }
  return [...found.values()]
}

/** What stands on the marker: its distance, and beside a cap the heading. */
export function etMarkerTexts({ type, distance, heading }: EtMarker): { label: string; cap?: string } {
  const measured = distance || '---'
  if (!isEtCapType(type)) return { label: `@ ${measured}` }
  const degrees = heading === undefined || heading === null ? '---' : String(Math.round(heading))
  return { label: `ET ${measured}`, cap: degrees + etCapSuffixOf(type) }
}
