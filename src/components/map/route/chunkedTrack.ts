import type { Feature } from 'geojson'
import type { GeoJSONSource } from 'maplibre-gl'
import { TrackChunks, type TrackChunk } from '@/utils/map/trackChunks'
import type { MapContext } from '../context'

type Shape = (chunk: TrackChunk) => Feature | undefined

/**
 * Shows the track in pieces, of which an edit sends only those that it touches. `visible` masks the
 * part of a point's look that the shape depends on. The result draws everything anew.
 */
export function drawChunked(
  context: MapContext,
  sourceId: string,
  visible: number,
  shape: Shape,
): () => void {
  const { map, track } = context
  const chunks = new TrackChunks(visible)

  const features = (of: readonly TrackChunk[]) =>
    of.flatMap((chunk) => {
      const feature = shape(chunk)
      return feature ? [{ ...feature, id: chunk.id }] : []
    })
  const redraw = () => {
    const data = { type: 'FeatureCollection' as const, features: features(chunks.all) }
    void map.getSource<GeoJSONSource>(sourceId)?.setData(data)
  }

  if (track.length) chunks.follow({ from: 0, to: track.length, shift: track.length }, track.looks)
  context.onStyle(() => {
    const data = { type: 'FeatureCollection' as const, features: features(chunks.all) }
    context.addSource(sourceId, { type: 'geojson', data, tolerance: 0.375, buffer: 64 })
  })
  context.onTrackChange((change) => {
    const { removed, added } = chunks.follow(change, track.looks)
    if (removed.length + added.length > chunks.all.length / 2) return redraw()
    const diff = { remove: removed.map(({ id }) => id), add: features(added) }
    void map.getSource<GeoJSONSource>(sourceId)?.updateData(diff)
  })
  return redraw
}
