/*
 * Turns KML text into markers and tracks for drawing, without building a route. While `readXml`
 * walks the document, the callbacks fill shared lists and keep the label and position of the
 * current placemark, which becomes a marker when it closes.
 */
import type { OverlayContent, OverlayMarker, OverlayPosition } from '@/types/map'
import type { ImportPoint } from '@/serializers/trackImport/importPoint'
import { readXml } from '@/serializers/xml/readXml'
import { readCoordinates, readRecorded } from './deserialize'

/**
 * Lines, outlines and the first point placemarks of a KML document, for the map: some hold thousands.
 * A limit of 0 takes them all.
 */
export function overlay(source: string, markerLimit = 600): OverlayContent {
  const markers: OverlayMarker[] = []
  const lines: OverlayPosition[][] = []
  const outlines: OverlayPosition[][] = []
  let label = ''
  let position: OverlayPosition | undefined
  const positions = (points: (ImportPoint | undefined)[]) =>
    points.flatMap((point): OverlayPosition[] => (point ? [[point.lon, point.lat]] : []))
  const isWhole = readXml(source, {
    neverNest: ['placemark'],
    open(name) {
      // A recording arrives one coordinate at a time, so its list must exist before the first text
      // is pushed to the last entry of `lines`.
      if (name === 'track') lines.push([])
      if (name !== 'placemark') return
      // Without this reset, an unnamed placemark would inherit the label of the one before.
      label = ''
      position = undefined
    },
    text(text, path) {
      // Of several points in a placemark, the first readable one is kept.
      if (path.endsWith(',placemark,name')) label = text.trim()
      else if (path.endsWith(',linestring,coordinates')) lines.push(positions(readCoordinates(text)))
      else if (path.endsWith(',track,coord')) lines.at(-1)!.push(...positions([readRecorded(text)]))
      else if (path.endsWith(',linearring,coordinates')) outlines.push(positions(readCoordinates(text)))
      else if (path.endsWith(',point,coordinates')) position ??= positions(readCoordinates(text))[0]
    },
    close(name) {
      // A limit of 0 becomes Infinity here; a placemark without a readable point uses up none of
      // the limit.
      if (name === 'placemark' && position && markers.length < (markerLimit || Infinity))
        markers.push(label ? { position, label } : { position })
    },
  })
  const segments = [...lines, ...outlines].filter((line) => line.length > 0)
  const tracks = segments.map((line) => ({ name: '', segments: [line] }))
  return { markers, tracks, isCut: !isWhole }
}
