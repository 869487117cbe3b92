import type { MapContext } from '../context'

/** A click on a point selects it, here and in the roadbook; with Shift, everything from the selected one to it. */
export function selectPoint({ store, pointer }: MapContext): void {
  const { roadbook } = store.state
  pointer.on('click', 'editing', ({ hit, originalEvent }) => {
    if (roadbook.boundingBoxSelection.length) store.commit('clearBoundingBoxSelection')
    if (hit?.kind !== 'point') return false
    if (originalEvent.shiftKey && roadbook.selectedWptId >= 0)
      store.commit('setState', { multiSelectEnd: hit.index })
    else {
      store.commit('setState', { multiSelectEnd: -1 })
      store.commit('waypointSelected', hit.index)
    }
    store.commit('scrollRoadbookTo', hit.index)
    return true
  })
}
