import {
  removeETDistanceCapIconsCommand,
  setETDistanceCapIconsCommand,
} from '../../../utils/commands/etMarkers'
import type { MutationTree } from '../../store'
import type { EtMarkerMutations, RoadbookState } from '../types'

export const etMarkerMutations: MutationTree<RoadbookState, EtMarkerMutations> = {
  setETDistanceCapIcons({ commandHistory, roadbook, selectedWptId }, { trackPointId, type }) {
    const measured = trackPointId || roadbook.waypoints[selectedWptId]?.t_uuid
    if (measured) commandHistory.executeCommand(setETDistanceCapIconsCommand(measured, type))
  },
  removeETDistanceCapIcons: ({ commandHistory }, { waypoint, index }) =>
    commandHistory.executeCommand(removeETDistanceCapIconsCommand(waypoint, index)),
}
