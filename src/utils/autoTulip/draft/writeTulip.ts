import { DEFAULT_ICON_WIDTH, TULIP_HEIGHT } from '@/constants'
import { catalogue } from '@/model/icons/catalogue'
import type { IconElement, LayeredElement, Point, RoadElement, TulipDrawing } from '@/model/elements'
import type { Format } from '@/model/types'
import { trackOf } from '@/model/trackTypes'
import { junctionOf } from '@/utils/drawing/tulip/frame'
import { reviewStatusOf } from '../review'
import type { DraftedRoads, SideRoad } from './draftRoads'
import { headingOffWayIn, headingsOfSideRoads, rotateByCap } from './headings'

const ROUNDABOUT_ICON_ID = 'c1fccf61-81f6-439c-8e0c-2c1fb16958c0'
/** What is drawn at a road's end must still lie in the tulip: a bar, or the arrow of the way out. */
const ROOM_FOR_BAR = 8
const ROOM_FOR_ARROW = 16

type Shape = Pick<SideRoad, 'start' | 'end' | 'handles'>

/** A road as it stands in the tulip; one that would end outside is drawn shorter. */
function shapeInTulip({ start, end, handles }: Shape, heading: number, above: number, below: number): Shape {
  const turned = rotateByCap(end, heading)
  const scale = Math.min(1, below / Math.max(turned.y, 1), above / Math.max(-turned.y, 1))
  const place = (point: Point) => {
    const { x, y } = rotateByCap(point, heading)
    return { x: x * scale, y: y * scale }
  }
  return { ...(start && { start: place(start) }), end: place(end), handles: handles.map(place) }
}

/** A single bow lies on the side to which the road leads: across the axis it would be read as a bend the other way. */
function withBowOnItsSide({ end, handles }: Shape): Shape {
  const [handle] = handles
  if (handles.length !== 1 || !handle || Math.abs(end.x) <= 1 || handle.x * end.x >= 0)
    return { end, handles }
  return { end, handles: [{ x: -handle.x, y: handle.y }] }
}

function roundaboutIcon(junction: Point): IconElement {
  const { type: _, ...icon } = catalogue.findById(ROUNDABOUT_ICON_ID)!
  return {
    ...icon,
    eId: crypto.randomUUID(),
    type: 'Icon',
    ...junction,
    angle: 0,
    w: DEFAULT_ICON_WIDTH,
    show_on_map: false,
  }
}

/** The sign that an earlier draft has put there: whoever places one himself rarely hits the same spot. */
function isDraftedRoundabout(element: LayeredElement, junction: Point): boolean {
  if (element.type !== 'Icon' || element.id !== ROUNDABOUT_ICON_ID) return false
  const { x, y, w } = element
  return x === junction.x && y === junction.y && w === DEFAULT_ICON_WIDTH
}

/**
 * The tulip with the drafted roads in place of its side roads. Its icons and texts stay, on top of the roads,
 * and so does its track; what an earlier draft wrote goes.
 */
export function writeTulip(tulip: TulipDrawing, draft: DraftedRoads, format: Format): TulipDrawing {
  const track = trackOf(tulip)
  const junction = junctionOf(track, format)
  const shape = (road: Shape, margin: number, heading: number) =>
    shapeInTulip(road, heading, junction.y - margin, TULIP_HEIGHT - junction.y - margin)
  const { trackOut, trackInTypeId } = draft
  const wayOut =
    trackOut &&
    withBowOnItsSide(
      shape(trackOut, ROOM_FOR_ARROW, headingOffWayIn(trackOut.end, draft.heading, draft.outSide)),
    )
  const headings = headingsOfSideRoads(draft.sideRoads, draft.heading, wayOut?.end)
  const sideRoads = draft.sideRoads.map((road): RoadElement => ({
    type: 'Road',
    ...shape(road, ROOM_FOR_BAR, headings.get(road)!),
    typeId: road.typeId,
    z: 0,
    eId: crypto.randomUUID(),
    t_auto: true,
  }))
  const wasDrafted = reviewStatusOf({ tulip }) === 'auto'
  const goes = (element: LayeredElement) =>
    element.type === 'Road' || (wasDrafted && !draft.isRoundabout && isDraftedRoundabout(element, junction))
  const elements: LayeredElement[] = tulip.elements
    .filter((element) => !goes(element))
    .map((element) => {
      if (element !== track) return element
      const roadIn = trackInTypeId ? { ...track.roadIn, typeId: trackInTypeId } : track.roadIn
      const { start: _start, end: _end, ...unshaped } = track.roadOut
      const roadOut = wayOut
        ? { ...track.roadOut, ...wayOut, typeId: trackOut.typeId }
        : { ...unshaped, handles: [] }
      return { ...track, roadIn, roadOut }
    })
  const hasRoundabout = elements.some((element) => element.type === 'Icon' && element.isRoundabout)
  const icons = elements.filter(({ type }) => type === 'Icon')
  if (draft.isRoundabout && !hasRoundabout) icons.push(roundaboutIcon(junction))
  return {
    ...tulip,
    elements: [...elements.filter(({ type }) => type !== 'Icon'), ...sideRoads, ...icons],
    t_reviewStatus: 'auto',
  }
}
