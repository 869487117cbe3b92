/*
 * Runs the store's appendWaypoints mutation twice and compares the latitude and number of note
 * elements of each waypoint then in the route.
 */
import { expect, test } from 'vitest'
import { createProgramStore } from '@/stores/createProgramStore'
import { withIcons } from '../../../../test/fixtures/withIcons'

test('a leg that begins where the route ends brings its first control, but no bare point twice', () => {
  const store = createProgramStore()
  const at = (lat: number, ...icons: string[]) =>
    withIcons(icons, { lat, lon: 7, t_uuid: `${lat}${icons.join()}` })
  store.commit('appendWaypoints', [at(45, '<dss/>'), at(45.1, '<ass/>')])
  // The bare 45.1 is dropped, its twin with a control stays, and the bare 45.2 stays for its new
  // place.
  store.commit('appendWaypoints', [at(45.1), at(45.1, '<timecontrol/>'), at(45.2)])
  const { waypoints } = store.state.roadbook.roadbook
  expect(waypoints.map(({ lat, notes }) => [lat, notes.elements.length])).toEqual([
    [45, 1],
    [45.1, 1],
    [45.1, 1],
    [45.2, 0],
  ])
})
