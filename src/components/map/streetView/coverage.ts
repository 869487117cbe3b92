import { watch } from 'vue'
import { settings } from '@/configs/settings'
import type { MapContext } from '../context'

/** Marks the roads of which there are pictures at street level. */
export function streetCoverage(context: MapContext): void {
  const { map, store } = context
  const { view } = store.state
  const { VL_STREET_LEVEL_SERVER: server, VL_STREET_LEVEL_TOKEN: token } = settings
  if (!server || !token) return

  const visibility = () => (view.googleStreetViewStreets ? 'visible' : 'none')
  context.onStyle(() => {
    context.addSource('mapillary', {
      type: 'vector',
      tiles: [`${server}/maps/vtp/mly1_public/2/{z}/{x}/{y}?access_token=${encodeURIComponent(token)}`],
      minzoom: 6,
      maxzoom: 14,
    })
    context.addLayer({
      id: 'mapillary',
      type: 'line',
      source: 'mapillary',
      'source-layer': 'sequence',
      layout: { 'line-cap': 'round', 'line-join': 'round', visibility: visibility() },
      paint: { 'line-color': 'rgb(2,176,241)', 'line-width': 2, 'line-opacity': 0.6 },
    })
  })
  watch(
    visibility,
    (now) => map.getLayer('mapillary') && map.setLayoutProperty('mapillary', 'visibility', now),
  )
}
