import { watch } from 'vue'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { eastOf, southOf } from '@/utils/map/trackPlaces'
import type { MapContext } from '../context'

/** On the map's plane, some fifteen metres: two laps on one road are recorded no farther apart. */
const ONE_ROAD = 0.0002 / 360

/** Has the roadbook follow a car that drives its route, and takes the waypoints that were missed. */
export function validation(
  { store, track }: MapContext,
  place: () => [lon: number, lat: number] | undefined,
  recentre: () => void,
): void {
  const { gps, view, roadbook } = store.state
  const { revisions } = roadbook
  /** The point of the track that the car comes to next: on its second lap it passes all places again. */
  let ahead = ''
  /** The waypoint that the car came to last. One that is selected by hand stays until the next. */
  let reached = ''

  const uuidAt = (index: number) => roadbook.roadbook.waypoints[index]?.t_uuid ?? ''

  function select(index: number): void {
    reached = uuidAt(index)
    store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  /** The leg on which the car is, by the position of its end. */
  function drivenLeg(x: number, y: number): number {
    const from = Math.max(0, revisions.indexOf(ahead))
    const leg = track.legPassing(x, y, track.nearestLeg(x, y, Infinity, { blur: ONE_ROAD, from }))
    ahead = uuidAt(leg)
    return leg
  }

  function follow([lon, lat]: [lon: number, lat: number]): void {
    const [x, y] = [eastOf(lon), southOf(lat)]
    const leg = drivenLeg(x, y)
    const before = revisions.shown.findLast((index) => index < leg)
    const next = revisions.shown.find((index) => index >= leg)
    const nearest = track.nearerPoint(x, y, before ?? next ?? 0, next ?? before ?? 0)
    if (uuidAt(nearest) !== reached) select(nearest)
  }

  watch(
    () => gps.fix,
    () => {
      const here = place()
      // The next drive begins at the start again.
      if (view.gpsRecorderMode !== 'validate' || !view.gpsRecorderOpen) reached = ahead = ''
      else if (here && track.length > 1) follow(here)
    },
  )
  watch(
    () => gps.addWaypointSeq,
    () => {
      const here = place()
      if (!here || track.length < 2) return
      const [lon, lat] = here
      const index = drivenLeg(eastOf(lon), southOf(lat))
      const ele = gps.fix?.altM ?? null
      store.commit('insertWaypoint', { ...getEmptyWaypoint(), lat, lon, ele, show: true, waypointid: index })
      select(index)
      recentre()
    },
  )
}
