import { FabricObject } from 'fabric'
import type { Point } from '@/model/elements'
import { boxAroundMarks, type Mark } from '@/utils/drawing/tulip/marks'

/** Half pixels of the page. */
const HIT_PADDING = 10

/** Lines, filled shapes and discs in drawing units, as one object on a canvas. */
export class MarksShape extends FabricObject {
  static override type = 'Marks'
  marks: readonly Mark[] = []
  /** What prints, where that differs. */
  printedMarks?: readonly Mark[]
  /** Where the marks' middle lies in drawing units while the object has not been moved. */
  private middle: Point = { x: 0, y: 0 }

  constructor(marks: readonly Mark[], options: Partial<FabricObject> = {}) {
    // Thin lines are taken from a little beside them.
    super({ strokeWidth: 0, padding: HIT_PADDING, cornerSize: 18, ...options })
    this.show(marks)
  }

  /** Shows other marks in place of the present ones. */
  show(marks: readonly Mark[]): void {
    this.marks = marks
    const { left, top, right, bottom } = boxAroundMarks(marks)
    this.middle = { x: (left + right) / 2, y: (top + bottom) / 2 }
    this.set({ width: right - left, height: bottom - top, left: this.middle.x, top: this.middle.y })
    this.setCoords()
  }

  /** How far the object has been dragged since its marks were last set. */
  get moved(): Point {
    return { x: this.left - this.middle.x, y: this.top - this.middle.y }
  }

  override _render(ctx: CanvasRenderingContext2D): void {
    ctx.translate(-this.middle.x, -this.middle.y)
    for (const mark of this.marks) drawMark(ctx, mark)
  }

  override toSVG(): string {
    const { x, y } = this.middle
    const marks = (this.printedMarks ?? this.marks).map(markSvg).join('\n')
    return `<g ${this.getSvgTransform(false, ` translate(${-x} ${-y})`)}>\n${marks}\n</g>\n`
  }
}

function drawMark(ctx: CanvasRenderingContext2D, mark: Mark): void {
  ctx.beginPath()
  if (mark.kind === 'disc') ctx.arc(mark.center.x, mark.center.y, mark.radius, 0, 2 * Math.PI)
  else for (const { x, y } of mark.points) ctx.lineTo(x, y)
  if (mark.kind !== 'line') {
    ctx.fillStyle = mark.fill
    ctx.fill()
    return
  }
  ctx.strokeStyle = mark.stroke
  ctx.lineWidth = mark.width
  ctx.lineCap = mark.cap ?? 'round'
  ctx.lineJoin = 'round'
  ctx.globalAlpha = mark.opacity ?? 1
  ctx.setLineDash(mark.dash ? [...mark.dash] : [])
  ctx.stroke()
  ctx.globalAlpha = 1
}

const round = (value: number) => Math.round(value * 1000) / 1000

function markSvg(mark: Mark): string {
  if (mark.kind === 'disc')
    return `<circle cx="${round(mark.center.x)}" cy="${round(mark.center.y)}" r="${mark.radius}" fill="${mark.fill}"/>`
  const points = mark.points.map(({ x, y }) => `${round(x)},${round(y)}`).join(' ')
  if (mark.kind === 'shape') {
    // Without an edge of its own, light shows between an arrow's head and its line.
    const edge = `stroke="${mark.fill}" stroke-width="0.6" stroke-linejoin="round"`
    return `<polygon points="${points}" fill="${mark.fill}" ${edge}/>`
  }
  const attributes = {
    stroke: mark.stroke,
    'stroke-width': mark.width,
    // On paper roads end square, flush with the bar across a closed one.
    'stroke-linecap': mark.cap,
    'stroke-linejoin': 'round',
    'stroke-dasharray': mark.dash?.join(' '),
    'stroke-opacity': mark.opacity,
  }
  const given = Object.entries(attributes).filter(([, value]) => value !== undefined)
  const line = `<polyline points="${points}" fill="none" ${given.map(([name, value]) => `${name}="${value}"`).join(' ')}/>`
  return mark.cap || mark.dash ? line : startDisc(mark) + line
}

/** Fills the notch where lines that end square meet at the junction. */
function startDisc({ points, width, stroke }: Extract<Mark, { kind: 'line' }>): string {
  const { x, y } = points[0]!
  return `<circle cx="${round(x)}" cy="${round(y)}" r="${round(width / 2)}" fill="${stroke}"/>`
}
