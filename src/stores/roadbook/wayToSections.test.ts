/*
 * Drives a store through icon drops, deletions, insertions and header edits, then reads its rows
 * back. The first tests follow the text on row 1 that tells the distance to the next row and has
 * to come and go with the stage start there. The last two look at the day and the start control
 * that a section header takes from sections before it. The helpers read whichever store is
 * current, and each test gets a new one with the same four rows.
 */
import { beforeEach, expect, test } from 'vitest'
import { toggleEntry } from '@/components/map/editing/toggleEntry'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { catalogue } from '@/model/icons/catalogue'
import { deleteElements } from '@/utils/drawing/edits/deleteElements'
import { dropIcon } from '@/utils/drawing/edits/dropIcon'
import { icons } from '../../../test/fixtures/icons'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { createProgramStore } from '../createProgramStore'

let store = createProgramStore()
const waypoints = () => store.state.roadbook.roadbook.waypoints
const remove = (index: number) => store.commit('deleteWaypoint', { index, selection: -1 })

/**
 * Works out the changed row with `dropIcon` and commits it as one `updateWaypoint`. The row must
 * exist and the icon must be in the catalogue, since both are asserted and not checked.
 */
function drop(index: number, { id }: { id?: string }): void {
  const scene = {
    kind: 'notes',
    format: 'road_rally',
    settings: store.state.roadbook.roadbook.settings,
    next: waypoints()[index + 1],
    findIcon: catalogue.findById,
    isTerrainIcon: () => false,
  } as const
  const at = { record: catalogue.findById(id!)!, pointer: { x: 60, y: 50 }, grab: { x: 25, y: 25 } }
  store.commit('updateWaypoint', dropIcon(waypoints()[index]!, at, scene).waypoint)
}

const control = () => drop(1, icons.timeControl)
const start = () => drop(2, icons.specialStart)
const insert = () =>
  store.commit('insertWaypoint', { ...getEmptyWaypoint(), lat: 1, show: true, waypointid: 2 })
const wayText = () =>
  waypoints()[1]!.notes.elements.find((one) => one.type === 'Text' && one.smartTag === 'distance_to_next')

beforeEach(() => {
  store = createProgramStore()
  const roadbook = routeNorth('road_rally', [[0], [1], [1.2], [3]])
  store.commit('resetRoadbook', store.state.view)
  store.commit('setState', { roadbook })
})

// Where the start is dropped on row 3, row 2 keeps it apart from the control until that row is
// deleted or hidden. The last case deletes row 3 before row 2, so that index 2 still means the
// start.
test.each<[string, (() => unknown)[], boolean]>([
  ['with the start dropped last', [control, start], true],
  ['with the control dropped last', [start, control], true],
  ['once the row between them is gone', [() => drop(3, icons.specialStart), control, () => remove(2)], true],
  [
    'once the row between them is hidden',
    [() => drop(3, icons.specialStart), control, () => toggleEntry(store, 2)],
    true,
  ],
  ['as long as no row comes between them', [control, start, insert], false],
  ['as long as there is a next row', [control, start, () => remove(3), () => remove(2)], false],
])('a time control tells the way to the stage start on the next row %s', async (_, edits, isTold) => {
  for (const edit of edits) await edit()
  expect(wayText() !== undefined).toBe(isTold)
  const { commandHistory } = store.state.roadbook
  // The text is amended to the step that caused it, so three edits leave three commands and not
  // four.
  expect(commandHistory.commands).toHaveLength(edits.length)
  store.commit('undoEdit')
  store.commit('redoEdit')
  expect(wayText() !== undefined).toBe(isTold)
  while (commandHistory.canUndo()) store.commit('undoEdit')
  expect(waypoints().flatMap(({ notes }) => notes.elements)).toEqual([])
})

// Deleting row 2 and dropping a start on the row that moves up parts the two and joins them again.
// Without that, the flag of row 1 would not change and `followSections` would pass over it.
test('a way that its author has deleted is not told again', () => {
  control()
  start()
  store.commit('updateWaypoint', deleteElements(waypoints()[1]!, 'notes', [wayText()!.eId]))
  store.commit('deleteWaypoint', { index: 2, selection: -1 })
  start()
  expect(wayText()).toBeUndefined()
})

test('a control that is pasted elsewhere does not tell the way that it had', () => {
  control()
  start()
  // With four rows, index 4 is the end: the copy has no next row to tell of.
  store.commit('insertWaypointsAt', { index: 4, waypoints: [{ ...waypoints()[1]!, lat: 1 }] })
  const tags = waypoints()[4]!.notes.elements.flatMap((one) => (one.type === 'Text' ? one.smartTag : []))
  expect(tags).toEqual(['tc'])
  store.commit('undoEdit')
  expect(waypoints()).toHaveLength(4)
})

test('the sections behind a cancelled stage stay on its day, until it comes back', () => {
  drop(0, icons.timeControl)
  for (const index of [1, 2, 3]) drop(index, icons.specialStart)
  const type = (waypointId: number, value: string) =>
    store.commit('updateWaypointHeader', { waypointId, field: 'day', value })
  const days = () => waypoints().flatMap(({ sectionHeader }) => sectionHeader?.day ?? [])
  type(0, '1')
  type(2, '2')
  // Row 3 has its day 2 from row 2 and keeps it when that row goes. After the undo it follows
  // again, so typing 3 there changes both.
  remove(2)
  expect(days()).toEqual(['1', '1', '2'])
  store.commit('undoEdit')
  type(2, '3')
  expect(days()).toEqual(['1', '1', '3', '3'])
})

test('the section behind a cancelled stage begins at the control that is left', () => {
  for (const index of [0, 2]) drop(index, icons.timeControl)
  for (const index of [1, 3]) drop(index, icons.specialStart)
  const name = (waypointId: number, value: string) =>
    store.commit('updateWaypointHeader', { waypointId, field: 'tcEnd', value })
  name(0, 'Mill')
  name(1, 'Service')
  remove(1)
  expect(waypoints()[2]!.sectionHeader!.tcStart).toBe('Service')
  store.commit('undoEdit')
  store.commit('deleteWaypoint', { index: 1, selection: 2 })
  expect(waypoints()[1]!.sectionHeader!.tcStart).toBe('Mill')
})
