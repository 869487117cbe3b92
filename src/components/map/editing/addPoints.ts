import { emitter } from '@/emitter'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { pointsOfWay } from '@/utils/directions/wayPoints'
import { cmdOrCtrl } from '@/utils/keyTarget'
import type { MapContext } from '../context'
import { legFrom } from '../directions'
import type { MapPointerEvent } from '../pointer'
import type { DragPreview } from './dragPreview'
import type { RoadWait } from './roadWait'
import { trackPoint } from './trackPoint'

/**
 * Leads the route on to where the map is clicked, straight or along roads. With Alt the point becomes an entry of the
 * roadbook, or the way gets its instructions written out. Each point goes on from where the one before it has ended,
 * however long its roads take to come.
 */
export function addPoints(
  { store }: MapContext,
  preview: DragPreview,
  roads: RoadWait,
): (click: MapPointerEvent) => void {
  const { roadbook: state, view } = store.state

  /** Clicks whose points are still to come, the one that waits for its roads first. */
  const waiting: MapPointerEvent[] = []
  let clickOn = () => {}

  const wantsRoads = ({ originalEvent }: MapPointerEvent): boolean => {
    const isRight = originalEvent.type === 'contextmenu' || originalEvent.button === 2
    return view.mapSnapToRoads || cmdOrCtrl(originalEvent) || isRight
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
    const points = way ? pointsOfWay(way, originalEvent.altKey) : [trackPoint(route, to)]
    if (points.length) store.commit('appendWaypoints', points)
    const entries = points.filter(({ show }) => show).map(({ t_uuid }) => t_uuid)
    if (!entries.length) return
    store.commit('scrollRoadbookTo', state.revisions.indexOf(entries.at(-1)!))
    emitter.emit('waypoints-shown', entries)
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

  async function addWaiting(): Promise<void> {
    for (let click = waiting[0]; click; click = waiting[0]) {
      if (wantsRoads(click) && state.roadbook.waypoints.length) await followRoads(click)
      else addStraight(click)
      waiting.shift()
    }
    preview.hide()
  }

  return (click) => {
    if (!waiting.length && !wantsRoads(click)) return addStraight(click)
    waiting.push(click)
    if (waiting.length === 1) void addWaiting()
    else showWaiting()
  }
}
