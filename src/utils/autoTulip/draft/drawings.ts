import type { LayeredElement, RoadSegment, TulipDrawing } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import { sameData } from '@/utils/data/sameData'
import { angularDiff, bearingOf } from '../bearings'
import { hasDraftedRoads } from '../review'

const hasShape = ({ start, end, handles }: RoadSegment): boolean => !!(start || end || handles?.length)

/** A tulip that its author has drawn, whole or in part, before anybody drafted it: no draft may cost that. */
export function isDrawnByHand(tulip: TulipDrawing): boolean {
  if (tulip.t_reviewStatus || hasDraftedRoads({ tulip })) return false
  return tulip.elements.some(
    (element) =>
      element.type === 'Road' ||
      element.type === 'Line' ||
      (element.type === 'Track' && (hasShape(element.roadIn) || hasShape(element.roadOut))),
  )
}

/** What was drawn, without the road type that a track takes over from the waypoint before. */
function drawn(element: LayeredElement): unknown {
  if (element.type !== 'Track') return element
  const { roadIn, roadOut, ...track } = element
  const [into, out] = [roadIn, roadOut].map(({ t_inheritedTrackType: _, ...road }) => road)
  return { ...track, into, out }
}

/** Nobody has drawn in the tulip since. */
export const isSameDrawing = (before: TulipDrawing, now: TulipDrawing): boolean =>
  before === now ||
  (before.t_reviewStatus === now.t_reviewStatus &&
    before.elements.length === now.elements.length &&
    before.elements.every((element, i) => {
      const other = now.elements[i]!
      return element === other || sameData(drawn(element), drawn(other))
    }))

/** A smaller difference is the same way out. */
const SAME_WAY_DEG = 15

/** A tulip shows the same way out as another and more side roads: one draft was made from more sources. */
export function showsMore(tulip: TulipDrawing, other: TulipDrawing): boolean {
  const [end, otherEnd] = [tulip, other].map((one) => trackOf(one)?.roadOut.end)
  const [roads, otherRoads] = [tulip, other].map(
    ({ elements }) => elements.filter(({ type }) => type === 'Road').length,
  ) as [number, number]
  const isSameWay = !end || !otherEnd || angularDiff(bearingOf(end), bearingOf(otherEnd)) < SAME_WAY_DEG
  return isSameWay && roads > otherRoads
}
