import { watch } from 'vue'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { eastOf, southOf } from '@/utils/map/trackPlaces'
import type { MapContext } from '../context'

/** On the map's plane some three metres: a receiver cannot tell whose place it is. */
const ONE_PLACE = 0.00003 / 360

/** Has the roadbook follow a car that drives its route, and takes the waypoints that were missed. */
export function validation(
  { store, track }: MapContext,
  place: () => [lon: number, lat: number] | undefined,
  recentre: () => void,
): void {
  const { gps, view, roadbook } = store.state
  const { revisions } = roadbook
  /** The waypoint that the car came to last. One that is selected by hand stays until the next. */
  let reached = ''

  function select(index: number): void {
    reached = roadbook.roadbook.waypoints[index]?.t_uuid ?? ''
    store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  function follow([lon, lat]: [lon: number, lat: number]): void {
    const index = track.nearestPoint(eastOf(lon), southOf(lat), Infinity, {
      entriesOnly: true,
      blur: ONE_PLACE,
      // On its second lap the car comes to the places of the first again.
      from: Math.max(0, revisions.indexOf(reached)),
    })
    const waypoint = roadbook.roadbook.waypoints[index]
    if (waypoint && waypoint.t_uuid !== reached) select(index)
  }

  watch(
    () => gps.fix,
    () => {
      const here = place()
      // The next drive begins at the start again.
      if (view.gpsRecorderMode !== 'validate' || !view.gpsRecorderOpen) reached = ''
      else if (here && track.length > 1) follow(here)
    },
  )
  watch(
    () => gps.addWaypointSeq,
    () => {
      const here = place()
      if (!here || track.length < 2) return
      const [lon, lat] = here
      const entryBefore = revisions.shown.findLast((index) => index < revisions.indexOf(reached)) ?? 0
      const index = track.nearestLeg(eastOf(lon), southOf(lat), Infinity, { from: entryBefore + 1 })
      const ele = gps.fix?.altM ?? null
      store.commit('insertWaypoint', { ...getEmptyWaypoint(), lat, lon, ele, show: true, waypointid: index })
      select(index)
      recentre()
    },
  )
}
