import type { MapContext } from '../context'
import type { MapPointerEvent } from '../pointer'

/** A click on a point selects it, with Shift all up to there; one beside the route leads the route there. */
export function clicks({ store, pointer }: MapContext, addPoint: (click: MapPointerEvent) => void): void {
  const { roadbook: state, view } = store.state

  function select(index: number, isRange: boolean): void {
    if (isRange) store.commit('setState', { multiSelectEnd: index })
    else store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  function click(event: MapPointerEvent): boolean {
    const { hit, originalEvent } = event
    if (state.boundingBoxSelection.length) store.commit('clearBoundingBoxSelection')
    if (hit?.kind === 'point') select(hit.index, originalEvent.shiftKey && state.selectedWptId >= 0)
    // The second click of two is no place of its own.
    else if (!hit && !view.geoSafetyModeActive && originalEvent.detail < 2) addPoint(event)
    return true
  }
  pointer.on('click', 'editing', click)
  pointer.on('contextmenu', 'editing', click)
}
