import type { EtMarker, IconElement, LayeredElement, TextElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { drawsMarker, getEtMarkers } from './etMarkers'

type MarkerFields = Pick<
  Waypoint,
  'etDistanceMarkers' | 'etFirstDistanceCapIcon' | 'etSecondDistanceCapIcon' | 'notes'
>

/** The waypoint's markers and what its notes consist of; the two slots of the older form go. */
export function withEtMarkers(
  { notes }: Waypoint,
  markers: EtMarker[],
  elements: LayeredElement[],
): MarkerFields {
  return {
    etDistanceMarkers: markers,
    etFirstDistanceCapIcon: undefined,
    etSecondDistanceCapIcon: undefined,
    notes: { ...notes, elements },
  }
}

/** The waypoint keeps these markers alone: the others go with all that draws them. */
export function keepEtMarkers(waypoint: Waypoint, isKept: (marker: EtMarker) => boolean): MarkerFields {
  const kept = getEtMarkers(waypoint).filter(isKept)
  const elements = waypoint.notes.elements.filter(
    (element) =>
      !drawsMarker(element) ||
      ('etDistanceIndex' in element && kept.some(({ index }) => index === element.etDistanceIndex)),
  )
  return withEtMarkers(waypoint, kept, elements)
}

/** A distance marker is printed once, in the row from which it measures: no copy of its parts belongs elsewhere. */
export function hasPlaceFor(waypoint: Waypoint, element: LayeredElement): boolean {
  if (!drawsMarker(element)) return true
  const { etDistanceIndex: index, src } = element as IconElement | TextElement
  const isThere = waypoint.notes.elements.some(
    (other) => drawsMarker(other) && 'src' in other && other.src === src && other.etDistanceIndex === index,
  )
  return !isThere && getEtMarkers(waypoint).some((marker) => marker.index === index)
}
