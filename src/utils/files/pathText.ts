/** A path taken apart by the rules of one system. */
interface ParsedPath {
  /** "C:" or "\\server\share" on Windows; empty elsewhere. */
  device: string
  /**
   * Whether the rest starts at a root: "C:b" has a device but is not absolute.
   */
  absolute: boolean
  rest: string
}

/**
 * Path texts worked out without a file system, for places where Node's own module is missing.
 * `workingFolder` completes relative paths.
 */
export function pathTexts(windows: boolean, workingFolder: string) {
  const separator = windows ? '\\' : '/'
  const separators = windows ? /[\\/]+/ : /\/+/
  const endsWithSeparator = windows ? /[\\/]$/ : /\/$/

  function parse(path: string): ParsedPath {
    if (!windows) return { device: '', absolute: path.startsWith('/'), rest: path }
    // "\\srv\share\a" gives the device "\\srv\share" and the rest "\a". This has to come before
    // the drive letter, which such a path lacks.
    const share = /^[\\/]{2}([^\\/]+)[\\/]+([^\\/]+)/.exec(path)
    if (share)
      return { device: `\\\\${share[1]}\\${share[2]}`, absolute: true, rest: path.slice(share[0].length) }
    const device = /^[a-z]:/i.exec(path)?.[0] ?? ''
    const rest = path.slice(device.length)
    return { device, absolute: /^[\\/]/.test(rest), rest }
  }

  /** Resolves "." and ".."; a relative path keeps the ".." that lead out of it. */
  function components(rest: string, absolute: boolean): string[] {
    // For "a/../../b" the first ".." removes "a"; the second is kept in a relative path, giving
    // "../b", and dropped in an absolute one, where nothing lies above the root.
    const kept: string[] = []
    for (const part of rest.split(separators)) {
      if (part === '' || part === '.') continue
      if (part !== '..') kept.push(part)
      else if (kept.length > 0 && kept.at(-1) !== '..') kept.pop()
      else if (!absolute) kept.push('..')
    }
    return kept
  }

  function normalize(path: string): string {
    const { device, absolute, rest } = parse(path)
    const body = components(rest, absolute).join(separator)
    // Without a body the root's separator is already there, and a tail would double it.
    const tail = body !== '' && endsWithSeparator.test(rest) ? separator : ''
    // The plus signs bind first, so "." stands in only when the whole text is empty, as for
    // "a/..".
    return device + (absolute ? separator : '') + body + tail || '.'
  }

  function resolve(...pieces: string[]): string {
    let device = ''
    let tail = ''
    let absolute = false
    // Goes from the last piece to the first, because a later absolute piece overrules what is
    // before it; the working folder fills in what is still open.
    for (const piece of [workingFolder, ...pieces].reverse()) {
      if (piece === '') continue
      const parsed = parse(piece)
      // A piece on another drive says nothing about a path on this one.
      if (device && parsed.device && parsed.device.toLowerCase() !== device.toLowerCase()) continue
      device ||= parsed.device
      // Once a root is found, earlier pieces can only add a drive: "C:\work" and "\a" give "C:\a".
      if (!absolute) tail = parsed.rest + separator + tail
      absolute ||= parsed.absolute
      if (absolute && (device || !windows)) break
    }
    return device + separator + components(tail, true).join(separator)
  }

  function basename(path: string, ending = ''): string {
    const name = parse(path).rest.split(separators).filter(Boolean).at(-1) ?? ''
    // A name that is nothing but the ending stays whole, or it would become empty.
    return ending && name !== ending && name.endsWith(ending) ? name.slice(0, -ending.length) : name
  }

  return {
    normalize,
    resolve,
    basename,
    isAbsolute: (path: string) => parse(path).absolute,
    // An empty first piece would put a separator in front and make the path absolute.
    joinPath: (...pieces: string[]) => normalize(pieces.filter(Boolean).join(separator)),

    dirname(path: string): string {
      const { device, absolute, rest } = parse(path)
      const root = device + (absolute ? separator : '')
      // Takes the last part with the separators on both sides of it: "/a//b/" becomes "/a".
      const folder = rest.replace(windows ? /[\\/]*[^\\/]*[\\/]*$/ : /\/*[^/]*\/*$/, '')
      if (folder === '') return root || '.'
      return device + folder
    },

    extname(path: string): string {
      const name = basename(path)
      const point = name.lastIndexOf('.')
      // A dot in front marks a hidden file, not an ending; "x." has the ending ".".
      return point <= 0 || name === '..' ? '' : name.slice(point)
    },

    relative(from: string, to: string): string {
      const [start, end] = [parse(resolve(from)), parse(resolve(to))]
      const same = (a = '', b = '') => (windows ? a.toLowerCase() === b.toLowerCase() : a === b)
      // No chain of ".." leads from one drive or share to another.
      if (!same(start.device, end.device)) return resolve(to)
      const [up, down] = [components(start.rest, true), components(end.rest, true)]
      // From "/a/b" to "/a/c/d" the shared "a" goes, leaving one step up and "c/d" down: "../c/d".
      while (up.length > 0 && down.length > 0 && same(up[0], down[0])) {
        up.shift()
        down.shift()
      }
      return [...up.map(() => '..'), ...down].join(separator)
    },
  }
}
