import { win32 } from 'node:path'

const OBJECT_NAME_PREFIX = /^[\\/]\?\?[\\/]/
const DEVICE_PREFIX = /^\\\\[?.]\\/
const ADMINISTRATIVE_SHARE = /^\\\\[^\\]+\\([^\\]+\$)(?:\\(.*))?$/s
const SHORT_NAME_COMPONENT = /^(?=[^.]{1,8}(?:\.|$))[^\\/:*?"<>|. ]{1,6}~\d{1,6}(?:\.[^\\/:*?"<>|. ]{0,3})?$/i

/** One backward scan: a pattern would take quadratic time on a long run of points. */
export function trimDotsAndSpaces(component: string): string {
  let end = component.length
  while (end > 0 && (component[end - 1] === '.' || component[end - 1] === ' ')) end--
  return component.slice(0, end)
}

/** The ordinary path behind a device prefix, or null for pipes, volumes and other devices. */
function withoutDevicePrefix(path: string): string | null {
  if (!DEVICE_PREFIX.test(path)) return path
  const rest = path.slice(4)
  if (/^[a-z]:$/i.test(rest)) return `${rest}\\`
  if (/^[a-z]:\\/i.test(rest)) return win32.normalize(rest)
  if (/^unc\\/i.test(rest)) return win32.normalize(`\\\\${rest.slice(4)}`)
  return null
}

/** The local folder behind a server's administrative share, or null where none can be named. */
function withoutAdministrativeShare(path: string, systemRoot: string): string | null {
  const [, share = '', tail = ''] = ADMINISTRATIVE_SHARE.exec(path) ?? []
  if (/^[a-z]\$$/i.test(share)) return win32.normalize(`${share[0]}:\\${tail}`)
  if (/^admin\$$/i.test(share)) return win32.normalize(`${systemRoot}\\${tail}`)
  if (/^(ipc|print)\$$/i.test(share)) return null
  return path
}

/**
 * The one form in which Windows opens a path, whatever its spelling, or null when there is none
 * that can be judged. It strips more than Windows does, so that a doubtful name counts as the
 * system folder that it may stand for.
 */
export function windowsComparableForm(path: string, systemRoot: string): string | null {
  if (OBJECT_NAME_PREFIX.test(path)) return null
  const ordinary = withoutDevicePrefix(win32.resolve(path))
  const local = ordinary && withoutAdministrativeShare(ordinary, systemRoot)
  if (!local) return null
  const { root } = win32.parse(local)
  const components = local
    .slice(root.length)
    .split('\\')
    // What follows a colon names a data stream of the same file.
    .map((component) => trimDotsAndSpaces(component.split(':', 1)[0] ?? ''))
    .filter(Boolean)
  return root + components.join('\\')
}

/**
 * Expands 8.3 names through the deepest folder that exists. Only the system's own drives are asked:
 * a lookup on an unreachable server would hold the whole program.
 */
export function expandShortNames(
  path: string,
  systemDrives: string[],
  realPath: (path: string) => string,
): string {
  const drive = /^([a-z]):\\/i.exec(path)?.[1]?.toUpperCase()
  if (!drive || !systemDrives.some((letter) => letter.toUpperCase() === drive)) return path
  if (!path.split('\\').some((component) => SHORT_NAME_COMPONENT.test(component))) return path

  const tail: string[] = []
  for (let head = path; head !== win32.dirname(head); head = win32.dirname(head)) {
    try {
      return win32.join(realPath(head), ...tail)
    } catch {
      // It doesn't exist yet: its folder may.
      tail.unshift(win32.basename(head))
    }
  }
  return path
}
