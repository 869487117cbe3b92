import { platform } from '@/api/platformAPI'
import { isFiaDataset } from '@/fiaDataset/isFiaDataset'
import { getEmptyRoute } from '@/model/emptyRoute'
import { catalogue } from '@/model/icons/catalogue'
import type { Route } from '@/model/types'
import { deserialize as readNative } from '@/serializers/json/deserialize'
import { deserialize as readKml } from '@/serializers/kml/deserialize'
import { deserialize as readGpx } from '@/serializers/openrally/deserialize'
import type { ImportedTrack } from '@/serializers/trackImport/buildRoute'
import type { ImportWarning } from '@/stores/view/types'
import type { ImportPrefs } from '@/types/importPrefs'
import { parseBrokenJson, type Leading } from '@/utils/files/brokenJson'
import { decodeText } from '@/utils/files/decodeText'
import { ofFiaDataset, ofRiverNotes, ofRiverNotesWorkspace, ofTulipApp } from './foreignRoadbooks'

export interface ReadRoadbook {
  route: Route
  /** Broken points or parts that were left out. */
  skipped: number
  /** Track points of further parts of a GPX file, which no roadbook takes. */
  unreadPoints?: number
  /** The file breaks off: the route holds what stands before that. */
  isCut?: boolean
  /** The text of a GPX file. */
  source?: string
  /** What the author must know of a roadbook that another program made. */
  importWarning?: ImportWarning
}

export const endingOf = (path: string) => platform.fileSystem.extname(path).toLowerCase()

export async function readText(path: string): Promise<string> {
  const text = decodeText(await platform.fileSystem.readFileBuffer(path))
  // Power cuts also leave files full of zeros.
  if (!/[^\0\s]/.test(text)) throw new Error('The file is empty.')
  return text
}

/** Reads a file as the roadbook that it holds or becomes; rejects with the reason why not. */
export async function readRoadbook(path: string, prefs?: ImportPrefs): Promise<ReadRoadbook> {
  switch (endingOf(path)) {
    case '.gpx': {
      const source = await readText(path)
      return { ...asRoadbook(readGpx(source, prefs)), source }
    }
    case '.kml':
    case '.kmz': {
      const text = await (endingOf(path) === '.kmz' ? platform.zip.extractKml(path) : readText(path))
      return asRoadbook(readKml(text, prefs))
    }
    case '.tlp':
      return withTrack(ofTulipApp(await readText(path)))
    case '.tvrx':
      return withTrack(ofRiverNotes(await readText(path)))
    case '.tprj':
      return withTrack(await ofRiverNotesWorkspace(await readText(path), path, readText))
    default:
      return readRoadbookFile(await readText(path))
  }
}

function asRoadbook({ skippedPoints, ...read }: ImportedTrack): ReadRoadbook {
  return withTrack({ ...read, skipped: skippedPoints })
}

function withTrack(read: ReadRoadbook): ReadRoadbook {
  if (!read.route.waypoints.length) throw new Error('The file holds no track that can be read.')
  return read
}

async function readRoadbookFile(text: string): Promise<ReadRoadbook> {
  try {
    return readNative(text, catalogue)
  } catch (error) {
    const broken = parseBrokenJson(text)
    if (isFiaDataset(broken?.value))
      return { ...(await ofFiaDataset(broken!.value)), isCut: !broken!.isWhole }
    const rest = error instanceof SyntaxError && broken && readBrokenRoadbook(broken)
    if (!rest) throw error
    return rest
  }
}

/** A copy that was cut short, or a write that a power cut ended, leaves most of the work readable. */
function readBrokenRoadbook(broken: Leading): ReadRoadbook | undefined {
  const { route } = (broken.value ?? {}) as { route?: Partial<Route> }
  if (!route) return undefined
  // They stand behind the waypoints.
  route.settings ??= getEmptyRoute().settings
  const read = readNative(JSON.stringify(broken.value), catalogue)
  return read.route.waypoints.length ? { ...read, isCut: !broken.isWhole } : undefined
}
