/*
 * Runs the roadbook's store actions against a freshly created store and checks what is left in the
 * state. A test opens a generated route, dispatches an action and, where the action asks first,
 * replies through answer before it awaits the promise; awaiting earlier would hang, since the
 * action waits for that reply. Failures come from a store subscriber that throws on a chosen
 * mutation, and the route serialized before and after must then be identical. The last group calls
 * the elevation lookup directly and edits the route while the lookup runs.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { Format, Waypoint } from '@/model/types'
import { serialize } from '@/serializers/json/serialize'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { questions } from '@/stores/questions'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { startBackgroundElevation } from '../backgroundElevation'

function open(format: Format = 'cross_country') {
  const store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 200, waypoints: 20, format }) })
  store.commit('recalculateDistances')
  store.commit('recalculateTrackTypes')
  return { store, state: store.state.roadbook }
}

/** Answers the question that the program has just asked. */
function answer(confirmed: boolean): void {
  // The list of questions is shared by the tests, so this also shows that nothing was left
  // unanswered before and that the action asked just once.
  expect(questions).toHaveLength(1)
  questions[0]!.answer({ confirmed, dontAskAgain: false })
}

afterEach(() => vi.restoreAllMocks())

describe('reversing the track', () => {
  it('asks first, and does nothing on a no', async () => {
    const { store, state } = open()
    // Compared by reference further down: a refusal must leave the very same array, not an equal
    // copy.
    const before = state.roadbook.waypoints
    const reversed = store.dispatch('reverseTrack')
    answer(false)
    await reversed
    expect(state.roadbook.waypoints).toBe(before)
  })

  it('puts the route back when it fails', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const { store, state } = open()
    const before = serialize(state.roadbook)
    const fail = store.subscribe(({ type }) => {
      if (type === 'reverseTrack') throw new Error('no memory left')
    })
    const reversed = store.dispatch('reverseTrack')
    answer(true)
    await reversed
    // Despite its name, this ends the subscription, so that later commits no longer throw.
    fail()
    expect(serialize(state.roadbook)).toBe(before)
    expect(store.state.view.loaderVisible).toBe(false)
  })
})

describe('deleting the selection', () => {
  const marked = (store: ProgramStore) => {
    const { roadbook } = store.state.roadbook
    const trackPoint = roadbook.waypoints.findIndex(({ show }, index) => index > 50 && !show)
    store.commit('setETDistanceCapIcons', {
      type: 'cap',
      trackPointId: roadbook.waypoints[trackPoint]!.t_uuid,
    })
    // The marker sits on an entry before the measured point, so the bearer's position is returned,
    // not that of the point.
    return roadbook.waypoints.findIndex(({ etDistanceMarkers }) => etDistanceMarkers?.length)
  }

  it.each([
    ['keeps everything on a no', false, 0],
    ['deletes the range on a yes', true, 4],
  ])('asks once when distance markers would go, and %s', async (_, goAhead, deleted) => {
    const { store, state } = open()
    const bearer = marked(store)
    const count = state.roadbook.waypoints.length
    // The range runs backwards and includes both ends: with the bearer at 40 it covers 38 to 41,
    // which makes the four deleted points.
    state.selectedWptId = bearer + 1
    state.multiSelectEnd = bearer - 2
    const done = store.dispatch('deleteSelectedWaypoint')
    answer(goAhead)
    await done
    expect(state.roadbook.waypoints).toHaveLength(count - deleted)
  })
})

describe('changing the format', () => {
  it('leaves the roadbook as it was when it fails', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const { store, state } = open()
    const before = serialize(state.roadbook)
    const fail = store.subscribe(({ type }) => {
      if (type === 'recalculateDistances') throw new Error('no memory left')
    })
    await store.dispatch('changeFormat', 'cross_country_dakar')
    fail()
    expect(serialize(state.roadbook)).toBe(before)
  })

  it('goes there and back, unsaved and without a way to undo', async () => {
    const { store, state } = open()
    // Puts a step into the history first. Without it, canUndo would be false anyway and would not
    // show that the change of format clears the history.
    store.commit('rotateWaypointTick', 0)
    await store.dispatch('changeFormat', 'road_rally')
    expect(state.roadbook.current_style).toBe('road_rally')
    expect([state.needsSave, state.commandHistory.canUndo()]).toEqual([true, false])
    await store.dispatch('changeFormat', 'cross_country')
    expect(state.roadbook.current_style).toBe('cross_country')
  })
})

describe('elevations that arrive later', () => {
  const found = (points: { ele: number | null }[]) => points.forEach((point, index) => (point.ele = index))

  it('find their points wherever edits have moved them', async () => {
    const { store, state } = open()
    const points = state.roadbook.waypoints.slice(100, 103)
    await startBackgroundElevation(store, points, async (samples) => {
      // Seven points in front go, so the samples taken at 100 to 102 now belong to 93 to 95. The
      // next commit deletes the middle one, whose result then finds no point.
      store.commit('deleteWaypoint', { index: 3, selection: 9 })
      store.commit('deleteWaypoint', { index: state.revisions.indexOf(points[1]!.t_uuid), selection: -1 })
      found(samples)
    })
    const elevation = ({ t_uuid }: Waypoint) =>
      state.roadbook.waypoints.find((waypoint) => waypoint.t_uuid === t_uuid)?.ele
    expect(points.map(elevation)).toEqual([0, undefined, 2])
    expect(store.state.view.backgroundElevationActive).toBe(false)
  })

  it('leave a roadbook opened meanwhile alone', async () => {
    const { store, state } = open()
    const other = makeRoute({ points: 200 })
    await startBackgroundElevation(store, state.roadbook.waypoints, async (samples) => {
      store.commit('setState', { roadbook: other })
      found(samples)
    })
    // Sample 7 was given the elevation 7, so that value here would mean that results had reached
    // the other route.
    expect(state.roadbook.waypoints[7]!.ele).not.toBe(7)
  })
})
