import type { Feature } from 'geojson'
import type { GeoJSONSource } from 'maplibre-gl'
import { watch } from 'vue'
import { sameData } from '@/utils/data/sameData'
import type { MapContext } from '../context'

/**
 * A source of a few hundred features that are worked out anew whenever something they read changes.
 * Only those that differ are sent.
 */
export function followSmallSource(context: MapContext, id: string, features: () => Feature[]): void {
  let sent: Feature[] = []
  context.onStyle(() =>
    context.addSource(id, { type: 'geojson', data: { type: 'FeatureCollection', features: sent } }),
  )
  watch(
    () => features().map((feature, index) => ({ ...feature, id: index })),
    (now) => {
      const add = now.filter((feature, index) => !sameData(feature, sent[index]))
      const remove = sent.slice(now.length).map((feature) => feature.id!)
      sent = now
      if (add.length || remove.length)
        void context.map.getSource<GeoJSONSource>(id)?.updateData({ remove, add })
    },
    { immediate: true },
  )
}
