import { hasTerrain } from '@/configs/terrainServer'
import { emitter } from '@/emitter'
import type { Route, Waypoint } from '@/model/types'
import { reElevateWaypoints } from '@/services/elevation/heights'
import { sleep } from '@/utils/data/sleep'
import type { GroundPoint } from '@/utils/elevation/missingElevations'
import type { ProgramStore } from '..'

/** Puts the terrain's elevation into the points; one that is not found stays without. */
export type LookUp = (points: GroundPoint[]) => Promise<unknown>

/** Points that get their elevation without a pause: more would hold up the author. */
const AT_ONCE = 5000

/** The lookups under way, each with the route that it is for. */
const running = new Map<symbol, Route>()

/**
 * Has the elevations of a route's points looked up while the author goes on working. Each point is found
 * again by its identity: edits meanwhile do no harm, and a route that is no longer open gets nothing.
 */
export async function lookUpElevations(
  store: ProgramStore,
  points: readonly Waypoint[],
  lookUp: LookUp,
): Promise<void> {
  const { roadbook: state } = store.state
  const route = state.roadbook
  const samples = points.map(({ t_uuid, lat, lon, ele }) => ({ t_uuid, lat, lon, ele }))
  await lookUp(samples)
  let hasFound = false
  for (let start = 0; start < samples.length && state.roadbook === route; start += AT_ONCE) {
    const updates = samples.slice(start, start + AT_ONCE).flatMap(({ t_uuid, lat, lon, ele }) => {
      const wpId = state.revisions.indexOf(t_uuid)
      const point = route.waypoints[wpId]
      return ele != null && ele !== point?.ele && point?.lat === lat && point.lon === lon ? { wpId, ele } : []
    })
    if (updates.length === 0) continue
    store.commit('updateWaypointElevations', updates)
    hasFound = true
    await sleep()
  }
  if (hasFound) emitter.emit('elevation:data-updated')
}

/** Looks up the elevations of imported points, as the route holds them, and shows that it does. */
export async function startBackgroundElevation(
  store: ProgramStore,
  points: readonly Waypoint[],
  reElevate: LookUp,
): Promise<void> {
  const route = store.state.roadbook.roadbook
  const run = Symbol('elevation')
  for (const [other, its] of running) if (its !== route) running.delete(other)
  running.set(run, route)
  store.commit('setBackgroundElevationActive', true)
  try {
    await lookUpElevations(store, points, reElevate)
  } catch (error) {
    console.warn('[elevation] background re-elevate failed (continuing):', error)
  } finally {
    // A run that a newer route has replaced leaves the newer one's sign alone.
    if (running.delete(run) && running.size === 0) store.commit('setBackgroundElevationActive', false)
  }
}

/** Gives an imported track the heights of the terrain, which recorders measure poorly or not at all. */
export function elevateImport(store: ProgramStore, points: readonly Waypoint[]): void {
  if (hasTerrain() && points.length > 0) void startBackgroundElevation(store, points, reElevateWaypoints)
}
