import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { Route } from '@/model/types'
import { toast } from '@/toasts'
import { backupName } from '@/utils/files/backupName'

/** What tells a file's versions apart. */
interface FileVersion {
  size: number
  /** Milliseconds since 1970. */
  changed: number
  /** Of the content, where it was written here. */
  digest?: string
}

/** Sticks and network drives round the times of their files, some only after a while. */
const ROUNDING_MS = 2000

/** The version of its file that a roadbook was read from or written as. */
const known = new WeakMap<Route, FileVersion>()

/** Undefined for a file that is not there. */
export async function versionOf(path: string): Promise<FileVersion | undefined> {
  const found = await platform.fileSystem.stat(path).catch(() => undefined)
  return found && { size: found.size, changed: Date.parse(found.mtime) }
}

/** Tells texts of one length apart. Encoded for a stronger digest, a large roadbook would hold the page. */
function digestOf(text: string): string {
  let [one, other] = [0, 0]
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i)
    one = (Math.imul(one, 31) + code) | 0
    other = (Math.imul(other, 16777619) ^ code) | 0
  }
  return `${one} ${other}`
}

/** The version that has just been written. */
export async function writtenVersion(path: string, text: string): Promise<FileVersion | undefined> {
  const found = await versionOf(path)
  return found && { ...found, digest: digestOf(text) }
}

/** Whether a file is still as it was read or written here. */
async function isSame(path: string, ours: FileVersion, present: FileVersion): Promise<boolean> {
  if (present.size !== ours.size || Math.abs(present.changed - ours.changed) > ROUNDING_MS) return false
  const isExact = present.changed === ours.changed && present.changed % 1000 !== 0
  if (isExact || !ours.digest) return true
  const text = new TextDecoder('utf-8', { ignoreBOM: true })
  return digestOf(text.decode(await platform.fileSystem.readFileBuffer(path))) === ours.digest
}

export function rememberVersion(route: Route, version: FileVersion | undefined): void {
  if (version) known.set(route, version)
  else known.delete(route)
}

/** A recovered roadbook holds nothing of what its file has taken since the roadbook was last worked on. */
export async function rememberVersionAt(route: Route, path: string, time: number): Promise<void> {
  const present = await versionOf(path)
  rememberVersion(route, present && { ...present, changed: Math.min(present.changed, time) })
}

/** Copies a file into a folder, named after the time of its last change. Gives the copy's path. */
export async function copyAside(path: string, folder = platform.fileSystem.dirname(path)): Promise<string> {
  const { basename, copyFile, extname, joinPath, stat } = platform.fileSystem
  const ending = extname(path)
  const copy = joinPath(
    folder,
    backupName(basename(path, ending), ending, new Date((await stat(path)).mtime)),
  )
  await copyFile(path, copy)
  return copy
}

/**
 * Called before a save replaces the roadbook's file: what another program or window has written there
 * since is kept beside it, or in the profile where its folder takes no new file.
 */
export async function keepForeignChanges(route: Route, path: string): Promise<void> {
  const ours = known.get(route)
  const present = ours && (await versionOf(path))
  if (!present || (await isSame(path, ours, present))) return
  const copy = await copyAside(path).catch(() => copyAside(path, platform.app.getPathSync('userData')))
  toast.warning(
    t('Another program or window had changed the file. Its version is kept as "{{name}}".', { name: copy }),
  )
}
