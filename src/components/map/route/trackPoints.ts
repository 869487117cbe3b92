import type { Feature } from 'geojson'
import type { TrackChunk } from '@/utils/map/trackChunks'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { TRACK_POINT_ZOOM } from '../pointer'
import { drawChunked } from './chunkedTrack'

/** The hidden points of the track. Tens of thousands, of which nothing is drawn before they can be told apart. */
export function trackPoints(context: MapContext): void {
  const { roadbook } = context.store.state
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
      minzoom: TRACK_POINT_ZOOM,
      layout: {
        'icon-image': 'trackpoint_circle',
        'icon-allow-overlap': true,
        'icon-ignore-placement': true,
        // Smaller, the more of them stand side by side.
        'icon-size': ['interpolate', ['linear'], ['zoom'], 0, 0.2, 11, 0.5, 15, 1],
      },
      paint: { 'icon-opacity': ['interpolate', ['linear'], ['zoom'], TRACK_POINT_ZOOM, 0, 13.5, 1] },
    }),
  )
}
