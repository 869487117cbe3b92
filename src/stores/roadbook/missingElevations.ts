import { ref } from 'vue'
import { hasTerrain } from '@/configs/terrainServer'
import type { Waypoint } from '@/model/types'
import { enrichWaypointsWithElevation } from '@/services/elevation/heights'
import { reportFeature } from '@/services/usage/analytics'
import type { ProgramStore } from '..'
import { lookUpElevations } from './backgroundElevation'

/** A server that gave nothing is left alone for this long, unless the user asks again. */
const GIVE_UP_MS = 60_000

/** Per cent of the present look-up; undefined while none is under way. */
export const elevationProgress = ref<number>()

let lookUp = Promise.resolve()
let lastKey = ''
let nextLookAt = 0
let isUseReported = false

/** Changes when points come, go or leave the ends of the route: reason enough to look again. */
function keyOf(waypoints: readonly Waypoint[]): string {
  const ends = [waypoints[0], waypoints.at(-1)].map((point) => `${point?.lat},${point?.lon}`)
  return [waypoints.length, ...ends].join(':')
}

async function findMissing(store: ProgramStore): Promise<void> {
  const { roadbook } = store.state.roadbook
  elevationProgress.value = 0
  try {
    await lookUpElevations(store, roadbook.waypoints, async (points) => {
      const found = await enrichWaypointsWithElevation(points, (completed, total) => {
        elevationProgress.value = Math.round((completed / total) * 100)
      })
      if (found === 0) nextLookAt = performance.now() + GIVE_UP_MS
    })
    if (!isUseReported) reportFeature('elevation_profile', roadbook.current_style)
    isUseReported = true
  } finally {
    elevationProgress.value = undefined
  }
}

/** Looks up the route's missing elevations, one run at a time; unless forced, only once for the same points. */
export function findMissingElevations(store: ProgramStore, force = false): Promise<void> {
  const { waypoints } = store.state.roadbook.roadbook
  // An import looks up all its points anyway.
  if (!hasTerrain() || elevationProgress.value !== undefined || store.state.view.backgroundElevationActive)
    return lookUp
  const key = keyOf(waypoints)
  const isDue = force || (key !== lastKey && performance.now() >= nextLookAt)
  if (!isDue || waypoints.every(({ ele }) => ele != null)) return lookUp
  lastKey = key
  return (lookUp = findMissing(store))
}

/** Over when the route has all the elevations that can be found. */
export async function completeElevations(store: ProgramStore): Promise<void> {
  await lookUp.catch(() => undefined)
  if (store.state.view.backgroundElevationActive)
    await new Promise<void>((resolve) =>
      store.watch(
        ({ view }) => view.backgroundElevationActive,
        () => resolve(),
        { once: true },
      ),
    )
  await findMissingElevations(store)
}
