import { isReactive } from 'vue'
import { describe, expect, it } from 'vitest'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { createProgramStore } from '..'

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
    const revisions = [first!, second!].map(({ t_uuid }) => state.revisions.waypoint(t_uuid))
    store.commit('updateWaypoint', { ...first!, customURL: 'x' })
    expect([first!, second!].map(({ t_uuid }) => state.revisions.waypoint(t_uuid))).toEqual([
      revisions[0]! + 1,
      revisions[1],
    ])
  })
})
