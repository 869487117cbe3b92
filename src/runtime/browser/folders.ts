/*
 * Finds the system's folders and answers what the file dialogs ask about the disk. The folder
 * lookups keep nothing between calls, so a changed setting counts from the next call on. `startOf`
 * settles where a dialog opens and which name it suggests; the request handlers then serve it
 * while the user lists folders, makes new ones or types a path. Failures of listing and making
 * folders are rethrown with translated texts.
 */
import { existsSync, readFileSync } from 'node:fs'
import { mkdir, readdir, stat } from 'node:fs/promises'
import { homedir, tmpdir } from 'node:os'
import { basename, dirname, isAbsolute, join, parse, resolve } from 'node:path'
import type { Translate } from '@/configs/i18n'
import { flushFolder } from '@/main-handlers/files/moveFile'
import { classifyOpenFailure, openFailureText, writeFailureText } from '@/utils/files/openFailure'
import type { FolderName } from '../runtime'
import type { Folder, FolderEntry, HostSide, Place } from './wire/desktop'

/** The user's folders as Linux desktops name them: moved or translated ones stand in a file. */
function linuxFolder(key: string, usual: string): string {
  // An empty variable counts as unset here, hence `||`.
  const settings = join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), 'user-dirs.dirs')
  try {
    // A line `XDG_DOCUMENTS_DIR="$HOME/Papers"` with the key `DOCUMENTS` and the home `/home/me`
    // gives `/home/me/Papers`. With the `m` flag `^` matches at each line's start, so lines
    // commented out with `#` do not count.
    const found = new RegExp(`^XDG_${key}_DIR="(.+)"`, 'm').exec(readFileSync(settings, 'utf8'))
    if (found?.[1]) return found[1].replace('$HOME', homedir())
  } catch {
    // No such file: the usual names hold.
  }
  return join(homedir(), usual)
}

function applicationData(): string {
  if (process.platform === 'win32') return process.env.APPDATA || join(homedir(), 'AppData', 'Roaming')
  if (process.platform === 'darwin') return join(homedir(), 'Library', 'Application Support')
  return process.env.XDG_CONFIG_HOME || join(homedir(), '.config')
}

const user = (key: string, usual: string) =>
  process.platform === 'linux' ? linuxFolder(key, usual) : join(homedir(), usual)

/** The system's folders; the program's own lie in `userData`. */
export const systemFolders: Record<Exclude<FolderName, 'userData' | 'logs' | 'crashDumps'>, () => string> = {
  home: homedir,
  appData: applicationData,
  temp: tmpdir,
  desktop: () => user('DESKTOP', 'Desktop'),
  documents: () => user('DOCUMENTS', 'Documents'),
  downloads: () => user('DOWNLOAD', 'Downloads'),
  pictures: () => user('PICTURES', 'Pictures'),
  music: () => user('MUSIC', 'Music'),
  videos: () => user('VIDEOS', process.platform === 'darwin' ? 'Movies' : 'Videos'),
}

function listPlaces(): Place[] {
  const places: Place[] = [
    { name: 'Home', path: systemFolders.home(), icon: 'home' },
    { name: 'Desktop', path: systemFolders.desktop(), icon: 'desktop' },
    { name: 'Documents', path: systemFolders.documents(), icon: 'documents' },
    { name: 'Downloads', path: systemFolders.downloads(), icon: 'downloads' },
  ]
  // Windows has no common root, so the letters from C to Z are all proposed and the filter below
  // keeps those that exist.
  const drives =
    process.platform === 'win32' ? [...'CDEFGHIJKLMNOPQRSTUVWXYZ'].map((letter) => `${letter}:\\`) : ['/']
  for (const path of drives) places.push({ name: path === '/' ? 'Computer' : path, path, icon: 'drive' })
  return places.filter(({ path }) => existsSync(path))
}

/**
 * Climbs until `dirname` gives back the path itself, which it does at the root. `/home/me` becomes
 * the steps `/`, `home` and `me`, each with its full path.
 */
function trailOf(path: string): Folder['trail'] {
  const parent = dirname(path)
  if (parent === path) return [{ name: path, path }]
  return [...trailOf(parent), { name: basename(path), path }]
}

async function describe(folder: string, name: string): Promise<FolderEntry | null> {
  const path = join(folder, name)
  try {
    // `stat` follows links, so a link to a folder is listed as a folder.
    const facts = await stat(path)
    const hidden = name.startsWith('.')
    return { name, path, isFolder: facts.isDirectory(), hidden, size: facts.size, changed: facts.mtimeMs }
  } catch {
    // A link that leads nowhere, or a file that is gone by now.
    return null
  }
}

type FolderRequests = Pick<HostSide, 'listPlaces' | 'listFolder' | 'makeFolder' | 'resolvePath'>

/** What the file dialogs see of the disk. Failures are told in words: the dialogs show them as they are. */
export const folderRequests = (t: Translate): FolderRequests => ({
  listPlaces,

  async listFolder(path) {
    const names = await readdir(path).catch((error: unknown) => {
      const failure = classifyOpenFailure(error, path)
      const isRefused = failure.kind === 'no-permission'
      throw new Error(isRefused ? openFailureText(failure, t) : writeFailureText(error, t))
    })
    // An entry that could not be read comes back as null and is left out, so one dead link does
    // not spoil the whole listing.
    const entries = await Promise.all(names.map((name) => describe(path, name)))
    return { path, trail: trailOf(path), entries: entries.filter((entry) => entry !== null) }
  },

  async makeFolder(path, name) {
    // Keeps the new folder directly inside `path`: `a/b` differs from its basename `b` and is
    // refused.
    if (name !== basename(name)) throw new Error(t('This name cannot be used.'))
    // Without the `recursive` option a name that is already taken is an error, which the user gets
    // to read.
    await mkdir(join(path, name)).catch((error: unknown) => {
      throw new Error(writeFailureText(error, t))
    })
    // What is saved in the folder is lost without it.
    await flushFolder(path)
    return join(path, name)
  },

  async resolvePath(folder, typed) {
    // Only `~` alone or before a separator means the home folder; `~notes` is an ordinary name in
    // the current folder.
    const home = typed === '~' || /^~[\\/]/.test(typed)
    // With the home `/home/me`, `~/notes` loses its first character and becomes `/home/me/notes`.
    // A relative entry such as `../x` starts from the folder on show.
    const path = home
      ? join(homedir(), typed.slice(1))
      : isAbsolute(typed)
        ? resolve(typed)
        : resolve(folder, typed)
    // Whatever makes `stat` fail, a refused access included, is reported as `missing`.
    const facts = await stat(path).catch(() => undefined)
    return { path, kind: !facts ? 'missing' : facts.isDirectory() ? 'folder' : 'file' }
  },
})

/** Where a dialog starts, and the name it suggests. */
export function startOf(defaultPath: string | undefined, lastFolder: string, purpose: 'save' | 'open') {
  if (!defaultPath) return { folder: lastFolder, name: '' }
  // For saving, `report.md` with the last folder `/home/me` gives that folder and the name
  // `report.md`; for opening, the same path gives the folder and no name.
  const path = isAbsolute(defaultPath) ? defaultPath : join(lastFolder, defaultPath)
  // A closing separator marks a folder even if it does not exist yet.
  const isFolder = /[\\/]$/.test(defaultPath) || (existsSync(path) && parse(path).ext === '')
  const folder = isFolder ? path : dirname(path)
  const name = isFolder || purpose === 'open' ? '' : basename(path)
  // A folder that does not exist is replaced by the last one, while the suggested name stays.
  return { folder: existsSync(folder) ? folder : lastFolder, name }
}
