import { trackOf } from '@/model/trackTypes'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'

/** The types of the roads into a waypoint and out of it. */
export interface Roads {
  into: number
  outOf: number
}

/** As its tulip draws them: a type runs on from waypoint to waypoint until another one is stated. */
export function roadsOf({ tulip }: Waypoint, defaultType: number): Roads {
  const { roadIn, roadOut } = trackOf(tulip) ?? {}
  return {
    into: roadIn?.typeId || roadIn?.t_inheritedTrackType || defaultType,
    outOf: roadOut?.typeId || roadOut?.t_inheritedTrackType || defaultType,
  }
}

/** Has a waypoint state the roads that it had before others came in front of it, also for those behind it. */
export function keepRoads(store: ProgramStore, uuid: string, { into, outOf }: Roads): void {
  const { roadbook, revisions } = store.state.roadbook
  const waypoint = roadbook.waypoints[revisions.indexOf(uuid)]!
  const now = roadsOf(waypoint, roadbook.settings.defaultTrackType)
  if (now.into === into && now.outOf === outOf) return
  const elements = waypoint.tulip.elements.map((element) =>
    element.type === 'Track'
      ? {
          ...element,
          roadIn: { ...element.roadIn, typeId: into },
          roadOut: { ...element.roadOut, typeId: outOf },
        }
      : element,
  )
  store.commit('updateWaypoint', { ...waypoint, tulip: { ...waypoint.tulip, elements } })
}
