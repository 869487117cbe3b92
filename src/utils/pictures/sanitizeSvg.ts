import { SaxesParser, type SaxesTagNS } from 'saxes'
import { ReferenceCost } from './svgReferences'
import { safeDeclarations, StyleSheet, type Styled } from './svgStyles'

/** A picture in vectors that is safe to show: no scripts, no addresses but its own parts. */
export interface SvgPicture {
  width: number
  height: number
  viewBox: string
  /** Markup inside the root element. */
  content: string
}

const ELEMENTS = new Set(
  `svg g a switch defs symbol use marker pattern mask clipPath linearGradient radialGradient stop
   path rect circle ellipse line polyline polygon text tspan textPath image filter feBlend
   feColorMatrix feComponentTransfer feComposite feDropShadow feFlood feFuncA feFuncB feFuncG feFuncR
   feGaussianBlur feMerge feMergeNode feMorphology feOffset`.split(/\s+/),
)

const SVG_NAMESPACE = 'http://www.w3.org/2000/svg'
const XLINK_NAMESPACE = 'http://www.w3.org/1999/xlink'
const MAX_LENGTH = 8_000_000
/** Drawing programs stay far below; the work for an element grows with those around it. */
const MAX_DEPTH = 256

/** Takes what draws out of an SVG text; throws when it is no SVG or would not draw in reasonable time. */
export function sanitizeSvg(text: string): SvgPicture {
  if (text.length > MAX_LENGTH) throw new Error('The SVG picture is too large')
  const styles = new StyleSheet()
  parse(text, { style: (css) => styles.add(css) })

  let size: Omit<SvgPicture, 'content'> | undefined
  const markup: string[] = []
  const prefix = shortHash(text)
  const cost = new ReferenceCost()
  let around: Styled | undefined
  parse(text, {
    open(tag) {
      around = styledOf(tag, around)
      const attributes = safeAttributes(tag, styles.declarationsFor(around, tag.attributes.style?.value))
      cost.enter(attributes)
      prefixIds(attributes, prefix)
      if (size) {
        markup.push(`<${tag.local}${serialize(attributes)}>`)
        return
      }
      if (tag.local !== 'svg') throw new Error('The picture is no SVG')
      size = rootSize(tag)
      // The root's own colours and strokes are inherited by everything in it.
      for (const name of ['width', 'height', 'viewBox', 'x', 'y', 'version', 'preserveAspectRatio'])
        attributes.delete(name)
      markup.push(`<g${serialize(attributes)}>`)
    },
    text: (content) => markup.push(escape(content)),
    close(tag, isRoot) {
      around = around?.parent
      cost.leave()
      markup.push(isRoot ? '</g>' : `</${tag.local}>`)
    },
  })
  if (!size) throw new Error('The picture is no SVG')
  cost.check()
  return { ...size, content: markup.join('') }
}

/** A whole SVG document of the picture. */
export function svgDocument({ width, height, viewBox, content }: SvgPicture): string {
  return (
    `<svg xmlns="${SVG_NAMESPACE}" xmlns:xlink="${XLINK_NAMESPACE}" ` +
    `width="${width}" height="${height}" viewBox="${viewBox}">${content}</svg>`
  )
}

/** Several pictures come to stand in one printed page, where equal ids would mix their parts up. */
function prefixIds(attributes: Map<string, string>, prefix: string): void {
  for (const [name, value] of attributes) {
    if (name === 'id') attributes.set(name, prefix + value)
    else if (name === 'xlink:href' && value.startsWith('#'))
      attributes.set(name, `#${prefix}${value.slice(1)}`)
    else if (value.includes('#'))
      attributes.set(
        name,
        value.replace(/url\(\s*["']?#([^"'()]+)(?![^"'()])["']?\s*\)/g, `url(#${prefix}$1)`),
      )
  }
}

function shortHash(text: string): string {
  let hash = 0
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 31) + text.charCodeAt(i)) | 0
  return `p${(hash >>> 0).toString(36)}-`
}

interface Reader {
  open?(tag: SaxesTagNS): void
  text?(content: string): void
  close?(tag: SaxesTagNS, isRoot: boolean): void
  style?(css: string): void
}

/** Reads the elements that draw; whatever else there is, with all that is in it, is passed over. */
function parse(text: string, reader: Reader): void {
  const parser = new SaxesParser({ xmlns: true, additionalNamespaces: { xlink: XLINK_NAMESPACE } })
  let skipped = 0
  let depth = 0
  let css: string | null = null
  // Entities can make a short text long enough to fill the memory.
  let length = 0
  const measure = (part: string) => {
    length += part.length
    if (length > MAX_LENGTH) throw new Error('The SVG picture is too large')
  }
  parser.on('error', (error) => {
    throw error
  })
  parser.on('doctype', (doctype) => {
    // Drawing programs name their namespaces by entities; one that holds another is left out.
    for (const [, name, value] of doctype.matchAll(/<!ENTITY\s+([\w.-]+)\s+"([^"&<]*)"\s*>/g))
      parser.ENTITIES[name!] = value!
  })
  parser.on('opentag', (tag) => {
    if (depth + skipped > MAX_DEPTH) throw new Error('The SVG picture nests its parts too deeply')
    for (const { value } of Object.values(tag.attributes)) measure(value)
    if (tag.local === 'style' && !skipped) css = ''
    const draws = (tag.uri === SVG_NAMESPACE || tag.uri === '') && ELEMENTS.has(tag.local)
    if (skipped || !draws) skipped++
    else {
      depth++
      reader.open?.(tag)
    }
  })
  const onText = (content: string) => {
    measure(content)
    if (css !== null) css += content
    else if (!skipped && depth) reader.text?.(content)
  }
  parser.on('text', onText)
  parser.on('cdata', onText)
  parser.on('closetag', (tag) => {
    if (css !== null && tag.local === 'style') {
      reader.style?.(css)
      css = null
    }
    if (skipped) skipped--
    else reader.close?.(tag, --depth === 0)
  })
  parser.write(text.replace(/^\uFEFF/, '').trimStart()).close()
}

function styledOf({ local, attributes }: SaxesTagNS, parent: Styled | undefined): Styled {
  const classes = attributes.class?.value.split(/\s+/) ?? []
  return { name: local, id: attributes.id?.value, classes, parent }
}

function safeAttributes(tag: SaxesTagNS, style: string): Map<string, string> {
  const safe = new Map<string, string>()
  for (const { local, prefix, value } of Object.values(tag.attributes)) {
    if (prefix === 'xmlns' || local === 'xmlns' || /^on/i.test(local)) continue
    if (local === 'href') {
      if (isSafeReference(tag.local, value)) safe.set('xlink:href', value.trim())
    } else if (prefix === 'xml' && local === 'space') safe.set('xml:space', value)
    else if (!prefix && local !== 'style' && local !== 'class' && safeDeclarations(`${local}:${value}`))
      safe.set(local, value)
  }
  if (style) safe.set('style', style)
  return safe
}

function isSafeReference(element: string, address: string): boolean {
  const url = address.trim()
  return element === 'image' ? /^data:image\/(png|jpe?g|gif|webp);base64,/i.test(url) : url.startsWith('#')
}

function rootSize(tag: SaxesTagNS): Omit<SvgPicture, 'content'> {
  const box = (tag.attributes.viewBox?.value ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number)
  if (box.length === 4 && box.every(Number.isFinite) && box[2]! > 0 && box[3]! > 0)
    return { width: box[2]!, height: box[3]!, viewBox: box.join(' ') }
  const [width, height] = ['width', 'height'].map((name) => pixelsOf(tag.attributes[name]?.value) || 100)
  return { width: width!, height: height!, viewBox: `0 0 ${width} ${height}` }
}

/** Pixels of the units that a picture's size may have. */
const UNITS: Partial<Record<string, number>> = {
  '': 1,
  px: 1,
  pt: 96 / 72,
  pc: 16,
  mm: 96 / 25.4,
  cm: 96 / 2.54,
  in: 96,
}

/** 0 for a share of what is around the picture. */
function pixelsOf(length = ''): number {
  const [, unit = ''] = /([a-z%]*)\s*$/i.exec(length) ?? []
  return parseFloat(length) * (UNITS[unit.toLowerCase()] ?? 0) || 0
}

function serialize(attributes: Map<string, string>): string {
  return Array.from(attributes, ([name, value]) => ` ${name}="${escape(value)}"`).join('')
}

function escape(text: string): string {
  return text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)
}
