import { platform } from '@/api/platformAPI'
import { catalogue } from '@/model/icons/catalogue'
import type { Route } from '@/model/types'
import { deserialize as readNative } from '@/serializers/json/deserialize'
import { deserialize as readKml } from '@/serializers/kml/deserialize'
import { deserialize as readGpx } from '@/serializers/openrally/deserialize'
import type { ImportPrefs } from '@/types/importPrefs'
import { decodeText } from '@/utils/files/decodeText'

export interface ReadRoadbook {
  route: Route
  /** Broken points or parts that were left out. */
  skipped: number
  /** Track points of further parts of a GPX file, which no roadbook takes. */
  unreadPoints?: number
  /** The text of a GPX file. */
  source?: string
}

const endingOf = (path: string) => platform.fileSystem.extname(path).toLowerCase()

export const isNative = (path: string) => endingOf(path) === '.vl2'

/** Files of a track alone: what becomes of them is a matter of the import options. */
export const isTrack = (path: string) => ['.gpx', '.kml', '.kmz'].includes(endingOf(path))

/** Reads a file as the roadbook that it holds or becomes; rejects with the reason why not. */
export async function readRoadbook(path: string, prefs?: ImportPrefs): Promise<ReadRoadbook> {
  const readText = async () => decodeText(await platform.fileSystem.readFileBuffer(path))
  switch (endingOf(path)) {
    case '.gpx': {
      const source = await readText()
      const { route, skippedPoints, unreadPoints } = readGpx(source, prefs)
      return { route, skipped: skippedPoints, unreadPoints, source }
    }
    case '.kml':
    case '.kmz': {
      const text = await (endingOf(path) === '.kmz' ? platform.zip.extractKml(path) : readText())
      const { route, skippedPoints } = readKml(text, prefs)
      return { route, skipped: skippedPoints }
    }
    default:
      return readRoadbookFile(await readText())
  }
}

function readRoadbookFile(text: string): ReadRoadbook {
  try {
    return readNative(text, catalogue)
  } catch (error) {
    if (isFiaDataset(text)) throw new Error('FIA Rally Dataset files are not supported in this version')
    throw error
  }
}

function isFiaDataset(text: string): boolean {
  try {
    const { information, stages } = JSON.parse(text) as {
      information?: { eventName?: unknown }
      stages?: unknown
    }
    return typeof information?.eventName === 'string' && Array.isArray(stages)
  } catch {
    return false
  }
}
