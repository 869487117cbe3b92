import { ROAD_IN_LENGTH } from '@/constants'
import type { Point, RoadElement } from '@/model/elements'
import { fieldsOf, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { fromJunction } from './tulipFrame'

const MAX_RECON_HANDLES = 6

/** The points that a drawn road runs through, relative to the junction. */
export function tulipRoadAnchors(road: Fields): Point[] {
  const drawn = listOf(road.paths)
    .map((path) => listOf(fieldsOf(path).path))
    .find((path) => path.length)
  return (drawn ?? []).flatMap((segment) => {
    const parts = listOf(segment)
    // The command comes first, the point that it leads to last.
    const [x, y] = parts.length < 3 ? [null, null] : parts.slice(-2).map(numberOf)
    return typeof x === 'number' && typeof y === 'number' ? [fromJunction(x, y)] : []
  })
}

/** The points between the ends, or as many of them as a road takes. */
export function sampleHandles(anchors: readonly Point[]): Point[] {
  const interior = anchors.slice(1, -1)
  if (interior.length <= MAX_RECON_HANDLES) return interior
  const step = (interior.length - 1) / (MAX_RECON_HANDLES - 1)
  return Array.from({ length: MAX_RECON_HANDLES }, (_, i) => interior[Math.round(i * step)]!)
}

/** The app's way in is longer than the program's: it would run out of the tulip. */
export function capRoadLength(anchors: readonly Point[]): Point[] {
  const [from, to] = [anchors[0]!, anchors.at(-1)!]
  const length = Math.hypot(to.x - from.x, to.y - from.y)
  if (length <= ROAD_IN_LENGTH) return [...anchors]
  const factor = ROAD_IN_LENGTH / length
  return anchors.map(({ x, y }) => ({
    x: from.x + (x - from.x) * factor,
    y: from.y + (y - from.y) * factor,
  }))
}

/** True for a side road that is the way in drawn once more. */
export function isDownwardLeadInLike(anchors: readonly Point[]): boolean {
  const [first, last] = [anchors[0], anchors.at(-1)]
  if (!first || !last || anchors.length < 2) return false
  return Math.hypot(first.x, first.y) <= 8 && last.y > 10 && Math.abs(last.x) <= 12
}

export function buildReconstructedRoad(road: Fields, anchors: readonly Point[], z: number): RoadElement {
  const typeId = roadTypeFromPaths(road)
  return {
    type: 'Road',
    eId: crypto.randomUUID(),
    start: anchors[0],
    end: anchors.at(-1),
    handles: sampleHandles(anchors),
    z,
    ...(typeId === undefined ? {} : { typeId }),
  }
}

const GREY = ['grey', 'gray', '#808080', '#666', '#666666']
const WHITE = ['#fff', '#ffffff', 'white']
const BLACK = ['#000', '#000000', 'black']

/** The road type by the strokes that lie on top of each other. */
function roadTypeFromPaths(road: Fields): number | undefined {
  const paths = listOf(road.paths).map(fieldsOf)
  if (!paths.length) return undefined
  const has = (colours: string[]) => (path: Fields) =>
    colours.includes(textOf(path.stroke)?.toLowerCase() ?? '')
  if (paths.some(has(GREY))) return 12
  if (paths.some(has(WHITE))) return 18
  if (paths.some(({ strokeDashArray }) => listOf(strokeDashArray).length)) return 16
  const { strokeWidth } = paths.find(has(BLACK)) ?? paths[0]!
  return (numberOf(strokeWidth) ?? 6) <= 5 ? 4 : 17
}
