/*
 * Runs showChange on a program store and collects the places it asks the map to show through the
 * emitter. Each test starts listening after its route is set up, so just the calls made by the
 * change under test are compared.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { emitter } from '@/emitter'
import { createProgramStore } from '@/stores/createProgramStore'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { showChange } from './showChange'

// With each row counted as in view, showChange commits no scroll and needs no list in the DOM.
vi.mock('./scrolling', () => ({ isInView: () => true }))

/** The latitudes that the map is asked to show. */
function shownPlaces(): number[][] {
  const places: number[][] = []
  // The second place is undefined unless the route got shorter; its empty array flattens away,
  // leaving [45.5] rather than a pair.
  const release = emitter.on('show-place', (...asked) => places.push(asked.flatMap((at) => at?.lat ?? [])))
  onTestFinished(release)
  return places
}

test('the map goes to the point that has moved, not to the waypoint that notes its distance', () => {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }) })
  const { waypoints } = store.state.roadbook.roadbook
  const places = shownPlaces()
  showChange(store, () => {
    // This edit makes 0 the first edited index, yet the first index with another lat or lon is 9.
    store.commit('updateWaypoint', { ...waypoints[0]!, customURL: 'https://rally.example' })
    store.commit('updateWaypoint', { ...waypoints[9]!, lat: 45.5 })
  })
  expect(places).toEqual([[45.5]])
})

test('the map goes to what is left of the route when a track is taken back', () => {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }) })
  const [start] = store.state.roadbook.roadbook.waypoints
  store.commit('prependWaypoints', [
    { ...start!, lat: 12 },
    { ...start!, lat: 13 },
  ])
  const places = shownPlaces()
  showChange(store, () => store.commit('undoEdit'))
  expect(places).toEqual([[start!.lat, 12]])
})
