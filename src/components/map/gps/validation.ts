import { watch } from 'vue'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { eastOf, southOf } from '@/utils/map/trackPlaces'
import type { MapContext } from '../context'

/** Has the roadbook follow a car that drives its route, and takes the waypoints that were missed. */
export function validation(
  { store, track }: MapContext,
  place: () => [lon: number, lat: number] | undefined,
  recentre: () => void,
): void {
  const { gps, view, roadbook } = store.state
  /** The waypoint that the car came to last. One that is selected by hand stays until the next. */
  let nearest = ''

  function select(index: number): void {
    nearest = roadbook.roadbook.waypoints[index]?.t_uuid ?? ''
    store.commit('waypointSelected', index)
    store.commit('scrollRoadbookTo', index)
  }

  watch(
    () => gps.fix,
    () => {
      const here = view.gpsRecorderMode === 'validate' && view.gpsRecorderOpen ? place() : undefined
      if (!here || track.length < 2) return
      const index = track.nearestPoint(eastOf(here[0]), southOf(here[1]), Infinity, true)
      const waypoint = roadbook.roadbook.waypoints[index]
      if (waypoint && waypoint.t_uuid !== nearest) select(index)
    },
  )
  watch(
    () => gps.addWaypointSeq,
    () => {
      const here = place()
      if (!here || track.length < 2) return
      const [lon, lat] = here
      const index = track.nearestLeg(eastOf(lon), southOf(lat), Infinity)
      const ele = gps.fix?.altM ?? null
      store.commit('insertWaypoint', { ...getEmptyWaypoint(), lat, lon, ele, show: true, waypointid: index })
      select(index)
      recentre()
    },
  )
}
