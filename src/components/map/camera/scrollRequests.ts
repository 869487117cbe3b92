import { watch } from 'vue'
import { initialBearing } from '@/utils/route/track/greatCircle'
import type { MapContext } from '../context'

/** After a GPS mark the camera stays with the receiver for a moment. */
const MARK_HOLDS_MS = 500

/** Centres a point of the route, the direction of travel upwards. */
export function easeToPoint({ map, store }: MapContext, index: number, zoom = map.getZoom()): void {
  const { waypoints } = store.state.roadbook.roadbook
  const point = waypoints[index]
  if (!point) return
  const [from, to] = index === 0 ? [point, waypoints[1]] : [waypoints[index - 1], point]
  const bearing =
    from && to
      ? initialBearing(Number(from.lat), Number(from.lon), Number(to.lat), Number(to.lon))
      : map.getBearing()
  const camera = { center: [Number(point.lon), Number(point.lat)] as [number, number], zoom, bearing }
  if (store.state.view.mapAnimations) map.flyTo({ ...camera, essential: false })
  else map.jumpTo(camera)
}

/** Shows the waypoint that another view asks for. */
export function scrollRequests(context: MapContext): void {
  const { store, fields } = context
  const { view } = store.state
  watch(
    () => view.scrollMapTo,
    (index) => {
      const zoom = view.scrollMapToZoom
      if (zoom !== null) store.commit('clearScrollMapToZoom')
      if (Date.now() - fields.gpsLastMarkAt < MARK_HOLDS_MS) return
      fields.gpsFollow = false
      easeToPoint(context, index, zoom ?? undefined)
    },
  )
}
