import { MercatorCoordinate, type LngLat } from 'maplibre-gl'
import { cmdOrCtrl } from '@/components/basic/cmdOrCtrl'
import type { Waypoint } from '@/model/types'
import { trackPointsOfWay } from '@/utils/directions/wayPoints'
import type { MapContext } from '../context'
import { legFrom } from '../directions'
import { eastOf, southOf } from '@/utils/map/trackPlaces'
import type { Command } from '@/utils/route/commands/command'
import type { DragPreview } from './dragPreview'
import { followDrag } from '../followDrag'
import type { RoadWait } from './roadWait'
import { trackPoint } from './trackPoint'

/** A press on the line puts a point there, which follows the pointer; where roads are followed, so does its leg. */
export function dragTrack(context: MapContext, preview: DragPreview, roads: RoadWait): void {
  const { store, pointer, track } = context
  const { roadbook: state, view } = store.state

  /** Pressed a little beside the line, a point still comes to lie on it: a mere click makes no detour. */
  function onLine(leg: number, { lng, lat }: LngLat): LngLat {
    const { x, y } = track.placeOnLeg(leg, eastOf(lng), southOf(lat))
    return new MercatorCoordinate(x, y).toLngLat().wrap()
  }

  /** Takes the point back that the press has put in, and nothing that came since. */
  function takeBack({ t_uuid }: Waypoint, insertion: Command): void {
    if (state.commandHistory.lastStep === insertion) store.commit('takeBackEdit')
    else store.commit('deleteWaypoint', { index: state.revisions.indexOf(t_uuid), selection: -1 })
  }

  async function lead(from: Waypoint, place: LngLat): Promise<void> {
    const route = state.roadbook
    const to = place.wrap()
    const way = await roads.find(legFrom(from, to))
    preview.hide()
    const index = state.revisions.indexOf(from.t_uuid) + 1
    if (way === undefined || state.roadbook !== route || index === 0) return
    if (!way) return store.commit('insertWaypoint', { ...trackPoint(route, to), waypointid: index })
    const waypoints = trackPointsOfWay(way, route.waypoints)
    if (waypoints.length) store.commit('insertWaypointsAt', { index, waypoints })
  }

  pointer.on('mousedown', 'editing', (press) => {
    if (press.hit?.kind !== 'leg' || view.geoSafetyModeActive) return false
    // The first press of a double click has put the point in.
    if (press.originalEvent.detail > 1) return true
    const { commandHistory: history } = state
    const before = history.lastStep
    const place = onLine(press.hit.index, press.lngLat)
    const added = { ...trackPoint(state.roadbook, place), waypointid: press.hit.index }
    store.commit('insertWaypoint', added)
    // Another point of the route lies at the very same place.
    if (history.lastStep === before) return true
    const insertion = history.lastStep!
    const followsRoads = view.mapSnapToRoads || cmdOrCtrl(press.originalEvent)
    const { t_uuid } = state.roadbook.waypoints[press.hit.index]!
    const find = () => state.revisions.indexOf(t_uuid)
    followDrag(context, press, {
      move(place) {
        const { waypoints } = state.roadbook
        const index = find()
        if (index >= 0) preview.show(place, waypoints[index - 1], waypoints[index + 1])
      },
      drop(place) {
        const index = find()
        const { [index - 1]: from, [index]: waypoint } = state.roadbook.waypoints
        if (waypoint && from && followsRoads) {
          takeBack(waypoint, insertion)
          return void lead(from, place)
        }
        preview.hide()
        const { lng: lon, lat } = place.wrap()
        if (waypoint) store.commit('updateWaypoint', { ...waypoint, lat, lon })
      },
      takeBack() {
        preview.hide()
        const waypoint = state.roadbook.waypoints[find()]
        if (waypoint) takeBack(waypoint, insertion)
      },
    })
    return true
  })
}
