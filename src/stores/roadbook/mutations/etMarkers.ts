/*
 * Sets ET icons at a track point, or takes them off a waypoint, by commands run through the
 * command history.
 */
import type { MutationTree } from '@/stores/store'
import {
  removeETDistanceCapIconsCommand,
  setETDistanceCapIconsCommand,
} from '@/utils/route/commands/etMarkers'
import type { EtMarkerMutations, RoadbookState } from '../types'

export const etMarkerMutations: MutationTree<RoadbookState, EtMarkerMutations> = {
  setETDistanceCapIcons({ commandHistory, roadbook, selectedWptId }, { trackPointId, type }) {
    // A given track point wins, else the selected waypoint's identity is taken; with neither, no
    // command runs.
    const measured = trackPointId || roadbook.waypoints[selectedWptId]?.t_uuid
    if (measured) commandHistory.executeCommand(setETDistanceCapIconsCommand(measured, type))
  },
  removeETDistanceCapIcons: ({ commandHistory }, { waypoint, index }) =>
    commandHistory.executeCommand(removeETDistanceCapIconsCommand(waypoint, index)),
}
