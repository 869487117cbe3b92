import type { Feature } from 'geojson'
import type { GeoJSONSource } from 'maplibre-gl'
import { watch } from 'vue'
import { sameData } from '@/utils/data/sameData'
import type { MapContext } from '../context'

/**
 * A source of a few hundred features that are worked out anew whenever something they read changes.
 * They are sent only when they differ.
 */
export function followSmallSource(context: MapContext, id: string, features: () => Feature[]): void {
  let sent: Feature[] = []
  context.onStyle(() =>
    context.addSource(id, { type: 'geojson', data: { type: 'FeatureCollection', features: sent } }),
  )
  watch(
    features,
    (now) => {
      if (sameData(now, sent)) return
      sent = now
      void context.map.getSource<GeoJSONSource>(id)?.setData({ type: 'FeatureCollection', features: now })
    },
    { immediate: true },
  )
}
