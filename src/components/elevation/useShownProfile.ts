/*
 * Derives the elevation data, statistics, markers and count of missing heights from the open route
 * and holds them in a shallow ref, which is replaced as a whole. A new revision of the waypoints
 * schedules a fresh reading, and the component's end cancels one that is still waiting.
 */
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

/** The open route's profile, which follows an edit when that itself is on screen. */
export function useShownProfile(store: ProgramStore): ShownProfile {
  const profile = shallowRef(readProfile(store))
  let frame = 0
  let afterFrame: ReturnType<typeof setTimeout> | undefined
  function follow(): void {
    frame = 0
    profile.value = readProfile(store)
  }
  // The frame's number stays set until `follow` clears it, so further revisions in between start
  // no second reading. The timeout lets the browser paint before the whole route is read again.
  watch(
    () => store.state.roadbook.revisions.waypoints,
    () => (frame ||= requestAnimationFrame(() => (afterFrame = setTimeout(follow)))),
  )
  onUnmounted(() => {
    cancelAnimationFrame(frame)
    clearTimeout(afterFrame)
  })
  return profile
}
