/*
 * Checks which revisions RouteRevisions raises when a small route is edited and then followed. The
 * helper sets up one synchronous effect per waypoint that logs its uuid, so the log shows which
 * waypoints a view would redraw.
 */
import { describe, expect, it } from 'vitest'
import { watchEffect } from 'vue'
import type { Route, Waypoint } from '@/model/types'
import { RouteRevisions } from './revisions'

const point = (uuid: string, fields: Partial<Waypoint> = {}) =>
  ({ t_uuid: uuid, lat: 45, lon: 7, show: true, ...fields }) as Waypoint
const route = (...waypoints: Waypoint[]) => ({ name: '', waypoints }) as unknown as Route

function watched(uuids: string[], open: Route) {
  const revisions = new RouteRevisions()
  revisions.follow(open)
  const redrawn: string[] = []
  for (const uuid of uuids)
    watchEffect(() => void (revisions.waypoint(uuid), redrawn.push(uuid)), { flush: 'sync' })
  // Each effect has already run once on creation. The array is emptied in place because the
  // effects go on pushing into it.
  redrawn.length = 0
  return { revisions, redrawn }
}

describe('RouteRevisions', () => {
  it('redraws the one waypoint whose record was replaced', () => {
    const open = route(point('a'), point('b'), point('c'))
    const { revisions, redrawn } = watched(['a', 'b', 'c'], open)
    const { geometry, order } = revisions
    // A new object at the same place, since follow compares records by identity and would miss a
    // field changed in place.
    open.waypoints[1] = { ...open.waypoints[1]!, customURL: 'x' }
    revisions.follow(open)
    expect(redrawn).toEqual(['b'])
    expect([revisions.geometry, revisions.order]).toEqual([geometry, order])
  })

  it('leaves the waypoints behind an inserted one alone and finds them at their new place', () => {
    const open = route(point('a'), point('b'), point('c', { show: false }))
    const { revisions, redrawn } = watched(['a', 'b', 'c'], open)
    // This lookup fills the cached positions, so the 2 below proves that follow discards them.
    expect(revisions.indexOf('b')).toBe(1)
    open.waypoints.splice(1, 0, point('new'))
    revisions.follow(open)
    expect(redrawn).toEqual([])
    expect([revisions.indexOf('b'), revisions.indexOf('gone')]).toEqual([2, -1])
    // The hidden point now sits at 3 and is left out.
    expect(revisions.shown).toEqual([0, 1, 2])
  })

  it('tells a moved point and a changed field of the route apart', () => {
    const open = route(point('a'))
    const revisions = new RouteRevisions()
    revisions.follow(open)
    const { geometry, route: before } = revisions
    open.name = 'Baja'
    revisions.follow(open)
    // A new name raises the route's revision by one and leaves the geometry alone.
    expect([revisions.geometry, revisions.route]).toEqual([geometry, before + 1])
    open.waypoints[0] = { ...open.waypoints[0]!, lat: 46 }
    revisions.follow(open)
    expect(revisions.geometry).toBe(geometry + 1)
    // Nothing has changed since the last call, so the total stays at two: one for the name, one
    // for the move.
    revisions.follow(open)
    expect(revisions.route).toBe(before + 2)
  })
})
