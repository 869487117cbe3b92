/*
 * Recognises hand-drawn symbols by the colour, size and nearness of their parts, and records which
 * primitives make them up. Three detectors return markers scaled to the canvas; they share the
 * caller's `consumed` set, which each reads and adds to, so the order of calls can decide who gets
 * a stroke or text. `detectPrintedGlyphs` works apart from them: it starts a set of its own and
 * returns that alone, without markers. The cluster detectors compare points after each primitive's
 * matrix is applied, while the printed glyphs compare raw positions.
 */
import type { Point } from '@/model/elements'
import {
  captionOf,
  isBlack,
  isBoxedDangerRect,
  isBoxedDangerText,
  isCapYellowRect,
  isMinusVisibleText,
  isRed,
  isSpeedColorStroke,
  lineWidth,
} from './classify'
import {
  apply,
  boxAround,
  centerOf,
  ftextBoxCenter,
  ftextSize,
  pointAttribute,
  radiiOf,
  rawStrokePoints,
  type Box,
  type DrawnPrimitive,
  type Frame,
  type GlyphBox,
} from './primitives'

/*
 * Symbols that organisers draw by hand from strokes and texts. What belongs to one goes into `consumed`, and
 * is not drawn again. Lengths are those of the drawing frame.
 */

/** A red "-V". */
export type LessVisibleMarker = GlyphBox

/** One to three "!" in a red frame. */
export interface BoxedDangerMarker extends GlyphBox {
  /**
   * Characters of all the captions in the frame added up, from 1 to 3.
   */
  level: number
  /**
   * Texts, not characters: a single "!!!" has level 3 but counts 1 here.
   */
  consumedTextCount: number
}

/** A heading on its yellow box, with the letter of the box beside it. */
export interface CapHeadingMarker {
  /**
   * Middle of the heading's box, or of both boxes together when a letter box was found.
   */
  centerX: number
  centerY: number
  capType: 'cap' | 'cap_avg' | 'cap_calc'
  numberText: string
  /**
   * Empty when no letter box lies beside the heading; `capType` follows from it.
   */
  suffix: '' | 'A' | 'C'
  consumedTextCount: number
}

type Consumed = Set<DrawnPrimitive>

/**
 * Limits are tested before this scaling, so they don't depend on the canvas size. A box from x 10
 * to 30 at `scale.x` 2 gets w 40.
 */
function onCanvas(box: Box, { scale }: Frame): GlyphBox {
  const { x, y } = centerOf(box)
  return {
    centerX: x * scale.x,
    centerY: y * scale.y,
    w: (box.maxX - box.minX) * scale.x,
    h: (box.maxY - box.minY) * scale.y,
  }
}

/**
 * With the matrix applied, strokes that have different transforms can be measured against each
 * other.
 */
const placed = ({ element, matrix }: DrawnPrimitive): Point[] =>
  rawStrokePoints(element).map((point) => apply(matrix, point))

/**
 * Undefined for whatever isn't an `ftext`, which lets the detectors use it as a filter too.
 */
function captionCenter({ element, matrix }: DrawnPrimitive): Point | undefined {
  const center = element.localName === 'ftext' ? ftextBoxCenter(element) : undefined
  return center && apply(matrix, center)
}

/**
 * The edges count as inside, and `margin` widens the box on all four sides.
 */
const contains = ({ minX, minY, maxX, maxY }: Box, { x, y }: Point, margin = 0): boolean =>
  x >= minX - margin && x <= maxX + margin && y >= minY - margin && y <= maxY + margin

const isWithin = (value: number, min: number, max: number) => value >= min && value <= max

const MINUS_V_FLINE_MAX_LEN = 28
const MINUS_V_FLINE_MAX_WIDTH = 5
/** From the dash's middle, the "V" lies to its right. */
const MINUS_V_NEAR = { left: 10, right: 70, up: 25, down: 25 }
const MINUS_V_MAX_W = 75
const MINUS_V_MAX_H = 45
const MINUS_V_MIN_FLINES = 2

export function detectMinusVisibleClusters(
  primitives: readonly DrawnPrimitive[],
  frame: Frame,
  consumed: Consumed,
): LessVisibleMarker[] {
  return primitives.flatMap((text) => {
    const anchor = isMinusVisibleText(text.element) ? captionCenter(text) : undefined
    if (!anchor) return []
    // An anchor at (100, 100) gives a window from x 90 to 170 and y 75 to 125.
    const near = {
      minX: anchor.x - MINUS_V_NEAR.left,
      maxX: anchor.x + MINUS_V_NEAR.right,
      minY: anchor.y - MINUS_V_NEAR.up,
      maxY: anchor.y + MINUS_V_NEAR.down,
    }
    const strokes = primitives.filter((primitive) => {
      const { element } = primitive
      if (element.localName !== 'fline' || consumed.has(primitive)) return false
      if (!isRed(element) || lineWidth(element) > MINUS_V_FLINE_MAX_WIDTH) return false
      // The first two points stand for the stroke: their distance is its length, and both must lie
      // in the window.
      const [from, to] = placed(primitive)
      if (!from || !to || Math.hypot(to.x - from.x, to.y - from.y) > MINUS_V_FLINE_MAX_LEN) return false
      return contains(near, from) && contains(near, to)
    })
    // The anchor is always in the list, so there is a box even without strokes. It counts as a
    // point, without the extent of its text.
    const box = boxAround([anchor, ...strokes.flatMap(placed)])!
    const fits = box.maxX - box.minX <= MINUS_V_MAX_W && box.maxY - box.minY <= MINUS_V_MAX_H
    // Nothing is consumed until the group has passed, so the strokes of a rejected one remain for
    // other detectors.
    if (strokes.length < MINUS_V_MIN_FLINES || !fits) return []
    for (const member of [text, ...strokes]) consumed.add(member)
    return [onCanvas(box, frame)]
  })
}

/**
 * Smallest and largest size, spread into `isWithin` as its last two arguments.
 */
const BOXED_DANGER_W = [20, 110] as const
const BOXED_DANGER_H = [50, 130] as const
const BOXED_DANGER_NEAR = 6
const BOXED_DANGER_MAX_LEVEL = 3

export function detectBoxedDangerClusters(
  primitives: readonly DrawnPrimitive[],
  frame: Frame,
  consumed: Consumed,
): BoxedDangerMarker[] {
  return primitives.flatMap((rectangle) => {
    const box = isBoxedDangerRect(rectangle.element) ? boxAround(placed(rectangle)) : undefined
    if (!box) return []
    if (!isWithin(box.maxX - box.minX, ...BOXED_DANGER_W)) return []
    if (!isWithin(box.maxY - box.minY, ...BOXED_DANGER_H)) return []
    // A text belongs to the frame by its centre, which may lie up to 6 outside the edge.
    const marks = primitives.filter((primitive) => {
      const center = isBoxedDangerText(primitive.element) ? captionCenter(primitive) : undefined
      return center && !consumed.has(primitive) && contains(box, center, BOXED_DANGER_NEAR)
    })
    // "!!" and "!" make level 3. A frame without marks sums to 0 and drops out by the same range
    // check as one with four.
    const level = marks.reduce((sum, { element }) => sum + captionOf(element).length, 0)
    if (!isWithin(level, 1, BOXED_DANGER_MAX_LEVEL)) return []
    for (const member of [rectangle, ...marks]) consumed.add(member)
    return [{ ...onCanvas(box, frame), level, consumedTextCount: marks.length }]
  })
}

const CAP_RECT_W = [40, 170] as const
const CAP_RECT_H = [30, 110] as const
const CAP_NUMBER_MIN_FONT = 45
const CAP_SUFFIX_MAX_GAP = 6
const CAP_SUFFIX_TYPES = { A: 'cap_avg', C: 'cap_calc' } as const

/** How far apart two boxes are, along the axis where they are further. */
function boxGap(a: Box, b: Box): number {
  // Boxes that touch or overlap give 0, as no difference is then positive. Boxes 4 apart across
  // and 9 apart down give 9.
  return Math.max(0, a.minX - b.maxX, b.minX - a.maxX, a.minY - b.maxY, b.minY - a.maxY)
}

export function detectCapHeadingClusters(
  primitives: readonly DrawnPrimitive[],
  frame: Frame,
  consumed: Consumed,
): CapHeadingMarker[] {
  // Each yellow box can be a heading's or a letter's. The size limits are applied later and to the
  // heading's box alone, so a letter box may be smaller.
  const boxes = primitives.flatMap((primitive) => {
    const box = isCapYellowRect(primitive.element) ? boxAround(placed(primitive)) : undefined
    return box ? [{ primitive, box }] : []
  })
  // Reads `consumed` at the time of the call, so texts taken by an earlier heading no longer
  // count.
  const textsIn = (box: Box) =>
    primitives.filter((primitive) => {
      const center = captionCenter(primitive)
      return center && !consumed.has(primitive) && contains(box, center)
    })
  // Picks the nearest box that holds a single A or C. The heading itself is left out of the count,
  // because overlapping boxes can both contain it.
  const suffixBeside = (heading: DrawnPrimitive, box: Box) =>
    boxes
      .filter((other) => other.box !== box && !consumed.has(other.primitive))
      .map((other) => ({
        ...other,
        gap: boxGap(box, other.box),
        texts: textsIn(other.box).filter((text) => text !== heading),
      }))
      .filter(({ gap, texts }) => gap <= CAP_SUFFIX_MAX_GAP && texts.length === 1 && isSuffix(texts[0]!))
      .sort((a, b) => a.gap - b.gap)[0]

  return boxes.flatMap(({ primitive, box }) => {
    // The list was made beforehand, so it still holds letter boxes that an earlier heading has
    // taken.
    if (consumed.has(primitive)) return []
    if (!isWithin(box.maxX - box.minX, ...CAP_RECT_W) || !isWithin(box.maxY - box.minY, ...CAP_RECT_H))
      return []
    // A second text of any kind in the box rules it out as a heading.
    const [heading, ...others] = textsIn(box)
    if (!heading || others.length || !isHeading(heading)) return []
    const beside = suffixBeside(heading, box)
    const members = [primitive, heading, ...(beside ? [beside.primitive, ...beside.texts] : [])]
    for (const member of members) consumed.add(member)
    const whole = beside ? unionOf(box, beside.box) : box
    const { centerX, centerY } = onCanvas(whole, frame)
    // The cast holds because `suffixBeside` accepts a text only if `isSuffix` matched it.
    const suffix = beside ? (captionOf(beside.texts[0]!.element) as 'A' | 'C') : ''
    return [
      {
        centerX,
        centerY,
        capType: suffix ? CAP_SUFFIX_TYPES[suffix] : 'cap',
        numberText: captionOf(heading.element),
        suffix,
        consumedTextCount: beside ? 2 : 1,
      },
    ]
  })
}

const isSuffix = ({ element }: DrawnPrimitive) => /^[AC]$/.test(captionOf(element))

/**
 * Accepts 0 to 359, also with leading zeros such as "045"; "360" fails. Size is taken as drawn:
 * font size 30 at `scaleY` 1.5 just reaches 45, and a mirrored text with negative scale counts
 * alike.
 */
function isHeading({ element, scaleY }: DrawnPrimitive): boolean {
  const text = captionOf(element)
  const size = ftextSize(element) * Math.abs(scaleY)
  return /^\d{1,3}$/.test(text) && Number(text) < 360 && isBlack(element) && size >= CAP_NUMBER_MIN_FONT
}

const unionOf = (a: Box, b: Box): Box => ({
  minX: Math.min(a.minX, b.minX),
  minY: Math.min(a.minY, b.minY),
  maxX: Math.max(a.maxX, b.maxX),
  maxY: Math.max(a.maxY, b.maxY),
})

/** The largest radius of a circle, or undefined for what is none. */
function ringOf({ element }: DrawnPrimitive): { center: Point; radius: number } | undefined {
  // A circle without a position, or with no radius above 0, isn't a ring either.
  if (element.localName !== 'fcircle') return undefined
  const [center, radii] = [pointAttribute(element, 'pos'), radiiOf(element)]
  const radius = radii ? Math.max(radii.x, radii.y) : 0
  return center && radius > 0 ? { center, radius } : undefined
}

/** The texts that begin near a point. Their places are the file's own numbers: they move with their ring. */
function textsNear(
  primitives: readonly DrawnPrimitive[],
  { x, y }: Point,
  isNear: (distance: number) => boolean,
) {
  return primitives.filter(({ element }) => {
    const pos = element.localName === 'ftext' ? pointAttribute(element, 'pos') : undefined
    return pos && isNear(Math.hypot(pos.x - x, pos.y - y))
  })
}

/** Speed limits: the program has signs of its own for them. */
function detectSpeedGlyphs(primitives: readonly DrawnPrimitive[], consumed: Consumed): void {
  // The stroke is consumed whatever its shape; the ring is needed just to find its texts. A radius
  // of 20 takes in texts up to 32 away, whatever they say.
  for (const primitive of primitives) {
    if (!isSpeedColorStroke(primitive.element)) continue
    consumed.add(primitive)
    const ring = ringOf(primitive)
    if (!ring) continue
    for (const text of textsNear(primitives, ring.center, (away) => away <= 1.6 * ring.radius))
      consumed.add(text)
  }
}

/** The word at a reset, with the distance beside it: both follow the roadbook. */
function detectResetLabels(primitives: readonly DrawnPrimitive[], consumed: Consumed): void {
  // Upper and lower case are alike. The number needs a decimal sign: "12,5" goes with the label,
  // "12" stays.
  for (const label of primitives) {
    if (captionOf(label.element).toUpperCase() !== 'RESET') continue
    consumed.add(label)
    const pos = pointAttribute(label.element, 'pos')
    if (!pos) continue
    for (const text of textsNear(primitives, pos, (away) => away < 60))
      if (/^\d+[.,]\d+$/.test(captionOf(text.element))) consumed.add(text)
  }
}

/** The waypoint's number in its circle, which the row prints by itself. */
function detectDrawnNumberGlyphs(primitives: readonly DrawnPrimitive[], consumed: Consumed): void {
  // A circle is consumed only together with a number of plain digits near it, so other circles are
  // still drawn. Radius 20 reaches 30 far.
  for (const primitive of primitives) {
    const ring = ringOf(primitive)
    if (!ring) continue
    const numbers = textsNear(primitives, ring.center, (away) => away <= 1.5 * ring.radius).filter(
      ({ element }) => /^\d+$/.test(captionOf(element)),
    )
    if (numbers.length) for (const member of [primitive, ...numbers]) consumed.add(member)
  }
}

/** What the roadbook shows by itself. */
export function detectPrintedGlyphs(primitives: readonly DrawnPrimitive[]): Consumed {
  // The three passes add to this set without reading it, so their order doesn't matter and a
  // primitive found twice is held once.
  const consumed: Consumed = new Set()
  detectSpeedGlyphs(primitives, consumed)
  detectResetLabels(primitives, consumed)
  detectDrawnNumberGlyphs(primitives, consumed)
  return consumed
}
