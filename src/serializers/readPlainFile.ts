import { phrase } from '@/configs/i18n'
import { catalogue } from '@/model/icons/catalogue'
import type { Route } from '@/model/types'
import { deserialize as readNative } from '@/serializers/json/deserialize'
import { deserialize as readKml } from '@/serializers/kml/deserialize'
import { deserialize as readGpx } from '@/serializers/openrally/deserialize'
import { FIRST_IMPORT_OPTIONS, type ImportPrefs } from '@/types/importPrefs'
import { decodeText } from '@/utils/files/decodeText'

export interface ReadFile {
  route: Route
  /** Broken points or parts that were left out. */
  skipped: number
  /** Track points of further parts of a GPX file's track, which no roadbook takes. */
  unreadPoints?: number
  /** Names of further tracks of a GPX file. */
  unreadTracks?: string[]
  /** A track's waypoints have names or notes, which no roadbook takes. */
  hasUnreadTexts?: boolean
  /** The file breaks off: the route holds what stands before that. */
  isCut?: boolean
  /** Waypoints of a native file that had no identity of their own and have got one. */
  renewedIds?: number
  /** Icons of a native file that this version doesn't know. */
  unknownIcons?: number
}

export function textOf(bytes: Uint8Array): string {
  const text = decodeText(bytes)
  // Power cuts also leave files full of zeros.
  if (!/[^\0\s]/.test(text)) throw new Error(phrase('The file is empty.'))
  return text
}

/** Reads the text of a track, or else of a native roadbook; throws the reason why not. */
export function readPlainFile(
  text: string,
  ending: string,
  prefs: Partial<ImportPrefs> = FIRST_IMPORT_OPTIONS,
): ReadFile {
  if (ending !== '.gpx' && ending !== '.kml') return readNative(text, catalogue)
  const { skippedPoints, ...read } = ending === '.gpx' ? readGpx(text, prefs) : readKml(text, prefs)
  return withTrack({ ...read, skipped: skippedPoints })
}

export function withTrack<Read extends ReadFile>(read: Read): Read {
  if (!read.route.waypoints.length) throw new Error(phrase('The file holds no track that can be read.'))
  return read
}
