import { expect, test, vi } from 'vitest'
import { emitter } from '@/emitter'
import { createProgramStore } from '@/stores/createProgramStore'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { showChange } from './showChange'

vi.mock('./scrolling', () => ({ isInView: () => true }))

test('the map goes to the point that has moved, not to the waypoint that notes its distance', () => {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }) })
  const { waypoints } = store.state.roadbook.roadbook
  const places: unknown[] = []
  emitter.on('show-place', ({ lat }) => places.push(lat))
  showChange(store, () => {
    store.commit('updateWaypoint', { ...waypoints[0]!, customURL: 'https://rally.example' })
    store.commit('updateWaypoint', { ...waypoints[9]!, lat: 45.5 })
  })
  expect(places).toEqual([45.5])
})
