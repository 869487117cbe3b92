import { randomBytes } from 'node:crypto'
import { rmSync, type Stats } from 'node:fs'
import {
  access,
  constants,
  lstat,
  open,
  readFile,
  readdir,
  realpath,
  rename,
  rm,
  stat,
  writeFile,
  type FileHandle,
} from 'node:fs/promises'
import { basename, dirname, join } from 'node:path'
import { flushFolder } from './moveFile'

export interface ReplaceOptions {
  encoding?: BufferEncoding
  /** Of a new file; one that is there keeps its own. */
  mode?: number
  /**
   * Called before the old content has to go without the new one standing beside it. The result is called once
   * the new one is in the file.
   */
  keepCopy?(): Promise<() => Promise<void>>
}

const orMissing = <T>(lookup: Promise<T>): Promise<T | undefined> => lookup.catch(() => undefined)

const tellsOfFullDisk = ({ code }: NodeJS.ErrnoException) => code === 'ENOSPC' || code === 'EDQUOT'

/** Writing in place would empty the old file before it finds that there is no room for the new one. */
function unlessDiskIsFull(error: NodeJS.ErrnoException): undefined {
  if (tellsOfFullDisk(error)) throw error
}

/** New files that have not taken their place yet. A program that is ended meanwhile takes them along. */
const unfinished = new Set<string>()
process.once('exit', () => unfinished.forEach((path) => rmSync(path, { force: true })))

async function discard(path: string): Promise<void> {
  await rm(path, { force: true })
  unfinished.delete(path)
}

/** Short enough for the longest names, whose letters may take four bytes each. */
const temporaryStart = (target: string) => `.${[...basename(target)].slice(0, 40).join('')}.`
const TEMPORARY_END = /^[\da-f]{8}\.tmp$/

/** So long nobody has written into a file that is still being written. */
const LEFT_AFTER_MS = 60_000

/** Removes what a save that was killed has left beside its file; true where there was something. */
async function clearAway(target: string): Promise<boolean> {
  const start = temporaryStart(target)
  let hasCleared = false
  for (const name of await readdir(dirname(target))) {
    if (!name.startsWith(start) || !TEMPORARY_END.test(name.slice(start.length))) continue
    const path = join(dirname(target), name)
    if (unfinished.has(path) || Date.now() - (await stat(path)).mtimeMs <= LEFT_AFTER_MS) continue
    await rm(path)
    hasCleared = true
  }
  return hasCleared
}

/** Gives a new file the owner, the group and the mode of the one that it replaces; false where the system refuses. */
async function takeAfter(file: FileHandle, old: Stats): Promise<boolean> {
  const { uid, gid } = await file.stat()
  const isTheirs = uid === old.uid && gid === old.gid
  if (
    !isTheirs &&
    !(await file.chown(old.uid, old.gid).then(
      () => true,
      () => false,
    ))
  )
    return false
  // The creation mode went through the process's mask. Some network shares know no modes.
  await orMissing(file.chmod(old.mode & 0o7777))
  return true
}

/** Writes and flushes a new file beside the target; undefined where it cannot take the old one's place as it was. */
async function writeBeside(
  target: string,
  data: string | Uint8Array,
  { encoding, mode }: ReplaceOptions,
  old: Stats | undefined,
): Promise<string | undefined> {
  const path = join(dirname(target), `${temporaryStart(target)}${randomBytes(4).toString('hex')}.tmp`)
  const file = await open(path, 'wx', old ? old.mode & 0o7777 : mode).catch(unlessDiskIsFull)
  if (!file) return undefined
  unfinished.add(path)
  let isWritten = false
  try {
    if (old && !(await takeAfter(file, old))) return undefined
    await file.writeFile(data, encoding)
    await file.sync()
    isWritten = true
    return path
  } finally {
    await file.close()
    if (!isWritten) await discard(path)
  }
}

/** Writes into the file itself; a failure half-way brings the old content back. */
async function writeInPlace(
  path: string,
  data: string | Uint8Array,
  { encoding, keepCopy }: ReplaceOptions,
): Promise<void> {
  const old = await orMissing(readFile(path))
  const forgetCopy = old && (await keepCopy?.())
  try {
    await writeFile(path, data, { encoding, flush: true })
  } catch (error) {
    if (old) await writeFile(path, old, { flush: true })
    throw error
  }
  await forgetCopy?.()
}

/**
 * Creates or replaces a file so that it never stands half written: the old one stays until the new
 * one is complete. Links are followed; the file's mode, owner and group are kept. Where that or the
 * folder refuses a new file or the move, the file is written in place.
 */
export async function replaceFile(
  path: string,
  data: string | Uint8Array,
  options: ReplaceOptions = {},
): Promise<void> {
  const target = await orMissing(realpath(path))
  const old = target && (await stat(target))
  const leadsNowhere = !target && (await orMissing(lstat(path)))
  if (leadsNowhere || (old && !old.isFile())) return writeFile(path, data, options.encoding)
  // A move would replace a file that is protected from writing.
  if (target) await access(target, constants.W_OK)

  const place = target ?? path
  const write = () => writeBeside(place, data, options, old || undefined)
  const fresh = await write().catch(async (error: NodeJS.ErrnoException) => {
    if (!tellsOfFullDisk(error) || !(await clearAway(place).catch(() => false))) throw error
    return write()
  })
  if (!fresh) return writeInPlace(path, data, options)
  const isMoved = await rename(fresh, place).then(
    () => true,
    () => false,
  )
  if (!isMoved) return writeInPlace(path, data, options).finally(() => discard(fresh))
  unfinished.delete(fresh)
  await flushFolder(dirname(place))
  if (target) void clearAway(target).catch(() => undefined)
}
