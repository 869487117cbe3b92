import { complete, type Fields, type Form, list, number, record, scalar, sparseList, text } from './forms'

const point = record({ x: number, y: number }, 'x', 'y')
const pathStep: Form = (step) => (Array.isArray(step) ? step : undefined)

const iconOptions = record({
  open: number,
  clear: number,
  time: number,
  reset: number,
  timeAllowed: number,
  stageTime: number,
  zones: list(record({ type: text, direction: text, label: text }, 'type')),
  url: text,
  src: text,
})

const iconFields = {
  id: text,
  name: text,
  src: text,
  gpx_tags: text,
  type: text,
  position: text,
  options: iconOptions,
  smartTag: text,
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
  handles: sparseList(point),
  typeId: number,
  z: number,
}

/** One form for all kinds of elements: members of the same name are alike in all of them. */
export const elementFields = record({
  ...iconFields,
  ...road,
  eId: text,
  x: number,
  y: number,
  angle: number,
  scaleX: number,
  scaleY: number,
  roadIn: record(road),
  roadOut: record(road),
  path: list(pathStep),
  pathOffset: point,
  points: list(point),
  left: number,
  top: number,
  strokeWidth: number,
  strokeDashArray: list(number),
  text,
  // Texts among them are read where they are used, and stay as they are.
  width: scalar,
  height: number,
  maxWidth: number,
  maxHeight: number,
  fontSize: number,
  lineHeight: number,
  charSpacing: number,
  etDistanceIndex: number,
  etType: text,
  etCapSuffix: text,
  assetHash: text,
})

/** What a kind of element cannot be without. */
const essentials: Partial<Record<string, () => Fields>> = {
  Track: () => ({ roadIn: { handles: [] }, roadOut: { handles: [] } }),
  Text: () => ({ text: '' }),
  Line: () => ({ path: [] }),
  ArrowDistance: () => ({ points: [] }),
}

const wholeElement: Form = (value, reading) => {
  const fields = elementFields(value, reading) as Fields | undefined
  if (!fields?.type) return undefined
  const defaults = Object.hasOwn(essentials, fields.type as string) && essentials[fields.type as string]
  if (defaults) complete(fields, defaults())
  fields.eId ??= crypto.randomUUID()
  return fields
}

const elements = list(wholeElement)

export const sign = record({ icon, text, fontSize: number })

export const drawing = record({ elements })

export const notes = record({
  elements,
  sign,
  backgroundImageUrl: text,
})

export const etMarkers = list(
  record({
    index: number,
    type: text,
    trackPointId: text,
    etCapSuffix: text,
    distance: text,
    heading: number,
  }),
)

export const oldEtSlot = record({ type: text, trackPointId: text, trackPointUUID: text })
