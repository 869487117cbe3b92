import { onUnmounted, shallowRef, watch, type ShallowRef } from 'vue'
import type { ProgramStore } from '@/stores'
import { getControlMarkers } from '@/utils/elevation/controlMarkers'
import { calculateElevationStats, extractElevationData } from '@/utils/elevation/elevationData'
import { measuredTrack } from '@/utils/route/recalculation/routeMemory'

function readProfile({ state: { roadbook } }: ProgramStore) {
  const { waypoints } = roadbook.roadbook
  const data = extractElevationData(waypoints, measuredTrack(roadbook.roadbook))
  return {
    waypoints,
    data,
    stats: calculateElevationStats(data),
    markers: getControlMarkers(waypoints, roadbook.revisions.shown),
    /** Points whose elevation is still to be found. */
    missing: data.elevations.reduce((count, elevation) => count + Number(Number.isNaN(elevation)), 0),
  }
}

export type ShownProfile = Readonly<ShallowRef<ReturnType<typeof readProfile>>>

/** The open route's profile, worked out again at most once a frame. */
export function useShownProfile(store: ProgramStore): ShownProfile {
  const profile = shallowRef(readProfile(store))
  let frame = 0
  watch(
    () => store.state.roadbook.revisions.route,
    () => {
      frame ||= requestAnimationFrame(() => {
        frame = 0
        profile.value = readProfile(store)
      })
    },
  )
  onUnmounted(() => cancelAnimationFrame(frame))
  return profile
}
