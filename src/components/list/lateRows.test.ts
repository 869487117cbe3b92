// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Format } from '@/model/types'
import { useLateRows } from './lateRows'
import { ROADBOOK_SCROLL_CONTAINER_ID } from './scrolling'

test('rows on screen show an edit at once, the others after a pause, a new format all of them', async () => {
  // The pause before late rows follow then passes only when the test runs the timers.
  vi.useFakeTimers()
  // New objects at each call: `useLateRows` tells a changed row by identity, not by its content.
  const rowsAt = (t_distance: number) =>
    ['near', 'far'].map((t_uuid) => ({ ...getEmptyWaypoint(), t_uuid, t_distance }))
  const list = shallowRef({ rows: rowsAt(1), format: 'road_rally' as Format })
  const { element } = mount(
    {
      setup() {
        const shownOf = useLateRows(() => list.value)
        const row = (waypoint: ReturnType<typeof getEmptyWaypoint>) =>
          h('p', { class: 'waypoint', 'data-uuid': waypoint.t_uuid }, shownOf(waypoint).t_distance)
        // Without this id no container is found, and all rows would count as in view.
        return () => h('div', { id: ROADBOOK_SCROLL_CONTAINER_ID }, list.value.rows.map(row))
      },
    },
    { attachTo: document.body },
  )
  vi.spyOn(element, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 500, 800))
  // Rows count as near down to 1600, one container height below its bottom edge at 800; this one
  // begins at 9000.
  vi.spyOn(element.children[1]!, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 9000, 500, 135))

  list.value = { rows: rowsAt(2), format: 'road_rally' }
  await nextTick()
  // The near row shows 2 already, the far one still 1.
  expect(element.textContent).toBe('21')
  vi.runAllTimers()
  await nextTick()
  expect(element.textContent).toBe('22')
  list.value = { rows: rowsAt(3), format: 'cross_country' }
  await nextTick()
  // No timers run here: a change of format leaves no row late.
  expect(element.textContent).toBe('33')
})
