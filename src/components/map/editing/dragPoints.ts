/*
 * Lets a pressed point of the route follow the pointer. While it moves, just the preview, the
 * distance popup and the distance markers change; the route itself is edited once, on the drop.
 * The preview and popup are hidden first, then the point is moved, and the markers end last, so
 * that they show what the route holds by then.
 */
import { emitter } from '@/emitter'
import type { MapContext } from '../context'
import type { TrackDistancePopup } from '../reading/trackDistance'
import type { DragPreview } from './dragPreview'
import { etPreview } from './etPreview'
import { followDrag } from '../followDrag'
import { movePoint } from './movePoint'

/** Let go sooner after its press, a point stays where it is: a hasty click is no move. */
const SHORTEST_DRAG_MS = 150

/** A point goes where it is dragged. */
export function dragPoints(context: MapContext, preview: DragPreview, distances: TrackDistancePopup): void {
  const { store, pointer } = context
  const { roadbook: state, view } = store.state

  pointer.on('mousedown', 'editing', (press) => {
    if (press.hit?.kind !== 'point' || view.geoSafetyModeActive) return false
    const { t_uuid } = state.roadbook.waypoints[press.hit.index]!
    // The point is held by its id and looked up anew each time, because its index shifts when
    // points before it come or go.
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
        // At either end of the route one neighbour is undefined, and the preview draws a single
        // leg.
        preview.show(place, waypoints[index - 1], waypoints[index + 1])
        markers.move(place)
        distances.follow(place, markers.height)
      },
      drop(place, heldMs) {
        hide()
        const waypoint = state.roadbook.waypoints[find()]
        // Held for 149 ms the point stays, for 150 ms it moves. A point deleted meanwhile is not
        // found, and nothing is edited.
        if (waypoint && heldMs >= SHORTEST_DRAG_MS) {
          movePoint(store, waypoint, place)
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
