import type { PathStep, Point } from '@/model/elements'
import { attributeOf } from '../xml'
import { hasSymbol, isFilled, isShape, lineWidth, rivernotesColorToCss } from './classify'
import { clipPolygonToBox, clipPolylineToBox } from './clipping'
import { canvasPoints, type DrawnPrimitive, type Frame } from './primitives'

/** Strokes of one look that are drawn in one go, such as a hatching. */
export interface DrawnLine {
  sourceIndex: number
  path: PathStep[]
  stroke: string
  strokeWidth: number
  strokeDashArray?: number[]
  fill: string
}

const DASHES: Record<string, number[]> = { '1': [8, 4], '2': [2, 4], '3': [10, 4, 2, 4] }
const ARROW_HEAD_LEN = 7
/** Between the stroke and each barb, in radians. */
const BARB_ANGLE = 0.5

/** To a tenth; adding 0 makes a zero of a negative one. */
export const roundTenth = (value: number): number => Math.round(value * 10) / 10 + 0

const step = (letter: 'M' | 'L', { x, y }: Point): PathStep => [letter, roundTenth(x), roundTenth(y)]

/** The path of one stroke within the cell; none when it lies outside. */
function subPath(primitive: DrawnPrimitive, frame: Frame): PathStep[] {
  const { element } = primitive
  const points = canvasPoints(primitive, frame)
  if (points.length < 2) return []
  const isClosed = isShape(element) || attributeOf(element, 'closed') === 'true'
  const clipped = (isClosed ? clipPolygonToBox : clipPolylineToBox)(points, frame)
  if (clipped.length < 2) return []
  const path = clipped.map((point, index) => step(index ? 'L' : 'M', point))
  if (isClosed) return [...path, ['Z']]
  if (hasSymbol(element, 'end', 'arrow'))
    path.push(...barbs(clipped.at(-2)!, clipped.at(-1)!, points.at(-1)!))
  if (hasSymbol(element, 'start', 'arrow')) path.push(...barbs(clipped[1]!, clipped[0]!, points[0]!))
  return path
}

/** An arrow head, unless the arrow's own tip lies outside the cell. */
function barbs(from: Point, tip: Point, ownTip: Point): PathStep[] {
  if (Math.hypot(tip.x - ownTip.x, tip.y - ownTip.y) > 0.05) return []
  const back = Math.atan2(tip.y - from.y, tip.x - from.x) + Math.PI
  return [back - BARB_ANGLE, back + BARB_ANGLE].flatMap((angle) => [
    step('M', tip),
    step('L', {
      x: tip.x + Math.cos(angle) * ARROW_HEAD_LEN,
      y: tip.y + Math.sin(angle) * ARROW_HEAD_LEN,
    }),
  ])
}

type Style = Omit<DrawnLine, 'sourceIndex' | 'path'>

function decorationStyle({ element, scaleX, scaleY }: DrawnPrimitive, { scale }: Frame): Style {
  const factor = ((scale.x + scale.y) / 2) * ((Math.abs(scaleX) + Math.abs(scaleY)) / 2)
  return {
    stroke: rivernotesColorToCss(attributeOf(element, 'color')),
    strokeWidth: Math.max(0.5, roundTenth(lineWidth(element) * factor)),
    strokeDashArray: DASHES[attributeOf(element, 'linestyle')],
    fill: isFilled(element) ? rivernotesColorToCss(attributeOf(element, 'fillcolor')) : 'transparent',
  }
}

/** Gathers what is drawn as it stands. Strokes of one look that follow each other become one line. */
export class DecorationCollector {
  readonly lines: DrawnLine[] = []
  private run?: { line: DrawnLine; key: string }

  constructor(private readonly frame: Frame) {}

  add(primitive: DrawnPrimitive): void {
    const path = subPath(primitive, this.frame)
    if (!path.length) return
    const style = decorationStyle(primitive, this.frame)
    const key = JSON.stringify(style)
    if (this.run?.key === key) {
      this.run.line.path.push(...path)
      return
    }
    const line = { sourceIndex: primitive.sourceIndex, path, ...style }
    this.lines.push(line)
    this.run = { line, key }
  }

  /** Something else has been drawn over the last stroke. */
  breakRun(): void {
    this.run = undefined
  }
}
