import { onScopeDispose, watch } from 'vue'
import { emitter, type PageEvents } from '@/emitter'
import { placeOf } from '@/utils/map/place'
import { initialBearing } from '@/utils/route/track/greatCircle'
import type { MapContext } from '../context'
import { inView } from './inView'

/** After a GPS mark the camera stays with the receiver for a moment. */
const MARK_HOLDS_MS = 500

const bearingBetween = ([lon1, lat1]: [number, number], [lon2, lat2]: [number, number]): number =>
  initialBearing(lat1, lon1, lat2, lon2)

/** Centres a point of the route, the direction of travel upwards. */
export function easeToPoint({ map, store }: MapContext, index: number, zoom = map.getZoom()): void {
  const { waypoints } = store.state.roadbook.roadbook
  const point = waypoints[index]
  if (!point) return
  const [from, to] = index === 0 ? [point, waypoints[1]] : [waypoints[index - 1], point]
  const bearing = from && to ? bearingBetween(placeOf(from), placeOf(to)) : map.getBearing()
  const camera = { center: placeOf(point), zoom, bearing }
  if (store.state.view.mapAnimations) map.flyTo({ ...camera, essential: false })
  else map.jumpTo(camera)
}

/** Shows the waypoint or the place that another view asks for. */
export function scrollRequests(context: MapContext): void {
  const { map, store, fields } = context
  const { view } = store.state
  watch(
    () => [view.scrollMapTo, view.scrollMapToZoom] as const,
    ([index, zoom], before) => {
      if (zoom !== null) store.commit('clearScrollMapToZoom')
      // That was all: the point is on its way into view.
      else if (index === before?.[0]) return
      if (Date.now() - fields.gpsLastMarkAt < MARK_HOLDS_MS) return
      if (!context.showsPoint(index)) easeToPoint(context, index, zoom ?? undefined)
    },
    // A row may have been clicked while the map was loading.
    { immediate: true },
  )

  const showPlace = (...[place, gone = place]: PageEvents['show-place']) => {
    const center = placeOf(place)
    if ([center, placeOf(gone)].some(inView(map))) return
    if (view.mapAnimations) map.flyTo({ center, essential: false })
    else map.jumpTo({ center })
  }
  onScopeDispose(emitter.on('show-place', showPlace))
}
