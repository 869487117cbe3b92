import { expect, it } from 'vitest'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import type { IconElement } from '@/model/elements'
import { applyFormatChange } from './formatChange'
import { untangleNotes } from './untangleNotes'

it('arranges notes anew that come to cover each other, and no others', () => {
  const icons = (...ys: number[]) =>
    ys.map((y, i): IconElement => ({ type: 'Icon', eId: `icon ${i}`, x: 60, y, w: 40 }))
  const before = makeRoute({ points: 2, format: 'cross_country_dakar' })
  before.waypoints = before.waypoints.map((waypoint, i) => ({
    ...waypoint,
    show: true,
    notes: { elements: icons(...(i ? [25, 67, 109] : [25, 80])) },
  }))
  const after = { ...before }
  applyFormatChange(after, 'cross_country')
  after.current_style = 'cross_country'
  const [loose, crowded] = untangleNotes(after, before)
  expect(loose).toBe(after.waypoints[0])
  expect(new Set(crowded!.notes.elements.map(({ y }) => y)).size).toBe(1)
})
