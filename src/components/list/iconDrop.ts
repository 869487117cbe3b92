import { nextTick } from 'vue'
import { tellWaypoint } from '@/components/cell/events'
import { readRecord } from '@/components/cell/gestures/dropping'
import type { Waypoint } from '@/model/types'
import { newWaypointIcon } from '@/model/waypointIcon'
import { useStore } from '@/stores/useStore'
import type { Entry } from './entry'

/** Marks a row as changed or new since the roadbook was handed out; the same mark again takes it off. */
function withModification(waypoint: Waypoint, type: string | undefined): Waypoint {
  if (type !== 'modif' && type !== 'newnote') return waypoint
  return { ...waypoint, modType: waypoint.modType === type ? undefined : type }
}

/** Takes what is let go beside a row's drawings: a control marker, or the mark of a changed row. */
export function useIconDrop(entry: Entry): (event: DragEvent) => Promise<void> {
  const store = useStore()
  return async (event) => {
    event.preventDefault()
    event.stopPropagation()
    const { waypoint, format, selected } = entry
    const record = readRecord(event.dataTransfer?.getData('icon') ?? '')
    const isControl = record?.position === 'wpm'
    if (isControl) store.commit('updateWaypoint', { ...waypoint, waypointIcon: newWaypointIcon(record) })
    if (record?.position === 'distbox' && format === 'cross_country_dakar')
      store.commit('updateWaypoint', withModification(waypoint, record.type))
    if (!selected) store.commit('waypointSelected', waypoint.waypointid)
    store.commit('scrollMapToWithZoom', waypoint.waypointid)
    if (!isControl) return
    await nextTick()
    tellWaypoint('show-property-pane-', waypoint.t_uuid)
  }
}
