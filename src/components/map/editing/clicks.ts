import { emitter } from '@/emitter'
import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { pointsOfWay } from '@/utils/directions/wayPoints'
import type { MapContext } from '../context'
import { findWayOrTell } from '../directions'
import type { MapPointerEvent } from '../pointer'
import type { DragPreview } from './dragPreview'
import { trackPoint } from './trackPoint'

/**
 * A click on a point selects it; one beside the route leads the route there. With Alt that becomes an entry of
 * the roadbook, or the way along roads gets its instructions written out.
 */
export function clicks(context: MapContext, preview: DragPreview): void {
  const { store, pointer } = context
  const { roadbook: state, view } = store.state

  function select(index: number, isRange: boolean): void {
    if (isRange) store.commit('setState', { multiSelectEnd: index })
    else {
      store.commit('setState', { multiSelectEnd: -1 })
      store.commit('waypointSelected', index)
    }
    store.commit('scrollRoadbookTo', index)
  }

  async function followRoads({ lngLat, originalEvent }: MapPointerEvent): Promise<void> {
    const route = state.roadbook
    const from = route.waypoints.at(-1)!
    const to = lngLat.wrap()
    preview.show(lngLat, from)
    const start = { lng: Number(from.lon), lat: Number(from.lat) }
    const way = await findWayOrTell(context, { from: start, to, bearing: from.t_cap })
    preview.hide()
    // Meanwhile another roadbook was opened, or the point deleted from which the way goes on.
    if (state.roadbook !== route || state.revisions.indexOf(from.t_uuid) < 0) return
    const points = way ? pointsOfWay(way, route.waypoints, originalEvent.altKey) : [trackPoint(route, to)]
    if (points.length) store.commit('appendWaypoints', points)
    const entries = points.filter(({ show }) => show).map(({ t_uuid }) => t_uuid)
    if (entries.length) emitter.emit('waypoints-shown', entries)
  }

  function addStraight({ originalEvent, lngLat }: MapPointerEvent): void {
    const { lng: lon, lat } = lngLat.wrap()
    const before = state.commandHistory.lastStep
    const show = originalEvent.altKey || state.roadbook.waypoints.length === 0
    void store.dispatch('addWaypoint', { lat, lon, show })
    // None is put on the place of another.
    const hasAdded = state.commandHistory.lastStep !== before
    if (hasAdded) void lookUpElevation(store, state.roadbook.waypoints.at(-1)!.t_uuid)
  }

  /** Each addition goes on from where the one before it has ended, however long its roads take to come. */
  let underWay: Promise<void> | undefined
  function addPoint(event: MapPointerEvent): void {
    const { originalEvent } = event
    const isRight = originalEvent.type === 'contextmenu' || originalEvent.button === 2
    const wantsRoads = view.mapSnapToRoads || cmdOrCtrl(originalEvent) || isRight
    const add = () =>
      wantsRoads && state.roadbook.waypoints.length ? followRoads(event) : addStraight(event)
    if (!underWay && !wantsRoads) return addStraight(event)
    const turn = Promise.resolve(underWay)
      .then(add)
      .finally(() => {
        if (underWay === turn) underWay = undefined
      })
    underWay = turn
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
