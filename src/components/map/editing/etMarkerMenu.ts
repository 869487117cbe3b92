import { openMenu, type MenuItem } from '@/components/shell/HTMLMenu'
import { t } from '@/configs/i18nPage'
import type { EtMarkerType } from '@/model/elements'
import { etMarkerLabel, findEtMarkerByTrackpoint } from '@/utils/drawing/etMarkers/etMarkers'
import type { MapContext } from '../context'

const TYPES: readonly EtMarkerType[] = ['distance', 'icon', 'cap', 'capA', 'capC']

/** A right click on a track point offers the distance markers that the entry before it can print. */
export function etMarkerMenu({ store, pointer }: MapContext): void {
  const { roadbook: state } = store.state

  function itemsFor(index: number): MenuItem[] {
    const { waypoints, current_style: format } = state.roadbook
    const point = waypoints[index]
    if (!point || format === 'road_rally') return []
    const { t_uuid: trackPointId } = point
    const before = state.revisions.shown.filter((entry) => entry < index).map((entry) => waypoints[entry]!)
    // Entries made since may stand between the point and the one that measures to it.
    const removals = before.flatMap((waypoint) => {
      const marker = findEtMarkerByTrackpoint(waypoint, trackPointId)
      if (!marker) return []
      const label = `${t('Remove')} ${t(etMarkerLabel(marker.type ?? ''))}`
      const click = () => store.commit('removeETDistanceCapIcons', { waypoint, index: marker.index })
      return [{ label, click }]
    })
    if (point.show || findEtMarkerByTrackpoint(before.at(-1), trackPointId)) return removals
    const additions = TYPES.map((type) => ({
      label: t(etMarkerLabel(type)),
      click: () => store.commit('setETDistanceCapIcons', { trackPointId, type }),
    }))
    return [...removals, ...additions]
  }

  pointer.on('contextmenu', 'editing', ({ hit, originalEvent }) => {
    const items = hit?.kind === 'point' ? itemsFor(hit.index) : []
    if (items.length) openMenu(originalEvent, items)
    // The point is selected as well.
    return false
  })
}
