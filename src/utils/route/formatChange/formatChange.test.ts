import { describe, expect, it } from 'vitest'
import type { LayeredElement } from '@/model/elements'
import type { Format, Route } from '@/model/types'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { applyFormatChange, previewFormatChange } from './formatChange'

const element = (fields: object) => ({ eId: 'e', ...fields }) as LayeredElement

function routeWith(format: Format, drawing: { tulip?: object; notes?: object }): Route {
  const route = makeRoute({ points: 1, format })
  const waypoint = route.waypoints[0]!
  waypoint.tulip.elements = drawing.tulip ? [element(drawing.tulip)] : []
  waypoint.notes.elements = drawing.notes ? [element(drawing.notes)] : []
  return route
}

describe('changing the format', () => {
  it.each([
    ['a tulip icon', 'tulip', { type: 'Icon', x: 100 }, { x: 120 }],
    [
      'a dragged junction',
      'tulip',
      { type: 'Track', roadOut: { start: { x: 99.5, y: 84 } } },
      { roadOut: { start: { x: 119.5, y: 84 } } },
    ],
    ['an arrow', 'tulip', { type: 'ArrowDistance', points: [{ x: 1, y: 2 }] }, { points: [{ x: 21, y: 2 }] }],
    ['a notes icon', 'notes', { type: 'Icon', x: 100, w: 50 }, { x: 79.9, w: 39.95 }],
    [
      'a scaled notes icon',
      'notes',
      { type: 'Icon', w: 50, scaleX: 1.5, scaleY: 1 },
      { w: 50, scaleX: 1.2, scaleY: 0.8 },
    ],
    [
      'a pencil stroke',
      'notes',
      { type: 'Line', left: 10, width: 100, scaleX: 2 },
      { left: 7.99, width: 100, scaleX: 1.6 },
    ],
    ['a text', 'notes', { type: 'Text', fontSize: 18 }, { fontSize: 14.38 }],
  ] as const)('fits %s to the wider tulip', (_, cell, before, after) => {
    const route = routeWith('cross_country', { [cell]: before })
    const [first] = route.waypoints
    const kept = structuredClone(first)
    const result = applyFormatChange(route, 'cross_country_dakar')
    expect(result[cell].moved).toBe(1)
    expect(route.waypoints[0]![cell].elements[0]).toMatchObject(after)
    expect(first).toEqual(kept)
  })

  it('leaves roads, and a track that centres itself, where they are', () => {
    const route = makeRoute({ points: 1, format: 'cross_country' })
    const { tulip } = route.waypoints[0]!
    tulip.elements.push(element({ type: 'Road', end: { x: 10, y: -30 }, handles: [] }))
    const roads = tulip.elements.filter(({ type }) => type !== 'Icon')
    applyFormatChange(route, 'cross_country_dakar')
    for (const road of roads) expect(route.waypoints[0]!.tulip.elements).toContain(road)
  })

  it('warns of what a narrower cell pushes out, not of what was outside', () => {
    const leaving = routeWith('cross_country_dakar', { tulip: { type: 'Icon', x: 10, w: 20 } })
    const outside = routeWith('cross_country_dakar', { tulip: { type: 'Icon', x: -5 } })
    expect(previewFormatChange(leaving, 'cross_country').offCanvas).toBe(1)
    expect(previewFormatChange(outside, 'cross_country').offCanvas).toBe(0)
    expect(applyFormatChange(outside, 'cross_country').tulip.offCanvas).toBe(1)
  })

  it('comes back to the same drawings, up to the rounding', () => {
    const route = makeRoute({ points: 400, waypoints: 60 })
    const x = () =>
      route.waypoints.flatMap(({ tulip, notes }) =>
        [...tulip.elements, ...notes.elements].map((e) => e.x ?? 0),
      )
    const before = x()
    applyFormatChange(route, 'cross_country_dakar')
    route.current_style = 'cross_country_dakar'
    applyFormatChange(route, 'cross_country')
    x().forEach((now, index) => expect(now).toBeCloseTo(before[index]!, 1))
  })
})
