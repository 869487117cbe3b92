import { onScopeDispose } from 'vue'
import { selectWholeRoute } from '@/stores/roadbook/selectedRange'
import { cmdOrCtrl } from '@/utils/keyTarget'
import type { MapContext } from '../context'
import type { RoadWait } from './roadWait'
import { toggleEntry } from './toggleEntry'

/** What the keys do while the map has the focus. Its tools have taken theirs before. */
export function keys({ map, store, pointer }: MapContext, roads: RoadWait): void {
  const { roadbook: state, view } = store.state

  /** Moves the end of the selected range; the first step back makes a range of the one point. */
  function stretch(step: 1 | -1): void {
    const { selectedWptId, multiSelectEnd: end } = state
    if (selectedWptId < 0) return
    const last = state.roadbook.waypoints.length - 1
    const next = end >= 0 ? end + step : step > 0 ? selectedWptId + 1 : selectedWptId
    store.commit('setState', { multiSelectEnd: Math.max(0, Math.min(last, next)) })
  }

  /** Answers whether the key was meant for the map. */
  function handle(event: KeyboardEvent): boolean {
    const { key, shiftKey } = event
    if (key.toLowerCase() === 'a' && cmdOrCtrl(event)) selectWholeRoute(store)
    else if (key === ' ') {
      const { hit } = pointer
      if (hit?.kind !== 'point') return false
      if (!view.geoSafetyModeActive && !event.repeat) void toggleEntry(store, hit.index)
    } else if (key === 'Escape') {
      if (!roads.giveUp()) store.commit('clearBoundingBoxSelection')
    } else if (key === '>' && shiftKey) stretch(1)
    else if (key === '<' && shiftKey) stretch(-1)
    else if (key === 'Delete' || key === 'Backspace') {
      if (!view.geoSafetyModeActive) void store.dispatch('deleteSelectedWaypoint')
    } else return false
    return true
  }

  const listen = (event: KeyboardEvent) => {
    if (!event.defaultPrevented && handle(event)) event.preventDefault()
  }
  const canvas = map.getCanvas()
  canvas.addEventListener('keydown', listen, true)
  onScopeDispose(() => canvas.removeEventListener('keydown', listen, true))
}
