/*
 * Sets and removes the distance markers of waypoints, each of which points to a track point by its
 * uuid. A marker and the note elements that draw it share an index, so both change in one edit.
 * The commands look waypoints up by uuid when they first run, not when they are made.
 */
import type { EtMarkerType, IconElement, LayeredElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import { keepEtMarkers, withEtMarkers } from '@/utils/drawing/etMarkers/editMarkers'
import { buildEtCapElements, buildEtGroupElement } from '@/utils/drawing/etMarkers/etElements'
import {
  etCapSuffixOf,
  getEtMarkers,
  isEtCapType,
  nextEtMarkerIndex,
} from '@/utils/drawing/etMarkers/etMarkers'
import { neighbourEntry } from '../neighbourEntry'
import type { Command } from './command'
import { editWaypointsCommand } from './editWaypoints'

const belongsTo = (index: number) => (element: LayeredElement) =>
  (element as Partial<IconElement>).etDistanceIndex === index

/**
 * A marker that already measures to this point keeps its row and index; a new one goes last. With
 * two markers and no match, known is -1, row becomes 2 and the index comes from nextEtMarkerIndex.
 */
function withMarker(waypoint: Waypoint, trackPointId: string, type: EtMarkerType): Partial<Waypoint> {
  const markers = [...getEtMarkers(waypoint)]
  const known = markers.findIndex((marker) => marker.trackPointId === trackPointId)
  const row = known < 0 ? markers.length : known
  const index = markers[known]?.index ?? nextEtMarkerIndex(waypoint)
  const etCapSuffix = etCapSuffixOf(type)
  markers[row] = { index, type, trackPointId, etCapSuffix }

  const { elements } = waypoint.notes
  // The elements drawn for this marker so far are replaced, as the new type may draw others. An
  // existing group is handed on to its successor.
  const own = elements.filter(belongsTo(index))
  const drawn = isEtCapType(type)
    ? buildEtCapElements(index, etCapSuffix, row)
    : [
        buildEtGroupElement(
          index,
          type,
          row,
          own.find((element) => 'etGroup' in element && element.etGroup),
        ),
      ]
  // The new elements go behind all others, also when only the type changes.
  return withEtMarkers(waypoint, markers, [...elements.filter((element) => !own.includes(element)), ...drawn])
}

/**
 * Gives the shown waypoint before a track point a marker that measures to it, or changes the type of
 * the one it has.
 */
export function setETDistanceCapIconsCommand(trackPointId: string, type: EtMarkerType): Command {
  return editWaypointsCommand((waypoints) => {
    const target = waypoints.findIndex(({ t_uuid }) => t_uuid === trackPointId)
    const index = neighbourEntry(waypoints, target, -1)
    const waypoint = waypoints[index]
    // An empty list makes the command refuse, so no undo step is recorded.
    return waypoint ? [[index, withMarker(waypoint, trackPointId, type)]] : []
  })
}

export function removeETDistanceCapIconsCommand(waypoint: Waypoint, index: number): Command {
  return editWaypointsCommand((waypoints) => {
    // Waypoints may have come or gone since the menu was opened.
    const current = waypoints.find(({ t_uuid }) => t_uuid === waypoint.t_uuid)
    // Filters by the marker's own index, not its position in the list.
    return current ? [[current.waypointid, keepEtMarkers(current, (marker) => marker.index !== index)]] : []
  })
}
