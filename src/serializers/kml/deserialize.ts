import { FOLDERS_BESIDE_ROUTE, TRACK_FOLDER } from '@/serializers/kmz/elements'
import { buildRoute, type ImportedTrack } from '@/serializers/trackImport/buildRoute'
import { withoutStandstill } from '@/serializers/trackImport/standstill'
import { type FilePoint, type ImportPoint, parseUtcTimestamp } from '@/serializers/trackImport/importPoint'
import { mergeWaypoints } from '@/serializers/trackImport/merge'
import { readPosition } from '@/serializers/trackImport/readPosition'
import { readXml } from '@/serializers/xml/readXml'
import type { ImportPrefs } from '@/types/importPrefs'
import { positionKey } from '@/utils/route/track/ramerDouglasPeucker'
import { joinLines } from './joinLines'
import { withoutListedTracks, type Place } from './listedTracks'
import { PASS_PATH } from './passElement'

/** "lon,lat" or "lon,lat,altitude". More parts come from decimal commas, which leave nothing to go by. */
function readTuple(tuple: string): ImportPoint | undefined {
  const [lon, lat, , surplus] = tuple.split(',')
  return surplus ? undefined : readPosition(lat, lon)
}

/** The positions in the text of a "coordinates" element, with undefined for each that cannot be read. */
export function readCoordinates(text: string): (ImportPoint | undefined)[] {
  // Who writes them by hand puts a blank behind the comma.
  const tuples = text.replace(/(?<!\S)([^\s,]+,)\s+(?=[^\s,]+,?(?:\s|$))/g, '$1').split(/\s+/)
  return tuples.filter((tuple) => tuple.includes(',')).map(readTuple)
}

/** A recorded position, "lon lat altitude". */
export function readRecorded(text: string): ImportPoint | undefined {
  const [lon, lat] = text.trim().split(/\s+/)
  return readPosition(lat, lon)
}

/** Reads a KML document: its lines, end to end, are the track, its point placemarks the entries. */
export function deserialize(source: string, prefs?: Partial<ImportPrefs>): ImportedTrack {
  const found = readKml(source)
  const waypoints = prefs?.removeWaypoints ? [] : found.waypoints
  const track = withoutStandstill(found.track, waypoints)
  const points = track.length
    ? mergeWaypoints(track, waypoints, prefs?.simplifyTrack)
    : waypoints.map(({ point }) => ({ ...point, show: true }))
  const { skippedPoints, isCut } = found
  const hasUnreadTexts = waypoints.length > 0 && found.hasUnreadTexts
  return { route: buildRoute(points), skippedPoints, hasUnreadTexts, isCut }
}

const besideRoute = new Set(Object.values(FOLDERS_BESIDE_ROUTE))

/** What of a KML document a roadbook is made of. */
interface Found {
  track: FilePoint[]
  waypoints: FilePoint[]
  skippedPoints: number
  hasUnreadTexts: boolean
  isCut: boolean
}

function readKml(source: string): Found {
  const lines: { points: ImportPoint[]; folder: number }[] = []
  /** Of a map of ours, the folder of the track. */
  let trackFolder: number | undefined
  /** The open folders, by their numbers, the inner one last. */
  const folders = [0]
  let folderCount = 0
  const places: Place[] = []
  let skippedPoints = 0
  /** The open placemark; one with several geometries is a drawing, not a waypoint. */
  let placemark: {
    point?: ImportPoint
    name?: string
    /** Its name and description. */
    texts?: string
    time?: string
    pass?: number
    drawing?: boolean
  } = {}
  /** What the next coordinates belong to, whatever a script has left open before them. */
  let geometry = ''
  /** Path of the open folder that holds nothing of the route. */
  let aside = ''
  /** The folder in which each waypoint was found first, by its place and texts. */
  const known = new Map<string, number>()

  const take = (position: ImportPoint | undefined, line: ImportPoint[]) => {
    if (position) line.push(position)
    else skippedPoints++
  }

  const isWhole = readXml(source, {
    neverNest: ['placemark'],
    open(name) {
      if (name === 'folder') folders.push(++folderCount)
      else if (name === 'placemark') placemark = {}
      else if (name === 'multigeometry') placemark.drawing = true
      // Phones and globe programs keep a recording as places with times.
      else if (name === 'linestring' || name === 'track') lines.push({ points: [], folder: folders.at(-1)! })
      if (/^(point|linestring|linearring)$/.test(name)) geometry = name
    },
    text(text, path) {
      if (path.endsWith(',folder,name') && besideRoute.has(text.trim())) aside ||= path.replace(/,name$/, '')
      if (aside) return
      if (path.endsWith(',folder,name') && text === TRACK_FOLDER) trackFolder = folders.at(-1)
      const isPlace = path.endsWith(',coordinates')
      if (isPlace && geometry === 'linestring')
        for (const position of readCoordinates(text)) take(position, lines.at(-1)!.points)
      else if (path.endsWith(',track,coord')) take(readRecorded(text), lines.at(-1)!.points)
      else if (placemark.drawing) return
      else if (/,placemark,(name|description)$/.test(path)) {
        placemark.texts = `${placemark.texts ?? ''} ${text.trim()}`
        if (path.endsWith('name')) placemark.name = text.trim()
      } else if (isPlace && geometry === 'point') {
        placemark.point = readCoordinates(text)[0] ?? placemark.point
        if (!placemark.point) skippedPoints++
      } else if (path.endsWith(',placemark,timestamp,when')) placemark.time = text.trim() || placemark.time
      else if (path.endsWith(PASS_PATH)) placemark.pass = Number(text)
    },
    close(name, path) {
      if (path === aside) aside = ''
      if (name === 'folder') folders.pop()
      if (name !== 'placemark' || placemark.drawing || !placemark.point) return
      const { point, name: title = '', time, pass } = placemark
      const key = positionKey(point)
      // Our own maps list a waypoint in every folder to which it belongs.
      const identity = placemark.texts?.trim() && `${key} ${pass} ${placemark.texts}`
      const folder = folders.at(-1)!
      if (identity && (known.get(identity) ?? folder) !== folder) return
      if (identity) known.set(identity, folder)
      const timestamp = parseUtcTimestamp(time)
      if (!Number.isNaN(timestamp)) point.timestamp = timestamp
      const hasTexts = Boolean(placemark.texts?.trim())
      places.push({ point, key, time, folder, pass, name: title, hasTexts })
    },
  })
  const waypoints = withoutListedTracks(places, lines)
  const hasUnreadTexts = waypoints.some(({ hasTexts }) => hasTexts)
  const joined = joinLines(
    lines.filter(({ points }) => points.length > 0),
    trackFolder,
  )
  const track = joined.map((point) => ({ point, key: positionKey(point) }))
  return { track, waypoints, skippedPoints, hasUnreadTexts, isCut: !isWhole }
}
