/*
 * Turns GPX, KML or a finished roadbook into markers and lines for the map. The two file readers
 * work on a stream of open, text and close events and keep what they have read so far in local
 * variables, which are stored or cleared as elements open and close. A roadbook needs no parsing:
 * its waypoints are both the track and, where shown, the markers.
 */
import type { Route } from '@/model/types'
import type { OverlayMarker, OverlayPosition } from '@/types/map'
import { readKmlPosition } from './kml/deserialize'
import { readPosition } from './trackImport/readPosition'
import { normalizeTagName, readXml } from './xml/readXml'

/** What a file shows on the map beside the roadbook. */
export interface OverlayContent {
  markers: OverlayMarker[]
  tracks: { name: string; segments: OverlayPosition[][] }[]
}

const onMap = ({ lon, lat }: { lon: number; lat: number }): OverlayPosition => [lon, lat]

/** All tracks, routes and waypoints of a GPX file. */
export function readGpxOverlay(source: string): OverlayContent {
  const markers: OverlayMarker[] = []
  const tracks: OverlayContent['tracks'] = []
  let segment: OverlayPosition[] = []
  let marker: OverlayMarker | undefined
  readXml(
    source,
    {
      open(name, { lat, lon }, path) {
        // The path names the parents of the opening element, so only direct children of the root
        // count. The entry is added at once, so that the name and points that follow find it at
        // the end of the list.
        if (path === ',gpx' && (name === 'trk' || name === 'rte')) tracks.push({ name: '', segments: [] })
        const point = readPosition(lat, lon)
        const position = point && onMap(point)
        if (name === 'wpt') {
          // A waypoint without a readable position clears the marker; otherwise its name would go
          // to the one before.
          marker = position && { position }
          if (marker) markers.push(marker)
        } else if (position && /^(trk|rte)pt$/.test(name)) segment.push(position)
      },
      text(text, path) {
        if (path === ',gpx,trk,name') tracks.at(-1)!.name = text.trim()
        else if (path === ',gpx,wpt,name' && marker) marker.label = text.trim()
      },
      close(name) {
        // A route has no segments, so its own end closes its line. Each track segment closes
        // separately, which keeps the gaps: points 1 and 2, then 3, stay two lines.
        if (name !== 'trkseg' && name !== 'rte') return
        if (segment.length) tracks.at(-1)?.segments.push(segment)
        segment = []
      },
    },
    normalizeTagName,
  )
  return { markers, tracks: tracks.filter(({ segments }) => segments.length > 0) }
}

/** Lines, outlines and the first point placemarks of a KML document: some hold thousands. */
export function readKmlOverlay(source: string, markerLimit = 600): OverlayContent {
  const markers: OverlayMarker[] = []
  const lines: OverlayPosition[][] = []
  const outlines: OverlayPosition[][] = []
  let label = ''
  let position: OverlayPosition | undefined
  const positions = (text: string) =>
    text
      .split(/\s+/)
      .flatMap((piece) => readKmlPosition(piece) ?? [])
      .map(onMap)
  readXml(
    source,
    {
      open(name) {
        if (name !== 'placemark') return
        // Nothing may carry over from the placemark before, or one without a point would repeat
        // its marker.
        label = ''
        position = undefined
      },
      text(text, path) {
        // Only a name directly inside a placemark counts, not that of a folder. Of several points
        // in one placemark the first is kept.
        if (path.endsWith(',placemark,name')) label = text.trim()
        else if (path.endsWith(',linestring,coordinates')) lines.push(positions(text))
        else if (path.endsWith(',linearring,coordinates')) outlines.push(positions(text))
        else if (path.endsWith(',point,coordinates')) position ??= positions(text)[0]
      },
      close(name) {
        // Waits for the end of the placemark, as the name may stand behind the point. The limit
        // applies to markers only, not to lines.
        if (name === 'placemark' && position && markers.length < markerLimit)
          markers.push(label ? { position, label } : { position })
      },
    },
    normalizeTagName,
  )
  const segments = [...lines, ...outlines].filter((line) => line.length > 0)
  return { markers, tracks: segments.map((line) => ({ name: '', segments: [line] })) }
}

/** A roadbook's track, with its entries numbered. */
export function roadbookOverlay({ waypoints }: Pick<Route, 'waypoints'>): OverlayContent {
  // Numbers are given after filtering, so hidden waypoints use none up, though they still belong
  // to the track.
  const markers = waypoints
    .filter(({ show }) => show)
    .map((waypoint, index) => ({ position: onMap(waypoint), label: index + 1 }))
  const track = waypoints.map(onMap)
  return { markers, tracks: track.length ? [{ name: '', segments: [track] }] : [] }
}
