/*
 * Cuts, copies and pastes on a seven-row route, with the platform's clipboard replaced by a
 * variable. The tests compare the route before and after, which covers the order of rows, their
 * identity, whether they show, and the distances. They also check that a paste keeps its place
 * when the selection moves while the clipboard is being read.
 */
import { expect, test } from 'vitest'
import { platform } from '@/api/platformAPI'
import type { Format, Waypoint } from '@/model/types'
import { getEmptySectionHeader } from '@/model/sections'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { createProgramStore } from '../createProgramStore'
import { copyWaypoints, cutWaypoints, pasteWaypoints } from './waypointClipboard'

let copied = ''
Object.assign(platform.clipboard, {
  writeRTF: async (text: string) => void (copied = text),
  readRTF: async () => copied,
})

const hidden = { show: false }
const header = () => ({ sectionHeader: getEmptySectionHeader(true) })

/**
 * Rows 1, 4 and 5 are hidden, so a cut at the start can leave a hidden row first. Row 3 covers
 * rows on both sides by their uuid, which is known only once the route is built.
 */
function open(format: Format) {
  const store = createProgramStore()
  store.commit('resetRoadbook', store.state.view)
  const roadbook = routeNorth(format, [
    [0, header()],
    [0.3, hidden],
    [1],
    [2, header()],
    [2.5, hidden],
    [2.8, hidden],
    [4],
  ])
  store.commit('setState', { roadbook })
  const { waypoints } = roadbook
  waypoints[3]!.safetyData = { covers: [waypoints[0]!.t_uuid, waypoints[2]!.t_uuid, waypoints[6]!.t_uuid] }
  store.commit('recalculateDistances')
  return store
}

test.each(['road_rally', 'cross_country'] as const)(
  'what is cut and pasted at once is where it was, its post included (%s)',
  async (format) => {
    // Runs through all 28 ranges, from one row to the whole route. Cutting 2 to 4 takes three rows
    // and leaves 6 - 4 + 2 = 4.
    for (let from = 0; from < 7; from++)
      for (let to = from; to < 7; to++) {
        const store = open(format)
        const route = () =>
          store.state.roadbook.roadbook.waypoints.map(
            ({ t_uuid, show, safetyData, t_distance }: Waypoint) => [
              t_uuid,
              show,
              safetyData?.covers,
              t_distance,
            ],
          )
        const before = route()
        store.commit('waypointSelected', from)
        store.commit('setState', { multiSelectEnd: to })
        await cutWaypoints(store)
        expect(route()).toHaveLength(6 - to + from)
        await pasteWaypoints(store)
        expect(route(), `${from} to ${to}`).toEqual(before)
        // One undo must take back the whole paste, even at the start, where it also hides again
        // the row that the cut had turned into an entry. The second undo takes back the cut.
        store.commit('undoEdit')
        expect(route()).toHaveLength(6 - to + from)
        store.commit('undoEdit')
        expect(route()).toEqual(before)
      }
  },
)

test('what is pasted a second time is another waypoint', async () => {
  const store = open('cross_country')
  store.commit('waypointSelected', 2)
  await cutWaypoints(store)
  await pasteWaypoints(store)
  await pasteWaypoints(store)
  const uuids = store.state.roadbook.roadbook.waypoints.map(({ t_uuid }) => t_uuid)
  // Seven rows less one cut and plus two pasted make eight, so a uuid used twice would give seven.
  expect(new Set(uuids).size).toBe(8)
})

test('what takes its time to be read goes where it was pasted, whatever is selected meanwhile', async () => {
  const store = open('cross_country')
  const { revisions, roadbook } = store.state.roadbook
  const [pasted, , neighbour] = roadbook.waypoints.map(({ t_uuid }) => t_uuid)
  store.commit('waypointSelected', 0)
  await copyWaypoints(store)
  for (const at of [undefined, 2]) {
    store.commit('waypointSelected', revisions.indexOf(neighbour!))
    const pasting = pasteWaypoints(store, at)
    // Runs before the paste has read the clipboard, but after it has noted its neighbour.
    store.commit('waypointSelected', 5)
    await pasting
  }
  const lats = roadbook.waypoints.map(({ lat }) => lat)
  const first = roadbook.waypoints[revisions.indexOf(pasted!)]!.lat
  // The first paste goes behind the neighbour, to index 3. The second goes before it, to index 2,
  // and pushes the first to 4. Copies are found by latitude, as their uuids differ from the
  // original's.
  expect(lats.flatMap((lat, index) => (lat === first ? index : []))).toEqual([0, 2, 4])
})
