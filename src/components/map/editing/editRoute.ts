/*
 * Wires the editing tools to one map. They share a single preview and a single wait for roads, so
 * clicks that add points and drags of the line work on the same ones. A double click on a point
 * toggles its entry here, with the help of what the line's drag remembers of the last press.
 */
import { emitter } from '@/emitter'
import type { MapContext } from '../context'
import { sweepDirections } from '../directions'
import { trackDistance } from '../reading/trackDistance'
import { addPoints } from './addPoints'
import { clicks } from './clicks'
import { dragPoints } from './dragPoints'
import { dragPreview } from './dragPreview'
import { dragTrack } from './dragTrack'
import { etMarkerMenu } from './etMarkerMenu'
import { keys } from './keys'
import { RoadWait } from './roadWait'
import { toggleEntry } from './toggleEntry'

/** Makes the map an editor of the route's points. */
export function editRoute(context: MapContext): void {
  const { store, pointer } = context
  const preview = dragPreview(context)
  dragPoints(context, preview, trackDistance(context))
  const roads = new RoadWait(context)
  const pointMeant = dragTrack(context, preview, roads)
  etMarkerMenu(context)
  clicks(context, addPoints(context, preview, roads))
  keys(context, roads)
  sweepDirections()
  pointer.on('dblclick', 'editing', ({ hit }) => {
    if (hit?.kind !== 'point' || store.state.view.geoSafetyModeActive) return false
    // The first press may have put in a new point over one that lay there unseen. Asking can take
    // that new point back, so the index given here counts, not the one that was hit.
    const { index, step } = pointMeant(hit.index)
    store.state.roadbook.commandHistory.amend(step, () => {
      void toggleEntry(store, index).then((entry) => {
        if (entry) emitter.emit('waypoints-shown', [entry.t_uuid])
      })
    })
    return true
  })
}
