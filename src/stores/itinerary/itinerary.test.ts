/*
 * Runs the itinerary module inside a whole program store, with a route of two control points 60 km
 * apart. Mutations and dispatches go in, and the due times of the rows show whether and when a
 * recalculation ran. Fake timers move the debounce by hand, while immediate requests need only a
 * microtask.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { withIcons } from '../../../test/fixtures/withIcons'
import { roadSpeedOf } from '@/utils/itinerary/roadSpeed'
import { createProgramStore } from '../createProgramStore'
import type { ProgramStore } from '..'
import { controlPointCount } from './types'

// Vitest hoists this above the imports. Without the suite the recalculate action would do nothing
// and the rows would stay empty.
vi.mock('@/configs/organizerSuite', () => ({ organizerSuite: true }))

let store: ProgramStore
const dues = () => store.state.itinerary.itinerary.map(({ firstBikeDue }) => firstBikeDue)

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  store = createProgramStore()
  const { notes } = withIcons([{ smartTag: 'tc' }])
  const route = routeNorth('cross_country', [
    [0, { notes }],
    [60, { notes }],
  ])
  store.commit('setState', { roadbook: route })
  // Vitest runs a function returned from beforeEach as the cleanup after each test.
  return () => vi.useRealTimers()
})

test('the rows follow what is typed for them and every undo at once, and edits of the route when they pause', async () => {
  store.commit('toggleOrganizerNotes')
  // An immediate request queues its run as a microtask before this await, so one turn is enough to
  // see the rows.
  await Promise.resolve()
  expect(dues()).toEqual(['07:00', '08:00'])
  expect(store.state.itinerary.totals.totalDistanceKm).toBeCloseTo(60)
  expect(controlPointCount(store.state.itinerary)).toBe(2)

  store.commit('setStageStartTime', '09:00')
  await Promise.resolve()
  expect(dues()).toEqual(['09:00', '10:00'])

  // Each recalculation puts another list into the state, so the same array later on proves that
  // none has run.
  const rows = store.state.itinerary.itinerary
  const { t_uuid } = store.state.roadbook.roadbook.waypoints[1]!
  store.commit('updateWaypointLight', { t_uuid, safetyData: { customAllotedTime: '0:30' } })
  // The debounce is 500 ms: at 400 ms the old rows still stand, at 600 ms the new ones are there.
  await vi.advanceTimersByTimeAsync(400)
  expect(store.state.itinerary.itinerary).toBe(rows)
  await vi.advanceTimersByTimeAsync(200)
  expect(dues()).toEqual(['09:00', '09:30'])

  // This takes back the typed start time but leaves the allotted 30 minutes, hence 07:00 and
  // 07:30.
  store.commit('undoEdit')
  await Promise.resolve()
  expect(dues()).toEqual(['07:00', '07:30'])
})

test('where no speed was set, crews are due at the same times in miles', async () => {
  store.commit('toggleRoadbookUnits', 'statute')
  // Nobody sees the itinerary and it has no rows yet, so the mutation alone would not start a
  // recalculation.
  await store.dispatch('itinerary/recalculate', { immediate: true })
  expect(dues()).toEqual(['07:00', '08:00'])
})

test('crews are due as before once the roadbook is in miles, and after an undo of that', async () => {
  const { roadbook } = store.state
  const speeds = () => roadbook.roadbook.waypoints.map(roadSpeedOf)
  const { t_uuid: waypointUuid } = roadbook.roadbook.waypoints[0]!
  store.commit('setWaypointStageSpeed', { waypointUuid, speed: 50, isDss: false })
  // A deep copy, so that the edits below cannot reach what the last line compares with.
  const before = structuredClone(roadbook.roadbook)
  store.commit('toggleRoadbookUnits', 'statute')
  await store.dispatch('itinerary/recalculate', { immediate: true })
  // 60 km at 50 km/h take 1.2 hours, which is 1:12 after 07:00.
  expect(dues()).toEqual(['07:00', '08:12'])
  // 50 km/h are about 31.07 mph; the second waypoint has no speed of its own, and the change of
  // units must not give it one.
  expect(speeds()).toEqual([expect.closeTo(31.07), null])
  store.commit('toggleRoadbookUnits', 'metric')
  expect(speeds()).toEqual([50, null])
  // One undo for each change of units; the typed speed was set before the copy and remains.
  store.commit('undoEdit')
  store.commit('undoEdit')
  expect(roadbook.roadbook).toEqual(before)
})

test('the rows keep still while a cell is edited, and follow when that ends or the pane closes', async () => {
  store.commit('setShowItineraryPane', true)
  await store.dispatch('itinerary/recalculate', { immediate: true })
  store.commit('itinerary/setIsEditing', true)
  store.commit('setStageStartTime', '09:00')
  // While a cell is edited, each run only puts itself off by another 500 ms, so even 5 seconds
  // change nothing.
  await vi.advanceTimersByTimeAsync(5000)
  expect(dues()).toEqual(['07:00', '08:00'])
  // Closing the pane ends the edit, and the request that is still queued runs at the next timer.
  store.commit('setShowItineraryPane', false)
  await vi.advanceTimersByTimeAsync(500)
  expect(dues()).toEqual(['09:00', '10:00'])
})

test('a reset takes the itinerary along, with the recalculation that waits', async () => {
  await store.dispatch('itinerary/recalculate', { immediate: true })
  const waiting = store.dispatch('itinerary/recalculate', { force: true })
  await store.dispatch('itinerary/clear')
  // This would hang if clear dropped the waiting request without resolving it.
  await waiting
  await vi.advanceTimersByTimeAsync(1000)
  expect(store.state.itinerary).toMatchObject({ itinerary: [], lastRecalculatedAt: 0 })
  expect(store.state.itinerary.totals.totalDistanceKm).toBe(0)
})

test('a failure is told, and keeps the rows of before', async () => {
  await store.dispatch('itinerary/recalculate', { immediate: true })
  const first = store.state.roadbook.roadbook.waypoints[0]!
  const { notes } = first
  // An object in place of the array makes the generation of the rows throw. The record is changed
  // in place, which raises no revision, so the requests below need `force`.
  first.notes = { elements: {} as [] }
  await expect(store.dispatch('itinerary/recalculate', { immediate: true, force: true })).rejects.toThrow()
  expect(store.state.itinerary).toMatchObject({ isRecalculating: false, lastError: expect.any(String) })
  expect(dues()).toHaveLength(2)
  first.notes = notes
  await store.dispatch('itinerary/recalculate', { immediate: true, force: true })
  expect(store.state.itinerary.lastError).toBeNull()
})
