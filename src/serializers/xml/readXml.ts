import { phrase } from '@/configs/i18n'
import { writable } from './writeXml'

/** Deeper than any real document. Paths end there, since one is kept for each open element. */
const DEEPEST = 200
const DEEPER = ',>'

/** Without a prefix, in lower case. */
const plainName = (name: string): string => name.slice(name.indexOf(':') + 1).toLowerCase()

export interface XmlEvents {
  /** Elements that never hold one of their kind: the next one ends one that a script left open. */
  neverNest?: readonly string[]
  /** The element that opens is not yet in `path`. */
  open?(name: string, attributes: Record<string, string>, path: string): void
  /** Text between two tags, with its references decoded. */
  text?(text: string, path: string): void
  /** The element that closes is still in `path`. */
  close?(name: string, path: string): void
}

const NAMED = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" }
const REFERENCE = /&(?:(amp|lt|gt|quot|apos)|#x([\da-fA-F]{1,6})|#(\d{1,7}));/g

/** Many loggers and web sites write "Tom & Jerry" as it stands, and so it is read. */
const decode = (text: string): string =>
  text.replace(REFERENCE, (found, name?: keyof typeof NAMED, hex?: string, decimal?: string) => {
    if (name) return NAMED[name]
    const code = hex ? parseInt(hex, 16) : Number(decimal)
    return (code <= 0x10ffff && writable(String.fromCodePoint(code))) || found
  })

/** Not all that begins with "<" is markup: "I <3 rallies". */
const TAG_NAME = /[A-Za-z_\u0080-\uFFFF][^\s/>=<"',]*/y
const ATTRIBUTE = /[\s/]*([^\s=/>]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"'/>]+)))?/y

/** What is no element, by its beginning, and where it ends. */
const OTHER_MARKUP = [
  ['<!--', /-->/g],
  ['<![CDATA[', /\]\]>/g],
  ['<?', /\?>/g],
  // Declarations of its own stand in brackets.
  ['<!', /[^[>]*(?:\[[^\]]*\][^>]*)?>/y],
] as const

/**
 * Reads a document in order and reports what it meets, names in lower case and without prefixes. `path`
 * names the open elements, each behind a comma (",gpx,trk"). Scripts forget or misspell closing tags, and
 * loggers that lose power leave files without an end: all that can be read is reported, and the result is
 * false when the end is missing. Text that holds no element at all is an error.
 */
export function readXml(source: string, events: XmlEvents): boolean {
  const open: { name: string; path: string }[] = []
  let path = ''
  let text = ''
  let hasElements = false

  const flush = () => {
    if (text) events.text?.(text.replace(/\r\n?/g, '\n'), path)
    text = ''
  }
  const isOpen = (name: string) => open.at(-1)?.name === name || `${path},`.includes(`,${name},`)
  /** Ends the innermost element of this name, and all that were left open in it. */
  const close = (name: string) => {
    if (!isOpen(name)) return
    for (let ended; ended !== name;) {
      ended = open.at(-1)!.name
      events.close?.(ended, path)
      open.pop()
      path = open.at(-1)?.path ?? ''
    }
  }
  const enter = (name: string, attributes: Record<string, string>) => {
    if (events.neverNest?.includes(name)) close(name)
    events.open?.(name, attributes, path)
    if (!path.endsWith(DEEPER)) path += open.length < DEEPEST ? `,${name}` : DEEPER
    open.push({ name, path })
  }

  /** Reads the tag or the other markup at this "<" and gives the place behind it; -1 for one without an end. */
  const readMarkup = (at: number): number => {
    const other = OTHER_MARKUP.find(([beginning]) => source.startsWith(beginning, at))
    if (other) {
      const [beginning, ending] = other
      ending.lastIndex = at + beginning.length
      const found = ending.exec(source)
      if (beginning === '<![CDATA[') text += source.slice(at + beginning.length, found?.index)
      return found ? ending.lastIndex : -1
    }
    const closes = source[at + 1] === '/'
    TAG_NAME.lastIndex = at + (closes ? 2 : 1)
    const name = TAG_NAME.exec(source)?.[0]
    if (name === undefined) {
      text += '<'
      return at + 1
    }
    const attributes: Record<string, string> = {}
    let end = TAG_NAME.lastIndex
    ATTRIBUTE.lastIndex = end
    for (let found; (found = ATTRIBUTE.exec(source)); end = ATTRIBUTE.lastIndex) {
      const [, key, double, single, bare] = found
      attributes[key!] = decode(double ?? single ?? bare ?? '')
    }
    end = source.indexOf('>', end)
    if (end < 0) return -1
    flush()
    hasElements = true
    if (!closes) enter(plainName(name), attributes)
    if (closes || source[end - 1] === '/') close(plainName(name))
    return end + 1
  }

  let at = 0
  while (at >= 0) {
    const next = source.indexOf('<', at)
    text += decode(source.slice(at, next < 0 ? undefined : next))
    if (next < 0) break
    at = readMarkup(next)
  }
  if (!hasElements) throw new Error(phrase('No XML found.'))
  const isWhole = at >= 0 && !open.length
  // The last word may be half a number.
  if (!isWhole) text = text.slice(0, Math.max(text.lastIndexOf(' '), text.lastIndexOf('\n')) + 1)
  flush()
  return isWhole
}
