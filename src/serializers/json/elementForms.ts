import type { Fields } from '@/utils/data/unknownFields'
import { type Form, keyword, list, number, orNull, record, scalar, text, words } from './forms'

const point = record({ x: number, y: number }, 'x', 'y')

/** A letter and its points, two numbers each. */
const pathStep: Form = (step) =>
  Array.isArray(step) &&
  step.length % 2 === 1 &&
  step.every((part, index) => (index ? Number.isFinite(part) : typeof part === 'string'))
    ? step
    : undefined

const NUMBER = String.raw`[\s,]*(-?[\d.]+(?:e-?\d+)?)`
const PATH_STEP = new RegExp(`([ML])${NUMBER}${NUMBER}|Z`, 'g')

/** Some imports wrote their paths as texts: "M 10 8.5 L 50 8.5 Z". */
function pathSteps(path: string): unknown[] {
  return Array.from(path.matchAll(PATH_STEP), ([, letter, x, y]) =>
    letter ? [letter, Number(x), Number(y)] : ['Z'],
  )
}

const pathStepList = list(pathStep)
const path: Form = (value, reading) =>
  pathStepList(typeof value === 'string' ? pathSteps(value) : value, reading)

const iconOptions = record({
  open: number,
  clear: number,
  time: number,
  reset: number,
  timeAllowed: orNull(number),
  stageTime: orNull(number),
  zones: list(record({ type: keyword, direction: keyword, label: text }, 'type')),
  url: text,
  src: text,
})

const iconFields = {
  eId: text,
  id: text,
  name: text,
  src: text,
  gpx_tags: text,
  type: keyword,
  position: text,
  options: iconOptions,
  smartTag: keyword,
  postRender: text,
  convert_to: text,
  location: text,
  template: record({ x: number, y: number }),
  map_color: text,
  bgcolor: text,
  canvasHints: record({ options: record({}) }),
  w: number,
  h: number,
  backgroundColor: text,
}

/** A copy of an icon that stands for itself, outside a drawing. */
export const icon = record(iconFields)

/** A road, or one half of the track. */
export const road = {
  start: point,
  end: point,
  handles: list(orNull(point)),
  typeId: number,
  z: number,
}

/** One form for all kinds of elements: members of the same name are alike in all of them. */
export const elementFields = record({
  ...iconFields,
  ...road,
  x: number,
  y: number,
  angle: number,
  scaleX: number,
  scaleY: number,
  roadIn: record(road),
  roadOut: record(road),
  path,
  pathOffset: point,
  points: list(point),
  left: number,
  top: number,
  strokeWidth: number,
  strokeDashArray: orNull(list(number)),
  text: words,
  // Texts among them are read where they are used, and stay as they are.
  width: scalar,
  height: number,
  maxWidth: number,
  maxHeight: number,
  fontSize: number,
  lineHeight: number,
  charSpacing: number,
  etDistanceIndex: number,
  etType: keyword,
  etCapSuffix: text,
  assetHash: keyword,
})

/** An element with what its kind cannot be without. */
const wholeElement: Form = (value, reading) => {
  const element = elementFields(value, reading) as Fields | undefined
  if (!element?.type) return undefined
  switch (element.type) {
    case 'Track':
      element.roadIn ??= { handles: [] }
      element.roadOut ??= { handles: [] }
      break
    case 'Text':
      element.text ??= ''
      break
    case 'Line':
      element.path ??= []
      break
    case 'ArrowDistance':
      element.points ??= []
  }
  return element
}

const elementList = list(wholeElement)

/** A cell knows its elements by their identity, so each needs one of its own. */
const elements: Form = (value, reading) => {
  const mended = elementList(value, reading) as Fields[] | undefined
  const seen = new Set<unknown>()
  for (const element of mended ?? []) {
    if (!element.eId || seen.has(element.eId)) element.eId = crypto.randomUUID()
    seen.add(element.eId)
  }
  return mended
}

export const sign = record({ icon, text: words, fontSize: number })

function drawingWith(members: Record<string, Form>): Form {
  const form = record({ elements, ...members })
  return (value, reading) => {
    const drawing = form(value, reading) as Fields | undefined
    if (drawing) drawing.elements ??= []
    return drawing
  }
}

export const drawing = drawingWith({})

export const notes = drawingWith({ sign, backgroundImageUrl: text })

export const etMarkers = list(
  record({
    index: number,
    type: keyword,
    trackPointId: text,
    etCapSuffix: text,
    distance: text,
    heading: number,
  }),
)

export const oldEtSlot = record({ type: keyword, trackPointId: text, trackPointUUID: text })
