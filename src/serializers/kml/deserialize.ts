import { buildRoute, type ImportedTrack } from '@/serializers/trackImport/buildRoute'
import { type ImportPoint, parseUtcTimestamp } from '@/serializers/trackImport/importPoint'
import { type FilePoint, mergeWaypoints } from '@/serializers/trackImport/merge'
import { readPosition } from '@/serializers/trackImport/readPosition'
import { normalizeTagName, readXml } from '@/serializers/xml/readXml'
import type { ImportPrefs } from '@/types/importPrefs'
import { positionKey, ramerDouglasPeucker } from '@/utils/route/track/ramerDouglasPeucker'
import { TRACK_THINNING_EPSILON } from '@/utils/route/track/thinning'
import { joinLines } from './joinLines'

/** "lon,lat" or "lon,lat,altitude". More parts come from decimal commas, which leave nothing to go by. */
export function readKmlPosition(piece: string): ImportPoint | undefined {
  const [lon, lat, , surplus] = piece.split(',')
  return surplus ? undefined : readPosition(lat, lon)
}

/** Reads a KML document: its lines, end to end, are the track, its point placemarks the entries. */
export function deserialize(source: string, prefs?: Partial<ImportPrefs>): ImportedTrack {
  const found = readKml(source)
  const waypoints = prefs?.removeWaypoints ? [] : found.waypoints
  let track = found.track
  // Before the waypoints come in, so that none of them is simplified away.
  if (prefs?.simplifyTrack) track = ramerDouglasPeucker(track, TRACK_THINNING_EPSILON, new Set())
  if (!track.length) track = waypoints.map(({ point }) => ({ ...point, show: true }))
  else if (waypoints.length) track = placeOnTrack(track, waypoints)
  return { route: buildRoute(track), skippedPoints: found.skippedPoints, isCut: found.isCut }
}

function placeOnTrack(track: ImportPoint[], waypoints: FilePoint[]): ImportPoint[] {
  /** The last track point at each position. */
  const byPosition = new Map(track.map((point) => [positionKey(point), point]))
  const points = track.map((point) => ({ point, key: '' }))
  return mergeWaypoints(points, waypoints, (key) => {
    const point = byPosition.get(key)
    if (point) point.show = true
    return !!point
  })
}

/** What of a KML document a roadbook is made of. */
interface Found {
  track: ImportPoint[]
  waypoints: FilePoint[]
  skippedPoints: number
  isCut: boolean
}

function readKml(source: string): Found {
  const lines: ImportPoint[][] = []
  /** Phones and globe programs keep a recording as places with times. */
  const recording: ImportPoint[] = []
  const waypoints: FilePoint[] = []
  let skippedPoints = 0
  /** The open placemark; one with several geometries is a drawing, not a waypoint. */
  let placemark: { point?: ImportPoint; time?: string; drawing?: boolean } = {}

  const isWhole = readXml(
    source,
    {
      neverNest: ['placemark'],
      open(name) {
        if (name === 'placemark') placemark = {}
        else if (name === 'multigeometry') placemark.drawing = true
      },
      text(text, path) {
        if (path.endsWith(',linestring,coordinates')) {
          const pieces = text.split(/\s+/).filter((piece) => piece.includes(','))
          const line = pieces.flatMap((piece) => readKmlPosition(piece) ?? [])
          skippedPoints += pieces.length - line.length
          if (line.length) lines.push(line)
        } else if (path.endsWith(',track,coord')) {
          const point = readKmlPosition(text.trim().replace(/\s+/g, ','))
          if (point) recording.push(point)
          else skippedPoints++
        } else if (placemark.drawing) return
        else if (path.endsWith(',placemark,point,coordinates')) {
          const [piece = ''] = text.trim().split(/\s+/)
          placemark.point = readKmlPosition(piece) ?? placemark.point
          if (!placemark.point) skippedPoints++
        } else if (path.endsWith(',placemark,timestamp,when')) placemark.time = text.trim() || placemark.time
      },
      close(name) {
        if (name !== 'placemark' || placemark.drawing || !placemark.point) return
        const { point, time } = placemark
        const timestamp = parseUtcTimestamp(time)
        if (!Number.isNaN(timestamp)) point.timestamp = timestamp
        waypoints.push({ point, key: positionKey(point), time })
      },
    },
    normalizeTagName,
  )
  const track = lines.length ? joinLines(lines) : recording
  return { track, waypoints, skippedPoints, isCut: !isWhole }
}
