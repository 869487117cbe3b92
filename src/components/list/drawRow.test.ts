// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import type { Format } from '@/model/types'
import { createProgramStore } from '@/stores/createProgramStore'
import { icons } from '../../../test/fixtures/icons'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { drawRow } from './drawRow'

// Drawings need a browser's canvas.
vi.mock('@/components/cell/drawCell', () => ({
  // Gives back the kind it was asked for, so that each cell below tells which drawing `drawRow`
  // put there.
  drawCell: (_route: unknown, _waypoint: unknown, kind: string) => Promise.resolve(kind),
}))

/** A roadbook's second row, whose control prints only when `show` is set. */
function secondRow(format: Format, show = false) {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 200, waypoints: 3, format }) })
  store.commit('recalculateDistances')
  // Read after both commits, so that the row carries the distances worked out for this route.
  const route = store.state.roadbook.roadbook
  // Counts only waypoints with `show`, so index 1 is the second row even where hidden points lie
  // between.
  const waypoint = route.waypoints.filter((one) => one.show)[1]!
  return {
    route,
    waypoint: {
      ...waypoint,
      waypointIcon: { ...icons.waypointMasked, no_print: true, eId: 'control', options: { show } },
    },
  }
}

test.each([
  ['cross_country', `45°12.257'N6°06.717'E1,961,962200°`, 536],
  ['cross_country_dakar', '1,961,96', 536],
  ['road_rally', `1,961,961,892FIRST DUE07:02200°45°12.257'N6°06.717'E`, 775],
] as const)('a %s row is drawn without a list', async (format, texts, width) => {
  const { route, waypoint } = secondRow(format)
  // Only the road rally case, 775 wide, passes a stage. Without one `drawRow` leaves
  // `organizerNotes` undefined, as the expected cells do.
  const stage = width === 775 ? stageFacts(route, []) : undefined
  const { foreground, ...cells } = await drawRow(route, waypoint, { stage })
  expect(cells).toEqual({
    tulip: 'tulip',
    notes: 'notes',
    organizerNotes: stage && 'organizerNotes',
  })
  expect(foreground.getAttribute('width')).toBe(String(width))
  // The texts of all parts run together with nothing between them: two distances of 1,96 read as
  // `1,961,96`.
  expect(foreground.textContent?.trim()).toBe(texts)
})

test('what is only for the screen stays off paper, but not an icon that is to be shown', async () => {
  const printed = async (show: boolean) => {
    const { route, waypoint } = secondRow('cross_country', show)
    const { foreground } = await drawRow(
      { ...route, settings: { ...route.settings, showCoordinates: false } },
      waypoint,
    )
    expect(foreground.textContent).not.toContain('Double-click')
    return foreground.querySelectorAll('.waypointIcon').length
  }
  // The icon is `no_print` in both runs: `drawForeground` takes it out with the other
  // `.unprintable` parts unless its options set `show`.
  expect([await printed(false), await printed(true)]).toEqual([0, 1])
})
