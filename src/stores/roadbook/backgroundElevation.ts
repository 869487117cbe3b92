import { emitter } from '@/emitter'
import type { Route, Waypoint } from '@/model/types'
import type { ProgramStore } from '..'

export type ElevationSample = Pick<Waypoint, 'lat' | 'lon' | 'ele'>
/** Puts the terrain's elevation into the points; one that is not found stays without. */
export type ReElevate = (points: ElevationSample[]) => Promise<unknown>

/** The lookups under way, each with the route that it is for. */
const running = new Map<symbol, Route>()

/**
 * Looks up the elevations of imported points, as the route holds them, while the author goes on working.
 * Each point is found again by its identity: edits meanwhile do no harm, and a route that is no longer
 * open gets nothing.
 */
export async function startBackgroundElevation(
  store: ProgramStore,
  points: readonly Waypoint[],
  reElevate: ReElevate,
): Promise<void> {
  const state = store.state.roadbook
  const route = state.roadbook
  const run = Symbol('elevation')
  for (const [other, its] of running) if (its !== route) running.delete(other)
  running.set(run, route)
  store.commit('setBackgroundElevationActive', true)
  try {
    const samples = points.map(({ lat, lon, ele }) => ({ lat, lon, ele }))
    await reElevate(samples)
    if (state.roadbook !== route) return
    const updates = samples.flatMap(({ lat, lon, ele }, index) => {
      const wpId = state.revisions.indexOf(points[index]!.t_uuid)
      const point = route.waypoints[wpId]
      return ele != null && point?.lat === lat && point.lon === lon ? { wpId, ele } : []
    })
    if (updates.length === 0) return
    store.commit('updateWaypointElevations', updates)
    emitter.emit('elevation:data-updated')
  } catch (error) {
    console.warn('[elevation] background re-elevate failed (continuing):', error)
  } finally {
    // A run that a newer route has replaced leaves the newer one's sign alone.
    if (running.delete(run) && running.size === 0) store.commit('setBackgroundElevationActive', false)
  }
}
