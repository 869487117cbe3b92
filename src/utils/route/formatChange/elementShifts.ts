import type { LayeredElement, RoadSegment } from '@/model/elements'
import { round2 } from '@/utils/data/round2'

export interface CanvasChangeCount {
  moved: number
  offCanvas: number
}

type Elements = readonly LayeredElement[]

/** The places and sizes that one kind or another stores; files may hold other types in them. */
interface Measures {
  x?: number
  left?: number
  w?: number
  width?: number
  scaleX?: number
  points?: readonly { x?: number }[]
  roadIn?: RoadSegment
  roadOut?: RoadSegment
}

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value)

/**
 * The horizontal positions that an element occupies. Roads have none: they are drawn from the track,
 * which centres itself until the author drags its junction.
 */
export function anchorsOf(element: LayeredElement): number[] {
  const { x, left, w, width, scaleX, points, roadIn, roadOut }: Measures = element as Measures
  const scale = isNumber(scaleX) ? scaleX : 1
  const anchors: (number | undefined)[] = []
  if (isNumber(x)) {
    const size = [w, width].find(isNumber) ?? 0
    const half = Math.abs(size * scale) / 2
    anchors.push(x - half, x + half)
  }
  if (isNumber(left)) anchors.push(left, left + Math.abs((isNumber(width) ? width : 0) * scale))
  if (Array.isArray(points)) anchors.push(...points.map((point) => point?.x))
  if (element.type === 'Track') anchors.push(roadIn?.start?.x, roadOut?.start?.x)
  return anchors.filter(isNumber)
}

export function isOffCanvas(element: LayeredElement, width: number): boolean {
  return anchorsOf(element).some((x) => x < 0 || x > width)
}

/** A copy with the named numbers changed, or the record itself when it holds none of them. */
function withNumbers<T extends object>(
  record: T,
  keys: readonly string[],
  change: (value: number) => number,
): T {
  const own = record as Record<string, unknown>
  const changed = keys.flatMap((key) => {
    const value = own[key]
    return isNumber(value) ? [[key, round2(change(value))]] : []
  })
  return changed.length === 0 ? record : { ...record, ...Object.fromEntries(changed) }
}

/** The same for the points of an arrow. */
function withPoints<T extends LayeredElement>(element: T, change: (x: number) => number): T {
  if (!('points' in element) || !Array.isArray(element.points)) return element
  const points = element.points.map((point) => (point ? withNumbers(point, ['x'], change) : point))
  return points.some((point, index) => point !== element.points[index]) ? { ...element, points } : element
}

function shifted(element: LayeredElement, dx: number): LayeredElement {
  const move = (x: number) => x + dx
  const moved = withPoints(withNumbers(element, ['x', 'left'], move), move)
  if (moved.type !== 'Track') return moved
  const segment = (road: RoadSegment): RoadSegment =>
    isNumber(road?.start?.x) ? { ...road, start: withNumbers(road.start, ['x'], move) } : road
  const [roadIn, roadOut] = [segment(moved.roadIn), segment(moved.roadOut)]
  return roadIn === moved.roadIn && roadOut === moved.roadOut ? moved : { ...moved, roadIn, roadOut }
}

/** What holds an element's size: an icon's width, unless it has a scale. */
function sizeFields(element: LayeredElement): readonly string[] {
  if (element.type === 'Text') return ['width', 'maxWidth', 'maxHeight', 'fontSize']
  const scaled = element.type === 'Line' || isNumber(element.scaleX) || isNumber(element.scaleY)
  return scaled ? ['scaleX', 'scaleY'] : ['w', 'h']
}

function scaled(element: LayeredElement, ratio: number): LayeredElement {
  const scale = (value: number) => value * ratio
  return withPoints(withNumbers(element, ['x', 'left', ...sizeFields(element)], scale), scale)
}

export interface ChangedElements<T> extends CanvasChangeCount {
  elements: T
}

function change<T extends Elements | undefined>(
  elements: T,
  width: number,
  edit?: (element: LayeredElement) => LayeredElement,
): ChangedElements<T> {
  const before = elements ?? []
  const after = edit ? before.map(edit) : before
  const moved = after.filter((element, index) => element !== before[index]).length
  const offCanvas = after.filter((element) => isOffCanvas(element, width)).length
  return { elements: moved > 0 ? (after as T) : elements, moved, offCanvas }
}

/** Moves a tulip's elements sideways, and counts those outside the new width. */
export function shiftElements<T extends Elements | undefined>(elements: T, dx: number, width: number) {
  return change(elements, width, dx === 0 ? undefined : (element) => shifted(element, dx))
}

/** Fits the elements of the notes, a free panel, into another width. */
export function scaleElements<T extends Elements | undefined>(elements: T, ratio: number, width: number) {
  return change(elements, width, ratio > 0 && ratio !== 1 ? (element) => scaled(element, ratio) : undefined)
}
