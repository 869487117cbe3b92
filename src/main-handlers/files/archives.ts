import { phrase } from '@/configs/i18n'
import { strToU8, unzipSync, Zip, ZipDeflate, ZipPassThrough } from 'fflate'
import { readFile } from 'node:fs/promises'
import { exactBytes, isByteSource } from '@/api/plainValue'
import type { Bytes, KmzEntry } from '@/api/platformAPI'
import { decodeText } from '@/utils/files/decodeText'

/** No KML that people draw comes near; an archive that unpacks to more was made to do harm. */
const MAX_KML_SIZE = 256 * 1024 * 1024

const NO_KML = phrase('Unsupported KMZ file. No KML found.')
/** Of every entry, so that two exports of one roadbook are equal. */
const ENTRY_TIME = new Date(1980, 0, 1)
const ALREADY_SMALL = /\.(png|jpe?g|gif|webp|zip|kmz)$/i

const contentOf = (data: unknown): Uint8Array | undefined =>
  typeof data === 'string' ? strToU8(data) : isByteSource(data) ? exactBytes(data) : undefined

/** A zip archive of the entries in their order; entries without a name or content are left out. */
export function createArchive(entries: KmzEntry[]): Bytes {
  const contents = new Map<string, Uint8Array>()
  for (const entry of entries ?? []) {
    const content = contentOf(entry?.data)
    if (content && typeof entry.name === 'string') contents.set(entry.name, content)
  }

  const chunks: Uint8Array[] = []
  const archive = new Zip((error, chunk) => {
    if (error) throw error
    chunks.push(chunk)
  })
  for (const [name, content] of contents) {
    const file = ALREADY_SMALL.test(name) ? new ZipPassThrough(name) : new ZipDeflate(name)
    file.mtime = ENTRY_TIME
    archive.add(file)
    file.push(content, true)
  }
  archive.end()
  return exactBytes(Buffer.concat(chunks))
}

/** The text of the archive's "doc.kml", else of its first KML. Fails with a plain text. */
export async function kmzToKml(path: string): Promise<string> {
  let text = ''
  try {
    const archive = await readFile(path)
    const names: string[] = []
    unzipSync(archive, { filter: ({ name }) => names.push(name) < 0 })
    const documents = names.filter((name) => name.toLowerCase().endsWith('.kml'))
    const chosen = documents.find((name) => name.toLowerCase() === 'doc.kml') ?? documents[0]
    const content = unzipSync(archive, {
      filter: ({ name, originalSize }) => name === chosen && originalSize <= MAX_KML_SIZE,
    })
    text = decodeText(Object.values(content)[0]!)
  } catch (error) {
    console.warn('[zip] cannot read the archive:', error)
  }
  if (!text) throw NO_KML
  return text
}
