/*
 * Checks which notes are laid out anew after a change of format and which stay as they are. Each
 * test changes a whole route through one helper, which fits the drawings first and untangles the
 * notes afterwards, with the old route at hand for comparison.
 */
import { expect, it } from 'vitest'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import type { IconElement, LayeredElement } from '@/model/elements'
import type { Format, Route } from '@/model/types'
import { arrangeNotes } from '@/utils/drawing/edits/arrangeNotes'
import { applyFormatChange } from './formatChange'
import { untangleNotes } from './untangleNotes'

function inFormat(before: Route, format: Format): Route {
  // The copy keeps the old waypoints and format in `before`, which untangleNotes needs. The new
  // format is set only after the change, which reads the old one from the same field.
  const after = { ...before }
  applyFormatChange(after, format)
  after.current_style = format
  return { ...after, waypoints: untangleNotes(after, before) }
}

it('arranges notes anew that come to cover each other, and no others', () => {
  const icons = (...ys: number[]) =>
    ys.map((y, i): IconElement => ({ type: 'Icon', eId: `icon ${i}`, x: 60, y, w: 40 }))
  const before = makeRoute({ points: 2, format: 'cross_country_dakar' })
  // Widths grow from 40 to about 50 but heights y stay. Icons 42 apart then overlap by 8, more
  // than the 2 allowed; those 55 apart remain clear.
  before.waypoints = before.waypoints.map((waypoint, i) => ({
    ...waypoint,
    show: true,
    notes: { elements: icons(...(i ? [25, 67, 109] : [25, 80])) },
  }))
  const [loose, crowded] = inFormat(before, 'cross_country').waypoints
  expect(loose!.notes.elements[1]!.y).toBe(80)
  expect(new Set(crowded!.notes.elements.map(({ y }) => y)).size).toBe(1)
})

it.each<[Format, Format]>([
  ['road_rally', 'cross_country'],
  ['cross_country', 'cross_country_dakar'],
  ['cross_country_dakar', 'road_rally'],
])('%s to %s: leaves the layout assistant nothing to do, and what stands by hand alone', (from, to) => {
  const elements: LayeredElement[] = [
    { type: 'Icon', eId: 'gate', x: 60, y: 20, w: 50 },
    { type: 'Text', eId: 'upper', text: 'Follow main track', x: 90, y: 60, fontSize: 24 },
    { type: 'Text', eId: 'lower', text: 'Keep left', x: 90, y: 100, fontSize: 24 },
  ]
  const route = makeRoute({ points: 2, format: from })
  const arrange = ({ waypoints, settings, current_style: format }: Route) =>
    waypoints.map((waypoint) => arrangeNotes(waypoint, { format, settings, next: undefined }))
  const byHand = route.waypoints.map((waypoint) => ({ ...waypoint, show: true, notes: { elements } }))
  const [arranged] = arrange({ ...route, waypoints: byHand })
  // One waypoint as the assistant leaves it and one placed by hand, so that a single change shows
  // both treatments.
  const before = { ...route, waypoints: [arranged!, byHand[1]!] }

  const after = inFormat(before, to)
  const again = arrange(after)
  expect(after.waypoints[0]!.notes).toEqual(again[0]!.notes)
  expect(after.waypoints[1]!.notes).not.toEqual(again[1]!.notes)
  // `own` is dropped so that the way back is compared by the remaining fields alone.
  const seen = arranged!.notes.elements.map(({ own: _, ...element }) => element)
  expect(inFormat(after, from).waypoints[0]!.notes.elements).toMatchObject(seen)
})
