import { LONGEST_WORDS } from '@/serializers/json/forms'
import { buildRoute, type ImportedTrack } from '@/serializers/trackImport/buildRoute'
import { withoutStandstill } from '@/serializers/trackImport/standstill'
import { type FilePoint, parseUtcTimestamp } from '@/serializers/trackImport/importPoint'
import { mergeWaypoints } from '@/serializers/trackImport/merge'
import { readPosition } from '@/serializers/trackImport/readPosition'
import { readXml } from '@/serializers/xml/readXml'
import type { ImportPrefs } from '@/types/importPrefs'
import { withPassesByDistance } from './passesByDistance'

/** Some devices write the recording in pieces first and then the whole of it under this name. */
const WHOLE_TRACK = 'Complete Track'

const METADATA_EXTENSIONS = ',gpx,metadata,extensions'

/** What of a GPX file a roadbook is made of. */
interface Found {
  name?: string
  units?: string
  track: FilePoint[]
  waypoints: FilePoint[]
  /** How far each waypoint is by the roadbook. */
  distances: Map<FilePoint, number>
  /** Keys of the points that are entries of the roadbook. */
  shown: Set<string>
  skippedPoints: number
  unreadPoints: number
  unreadTracks: string[]
  hasUnreadTexts: boolean
  isCut: boolean
}

/**
 * Reads a GPX file: the first track segment or route becomes the track, its waypoints the entries.
 * Positions are told apart by their texts in the file.
 */
export function deserialize(source: string, prefs?: Partial<ImportPrefs>): ImportedTrack {
  const found = readGpx(source, prefs)
  const { shown } = found
  const waypoints = withPassesByDistance(found.track, found.waypoints, found.distances, found.units)
  const track = withoutStandstill(found.track, waypoints)
  for (const { point, key } of track) if (shown.has(key)) point.show = true

  const points = track.length
    ? mergeWaypoints(track, waypoints, prefs?.simplifyTrack)
    : waypoints.map(({ point }) => ({ ...point, show: true }))

  const route = buildRoute(points)
  if (found.name !== undefined) route.name = found.name
  if (found.units === 'metric' || found.units === 'statute') route.settings.units = found.units
  const { skippedPoints, unreadPoints, unreadTracks, hasUnreadTexts, isCut } = found
  return { route, skippedPoints, unreadPoints, unreadTracks, hasUnreadTexts, isCut }
}

function readGpx(source: string, { removeWaypoints, removeTimeStamps }: Partial<ImportPrefs> = {}): Found {
  const found: Found = {
    track: [],
    waypoints: [],
    distances: new Map(),
    shown: new Set(),
    skippedPoints: 0,
    unreadPoints: 0,
    unreadTracks: [],
    hasUnreadTexts: false,
    isCut: false,
  }
  let takingPoints = true
  /** Names of the open track or route and of the one that is read. */
  let [openName, readName] = ['', '']
  /** How many points were left out, by the name of their track or route. */
  const unread = new Map<string, number>()
  /** The only point of a segment: what a recorder leaves that was switched on too early. */
  let lone: FilePoint[] = []
  /** The point or waypoint that is open, if it was taken. */
  let current: FilePoint | undefined

  const take = ({ lat, lon }: Record<string, string>, list: FilePoint[]) => {
    const point = readPosition(lat, lon)
    current = point && { point, key: `${lat},${lon}` }
    if (current) list.push(current)
    else found.skippedPoints++
  }

  /**
   * Some recorders begin with a segment or a route that holds nothing. A part ends where the next one begins, as a
   * script may have left it open.
   */
  const endPart = () => {
    if (found.track.length > 1) takingPoints = false
    else if (found.track.length && takingPoints) {
      lone = lone.length ? lone : found.track
      found.track = []
    }
  }

  found.isCut = !readXml(source, {
    neverNest: ['trkpt', 'rtept', 'wpt'],
    open(name, attributes) {
      if (name === 'trkseg' || name === 'trk' || name === 'rte') endPart()
      if (name === 'trkpt' || name === 'rtept') {
        if (takingPoints) {
          take(attributes, found.track)
          readName = openName
        } else {
          current = undefined
          // Many a device writes its track as a route too.
          if (name === 'trkpt' || openName !== readName) unread.set(openName, (unread.get(openName) ?? 0) + 1)
        }
      } else if (name === 'trk' || name === 'rte') openName = ''
      else if (name === 'wpt') {
        if (removeWaypoints) current = undefined
        else take(attributes, found.waypoints)
      }
    },
    text(text, path) {
      switch (path) {
        case ',gpx,metadata,name':
        case ',gpx,rte,name':
          if (path === ',gpx,rte,name') openName = text.trim()
          found.name = text.trim().slice(0, LONGEST_WORDS)
          if (text.length > LONGEST_WORDS) found.skippedPoints++
          break
        case ',gpx,trk,name':
          openName = text.trim()
          if (text !== WHOLE_TRACK) break
          found.track = []
          unread.clear()
          takingPoints = true
          break
        case ',gpx,rte,rtept,name':
          if (!current || removeWaypoints || !text.trim()) break
          found.shown.add(current.key)
          found.hasUnreadTexts = true
          break
        case ',gpx,wpt,name':
        case ',gpx,wpt,cmt':
        case ',gpx,wpt,desc':
          found.hasUnreadTexts ||= current !== undefined && text.trim() !== ''
          break
        case ',gpx,wpt,extensions,distance':
          if (current) found.distances.set(current, Number(text))
          break
        case ',gpx,wpt,time':
        case ',gpx,trk,trkseg,trkpt,time':
        case ',gpx,rte,rtept,time': {
          if (!current || removeTimeStamps) break
          current.time = text
          const timestamp = parseUtcTimestamp(text)
          if (!Number.isNaN(timestamp)) current.point.timestamp = timestamp
          break
        }
        default:
          if (path.startsWith(METADATA_EXTENSIONS) && path.includes('units')) found.units = text.trim()
      }
    },
  })
  endPart()
  if (!found.track.length) found.track = lone
  for (const [name, count] of unread)
    if (name && name !== readName) found.unreadTracks.push(name)
    else found.unreadPoints += count
  return found
}
