/*
 * Runs writeTulip on small tulips and checks which elements come out, in what order and in which
 * direction their roads point. Each case builds a draft from roads given as compass bearings,
 * writes it into a tulip that starts with the shared empty track, and reads the ends back as
 * bearings. Some cases feed a written tulip in again, because a second draft has to recognise what
 * the first one left.
 */
import { expect, it } from 'vitest'
import type { LayeredElement, Point, TulipDrawing } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { bearingOf, directionOf } from '../bearings'
import type { DraftedRoads, Side, SideRoad } from './draftRoads'
import { rotateByCap } from './headings'
import { writeTulip } from './writeTulip'

/**
 * The end lies 55.5 from the junction with north up; writeTulip turns it by the draft's heading.
 */
const road = (bearing: number, typeId = 6): SideRoad => {
  const { x, y } = directionOf(bearing)
  return { end: { x: x * 55.5, y: y * 55.5 }, handles: [], typeId }
}
const draft = (fields: Partial<DraftedRoads> = {}): DraftedRoads => ({
  heading: 90,
  sideRoads: [],
  isRoundabout: false,
  notes: [],
  ...fields,
})
/**
 * Shared by all cases: writeTulip copies the track before changing its roads, so no case alters it
 * for the next.
 */
const track = getEmptyWaypoint().tulip.elements[0]!
const text: LayeredElement = { type: 'Text', text: 'x', eId: 't' }
const icon: LayeredElement = { type: 'Icon', eId: 'i' }
const drafted: LayeredElement = { type: 'Road', eId: 'r', t_auto: true }
const tulip = (...elements: LayeredElement[]): TulipDrawing => ({ elements: [track, ...elements] })
const types = ({ elements }: TulipDrawing) => elements.map(({ type }) => type)

it('turns roads so that the direction of arrival is up', () => {
  expect(rotateByCap({ x: 10, y: 0 }, 90)).toEqual({ x: expect.closeTo(0), y: expect.closeTo(-10) })
  const { elements } = writeTulip(
    tulip(),
    draft({ sideRoads: [road(180, 18)], trackOut: road(90) }),
    'road_rally',
  )
  // With heading 90, east becomes up and south becomes right.
  expect(elements).toMatchObject([
    { type: 'Track', roadOut: { typeId: 6, end: { x: expect.closeTo(0), y: expect.closeTo(-55.5) } } },
    { type: 'Road', typeId: 18, t_auto: true, end: { x: expect.closeTo(55.5), y: expect.closeTo(0) } },
  ])
})

// Any element of type Road goes, whether or not it carries `t_auto`.
it('replaces the side roads alone, and leaves icons on top', () => {
  const written = writeTulip(
    tulip(icon, drafted, text),
    draft({ sideRoads: [road(0), road(180)] }),
    'road_rally',
  )
  expect(types(written)).toEqual(['Track', 'Text', 'Road', 'Road', 'Icon'])
  expect(written.t_reviewStatus).toBe('auto')
})

it('puts one roundabout on the junction in every format', () => {
  const ring = draft({ isRoundabout: true })
  for (const [format, x] of [
    ['cross_country', 99.5],
    ['cross_country_dakar', 119.5],
  ] as const) {
    const once = writeTulip(tulip(), ring, format)
    expect(once.elements.at(-1)).toMatchObject({ type: 'Icon', isRoundabout: true, x, y: 84 })
    // The second pass finds an icon with `isRoundabout` and adds no other.
    expect(types(writeTulip(once, ring, format))).toEqual(types(once))
  }
})

it('keeps a way back inside the drawing, and a hairpin off the way in', () => {
  const wayOut = (bearing: number, outSide?: Side) => {
    const roads = draft({ heading: 0, trackOut: road(bearing), outSide })
    const { elements } = writeTulip(tulip(), roads, 'cross_country')
    return (elements[0] as Extract<LayeredElement, { type: 'Track' }>).roadOut.end!
  }
  // An exact way back keeps its direction and is shortened to the room below the junction, less 16
  // for the arrow.
  expect(wayOut(180)).toEqual({ x: expect.closeTo(0), y: expect.closeTo(35) })
  // 165 and 195 lie 15 degrees off the way in and are opened to 32: 180 - 32 = 148 and 180 + 32 =
  // 212. 90 is far enough away to stay.
  expect([165, 195, 90].map((bearing) => Math.round(bearingOf(wayOut(bearing))))).toEqual([148, 212, 90])
  // A road that bends far enough to lie behind the way in still leaves to its side.
  expect(Math.round(bearingOf(wayOut(182, 'right')))).toBe(148)
})

it('opens a narrow fork, and leaves the way out where it leads', () => {
  const directions = (out: number, ...sides: number[]) => {
    const roads = { heading: 0, trackOut: road(out), sideRoads: sides.map((side) => road(side)) }
    const { elements } = writeTulip(tulip(), draft(roads), 'cross_country')
    return elements.flatMap((element) => {
      const end = element.type === 'Track' ? element.roadOut.end : (element as { end?: Point }).end
      return end ? [Math.round(bearingOf(end))] : []
    })
  }
  // The road at 0 is 7 degrees left of the way out and is pushed to 22: 7 - 22 gives 345. The one
  // at 90 has a gap of 83 and stays.
  expect(directions(7, 0, 90)).toEqual([7, 345, 90])
  expect(directions(355, 1, 350)).toEqual([355, 17, 333])
  // Braids of a desert track keep their order.
  expect(directions(352, 22, 5, 340)).toEqual([352, 28, 14, 330])
  // A road that joins from behind.
  expect(directions(0, 170)).toEqual([0, 148])
})

it('takes back what an earlier draft has written', () => {
  // Copied into a tulip without a review status below, so the same icon on the same spot counts as
  // the author's.
  const sign = { ...writeTulip(tulip(), draft({ isRoundabout: true }), 'cross_country').elements.at(-1)! }
  const earlier = writeTulip(
    tulip(text),
    draft({ isRoundabout: true, trackOut: road(10), sideRoads: [road(0)] }),
    'cross_country',
  )
  const now = writeTulip(earlier, draft(), 'cross_country')
  expect(types(now)).toEqual(['Track', 'Text'])
  expect(now.elements[0]).toMatchObject({ roadOut: { handles: [] } })
  // toMatchObject ignores extra properties, so a leftover end needs its own check.
  expect((now.elements[0] as { roadOut: object }).roadOut).not.toHaveProperty('end')
  // A sign that was there before any draft is its author's.
  expect(types(writeTulip(tulip(sign), draft(), 'cross_country'))).toEqual(['Track', 'Icon'])
})
