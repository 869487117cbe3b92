import { isUtf8 } from 'node:buffer'
import { copyFile, readFile, stat } from 'node:fs/promises'
import { basename, dirname, extname, join } from 'node:path'
import { organizerSuite } from '@/configs/organizerSuite'
import { hasTerrain } from '@/configs/terrainServer'
import { isNative, kindOf } from '@/model/fileKinds'
import type { Route } from '@/model/types'
import { serialize as serializeKml } from '@/serializers/kml/serialize'
import { serialize as serializeGpx } from '@/serializers/openrally/serialize'
import { readPlainFile, textOf } from '@/serializers/readPlainFile'
import { backupName } from '@/utils/files/backupName'
import { recalculateDistances } from '@/utils/route/recalculation/recalculate'
import type { Core } from '../core'
import { replaceFile } from '../files/replaceFile'
import type { Output, TextOutput } from './commandLine'

const WRITERS: Record<TextOutput, (route: Route) => string | Promise<string>> = {
  kml: serializeKml,
  'plain-gpx': (route) => serializeGpx(route, { device: 'Plain GPX', capturePicture: async () => '' }),
}

/** A file that is whole and needs no word to its user; undefined for every other. */
async function readSound(path: string): Promise<Route | undefined> {
  const kind = kindOf(path)
  if (kind !== 'roadbook' && kind !== 'gpx' && kind !== 'kml') return undefined
  // An editor begins to look up the heights of a track.
  if (kind !== 'roadbook' && hasTerrain()) return undefined
  // A pipe may never come to its end.
  if (!(await stat(path)).isFile()) return undefined
  const bytes = await readFile(path)
  // Node and browsers read some of the older encodings differently.
  if (!isUtf8(bytes)) return undefined
  const read = readPlainFile(textOf(bytes), extname(path).toLowerCase())
  // An editor finds the user's own icons.
  const isOdd =
    read.skipped || read.unreadPoints || read.unreadTracks?.length || read.isCut || read.unknownIcons
  return isOdd ? undefined : read.route
}

/** The copy that is made of every roadbook that is opened. */
async function backUp(path: string): Promise<void> {
  const ending = extname(path)
  const name = backupName(basename(path, ending), ending, (await stat(path)).mtime)
  await copyFile(path, join(dirname(path), name))
}

/** Writes texts of a file's route, byte for byte as an editor does. False or an error: leave it to an editor. */
export async function writeTexts(core: Core, file: string, outputs: readonly Output[]): Promise<boolean> {
  const { isPathAllowed } = core.confinement
  if (![file, ...outputs.map(({ path }) => path)].every(isPathAllowed)) return false
  if (outputs.some(({ path }) => isNative(path))) return false
  const route = await readSound(file)
  if (!route) return false
  const preferences = (await core.preferences).read()?.preferences
  if (isNative(file) && preferences?.backupOnOpen !== false) await backUp(file)

  recalculateDistances(route, { translate: core.translator.t, organizerSuite })
  for (const { path, text } of outputs) if (text) await replaceFile(path, await WRITERS[text](route))
  return true
}
