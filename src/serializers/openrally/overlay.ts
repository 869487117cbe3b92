/*
 * Collects markers and lines in one pass over the XML. The callbacks share the latest track,
 * segment and marker: opening tags set them, and points and names that follow go to them. Tracks
 * without points are sorted out only at the end.
 */
import type { OverlayContent, OverlayMarker, OverlayPosition } from '@/types/map'
import { readPosition } from '@/serializers/trackImport/readPosition'
import { readXml } from '@/serializers/xml/readXml'

/** All tracks, routes and waypoints of a GPX file, for the map. */
export function overlayWithTracks(source: string): OverlayContent {
  const markers: OverlayMarker[] = []
  const tracks: OverlayContent['tracks'] = []
  let segment: OverlayPosition[] = []
  let marker: OverlayMarker | undefined
  const isWhole = readXml(source, {
    neverNest: ['trkpt', 'rtept', 'wpt'],
    open(name, { lat, lon }, path) {
      // `path` is that of the parent here, whereas in `text` it includes the element itself.
      if (path === ',gpx' && (name === 'trk' || name === 'rte')) tracks.push({ name: '', segments: [] })
      // At once: the file may break off in it.
      if (name === 'trkseg' || name === 'rte') tracks.at(-1)?.segments.push((segment = []))
      const point = readPosition(lat, lon)
      const position: OverlayPosition | undefined = point && [point.lon, point.lat]
      if (name === 'wpt') {
        // An unreadable position clears the marker, so that the name which follows does not land
        // on the previous one.
        marker = position && { position }
        if (marker) markers.push(marker)
      } else if (position && /^(trk|rte)pt$/.test(name)) segment.push(position)
    },
    text(text, path) {
      if (path === ',gpx,trk,name') tracks.at(-1)!.name = text.trim()
      else if (path === ',gpx,wpt,name' && marker) marker.label = text.trim()
    },
  })
  const drawn = tracks.map(({ name, segments }) => ({
    name,
    segments: segments.filter(({ length }) => length),
  }))
  return { markers, tracks: drawn.filter(({ segments }) => segments.length), isCut: !isWhole }
}
