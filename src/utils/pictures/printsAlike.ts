const NUMBER = String.raw`[-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?`
/** The PDF writer refuses one without a length. */
const DASH = String.raw`(?:0*[1-9]\d*(?:\.\d*)?|0*\.0*[1-9]\d*)`
const all = (pattern: string): RegExp => new RegExp(`^\\s*(?:${pattern})\\s*$`, 'i')

const length = all(`${NUMBER}(?:px)?`)
const number = all(NUMBER)
const share = all(String.raw`0|1|0?\.\d+|[01]\.0*`)
const color =
  /^(?:none|black|white|red|green|blue|yellow|orange|gray|#(?:[\dA-Fa-f]{3}){1,2}|rgb\((?:\s*\d+\s*,){2}\s*\d+\s*\))$/
const numbers = /^[-+\d.e\s,]*$/i
const rule = all('nonzero|evenodd')
const anything = /^/

/** What the PDF writer draws as the browser does, with the values for which it has been compared. */
const DRAWN: Record<string, RegExp> = {
  id: anything,
  'enable-background': anything,
  'xml:space': anything,
  d: /^[-+\d.\s,a-z]*$/i,
  points: numbers,
  transform: /^(?:[\s,]*(?:matrix|translate|scale|rotate|skewX|skewY)\([-+\d.e\s,]+\))*\s*$/,
  x: length,
  y: length,
  width: length,
  height: length,
  cx: length,
  cy: length,
  r: length,
  rx: length,
  ry: length,
  x1: length,
  y1: length,
  x2: length,
  y2: length,
  fill: color,
  'fill-rule': rule,
  'fill-opacity': share,
  'clip-rule': rule,
  opacity: all(String.raw`1(?:\.0*)?`),
  stroke: color,
  'stroke-width': length,
  'stroke-opacity': share,
  'stroke-linecap': all('butt|round|square'),
  'stroke-linejoin': all('miter|round|bevel'),
  'stroke-miterlimit': number,
  'stroke-dasharray': all(`none|${DASH}(?:[\\s,]+${DASH})*`),
  'stroke-dashoffset': length,
}
/** Of the attributes above, those that a style may set as well. */
const IN_STYLES = /^(?:enable-background|fill|clip-rule|opacity|stroke)/

const TAG = /<([\w:]+)([^>]*)>/g
const ELEMENTS = new Set(['g', 'path', 'rect', 'circle', 'ellipse', 'line', 'polyline', 'polygon'])
const ATTRIBUTE = /([\w:-]+)="([^"]*)"/g

/** True for the content of a cleaned picture whose vectors look in a PDF as they do on the screen. */
export function printsAlike(content: string): boolean {
  for (const [, element, attributes] of content.matchAll(TAG)) {
    if (!ELEMENTS.has(element!)) return false
    for (const [, name, value] of attributes!.matchAll(ATTRIBUTE))
      if (name === 'style' ? !value!.split(';').every(isDrawnStyle) : !isDrawn(name!, value!)) return false
  }
  return true
}

const isDrawn = (name: string, value: string): boolean =>
  name.startsWith('data-') || (Object.hasOwn(DRAWN, name) && DRAWN[name]!.test(value))

function isDrawnStyle(declaration: string): boolean {
  const [, name, value] = /^\s*([\w-]+)\s*:(.*)$/s.exec(declaration) ?? []
  return !declaration.trim() || (name !== undefined && IN_STYLES.test(name) && isDrawn(name, value!))
}
