import { emitter } from '@/emitter'
import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { pointsOfWay } from '@/utils/directions/wayPoints'
import type { MapContext } from '../context'
import { legFrom } from '../directions'
import type { MapPointerEvent } from '../pointer'
import type { DragPreview } from './dragPreview'
import type { RoadWait } from './roadWait'
import { trackPoint } from './trackPoint'

/**
 * A click on a point selects it; one beside the route leads the route there. With Alt that becomes an entry of
 * the roadbook, or the way along roads gets its instructions written out.
 */
export function clicks({ store, pointer }: MapContext, preview: DragPreview, roads: RoadWait): void {
  const { roadbook: state, view } = store.state

  function select(index: number, isRange: boolean): void {
    if (isRange) store.commit('setState', { multiSelectEnd: index })
    else store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  /** Clicks whose points are still to come, the one that waits for its roads first. */
  const waiting: MapPointerEvent[] = []
  let clickOn = () => {}

  async function followRoads({ lngLat, originalEvent }: MapPointerEvent): Promise<void> {
    const route = state.roadbook
    const from = route.waypoints.at(-1)!
    const to = lngLat.wrap()
    const goesOn = new Promise<void>((resolve) => (clickOn = resolve))
    showWaiting()
    const way = await roads.find(() => {
      const end = state.roadbook.waypoints.at(-1)
      return end?.t_uuid === from.t_uuid ? legFrom(end, to) : undefined
    }, goesOn)
    if (way === undefined) return void (waiting.length = 0)
    const points = way ? pointsOfWay(way, route.waypoints, originalEvent.altKey) : [trackPoint(route, to)]
    if (points.length) store.commit('appendWaypoints', points)
    const entries = points.filter(({ show }) => show).map(({ t_uuid }) => t_uuid)
    if (!entries.length) return
    store.commit('scrollRoadbookTo', state.revisions.indexOf(entries.at(-1)!))
    emitter.emit('waypoints-shown', entries)
  }

  function showWaiting(): void {
    const last = state.roadbook.waypoints.at(-1)
    if (last)
      preview.showLegs(
        last,
        waiting.map(({ lngLat }) => lngLat),
      )
    if (waiting.length > 1) clickOn()
  }

  function addStraight({ originalEvent, lngLat }: MapPointerEvent): void {
    const { lng: lon, lat } = lngLat.wrap()
    const show = originalEvent.altKey || state.roadbook.waypoints.length === 0
    const step = state.commandHistory.stepOf(() => void store.dispatch('addWaypoint', { lat, lon, show }))
    // None is put on the place of another.
    if (!step) return
    if (show) store.commit('scrollRoadbookTo', state.roadbook.waypoints.length - 1)
    void lookUpElevation(store, state.roadbook.waypoints.at(-1)!.t_uuid)
  }

  const wantsRoads = ({ originalEvent }: MapPointerEvent): boolean => {
    const isRight = originalEvent.type === 'contextmenu' || originalEvent.button === 2
    return view.mapSnapToRoads || cmdOrCtrl(originalEvent) || isRight
  }

  /** Each addition goes on from where the one before it has ended, however long its roads take to come. */
  async function addWaiting(): Promise<void> {
    for (let event = waiting[0]; event; event = waiting[0]) {
      if (wantsRoads(event) && state.roadbook.waypoints.length) await followRoads(event)
      else addStraight(event)
      waiting.shift()
    }
    preview.hide()
  }
  function addPoint(event: MapPointerEvent): void {
    if (!waiting.length && !wantsRoads(event)) return addStraight(event)
    waiting.push(event)
    if (waiting.length === 1) void addWaiting()
    else showWaiting()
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
