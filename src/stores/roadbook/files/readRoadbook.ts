import { platform } from '@/api/platformAPI'
import { phrase } from '@/configs/i18n'
import { isFiaDataset } from '@/fiaDataset/isFiaDataset'
import { getEmptyRoute } from '@/model/emptyRoute'
import type { Route } from '@/model/types'
import { readPlainFile, textOf, withTrack, type ReadFile } from '@/serializers/readPlainFile'
import type { ImportWarning } from '@/stores/view/types'
import type { ImportPrefs } from '@/types/importPrefs'
import { parseBrokenJson, type Leading } from '@/utils/files/brokenJson'
import { ofFiaDataset, ofRiverNotes, ofRiverNotesWorkspace, ofTulipApp } from './foreignRoadbooks'
import { findOwnIcons } from './ownIcons'

export interface ReadRoadbook extends ReadFile {
  /** The text of a GPX file. */
  source?: string
  /** What the author must know of a roadbook that another program made. */
  importWarning?: ImportWarning
}

export const endingOf = (path: string) => platform.fileSystem.extname(path).toLowerCase()

export const readText = async (path: string): Promise<string> =>
  textOf(await platform.fileSystem.readFileBuffer(path))

/** Reads a file as the roadbook that it holds or becomes; rejects with the reason why not. */
export async function readRoadbook(path: string, prefs?: ImportPrefs): Promise<ReadRoadbook> {
  switch (endingOf(path)) {
    case '.gpx': {
      const source = await readText(path)
      return { ...readPlainFile(source, '.gpx', prefs), source }
    }
    case '.kml':
    case '.kmz': {
      const text = await (endingOf(path) === '.kmz' ? platform.zip.extractKml(path) : readText(path))
      return readPlainFile(text, '.kml', prefs)
    }
    case '.tlp':
      return withTrack(ofTulipApp(await readText(path)))
    case '.tvrx':
      return withTrack(ofRiverNotes(await readText(path)))
    case '.tprj':
      return withTrack(await ofRiverNotesWorkspace(await readText(path), path, readText))
    default: {
      const read = await readRoadbookFile(await readText(path))
      if (read.renewedIds)
        console.warn(`[roadbook repair] reassigned ${read.renewedIds} duplicate/missing waypoint UUID(s)`)
      if (read.unknownIcons) read.unknownIcons -= await findOwnIcons(read.route)
      return read
    }
  }
}

async function readRoadbookFile(text: string): Promise<ReadRoadbook> {
  try {
    return readPlainFile(text, '.vl2')
  } catch (error) {
    const broken = parseBrokenJson(text)
    if (isFiaDataset(broken?.value))
      return withTrack({ ...(await ofFiaDataset(broken!.value)), isCut: !broken!.isWhole })
    if (!(error instanceof SyntaxError)) throw error
    const rest = broken && readBrokenRoadbook(broken)
    if (!rest) throw new Error(phrase('The file holds no roadbook.'))
    return rest
  }
}

/** A copy that was cut short, or a write that a power cut ended, leaves most of the work readable. */
function readBrokenRoadbook(broken: Leading): ReadRoadbook | undefined {
  const { route } = (broken.value ?? {}) as { route?: Partial<Route> }
  if (typeof route !== 'object' || !route) return undefined
  // They stand behind the waypoints.
  route.settings ??= getEmptyRoute().settings
  const read = readPlainFile(JSON.stringify(broken.value), '.vl2')
  return read.route.waypoints.length ? { ...read, isCut: !broken.isWhole } : undefined
}
