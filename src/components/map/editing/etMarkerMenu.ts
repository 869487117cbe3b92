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
    const owner = waypoints.slice(0, index).findLast(({ show }) => show) ?? waypoints[0]!
    const marker = findEtMarkerByTrackpoint(owner, trackPointId)
    if (marker)
      return [
        {
          label: `${t('Remove')} ${t(etMarkerLabel(marker.type ?? ''))}`,
          click: () => store.commit('removeETDistanceCapIcons', { waypoint: owner, index: marker.index }),
        },
      ]
    if (point.show) return []
    return TYPES.map((type) => ({
      label: t(etMarkerLabel(type)),
      click: () => store.commit('setETDistanceCapIcons', { trackPointId, type }),
    }))
  }

  pointer.on('contextmenu', 'editing', ({ hit, originalEvent }) => {
    const items = hit?.kind === 'point' ? itemsFor(hit.index) : []
    if (items.length) openMenu(originalEvent, items)
    // The point is selected as well.
    return false
  })
}
