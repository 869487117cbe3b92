import { randomBytes } from 'node:crypto'
import { rmSync } from 'node:fs'
import {
  access,
  constants,
  lstat,
  open,
  readFile,
  realpath,
  rename,
  rm,
  stat,
  writeFile,
} from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'

const orMissing = <T>(lookup: Promise<T>): Promise<T | undefined> => lookup.catch(() => undefined)

/** Writing in place would empty the old file before it finds that there is no room for the new one. */
function unlessDiskIsFull(error: NodeJS.ErrnoException): undefined {
  if (error.code === 'ENOSPC' || error.code === 'EDQUOT') throw error
}

/** New files that have not taken their place yet. A program that is ended meanwhile takes them along. */
const unfinished = new Set<string>()
process.once('exit', () => unfinished.forEach((path) => rmSync(path, { force: true })))

async function discard(path: string): Promise<void> {
  await rm(path, { force: true })
  unfinished.delete(path)
}

/** Writes and flushes a new file beside the target; undefined where the folder refuses one. */
async function writeBeside(
  target: string,
  data: string | Uint8Array,
  encoding: BufferEncoding,
  mode?: number,
) {
  // Short enough for the longest names, whose letters may take four bytes each.
  const name = [...basename(target)].slice(0, 40).join('')
  const path = join(dirname(target), `.${name}.${randomBytes(4).toString('hex')}.tmp`)
  const file = await open(path, 'wx', mode).catch(unlessDiskIsFull)
  if (!file) return undefined
  unfinished.add(path)
  try {
    await file.writeFile(data, encoding)
    // The creation mode went through the process's mask. Some network shares know no modes.
    if (mode !== undefined) await file.chmod(mode).catch(() => undefined)
    await file.sync()
    return path
  } catch (error) {
    await discard(path)
    throw error
  } finally {
    await file.close()
  }
}

/** Writes into the file itself; a failure half-way brings the old content back. */
async function writeInPlace(path: string, data: string | Uint8Array, encoding: BufferEncoding) {
  const old = await orMissing(readFile(path))
  try {
    await writeFile(path, data, { encoding, flush: true })
  } catch (error) {
    if (old) await writeFile(path, old)
    throw error
  }
}

/**
 * Creates or replaces a file so that it never stands half written: the old one stays until the new
 * one is complete. Links are followed and the file's mode is kept. Where the folder refuses a new
 * file or the move, the file is written in place.
 */
export async function replaceFile(
  path: string,
  data: string | Uint8Array,
  encoding: BufferEncoding = 'utf8',
): Promise<void> {
  const target = await orMissing(realpath(path))
  const old = target && (await stat(target))
  const leadsNowhere = !target && (await orMissing(lstat(path)))
  if (leadsNowhere || (old && !old.isFile())) return writeFile(path, data, encoding)
  // A move would replace a file that is protected from writing.
  if (target) await access(target, constants.W_OK)

  const fresh = await writeBeside(target ?? path, data, encoding, old ? old.mode & 0o7777 : undefined)
  if (!fresh) return writeInPlace(path, data, encoding)
  try {
    await rename(fresh, target ?? path)
    unfinished.delete(fresh)
  } catch {
    await writeInPlace(path, data, encoding).finally(() => discard(fresh))
  }
}
