/*
 * Draws the track from three chunked sources: two coloured bands and, over them, a line patterned
 * with arrows. Edits reach the sources through `drawChunked`; the colour switch is no edit, so a
 * watcher redraws all three.
 */
import type { Feature } from 'geojson'
import { watch } from 'vue'
import { lineThrough } from '@/utils/map/place'
import type { TrackChunk } from '@/utils/map/trackChunks'
import { Look } from '@/utils/map/trackPlaces'
import type { MapContext } from '../context'
import { drawChunked } from './chunkedTrack'

/** The track in the colours of its types, over the bands of speed zones and neutralisations. */
export function trackLine(context: MapContext): void {
  const { view, roadbook } = context.store.state

  // The end counts too: a piece from 4 to 6 runs through points 4, 5 and 6. With fewer than two
  // coordinates there is no line, and `drawChunked` passes over the undefined.
  const line = ({ from, to }: TrackChunk, properties: object = {}): Feature | undefined => {
    const coordinates = lineThrough(roadbook.roadbook.waypoints.slice(from, to + 1))
    if (coordinates.length < 2) return undefined
    return { type: 'Feature', properties, geometry: { type: 'LineString', coordinates } }
  }
  const band = (chunk: TrackChunk) => (chunk.look && view.showOnMapTrackColor ? line(chunk) : undefined)
  const isBlue = ({ look }: TrackChunk) => look !== 0 && view.showOnMapTrackColor

  const redraws = [
    drawChunked(context, 'routeSourceOrange', Look.orange, band),
    drawChunked(context, 'routeSourceYellow', Look.yellow, band),
    drawChunked(context, 'routeSource', Look.blue, (chunk) =>
      line(chunk, { color: isBlue(chunk) ? 'arrow_line_blue' : 'arrow_line_red' }),
    ),
  ]
  // The shapes read this switch, but the chunks don't depend on it. Without a redraw, pieces
  // already sent would keep their old look.
  watch(
    () => view.showOnMapTrackColor,
    () => redraws.forEach((redraw) => redraw()),
  )

  const layout = { 'line-join': 'round', 'line-cap': 'round' } as const
  // Later layers lie on top. Where both bands run, 18 pixels under 12 leave 3 of orange on either
  // side.
  context.onStyle(() => {
    context.addLayer({
      id: 'routeOrange',
      type: 'line',
      source: 'routeSourceOrange',
      layout,
      paint: { 'line-color': '#f99520', 'line-width': 18 },
    })
    context.addLayer({
      id: 'routeYellow',
      type: 'line',
      source: 'routeSourceYellow',
      layout,
      paint: { 'line-color': '#fdef48', 'line-width': 12 },
    })
    context.addLayer({
      id: 'route',
      type: 'line',
      source: 'routeSource',
      // A round join would carry the pattern on beyond a sharp corner.
      layout: { 'line-join': 'miter' },
      paint: { 'line-pattern': ['get', 'color'], 'line-width': 25 },
    })
  })
}
