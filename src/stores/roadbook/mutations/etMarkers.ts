import { notesWidthFor } from '../../../formatGeometry'
import { catalogue } from '../../../model/icons/catalogue'
import {
  removeETDistanceCapIconsCommand,
  setETDistanceCapIconsCommand,
} from '../../../utils/commands/etMarkers'
import type { EtArtwork } from '../../../utils/etMarkers/etElements'
import type { MutationTree } from '../../store'
import type { EtMarkerMutations, RoadbookState } from '../types'

const artwork = (): EtArtwork => ({
  glyph: catalogue.findByProp('double_note', true),
  cap: catalogue.findByProp('cap_type', 'cap'),
})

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
