import type { Feature } from 'geojson'
import type { TrackChunk } from '@/utils/map/trackChunks'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { TRACK_POINT_ZOOM } from '../pointer'
import { drawChunked } from './chunkedTrack'

/** From first being seen to standing out clearly, around the zoom at which they can be taken. */
export const TRACK_POINT_FADE = [TRACK_POINT_ZOOM - 0.5, TRACK_POINT_ZOOM + 0.5] as const

/** The hidden points of the track. Tens of thousands, of which nothing is drawn before they can be told apart. */
export function trackPoints(context: MapContext): void {
  const { roadbook } = context.store.state
  const [faint, clear] = TRACK_POINT_FADE
  const shape = ({ from, to }: TrackChunk): Feature | undefined => {
    const hidden = roadbook.roadbook.waypoints.slice(from, to).filter(({ show }) => !show)
    if (!hidden.length) return undefined
    return {
      type: 'Feature',
      properties: {},
      geometry: { type: 'MultiPoint', coordinates: hidden.map(placeOf) },
    }
  }
  drawChunked(context, 'routeTrackpointSource', 0, shape, ({ hasHidden }) => hasHidden)
  context.onStyle(() =>
    context.addLayer({
      id: 'routeTrackpoint',
      type: 'symbol',
      source: 'routeTrackpointSource',
      minzoom: faint,
      layout: {
        'icon-image': 'trackpoint_circle',
        'icon-allow-overlap': true,
        'icon-ignore-placement': true,
        // Smaller, the more of them stand side by side.
        'icon-size': ['interpolate', ['linear'], ['zoom'], 0, 0.2, 11, 0.5, 15, 1],
      },
      paint: { 'icon-opacity': ['interpolate', ['linear'], ['zoom'], faint, 0, clear, 1] },
    }),
  )
}
