import { onScopeDispose } from 'vue'
import { emitter } from '@/emitter'
import type { Waypoint } from '@/model/types'
import type { MapContext } from '../context'

/** Close enough to compare a tulip with the ground. */
const LEAST_ZOOM = 17
const FLIGHT_SPEED = 1.4

/** Shows the ground of the tulip under review, the direction of arrival upwards as in the drawing. */
export function tulipReview({ map, store }: MapContext): void {
  const show = ({ lat, lon, t_cap, t_headingChange = 0 }: Waypoint) => {
    const center: [number, number] = [Number(lon), Number(lat)]
    if (!center.every(Number.isFinite)) return
    const bearing = Number.isFinite(t_cap) ? t_cap! - t_headingChange : map.getBearing()
    const camera = { center, bearing, zoom: Math.max(map.getZoom(), LEAST_ZOOM) }
    if (store.state.view.mapAnimations) map.flyTo({ ...camera, speed: FLIGHT_SPEED })
    else map.jumpTo(camera)
  }
  const turnBack = () => void (map.getBearing() && map.easeTo({ bearing: 0 }))
  onScopeDispose(emitter.on('atr-navigate', show))
  onScopeDispose(emitter.on('atr-close', turnBack))
}
