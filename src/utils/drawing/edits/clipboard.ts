import { TULIP_CENTER_Y } from '@/constants'
import { tulipWidthFor } from '@/formatGeometry'
import type { LayeredElement, Point, RoadElement } from '@/model/elements'
import type { Format, SectionHeader } from '@/model/types'
import { drawing } from '@/serializers/json/elementForms'
import { isStageStart } from '@/model/sections'
import { sectionHeader } from '@/serializers/json/routeForm'
import type { Size } from '../measure/boxes'
import { keepInside } from './keepInside'
import { fieldsOf, isFields, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'

/** One copied element. Its members are JSON texts inside the JSON of the whole. */
interface CanvasClipboardEntry {
  rtf: string
  html?: string
  text?: string
  /** Of a stage start: what its author has typed into the header that goes with it. */
  header?: string
}

/** What the clipboard's plain text says while it holds elements. */
export const ELEMENTS_ON_CLIPBOARD = 'Multiple'

const PASTE_OFFSET = 15
const COPIED_AS_THEY_ARE: ReadonlySet<unknown> = new Set(['Line', 'ArrowDistance', 'Road'])

/** The copied elements as text. Icons take along the pictures that they share with others. */
export function writeEntries(
  elements: readonly { element: LayeredElement; shownText?: string }[],
  iconAssets: Readonly<Record<string, string>>,
  sectionHeader?: SectionHeader,
): string {
  const entries = elements.flatMap(({ element, shownText = '' }): CanvasClipboardEntry[] => {
    switch (element.type) {
      case 'Text':
        return [
          {
            rtf: JSON.stringify({ text: { text: shownText } }),
            html: JSON.stringify(element),
            text: shownText,
          },
        ]
      case 'Icon': {
        const { assetHash, src } = element
        const icon = assetHash && !src ? { ...element, src: iconAssets[assetHash] ?? '' } : element
        const header = isStageStart(element) && sectionHeader ? JSON.stringify(sectionHeader) : undefined
        return [{ rtf: JSON.stringify({ icon }), html: JSON.stringify(icon), header }]
      }
      case 'Line':
      case 'ArrowDistance':
      case 'Road':
        return [{ rtf: JSON.stringify(element) }]
      default:
        return []
    }
  })
  return JSON.stringify(entries)
}

/** What the copied texts say, for a field that takes only letters; undefined when the text holds no elements. */
export function copiedLetters(rtf: string): string | undefined {
  const list = parse(rtf)
  if (!Array.isArray(list)) return undefined
  return list
    .flatMap((entry) => (isFields(entry) && typeof entry.text === 'string' ? entry.text : []))
    .join('\n')
}

export interface Pasted {
  elements: LayeredElement[]
  /** Pictures that the roadbook keeps once for several icons. */
  assets: { hash: string; src: string }[]
  /** Came with a stage start. */
  sectionHeader?: SectionHeader
}

/** Reads copied elements; null when the text holds none of ours. A single one goes to the pointer. */
export function readEntries(rtf: string, at: Point | undefined, format: Format): Pasted | null {
  const list = parse(rtf)
  if (list === undefined) return null
  const entries = listOf(list)
  const isAlone = entries.length === 1
  const placeOf = ({ x, y }: Fields): Point => {
    if (isAlone && at) return at
    const shift = isAlone ? PASTE_OFFSET : 0
    const middle = { x: tulipWidthFor(format) / 2 - 25, y: TULIP_CENTER_Y - 25 }
    return { x: (numberOf(x) ?? middle.x) + shift, y: (numberOf(y) ?? middle.y) + shift }
  }

  const elements: Fields[] = []
  const assets: Pasted['assets'] = []
  for (const entry of entries.filter(isFields)) {
    const copied = fieldsOf(parse(entry.rtf))
    const stored = fieldsOf(parse(entry.html))
    const eId = crypto.randomUUID()
    if (isFields(copied.icon)) {
      const icon: Fields = { ...copied.icon, ...stored, type: 'Icon', eId, ...placeOf(copied.icon) }
      const [hash, src] = [textOf(icon.assetHash), textOf(icon.src)]
      if (hash !== null && src) {
        assets.push({ hash, src })
        icon.src = ''
      }
      elements.push(icon)
    } else if (isFields(copied.text))
      elements.push({ ...copied.text, ...stored, type: 'Text', eId, ...placeOf(stored) })
    else if (COPIED_AS_THEY_ARE.has(copied.type)) elements.push({ ...copied, eId })
  }
  const headers = entries.filter(isFields).map(({ header }) => parse(header))
  const pasted = { elements, assets, sectionHeader: headers.find(isFields) }
  // Another program may have written them.
  drawing(pasted, { skipped: 0 })
  sectionHeader(pasted.sectionHeader, { skipped: 0 })
  return pasted as unknown as Pasted
}

/** Pasted several times, a copy comes to lie beside the one before, not over it, and whole in the cell. */
export function besideLikes(
  copy: LayeredElement,
  present: readonly LayeredElement[],
  cell: Size,
): LayeredElement {
  if (copy.type === 'Road') return besideRoads(copy, present)
  const taken = new Set(present.map(placeOf))
  const whole = keepInside(copy, cell)
  // To the lower right, and from the cell's edge back.
  for (const step of [0, 1, 2, 3, 4, 5, 6, 7, -1, -2, -3, -4, -5, -6, -7]) {
    const moved = keepInside(movedBy(whole, step * PASTE_OFFSET), cell)
    if (!taken.has(placeOf(moved))) return moved
  }
  return whole
}

function placeOf(element: LayeredElement): string {
  if (element.type === 'ArrowDistance') return element.points.map(({ x, y }) => `${x} ${y}`).join()
  return element.type === 'Line' ? `${element.left} ${element.top}` : `${element.x} ${element.y}`
}

function movedBy(element: LayeredElement, shift: number): LayeredElement {
  const move = ({ x, y }: Point) => ({ x: x + shift, y: y + shift })
  if (element.type === 'ArrowDistance') return { ...element, points: element.points.map(move) }
  if (element.type !== 'Line') return { ...element, ...move({ x: element.x ?? 0, y: element.y ?? 0 }) }
  const { left = 0, top = 0 } = element
  return { ...element, left: left + shift, top: top + shift }
}

/** A road keeps its beginning at the junction and ends elsewhere. */
function besideRoads(copy: RoadElement, present: readonly LayeredElement[]): RoadElement {
  const { end } = copy
  const isTaken = ({ x, y }: Point) =>
    present.some((other) => other.type === 'Road' && other.end?.x === x && other.end.y === y)
  if (!end || !isTaken(end)) return copy
  return besideRoads({ ...copy, end: { x: end.x + PASTE_OFFSET, y: end.y } }, present)
}

function parse(text: unknown): unknown {
  if (typeof text !== 'string' || !text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
