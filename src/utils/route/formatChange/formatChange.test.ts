/*
 * Checks how drawings follow a change of format: tulip elements shift sideways, notes scale with
 * their width, and what a narrower tulip would cut is moved or shrunk and counted. Each case
 * builds a route with at most one drawing per cell, applies the change and looks at the first
 * waypoint again. The route has to be read anew each time, since the change replaces its waypoints
 * instead of editing them.
 */
import { describe, expect, it } from 'vitest'
import type { LayeredElement } from '@/model/elements'
import type { Format, Route } from '@/model/types'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { applyFormatChange, previewFormatChange } from './formatChange'

/**
 * The middle of this stroke is at 30, 20. A stroke without a stored place gets that one first, and
 * only then is it shifted to 50 or scaled to 23.97.
 */
const path = [
  ['M', 10, 10],
  ['L', 50, 30],
]

/**
 * The cast lets a case give just the fields it is about; an eId among them would replace the
 * default.
 */
const element = (fields: object) => ({ eId: 'e', ...fields }) as LayeredElement

/**
 * Both cells are overwritten, so that nothing from the fixture adds to the count of fitted
 * elements.
 */
function routeWith(format: Format, drawing: { tulip?: object; notes?: object }): Route {
  const route = makeRoute({ points: 1, format })
  const waypoint = route.waypoints[0]!
  waypoint.tulip.elements = drawing.tulip ? [element(drawing.tulip)] : []
  waypoint.notes.elements = drawing.notes ? [element(drawing.notes)] : []
  return route
}

describe('changing the format', () => {
  // Tulip places move by +20. Notes shrink by 0.799, rounded to two places: a width of 50 becomes
  // 39.95, a font size of 18 becomes 14.38 and a scale of 1.5 becomes 1.2.
  it.each([
    ['a tulip icon', 'tulip', { type: 'Icon', x: 100 }, { x: 120 }],
    [
      'a dragged junction',
      'tulip',
      { type: 'Track', roadIn: {}, roadOut: { start: { x: 99.5, y: 84 } } },
      { roadOut: { start: { x: 119.5, y: 84 } } },
    ],
    ['an arrow', 'tulip', { type: 'ArrowDistance', points: [{ x: 1, y: 2 }] }, { points: [{ x: 21, y: 2 }] }],
    ['a notes icon', 'notes', { type: 'Icon', x: 100, w: 50 }, { x: 79.9, w: 39.95 }],
    [
      'a scaled notes icon',
      'notes',
      { type: 'Icon', y: 60, w: 50, width: 50, height: 50, scaleX: 1.5, scaleY: 1 },
      { w: 50, scaleX: 1.2, scaleY: 0.8 },
    ],
    [
      'a pencil stroke',
      'notes',
      { type: 'Line', path, left: 10, width: 100, scaleX: 2 },
      { left: 7.99, width: 100, scaleX: 1.6 },
    ],
    ['a text', 'notes', { type: 'Text', text: 'Ford', fontSize: 18 }, { fontSize: 14.38 }],
    ['a stroke that lies where its path says', 'tulip', { type: 'Line', path }, { left: 50, top: 20, path }],
    ['the same in the notes', 'notes', { type: 'Line', path }, { left: 23.97, top: 20, scaleX: 0.8 }],
  ] as const)('fits %s to the wider tulip', (_, cell, before, after) => {
    const route = routeWith('cross_country', { [cell]: before })
    const [first] = route.waypoints
    const kept = structuredClone(first)
    expect(applyFormatChange(route, 'cross_country_dakar')).toBe(0)
    expect(route.waypoints[0]![cell].elements[0]).toMatchObject(after)
    // The old waypoint must be untouched, because a caller may still hold it.
    expect(first).toEqual(kept)
  })

  // The shift alone would take 152 to 172, so the expected 192 shows that the time is placed anew
  // after it. In the last row the time stands elsewhere and is merely shifted, from 100 to 80.
  it.each<[Format, Format, object, object]>([
    ['cross_country', 'cross_country_dakar', { x: 152, y: 120 }, { x: 192, y: 120 }],
    ['cross_country_dakar', 'road_rally', { x: 192, y: 120 }, { x: 44, y: 12 }],
    ['road_rally', 'cross_country_dakar', { x: 44, y: 12 }, { x: 192, y: 120 }],
    ['cross_country_dakar', 'cross_country', { x: 192, y: 15 }, { x: 152, y: 120 }],
    ['cross_country_dakar', 'cross_country', { x: 100, y: 60 }, { x: 80, y: 60 }],
  ])('keeps the time to a waypoint clear of the row, from %s to %s', (from, to, place, expected) => {
    const route = routeWith(from, { tulip: { type: 'Text', text: '', src: '${tsd}', ...place } })
    applyFormatChange(route, to)
    expect(route.waypoints[0]!.tulip.elements[0]).toMatchObject(expected)
  })

  it('leaves roads, and a track that centres itself, where they are', () => {
    const route = makeRoute({ points: 1, format: 'cross_country' })
    const { tulip } = route.waypoints[0]!
    tulip.elements.push(element({ type: 'Road', end: { x: 10, y: -30 }, handles: [] }))
    const roads = tulip.elements.filter(({ type }) => type !== 'Icon')
    applyFormatChange(route, 'cross_country_dakar')
    // toContain compares by identity, so even an equal copy of a road would fail here.
    for (const road of roads) expect(route.waypoints[0]!.tulip.elements).toContain(road)
  })

  const track = (roadOut: object, roadIn = {}) => ({ type: 'Track', roadIn, roadOut })

  // First comes the shift by -20, then the fitting. The icon at 215 goes to 195 and on to 175,
  // where its half width of 20 ends at 195. The one resized by hand ends there too: 159 plus half
  // of 0.5 × 144. The arrow moves as a whole and keeps its length of 100, while the track's head
  // shrinks by 0.835 both ways and so keeps its direction.
  it.each([
    ['an icon at the edge', { type: 'Icon', x: 215, y: 60, w: 40 }, { x: 175, y: 60 }],
    [
      'an icon resized by hand',
      { type: 'Icon', x: 190, y: 60, w: 50, scaleX: 0.5, width: 144, height: 144 },
      { x: 159 },
    ],
    [
      'a word',
      { type: 'Text', text: 'Ford', x: 225, y: 60, width: 40, fontSize: 18 },
      { x: expect.closeTo(172.4, 1) as number },
    ],
    [
      'a distance arrow',
      {
        type: 'ArrowDistance',
        points: [
          { x: 130, y: 9 },
          { x: 230, y: 9 },
        ],
      },
      {
        points: [
          { x: 86, y: 9 },
          { x: 186, y: 9 },
        ],
      },
    ],
    [
      'the head of the track',
      track({ end: { x: 100, y: -50 } }),
      { roadOut: { end: { x: 83.5, y: -41.75 } } },
    ],
    [
      'a track about a junction that was dragged',
      track({ start: { x: 190, y: 84 }, end: { x: 30, y: -40 } }),
      { roadOut: { start: { x: 153, y: 84 }, end: { x: 30, y: -40 } } },
    ],
    [
      'a side road',
      { type: 'Road', end: { x: -110, y: 0 }, handles: [{ x: -50, y: 5 }] },
      { end: { x: -91.5 } },
    ],
    [
      'a road beside the junction',
      { type: 'Road', start: { x: 110, y: -50 }, end: { x: 110, y: 50 } },
      { start: { x: 91.5, y: -50 }, end: { x: 91.5, y: 50 } },
    ],
  ])('keeps %s whole in a narrower tulip, and tells beforehand', (_, before, after) => {
    const route = routeWith('cross_country_dakar', { tulip: before })
    // The preview has to come first: it must give the same count and leave the drawing as it was.
    expect(previewFormatChange(route, 'cross_country')).toBe(1)
    expect(route.waypoints[0]!.tulip.elements[0]).toMatchObject(before)
    expect(applyFormatChange(route, 'cross_country')).toBe(1)
    expect(route.waypoints[0]!.tulip.elements[0]).toMatchObject(after)
  })

  it('keeps an icon that grows with the notes whole', () => {
    const route = routeWith('cross_country_dakar', { notes: { type: 'Icon', x: 40, y: 32, w: 60, h: 60 } })
    applyFormatChange(route, 'cross_country')
    // The icon grows from 60 to 75.09, so at y 32 its top would lie above the cell. Half its new
    // height, 37.55, is the least y that shows it whole.
    expect(route.waypoints[0]!.notes.elements[0]).toMatchObject({
      w: 75.09,
      y: expect.closeTo(37.55, 1) as number,
    })
  })

  // A middle at -5 was already beyond the left edge, so the icon is shifted to -25 but neither
  // pulled in nor counted.
  it('leaves outside what the wider tulip did not show either', () => {
    const route = routeWith('cross_country_dakar', { tulip: { type: 'Icon', x: -5 } })
    expect(applyFormatChange(route, 'cross_country')).toBe(0)
    expect(route.waypoints[0]!.tulip.elements[0]).toMatchObject({ x: -25 })
  })

  it('comes back to the same drawings, up to the rounding', () => {
    const route = makeRoute({ points: 400, waypoints: 60 })
    // A function, because the waypoints are replaced by each change. Elements without an x count
    // as 0.
    const x = () =>
      route.waypoints.flatMap(({ tulip, notes }) =>
        [...tulip.elements, ...notes.elements].map((e) => e.x ?? 0),
      )
    const before = x()
    applyFormatChange(route, 'cross_country_dakar')
    // applyFormatChange leaves the format to its caller; without this line the way back would be
    // measured from the wrong one.
    route.current_style = 'cross_country_dakar'
    applyFormatChange(route, 'cross_country')
    x().forEach((now, index) => expect(now).toBeCloseTo(before[index]!, 1))
  })
})
