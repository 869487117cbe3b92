import { attributeOf, numberOf } from '../xml'
import { ftextLines, type DrawnPrimitive } from './primitives'

/** What the program draws at the end of a line. */
const SYMBOLS = { ball: '1', arrow: '2', bar: '4' } as const
const ENDS = { start: 'startsymbol', end: 'endsymbol' } as const

export const hasSymbol = (element: Element, end: keyof typeof ENDS, symbol: keyof typeof SYMBOLS): boolean =>
  attributeOf(element, ENDS[end]) === SYMBOLS[symbol]

export const lineWidth = (element: Element): number => numberOf(attributeOf(element, 'linewidth')) ?? 0

type ColorAttribute = 'color' | 'fillcolor'

/** Blue, green and red as the last six digits of a colour, which begins with its opacity. */
const colorSuffix = (element: Element, attribute: ColorAttribute = 'color'): string =>
  attributeOf(element, attribute).slice(-6).toUpperCase()

const BLACK = '000000'
const RED = '0000FF'
const YELLOW = '00FFFF'

export const isBlack = (element: Element): boolean => colorSuffix(element) === BLACK
export const isRed = (element: Element): boolean => colorSuffix(element) === RED

/** The bytes of a colour; not a number where there is none. */
function channels(element: Element, attribute?: ColorAttribute): { r: number; g: number; b: number } {
  const suffix = colorSuffix(element, attribute)
  const byte = (at: number) => (suffix.length < 6 ? NaN : parseInt(suffix.slice(at, at + 2), 16))
  return { b: byte(0), g: byte(2), r: byte(4) }
}

export function rivernotesColorToCss(text: string): string {
  const [, blue, green, red] = /^[\da-f]{2}([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(text.trim()) ?? []
  const byte = (digits = '0') => parseInt(digits, 16)
  return `rgb(${byte(red)},${byte(green)},${byte(blue)})`
}

const OPEN_STROKES = ['fline', 'fspline', 'fcurve', 'fpolyline']
const SHAPES = ['frectangle', 'fcircle']

export const isOpenStroke = ({ localName }: Element): boolean => OPEN_STROKES.includes(localName)
export const isShape = ({ localName }: Element): boolean => SHAPES.includes(localName)
export const isStroke = (element: Element): boolean => isOpenStroke(element) || isShape(element)
export const isFilled = (element: Element): boolean => attributeOf(element, 'filled') === 'true'

/** The blue of the route, not the azure of some decorations. */
export function isRouteColor(element: Element): boolean {
  const { r, g, b } = channels(element)
  return b > 150 && g < 120 && r < 120
}

const MAIN_TRACK_MIN_WIDTH = 4
const TICK_STUB_MAX_WIDTH = 2.5
const WIDE_STROKE_MIN = 6
const NARROW_ROAD_MIN = 3

export const isMainTrackStroke = (element: Element): boolean =>
  isOpenStroke(element) && isRouteColor(element) && lineWidth(element) >= MAIN_TRACK_MIN_WIDTH

/** The thin line that shows on the track where the distance counts. */
export const isDistanceTick = (element: Element): boolean =>
  element.localName === 'fline' &&
  isBlack(element) &&
  lineWidth(element) <= TICK_STUB_MAX_WIDTH &&
  !hasSymbol(element, 'start', 'arrow') &&
  !hasSymbol(element, 'end', 'arrow')

export function isRedHashMark(element: Element): boolean {
  const { r, g, b } = channels(element)
  return element.localName === 'fline' && r > 150 && g < 100 && b < 100
}

export function isRoundaboutCircle(element: Element): boolean {
  const { r, g, b } = channels(element)
  const isRing = element.localName === 'fcircle' && !isFilled(element)
  return isRing && r < 90 && g < 90 && b < 90 && lineWidth(element) >= NARROW_ROAD_MIN
}

export const isSideRoadStroke = (element: Element, minWidth = WIDE_STROKE_MIN): boolean =>
  isOpenStroke(element) && isBlack(element) && lineWidth(element) >= minWidth

/** Some organisers draw all their roads thin: where there is no wide one, these are the roads. */
export const sideRoadMinWidthFor = (primitives: readonly DrawnPrimitive[]): number =>
  primitives.some(({ element }) => isSideRoadStroke(element)) ? WIDE_STROKE_MIN : NARROW_ROAD_MIN

/** The colour behind a row. */
export function isGreenRowFill(element: Element): boolean {
  const { r, g, b } = channels(element, 'fillcolor')
  return element.localName === 'frectangle' && isFilled(element) && g > 150 && g > r + 40 && g > b + 40
}

export function isRedControlDisc(element: Element): boolean {
  const { r, g, b } = channels(element, 'fillcolor')
  return element.localName === 'fcircle' && isFilled(element) && r > 150 && g < 100 && b < 100
}

export function isSpeedColorStroke(element: Element): boolean {
  const { r, g, b } = channels(element)
  return isStroke(element) && r > 200 && g > 60 && g < 190 && b < 80
}

export const isMinusVisibleText = (element: Element): boolean => captionOf(element) === '-' && isRed(element)

export const isBoxedDangerRect = (element: Element): boolean =>
  element.localName === 'frectangle' && isRed(element) && attributeOf(element, 'filled') === 'false'

export const isBoxedDangerText = (element: Element): boolean =>
  isRed(element) && /^!{1,3}$/.test(captionOf(element))

export const isCapYellowRect = (element: Element): boolean =>
  element.localName === 'frectangle' && isFilled(element) && colorSuffix(element, 'fillcolor') === YELLOW

/** What a text says; nothing for other elements. */
export const captionOf = (element: Element): string =>
  element.localName === 'ftext' ? ftextLines(element).join('\n') : ''

/** The program's road type for a line style: tarmac with two edges, off track in dashes, or a track. */
export function strokeTypeId(element: Element): number {
  const style = attributeOf(element, 'linestyle')
  if (style === '15') return 18
  return style === '1' ? 16 : 17
}
