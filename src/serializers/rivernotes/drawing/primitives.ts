import type { Point } from '@/model/elements'
import { attributeOf, childrenOf, numberOf, textOf } from '../xml'

/** Maps (x, y) to (a·x + c·y + e, b·x + d·y + f). */
type Matrix = readonly [a: number, b: number, c: number, d: number, e: number, f: number]

/** One line, shape, text or picture of a drawing, with all that the groups around it do to it. */
export interface DrawnPrimitive {
  element: Element
  /** From the element's own numbers to the program's drawing frame. */
  matrix: Matrix
  rotationRad: number
  scaleX: number
  scaleY: number
  /** Its place in the order of drawing. */
  sourceIndex: number
}

/** How a drawing frame of RiverNotes lies on a cell. */
export interface Frame {
  /** Drawing units of the cell for one of the frame. */
  scale: Point
  width: number
  height: number
}

export const TULIP_FRAME: Frame = { scale: { x: 239 / 269, y: 135 / 159 }, width: 239, height: 135 }
export const NOTES_FRAME: Frame = { scale: { x: 1, y: 135 / 159 }, width: 159, height: 135 }

const IDENTITY: Matrix = [1, 0, 0, 1, 0, 0]

export const apply = ([a, b, c, d, e, f]: Matrix, { x, y }: Point): Point => ({
  x: a * x + c * y + e,
  y: b * x + d * y + f,
})

function times([a, b, c, d, e, f]: Matrix, [a2, b2, c2, d2, e2, f2]: Matrix): Matrix {
  return [
    a * a2 + c * b2,
    b * a2 + d * b2,
    a * c2 + c * d2,
    b * c2 + d * d2,
    a * e2 + c * f2 + e,
    b * e2 + d * f2 + f,
  ]
}

interface Transform {
  tx: number
  ty: number
  sx: number
  sy: number
  rot: number
}

/** Undefined for an element that stays as its numbers say. */
function parseTransform(text: string): Transform | undefined {
  if (!text) return undefined
  const parts = text.trim().split(/\s+/).map(Number)
  if (parts.length < 5 || !parts.every(Number.isFinite)) return undefined
  const [tx, ty, sx, sy, rot] = parts as [number, number, number, number, number]
  return { tx, ty, sx, sy, rot }
}

function matrixAbout({ tx, ty, sx, sy, rot }: Transform, { x, y }: Point): Matrix {
  const [cos, sin] = [Math.cos(rot), Math.sin(rot)]
  const [a, b, c, d] = [cos * sx, sin * sx, -sin * sy, cos * sy]
  return [a, b, c, d, x + tx - a * x - c * y, y + ty - b * x - d * y]
}

type Placement = Omit<DrawnPrimitive, 'element' | 'sourceIndex'>

function placementOf(element: Element, around: Placement): Placement {
  const transform = parseTransform(attributeOf(element, 'transform'))
  if (!transform) return around
  // Everything turns and grows about its own middle.
  const pivot = (isText(element) ? ftextBoxCenter(element) : boundsCenter(element)) ?? { x: 0, y: 0 }
  return {
    matrix: times(around.matrix, matrixAbout(transform, pivot)),
    rotationRad: around.rotationRad + transform.rot,
    scaleX: around.scaleX * transform.sx,
    scaleY: around.scaleY * transform.sy,
  }
}

/** The elements of a drawing without their groups, in the order of drawing. */
export function flattenCanvas(canvas: readonly Element[]): DrawnPrimitive[] {
  const primitives: DrawnPrimitive[] = []
  const visit = (element: Element, around: Placement) => {
    const own = placementOf(element, around)
    if (element.localName === 'fgroup') for (const child of childrenOf(element)) visit(child, own)
    else primitives.push({ element, ...own, sourceIndex: primitives.length })
  }
  for (const element of canvas) visit(element, { matrix: IDENTITY, rotationRad: 0, scaleX: 1, scaleY: 1 })
  return primitives
}

const isText = (element: Element) => element.localName === 'ftext'

function pointOf(text: string): Point | undefined {
  const [x, y] = text.trim().split(/\s+/).map(Number)
  return Number.isFinite(x) && Number.isFinite(y) ? { x: x!, y: y! } : undefined
}

export const pointAttribute = (element: Element, name: string): Point | undefined =>
  pointOf(attributeOf(element, name))

/** The radii of a circle, which may be drawn as an ellipse. */
export function radiiOf(element: Element): Point | undefined {
  const radius = numberOf(attributeOf(element, 'radius'))
  return radius === null ? pointAttribute(element, 'radius') : { x: radius, y: radius }
}

const CURVE_SAMPLES = 8
const CIRCLE_SAMPLES = 36

/** The points of a line or shape in its own numbers; none when it cannot be read. */
export function rawStrokePoints(element: Element): Point[] {
  const points = (...names: string[]) => {
    const found = names.flatMap((name) => pointAttribute(element, name) ?? [])
    return found.length === names.length ? found : []
  }
  switch (element.localName) {
    case 'fline':
      return points('pos', 'endpos')
    case 'fspline':
    case 'fpolyline': {
      const through = childrenOf(element)
        .filter((child) => child.localName === 'pt')
        .flatMap((child) => pointOf(attributeOf(child, 'pos') || textOf(child)) ?? [])
      return through.length > 1 ? through : []
    }
    case 'fcurve':
      return bezier(points('pos', 'pos2', 'pos3', 'pos4'))
    case 'frectangle': {
      const [from, to] = points('pos', 'endpos')
      return from && to ? [from, { x: to.x, y: from.y }, to, { x: from.x, y: to.y }] : []
    }
    case 'fcircle': {
      const [[center], radii] = [points('pos'), radiiOf(element)]
      if (!center || !radii) return []
      return Array.from({ length: CIRCLE_SAMPLES }, (_, i) => {
        const angle = (i * 2 * Math.PI) / CIRCLE_SAMPLES
        return { x: center.x + Math.cos(angle) * radii.x, y: center.y + Math.sin(angle) * radii.y }
      })
    }
    default:
      return []
  }
}

function bezier([p0, p1, p2, p3]: Point[]): Point[] {
  if (!p0 || !p1 || !p2 || !p3) return []
  return Array.from({ length: CURVE_SAMPLES + 1 }, (_, i) => {
    const t = i / CURVE_SAMPLES
    const along = (axis: 'x' | 'y') =>
      (1 - t) ** 3 * p0[axis] +
      3 * (1 - t) ** 2 * t * p1[axis] +
      3 * (1 - t) * t ** 2 * p2[axis] +
      t ** 3 * p3[axis]
    return { x: along('x'), y: along('y') }
  })
}

export interface Box {
  minX: number
  minY: number
  maxX: number
  maxY: number
}

/** Where a symbol or picture stands on the cell. */
export interface GlyphBox {
  centerX: number
  centerY: number
  w: number
  h: number
}

export function boxAround(points: readonly Point[]): Box | undefined {
  if (!points.length) return undefined
  const box = { minX: Infinity, minY: Infinity, maxX: -Infinity, maxY: -Infinity }
  for (const { x, y } of points) {
    box.minX = Math.min(box.minX, x)
    box.minY = Math.min(box.minY, y)
    box.maxX = Math.max(box.maxX, x)
    box.maxY = Math.max(box.maxY, y)
  }
  return box
}

export const centerOf = ({ minX, minY, maxX, maxY }: Box): Point => ({
  x: (minX + maxX) / 2,
  y: (minY + maxY) / 2,
})

/** The points that reach furthest, without any transform. */
function outline(element: Element): Point[] {
  const [pos, endpos] = ['pos', 'endpos'].map((name) => pointAttribute(element, name))
  const corners = [pos, endpos].filter((point) => point !== undefined)
  switch (element.localName) {
    case 'fgroup': {
      const box = boxAround(childrenOf(element).flatMap(outline))
      return box
        ? [
            { x: box.minX, y: box.minY },
            { x: box.maxX, y: box.maxY },
          ]
        : []
    }
    case 'ftext': {
      const size = estimateFtextBox(element)
      return pos && size ? [...corners, { x: pos.x + size.w, y: pos.y + size.h }] : corners
    }
    case 'fpicture':
      return corners
    default:
      return rawStrokePoints(element)
  }
}

function boundsCenter(element: Element): Point | undefined {
  const box = boxAround(outline(element))
  return box && centerOf(box)
}

const NARROW_CHARACTER = /[!|iIl./:; ']/
export const FTEXT_LINE_HEIGHT = 1.2
const DEFAULT_FTEXT_SIZE = 35

/** The estimated width of a line, for a font of size 1. */
export function ftextLineEmWidth(line: string): number {
  let width = 0
  for (const character of line) width += NARROW_CHARACTER.test(character) ? 0.32 : 0.62
  return width
}

/** The lines of a text as they are seen. */
export function ftextLines(element: Element): string[] {
  return attributeOf(element, 'text')
    .split('\n')
    .map((line) => line.replace(/\s+/g, ' ').trim())
    .filter(Boolean)
}

export const ftextSize = (element: Element): number =>
  numberOf(attributeOf(element, 'size')) ?? DEFAULT_FTEXT_SIZE

export function textSize(lines: readonly string[], fontSize: number): { w: number; h: number } {
  return {
    w: fontSize * Math.max(0, ...lines.map(ftextLineEmWidth)),
    h: fontSize * FTEXT_LINE_HEIGHT * lines.length,
  }
}

function estimateFtextBox(element: Element): { w: number; h: number } | undefined {
  const lines = ftextLines(element)
  return lines.length ? textSize(lines, ftextSize(element)) : undefined
}

/** The middle of a text, which is placed by its upper left corner. */
export function ftextBoxCenter(element: Element): Point | undefined {
  const pos = pointAttribute(element, 'pos')
  const box = estimateFtextBox(element)
  return pos && box ? { x: pos.x + box.w / 2, y: pos.y + box.h / 2 } : pos
}

export const toCanvas = ({ matrix }: DrawnPrimitive, point: Point, { scale }: Frame): Point => {
  const { x, y } = apply(matrix, point)
  return { x: x * scale.x, y: y * scale.y }
}

/** The points of a line or shape on the cell, also those beyond its edge. */
export const canvasPoints = (primitive: DrawnPrimitive, frame: Frame): Point[] =>
  rawStrokePoints(primitive.element).map((point) => toCanvas(primitive, point, frame))
