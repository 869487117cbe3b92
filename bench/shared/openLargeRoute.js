/** Opens 50,000 points with 500 rows; runs in the page and answers the time until they are painted. */
export const openLargeRoute = `(async () => {
  globalThis.painted = () => new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
  store.commit('resetRoadbook', store.state.view)
  await store.dispatch('addWaypoint', {})
  const route = store.state.roadbook.roadbook
  const [one] = route.waypoints
  const waypoints = Array.from({ length: 50_000 }, (_, index) => ({
    ...one,
    t_uuid: 'point-' + index,
    waypointid: index,
    lat: 45 + index * 1e-4,
    show: index % 100 === 0,
  }))
  await painted()
  const started = performance.now()
  store.commit('setState', { roadbook: { ...route, waypoints } })
  store.commit('recalculateDistances')
  await painted()
  return performance.now() - started
})()`
