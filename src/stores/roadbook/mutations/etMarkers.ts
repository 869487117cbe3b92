import { notesWidthFor } from '../../../formatGeometry'
import manifest from '../../../icon_manifest.json'
import type { IconRecord } from '../../../model/icons/iconRecord'
import {
  removeETDistanceCapIconsCommand,
  setETDistanceCapIconsCommand,
} from '../../../utils/commands/etMarkers'
import type { EtArtwork } from '../../../utils/etMarkers/etElements'
import type { MutationTree } from '../../store'
import type { EtMarkerMutations, RoadbookState } from '../types'

function artwork(): EtArtwork {
  const icons = (manifest.icons as IconRecord[]).filter(({ disabled }) => !disabled)
  return {
    glyph: icons.find(({ double_note }) => double_note),
    cap: icons.find(({ cap_type }) => cap_type === 'cap'),
  }
}

export const etMarkerMutations: MutationTree<RoadbookState, EtMarkerMutations> = {
  setETDistanceCapIcons({ commandHistory, roadbook, selectedWptId }, { trackPointId, type }) {
    const measured = trackPointId || roadbook.waypoints[selectedWptId]?.t_uuid
    if (!measured) return
    const notesWidth = notesWidthFor(roadbook.current_style)
    commandHistory.executeCommand(setETDistanceCapIconsCommand(measured, type, artwork(), notesWidth))
  },
  removeETDistanceCapIcons: ({ commandHistory }, { waypoint, index }) =>
    commandHistory.executeCommand(removeETDistanceCapIconsCommand(waypoint, index)),
}
