import { MercatorCoordinate, type LngLat } from 'maplibre-gl'
import type { Waypoint } from '@/model/types'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'
import { trackPointsOfWay } from '@/utils/directions/wayPoints'
import { cmdOrCtrl } from '@/utils/keyTarget'
import { eastOf, southOf } from '@/utils/map/trackPlaces'
import type { Command } from '@/utils/route/commands/command'
import type { MapContext } from '../context'
import { legFrom } from '../directions'
import type { DragPreview } from './dragPreview'
import { followDrag } from '../followDrag'
import { movePoint } from './movePoint'
import type { RoadWait } from './roadWait'
import { trackPoint } from './trackPoint'

/** A point put into the route. */
interface Insertion {
  t_uuid: string
  step: Command
}

/**
 * A press on the line puts a point there, which follows the pointer; where roads are followed, so does its leg. For a
 * double click, the result gives the point that it means, and the step to which all that it does belongs.
 */
export function dragTrack(
  context: MapContext,
  preview: DragPreview,
  roads: RoadWait,
): (hit: number) => { index: number; step?: Command } {
  const { store, pointer, track } = context
  const { roadbook: state, view } = store.state

  /** Pressed a little beside the line, a point still comes to lie on it: a mere click makes no detour. */
  function onLine(leg: number, { lng, lat }: LngLat): LngLat {
    const { x, y } = track.placeOnLeg(leg, eastOf(lng), southOf(lat))
    return new MercatorCoordinate(x, y).toLngLat().wrap()
  }

  /** The last point that a press has put in, and the track point that lay there already, too small to be seen. */
  let pressed: (Insertion & { unseen?: string }) | undefined

  function pointMeant(hit: number): { index: number; step?: Command } {
    const { t_uuid, step, unseen } = pressed ?? {}
    const uuid = state.roadbook.waypoints[hit]!.t_uuid
    if (!state.commandHistory.isLast(step) || (uuid !== t_uuid && uuid !== unseen)) return { index: hit }
    if (!unseen) return { index: hit, step }
    takeBack(pressed!)
    return { index: state.revisions.indexOf(unseen) }
  }

  /** Takes the point back that the press has put in, and nothing that came since. */
  function takeBack({ t_uuid, step }: Insertion): void {
    store.commit('takeBackEdit', step)
    const index = state.revisions.indexOf(t_uuid)
    if (index >= 0) store.commit('deleteWaypoint', { index, selection: -1 })
  }

  /** Puts in no point where another of the route lies at the very same place. */
  function insert(place: LngLat, waypointid: number): Insertion | undefined {
    const point = { ...trackPoint(state.roadbook, place), waypointid }
    const step = state.commandHistory.stepOf(() => store.commit('insertWaypoint', point))
    return step && { t_uuid: point.t_uuid, step }
  }

  /** Leads the leg between two neighbours by this place, along roads up to there. */
  async function lead(ends: readonly Waypoint[], place: LngLat): Promise<void> {
    const to = place.wrap()
    /** The end that comes first, whichever way the route runs by now; -1 once something lies between them. */
    const start = () => {
      const [one = -1, other = -1] = ends.map(({ t_uuid }) => state.revisions.indexOf(t_uuid))
      return Math.abs(one - other) === 1 ? Math.min(one, other) : -1
    }
    const way = await roads.find(() => {
      const from = state.roadbook.waypoints[start()]
      return from && legFrom(from, to)
    })
    preview.hide()
    if (way === undefined) return
    const index = start() + 1
    if (way) {
      const waypoints = trackPointsOfWay(way, state.roadbook.waypoints)
      if (waypoints.length) store.commit('insertWaypointsAt', { index, waypoints })
    } else {
      const added = insert(to, index)
      if (added) void lookUpElevation(store, added.t_uuid)
    }
  }

  pointer.on('mousedown', 'tools', ({ originalEvent }) => {
    if (originalEvent.detail < 2) pressed = undefined
  })
  pointer.on('mousedown', 'editing', (press) => {
    if (press.hit?.kind !== 'leg' || view.geoSafetyModeActive) return false
    // The first press of a double click has put the point in.
    if (press.originalEvent.detail > 1) return true
    const near = pointer.hitAt(press.lngLat, true)
    const unseen = near?.kind === 'point' ? state.roadbook.waypoints[near.index]!.t_uuid : undefined
    const added = insert(onLine(press.hit.index, press.lngLat), press.hit.index)
    pressed = added && { ...added, unseen }
    if (!added) return true
    const { t_uuid } = added
    const followsRoads = view.mapSnapToRoads || cmdOrCtrl(press.originalEvent)
    const find = () => state.revisions.indexOf(t_uuid)
    followDrag(context, press, {
      move(place) {
        const { waypoints } = state.roadbook
        const index = find()
        if (index >= 0) preview.show(place, waypoints[index - 1], waypoints[index + 1])
      },
      drop(place) {
        const index = find()
        const { [index - 1]: from, [index]: waypoint, [index + 1]: to } = state.roadbook.waypoints
        if (waypoint && from && to && followsRoads) {
          takeBack(added)
          return void lead([from, to], place)
        }
        preview.hide()
        if (waypoint) movePoint(store, waypoint, place)
      },
      click: () => void lookUpElevation(store, t_uuid),
      takeBack() {
        preview.hide()
        takeBack(added)
      },
    })
    return true
  })
  return pointMeant
}
