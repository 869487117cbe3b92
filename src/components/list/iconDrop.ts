import { nextTick } from 'vue'
import { tellWaypoint } from '@/components/cell/events'
import { readRecord } from '@/components/cell/gestures/dropping'
import { newWaypointIcon } from '@/model/waypointIcon'
import { useStore } from '@/stores/useStore'
import { toggleModification } from '@/utils/drawing/edits/dropIcon'
import type { Entry } from './entry'

/** Takes what is let go beside a row's drawings: a control marker, or the mark of a changed row. */
export function useIconDrop(entry: Entry): (event: DragEvent) => Promise<void> {
  const store = useStore()
  return async (event) => {
    event.preventDefault()
    event.stopPropagation()
    const record = readRecord(event.dataTransfer?.getData('icon') ?? '')
    const isControl = record?.position === 'wpm'
    // It will make room for this icon's: what was entered there comes first.
    if (isControl) store.commit('hidePropertiesPane')
    const { waypoint, format, selected } = entry
    const drop = store.state.roadbook.commandHistory.stepOf(() => {
      if (isControl) store.commit('updateWaypoint', { ...waypoint, waypointIcon: newWaypointIcon(record) })
    })
    if (record?.position === 'distbox' && format === 'cross_country_dakar')
      store.commit('updateWaypoint', toggleModification(waypoint, record))
    if (!selected) store.commit('waypointSelected', waypoint.waypointid)
    store.commit('scrollMapToWithZoom', waypoint.waypointid)
    if (!isControl) return
    await nextTick()
    tellWaypoint('show-property-pane-', waypoint.t_uuid, drop)
  }
}
