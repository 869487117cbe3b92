/*
 * Decides whether a path that a page sends may be read or written. The path is first resolved to
 * an absolute form, on Windows also freed of device prefixes, administrative shares and short
 * names. It is then compared with the user's folders, which allow it, and after that with the
 * system folders, which refuse it. A path in neither is allowed, such as one on a USB stick.
 */
import { realpathSync } from 'node:fs'
import { posix, win32 } from 'node:path'
import { expandShortNames, windowsComparableForm } from './windowsPaths'

const USER_FOLDERS = ['userData', 'temp', 'documents', 'downloads', 'desktop', 'home']

const SYSTEM_FOLDERS = [
  '/etc',
  '/usr',
  '/bin',
  '/sbin',
  '/lib',
  '/lib64',
  '/boot',
  '/dev',
  '/proc',
  '/sys',
  '/root',
  '/System',
  '/Library',
  '/Applications',
  '/private/etc',
  '/private/var',
  '/var',
]

interface System {
  platform: string
  environment: Record<string, string | undefined>
  realPath: (path: string) => string
}

const thisSystem: System = {
  platform: process.platform,
  environment: process.env,
  realPath: realpathSync.native,
}

export interface PathConfinement {
  isPathAllowed(path: unknown): boolean
  /** Throws for a path that a page may not touch. */
  assertPathAllowed(path: unknown): void
}

/**
 * Keeps pages out of the operating system and installed software. A path is judged as written,
 * links not followed; the user's own folders win over a system folder that holds them.
 */
export function createPathConfinement(
  getPath: (name: string) => string,
  { platform, environment, realPath }: System = thisSystem,
): PathConfinement {
  const windows = platform === 'win32'
  const { resolve, sep } = windows ? win32 : posix
  // With `||` an empty variable counts as a missing one: resolve('') would give the current folder
  // and deny that instead.
  const systemRoot = environment.SystemRoot || 'C:\\Windows'
  const denied = (
    windows
      ? [
          systemRoot,
          environment.ProgramFiles || 'C:\\Program Files',
          environment['ProgramFiles(x86)'] || 'C:\\Program Files (x86)',
        ]
      : SYSTEM_FOLDERS
  ).map((folder) => resolve(folder))
  // Drive letters of the denied folders, repeats included; short names are looked up on these
  // drives alone.
  const systemDrives = windows ? denied.map((folder) => folder.charAt(0)) : []

  // Filled at the first check and kept from then on, so getPath isn't called while the confinement
  // is created.
  let userFolders: string[] | undefined
  const allowed = () =>
    (userFolders ??= USER_FOLDERS.flatMap((name) => {
      try {
        return [resolve(getPath(name))]
      } catch {
        // A folder that the system can't name is left out, and the others still count.
        return []
      }
    }))

  // Windows compares names in upper case: some letters meet their ASCII twin only that way.
  const fold = (text: string) =>
    windows ? text.toUpperCase() : platform === 'darwin' ? text.toLowerCase() : text
  // The separator keeps /etcetera/a from passing for something inside /etc.
  const isWithin = (form: string, folder: string) =>
    fold(form) === fold(folder) || fold(form).startsWith(fold(folder) + sep)
  // The user's folders are asked first: /var/tmp/ana/x is allowed by the temp folder although /var
  // is denied.
  const isResolvedPathAllowed = (form: string) =>
    allowed().some((folder) => isWithin(form, folder)) || !denied.some((folder) => isWithin(form, folder))

  function isPathAllowed(path: unknown): boolean {
    // An empty text would resolve to the current folder, so it is refused before that.
    if (typeof path !== 'string' || path === '') return false
    if (!windows) return isResolvedPathAllowed(resolve(path))
    const form = windowsComparableForm(path, systemRoot)
    // Both spellings have to pass. C:\PROGRA~1\Tool\new.txt looks harmless as written and is
    // refused only once it reads C:\Program Files\Tool\new.txt.
    return (
      form !== null &&
      isResolvedPathAllowed(form) &&
      isResolvedPathAllowed(expandShortNames(form, systemDrives, realPath))
    )
  }

  return {
    isPathAllowed,
    assertPathAllowed(path) {
      if (isPathAllowed(path)) return
      throw new Error(
        `[main-handlers] Path "${path}" is outside the allowed directories (it is a system location Velmora does not read or write).`,
      )
    },
  }
}
