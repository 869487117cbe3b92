import { hasTerrain } from '@/configs/terrainServer'
import { emitter } from '@/emitter'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import type { MapContext } from '../context'
import type { TrackDistancePopup } from '../reading/trackDistance'
import type { DragPreview } from './dragPreview'
import { etPreview } from './etPreview'
import { followDrag } from '../followDrag'

/** Let go sooner after its press, a point stays where it is: a hasty click is no move. */
const SHORTEST_DRAG_MS = 150

/** A point goes where it is dragged. */
export function dragPoints(context: MapContext, preview: DragPreview, distances: TrackDistancePopup): void {
  const { store, pointer } = context
  const { roadbook: state, view } = store.state

  pointer.on('mousedown', 'editing', (press) => {
    if (press.hit?.kind !== 'point' || view.geoSafetyModeActive) return false
    const { t_uuid } = state.roadbook.waypoints[press.hit.index]!
    const find = () => state.revisions.indexOf(t_uuid)
    const markers = etPreview(context, t_uuid)
    const hide = () => {
      preview.hide()
      distances.hide()
    }
    followDrag(context, press, {
      move(place) {
        const { waypoints } = state.roadbook
        const index = find()
        if (index < 0) return
        preview.show(place, waypoints[index - 1], waypoints[index + 1])
        markers.move(place)
        distances.follow(place, markers.height)
      },
      drop(place, heldMs) {
        hide()
        const waypoint = state.roadbook.waypoints[find()]
        if (waypoint && heldMs >= SHORTEST_DRAG_MS) {
          const { lng: lon, lat } = place.wrap()
          // Where nothing can tell the height of the new place, that of the old one is the best there is.
          const ele = hasTerrain() ? null : waypoint.ele
          store.commit('updateWaypoint', { ...waypoint, lat, lon, ele })
          void lookUpElevation(store, t_uuid)
          emitter.emit('waypoint-moved', t_uuid)
        }
        markers.end()
      },
      takeBack() {
        hide()
        markers.end()
      },
    })
    return true
  })
}
