import { phrase } from '@/configs/i18n'
import { SaxesParser } from 'saxes'

/** Deeper than any real document; a path is kept for each open element. */
const DEEPEST = 200
const TOO_DEEP = ',…'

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

/**
 * Many loggers and web sites write "Tom & Jerry" as it stands. The parser would take everything up
 * to the next semicolon for the name of a character.
 */
function escapeLooseAmpersands(source: string): string {
  if (!source.includes('&')) return source
  return source.replace(/<!\[CDATA\[[^]*?(?:\]\]>|$)|&(?!#?\w{1,32};)/g, (found) =>
    found === '&' ? '&amp;' : found,
  )
}

/**
 * Reads a document in order and reports what it meets. `path` names the open elements, each behind
 * a comma (",gpx,trk"). Loggers that lose power leave files without an end: what stands before the
 * damage is reported all the same, and the result is false. Text that holds no element at all is an error.
 */
export function readXml(source: string, events: XmlEvents, nameOf = (name: string) => name): boolean {
  const parser = new SaxesParser({ position: false, xmlns: false })
  const paths = ['']
  let text = ''
  let elements = 0

  const flush = () => {
    if (text) events.text?.(text, paths.at(-1)!)
    text = ''
  }
  parser.on('error', () => {})
  parser.on('text', (piece) => (text += piece))
  parser.on('cdata', (piece) => (text += piece))
  parser.on('opentag', (tag) => {
    flush()
    elements++
    const name = nameOf(tag.name)
    let path = paths.at(-1)!
    if (events.neverNest?.includes(name)) {
      const open = `${path},`.lastIndexOf(`,${name},`)
      if (open >= 0) path = path.slice(0, open)
    }
    events.open?.(name, tag.attributes as Record<string, string>, path)
    const isDeep = path === TOO_DEEP || (paths.length > DEEPEST && path === paths.at(-1))
    paths.push(isDeep ? TOO_DEEP : `${path},${name}`)
  })
  parser.on('closetag', (tag) => {
    flush()
    events.close?.(nameOf(tag.name), paths.at(-1)!)
    paths.pop()
  })
  parser.write(escapeLooseAmpersands(source.trimStart())).close()
  if (!elements) throw new Error(phrase('No XML found.'))
  const isWhole = paths.length === 1
  if (!isWhole) {
    // The last word may be half a number.
    text = text.slice(0, Math.max(text.lastIndexOf(' '), text.lastIndexOf('\n')) + 1)
    flush()
  }
  return isWhole
}

/** An element's name without its prefix, in lower case. */
export function normalizeTagName(name: string): string {
  return name.slice(name.indexOf(':') + 1).toLowerCase()
}
