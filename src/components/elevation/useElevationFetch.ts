import { onUnmounted, ref, watch } from 'vue'
import { hasTerrain } from '@/configs/terrainServer'
import { emitter } from '@/emitter'
import type { Waypoint } from '@/model/types'
import { enrichWaypointsWithElevation } from '@/services/elevation/heights'
import type { ProgramStore } from '@/stores'
import { lookUpElevations } from '@/stores/roadbook/backgroundElevation'
import { reportFeature } from '@/services/usage/analytics'
import type { ShownProfile } from './useShownProfile'

/** A server that gave nothing is left alone for this long, unless the user asks again. */
const GIVE_UP_MS = 60_000

let elevationUseReported = false

/** Changes when points come, go or leave the ends of the route: reason enough to look again. */
function fetchKey(waypoints: readonly Waypoint[]): string {
  const ends = [waypoints[0], waypoints.at(-1)].map((point) => `${point?.lat},${point?.lon}`)
  return [waypoints.length, ...ends].join(':')
}

/** Keeps the route's elevations complete while its profile is shown. */
export function useElevationFetch(store: ProgramStore, profile: ShownProfile) {
  const { roadbook, view } = store.state
  const isFetchingElevation = ref(false)
  /** Per cent. */
  const fetchProgress = ref(0)
  let lastFetchKey = ''
  let nextFetchAt = 0
  let fetching = Promise.resolve()

  const hasGaps = () => roadbook.roadbook.waypoints.some(({ ele }) => ele == null)

  async function lookUp(): Promise<void> {
    isFetchingElevation.value = true
    fetchProgress.value = 0
    try {
      await lookUpElevations(store, roadbook.roadbook.waypoints, async (points) => {
        const found = await enrichWaypointsWithElevation(points, (completed, total) => {
          fetchProgress.value = Math.round((completed / total) * 100)
        })
        if (found === 0) nextFetchAt = performance.now() + GIVE_UP_MS
      })
      if (!elevationUseReported) reportFeature('elevation_profile', roadbook.roadbook.current_style)
      elevationUseReported = true
    } finally {
      isFetchingElevation.value = false
    }
  }

  /** Looks up what is missing, one run at a time; unless forced, only once for the same points. */
  function fetchElevations(force = false): Promise<void> {
    // An import looks up all its points anyway.
    if (!hasTerrain() || isFetchingElevation.value || view.backgroundElevationActive) return fetching
    const key = fetchKey(roadbook.roadbook.waypoints)
    const isDue = force || (key !== lastFetchKey && performance.now() >= nextFetchAt)
    if (!isDue || !hasGaps()) return fetching
    lastFetchKey = key
    return (fetching = lookUp())
  }

  const refreshElevation = (force = false) =>
    fetchElevations(force).catch((error: unknown) =>
      console.error('[ElevationProfile] Error fetching elevation:', error),
    )
  // Points that came in during a run are looked up after it.
  watch(
    () => [profile.value, isFetchingElevation.value, view.backgroundElevationActive],
    () => profile.value.missing > 0 && void refreshElevation(),
    { immediate: true },
  )

  async function answer(done: (ready: boolean) => void): Promise<void> {
    try {
      await whenIdle()
      await fetchElevations()
      done(true)
    } catch (error) {
      console.error('[ElevationProfile] Error ensuring elevation data:', error)
      done(false)
    }
  }

  async function whenIdle(): Promise<void> {
    await fetching.catch(() => undefined)
    if (!view.backgroundElevationActive) return
    await new Promise<void>((resolve) => {
      const stop = store.watch(
        (state) => state.view.backgroundElevationActive,
        () => {
          stop()
          resolve()
        },
      )
    })
  }

  onUnmounted(emitter.on('elevation:ensure-data', answer))

  return { isFetchingElevation, fetchProgress, refreshElevation }
}
