/*
 * Drives a complete program store through its mutations and checks what they leave in the state,
 * in the revision counters and on the emitter. Each test opens a store of its own, so edits and
 * selections don't carry over to the next one. The emitter is shared by all of them, which is why
 * a test that listens on it stops listening before it ends.
 */
import { isReactive } from 'vue'
import { describe, expect, it, vi } from 'vitest'
import { emitter } from '@/emitter'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { createProgramStore } from '../createProgramStore'

function open(points = 60) {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points, waypoints: 12 }) })
  return { store, state: store.state.roadbook }
}

describe('the roadbook module', () => {
  it('keeps the route plain and tells one edited waypoint from its neighbours', () => {
    const { store, state } = open()
    expect([isReactive(state), isReactive(state.roadbook), isReactive(state.roadbook.waypoints)]).toEqual([
      true,
      false,
      false,
    ])
    const [first, second] = state.roadbook.waypoints
    // Read before the edit, since only the difference counts: the edited waypoint's number goes up
    // by exactly one and its neighbour's stays.
    const revisions = [first!, second!].map(({ t_uuid }) => state.revisions.waypoint(t_uuid))
    store.commit('updateWaypoint', { ...first!, customURL: 'x' })
    expect([first!, second!].map(({ t_uuid }) => state.revisions.waypoint(t_uuid))).toEqual([
      revisions[0]! + 1,
      revisions[1],
    ])
  })
  it('settles the route after every edit, and has the map drawn once', () => {
    const { store, state } = open()
    store.commit('setState', { needsSave: false })
    const draw = vi.fn()
    emitter.on('update-wpm-layer', draw)
    const length = () => state.roadbook.t_totalDistance
    const whole = length()
    expect(whole).toBeGreaterThan(0)

    // Neither a new elevation nor a redraw of the rows counts as a change to save, so the flag
    // cleared above must still be false.
    store.commit('updateWaypointElevation', { wpId: 0, ele: 300 })
    store.commit('updateWaypointsComputedKey')
    expect(state.needsSave).toBe(false)
    // Forgets the draws so far, so the delete accounts for the 1 below and the undo for the step
    // from 1 to 2.
    draw.mockClear()
    store.commit('deleteWaypoint', { index: 0, selection: 5 })
    expect([state.needsSave, draw.mock.calls.length]).toEqual([true, 1])
    expect(length()).toBeLessThan(whole!)
    store.commit('undoEdit')
    expect([length(), draw.mock.calls.length]).toEqual([whole, 2])
    emitter.off('update-wpm-layer', draw)
  })

  it('asks the notes of the given entry, else of the selected one, for a code', () => {
    const { store, state } = open()
    const [first, selected] = state.revisions.shown
    store.commit('waypointSelected', selected!)
    const asked: string[] = []
    const stop = (['add-position-code', 'enter-code-address'] as const).map((request) =>
      emitter.on(request, (t_uuid) => void asked.push(`${request} ${state.revisions.indexOf(t_uuid)}`)),
    )
    // The first entry is named while another is selected, which shows that a given index wins over
    // the selection.
    store.commit('addWaypointLatLonQRCode', first)
    store.commit('addWaypointLatLonQRCode')
    store.commit('addWaypointCustomURL')
    for (const end of stop) end()
    expect(asked).toEqual([
      `add-position-code ${first}`,
      `add-position-code ${selected}`,
      `enter-code-address ${selected}`,
    ])
  })
})
