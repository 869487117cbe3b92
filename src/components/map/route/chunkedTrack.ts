import type { Feature } from 'geojson'
import type { GeoJSONSource } from 'maplibre-gl'
import { onScopeDispose } from 'vue'
import { TrackChunks, type TrackChunk } from '@/utils/map/trackChunks'
import type { DrawnChange } from '@/utils/map/trackPlaces'
import type { MapContext } from '../context'

type Shape = (chunk: TrackChunk) => Feature | undefined

/** Pieces that are handed over without a gap in what moves on the page. */
const BATCH = 12

/**
 * Shows the track in pieces, of which an edit sends only those that it touches. A long track comes bit
 * by bit, what is in view first. `visible` masks the part of a point's look that the shape depends on.
 * `isConcerned` tells which edits change any shape. The result draws everything anew.
 */
export function drawChunked(
  context: MapContext,
  sourceId: string,
  visible: number,
  shape: Shape,
  isConcerned: (change: DrawnChange) => boolean = () => true,
): () => void {
  const { map, track } = context
  const chunks = new TrackChunks(visible)
  const sent = new Set<number>()
  let waiting: TrackChunk[] = []
  let timer: number | undefined

  function nextFeatures(): Feature[] {
    const features: Feature[] = []
    while (waiting.length && features.length < BATCH) {
      const chunk = waiting.shift()!
      const feature = shape(chunk)
      if (!feature) continue
      features.push({ ...feature, id: chunk.id })
      sent.add(chunk.id)
    }
    clearTimeout(timer)
    timer = waiting.length ? window.setTimeout(() => send([])) : undefined
    return features
  }

  function send(remove: number[]): void {
    const source = map.getSource<GeoJSONSource>(sourceId)
    if (!source) return
    const add = nextFeatures()
    if (remove.length || add.length) void source.updateData({ remove, add })
  }

  function queueAll(): void {
    const view = map.getBounds()
    const corners = [view.getSouthWest(), view.getNorthEast()] as const
    const isInView = ({ from, to }: TrackChunk) => track.touches(from, to, ...corners)
    sent.clear()
    waiting = [...chunks.all.filter(isInView), ...chunks.all.filter((chunk) => !isInView(chunk))]
  }

  if (track.length) chunks.follow({ from: 0, to: track.length, shift: track.length }, track.looks)
  context.onStyle(() => {
    queueAll()
    const data = { type: 'FeatureCollection' as const, features: nextFeatures() }
    context.addSource(sourceId, { type: 'geojson', data, tolerance: 0.375, buffer: 64 })
  })
  context.onTrackChange((change) => {
    if (!isConcerned(change)) return
    const { removed, added } = chunks.follow(change, track.looks)
    const gone = new Set(removed)
    if (waiting.length) waiting = waiting.filter((chunk) => !gone.has(chunk))
    waiting.unshift(...added)
    send(removed.map(({ id }) => id).filter((id) => sent.delete(id)))
  })
  onScopeDispose(() => clearTimeout(timer))

  return function redraw() {
    const remove = [...sent]
    queueAll()
    send(remove)
  }
}
