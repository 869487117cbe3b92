/*
 * Drops a time control on one row and a special start on the next, in both orders, and expects the
 * control's row to end up with the same two texts. Each drop is committed inside
 * editThatMayOpenSection, which compares the row before ahead of the edit and after it.
 */
import { expect, test } from 'vitest'
import { catalogue } from '@/model/icons/catalogue'
import { createProgramStore } from '@/stores/createProgramStore'
import { dropIcon } from '@/utils/drawing/edits/dropIcon'
import { icons } from '../../../test/fixtures/icons'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { editThatMayOpenSection } from './opensSection'
import { sceneOf } from './scene'

test.each([
  ['first', [1, 2]],
  ['last', [2, 1]],
])('a time control dropped %s tells the way to the stage start on the next row', (_, order) => {
  const store = createProgramStore()
  const state = store.state.roadbook
  store.commit('setState', { roadbook: routeNorth('road_rally', [[0], [1], [1.2], [3]]) })
  for (const index of order) {
    // Looked up anew on each pass, as the drop before may have changed this row in the store.
    const waypoint = state.roadbook.waypoints[index]!
    const record = catalogue.findById((index === 1 ? icons.timeControl : icons.specialStart).id)!
    const context = { findIcon: catalogue.findById, isTerrainIcon: () => false }
    const scene = { ...sceneOf(state.roadbook, waypoint, 'notes'), ...context }
    const at = { record, pointer: { x: 60, y: 50 }, grab: { x: 25, y: 25 } }
    editThatMayOpenSection(store, waypoint.t_uuid, () =>
      store.commit('updateWaypoint', dropIcon(waypoint, at, scene).waypoint),
    )
  }
  const texts = state.roadbook.waypoints[1]!.notes.elements.filter((one) => one.type === 'Text')
  // The order counts too: the control's own text comes before the distance.
  expect(texts.map(({ smartTag }) => smartTag)).toEqual(['tc', 'distance_to_next'])
})
