/*
 * Checks which waypoints followDrafting hands to a mocked draftTulips, and which toasts follow
 * from its outcome. Each test starts from a fresh store with six waypoints of mixed review status,
 * drafting switched on and the first look already past. Fake timers step over the one-second delay
 * before a look, and runs turns the uuids of the calls into positions.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { emitter } from '@/emitter'
import type { ReviewStatus } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { routeNorth } from '../../test/fixtures/routeNorth'
import { followDrafting } from './autoTulip'

/**
 * vi.mock is hoisted above the other statements, so the mock it hands out has to be hoisted as
 * well.
 */
const draftTulips = vi.hoisted(() => vi.fn())
vi.mock('@/stores/autoTulip/draftTulips', () => ({ draftTulips }))

let store: ProgramStore
const waypoints = () => store.state.roadbook.roadbook.waypoints
/** The positions of each run's waypoints. */
const runs = () =>
  draftTulips.mock.calls.map(([, uuids]) =>
    (uuids as string[]).map((uuid) => waypoints().findIndex(({ t_uuid }) => t_uuid === uuid)),
  )
const move = (index: number, by: Partial<Waypoint>) =>
  store.commit('updateWaypoint', { ...waypoints()[index]!, ...by })

beforeEach(async () => {
  vi.useFakeTimers()
  toasts.length = 0
  draftTulips.mockReset().mockResolvedValue({ open: 1, drafted: 0, partial: 0, failures: [] })
  store = createProgramStore()
  followDrafting(store)
  const statuses: (ReviewStatus | undefined)[] = ['auto', 'approved', 'auto', 'edited', undefined, 'auto']
  const entries = statuses.map((t_reviewStatus, km) => [km / 10, { tulip: { elements: [], t_reviewStatus } }])
  store.commit('setState', { roadbook: routeNorth('cross_country', entries as never) })
  store.commit('toggleAutoTulipVectorOnly')
  // Lets the look that the setup itself sets off pass, so no test starts with one pending.
  await vi.advanceTimersByTimeAsync(2000)
})
afterEach(() => {
  // The emitter is shared between tests; a listener left behind would go on drafting for the old
  // store.
  emitter.off('waypoint-moved')
  emitter.off('waypoints-shown')
  vi.useRealTimers()
})

it('drafts again what the route passes in another way, but nothing that was reviewed', async () => {
  expect(runs()).toEqual([])
  // Beside the route: those before and after it see it turn.
  move(1, { lon: 0.001 })
  // This turns the approved tulip back to auto, without which the next look would pass it over.
  emitter.emit('waypoint-moved', waypoints()[1]!.t_uuid)
  await vi.advanceTimersByTimeAsync(2000)
  expect(runs()).toEqual([[0, 1, 2]])

  // The route goes on from its last entry.
  const { lat } = waypoints().at(-1)!
  store.commit('appendWaypoints', [{ ...waypoints()[4]!, t_uuid: 'new', show: false, lat, lon: 0.01 }])
  await vi.advanceTimersByTimeAsync(2000)
  expect(runs().slice(1)).toEqual([[5]])

  // Waypoint 3 was edited, so it is not drafted, and the route still counts as passing waypoint 2
  // as before: the runs stay at two.
  move(3, { lat: waypoints()[3]!.lat + 1e-5 })
  emitter.emit('waypoint-moved', waypoints()[3]!.t_uuid)
  await vi.advanceTimersByTimeAsync(2000)
  expect(runs()).toHaveLength(2)
})

it('drafts new entries', async () => {
  emitter.emit(
    'waypoints-shown',
    [0, 4].map((index) => waypoints()[index]!.t_uuid),
  )
  await vi.advanceTimersByTimeAsync(100)
  // Waypoint 0 already has a draft; only 4 has no status.
  expect(runs()).toEqual([[4]])
})

it.each([
  ['when the roads cannot be had', { open: 6, drafted: 0, failures: [new Error('offline')] }, ['error']],
  ['when some roads may be missing', { open: 6, drafted: 6, partial: 1 }, ['warning']],
  ['when there is nothing to draft', { open: 0, drafted: 0 }, ['info']],
  ['nothing when all is well', { open: 6, drafted: 6 }, []],
])('drafts all when asked, and says so %s', async (_, outcome, kinds) => {
  draftTulips.mockResolvedValue({ partial: 0, failures: [], ...outcome })
  store.commit('requestAutoTulipRegeneration')
  await vi.advanceTimersByTimeAsync(100)
  // Reviewed tulips are handed over too; the full run does not filter by status.
  expect(runs()).toEqual([[0, 1, 2, 3, 4, 5]])
  expect(toasts.map(({ kind }) => kind)).toEqual(kinds)
})

it('drafts again what the route passes otherwise than when its roads were asked for', async () => {
  const { t_uuid, lat, lon } = waypoints()[2]!
  // The bearings noted here do not match the route, so the next look finds the draft outdated.
  draftTulips.mockImplementationOnce(async (_, __, onDrafted) => {
    onDrafted(t_uuid, { lat, lon, bearings: [180, 180] })
    return { open: 1, drafted: 1, partial: 0, failures: [] }
  })
  store.commit('requestAutoTulipRegeneration')
  // A look is set off only by a change of geometry, so some waypoint has to move.
  move(5, { lon: 1e-5 })
  await vi.advanceTimersByTimeAsync(2000)
  expect(runs().slice(1).flat()).toContain(2)
})
