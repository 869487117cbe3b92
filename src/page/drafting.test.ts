/*
 * Checks which waypoints followDrafting passes to a mocked draftTulips when waypoints move or
 * appear and when a full run is requested. The five waypoints cover the statuses auto, approved,
 * edited and none, and drafted reads back the positions of the latest call alone, in the order
 * given.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { emitter } from '@/emitter'
import type { ReviewStatus } from '@/model/elements'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { routeNorth } from '../../test/fixtures/routeNorth'
import { followDrafting } from './drafting'

const draftTulips = vi.hoisted(() => vi.fn())
vi.mock('@/stores/drafting/draftTulips', () => ({ draftTulips }))

let store: ProgramStore
const waypoints = () => store.state.roadbook.roadbook.waypoints
const uuid = (index: number) => waypoints()[index]!.t_uuid
const drafted = () =>
  draftTulips.mock.lastCall?.[1].map((id: string) => waypoints().findIndex((w) => w.t_uuid === id))

beforeEach(() => {
  // Listeners of the previous test's store would otherwise still answer on the shared emitter.
  emitter.off('waypoint-moved')
  emitter.off('waypoints-shown')
  toasts.length = 0
  draftTulips.mockReset().mockResolvedValue({ drafted: 0, failures: [] })
  store = createProgramStore()
  const statuses: (ReviewStatus | undefined)[] = ['auto', 'approved', 'auto', 'edited', undefined]
  const entries = statuses.map((t_reviewStatus, km) => [km, { tulip: { elements: [], t_reviewStatus } }])
  store.commit('setState', { roadbook: routeNorth('cross_country', entries as never) })
  followDrafting(store)
})

it('drafts a moved tulip and its neighbours again, but none that was drawn in', async () => {
  emitter.emit('waypoint-moved', uuid(1))
  expect(draftTulips).not.toHaveBeenCalled()

  store.commit('toggleAutoTulipVectorOnly')
  emitter.emit('waypoint-moved', uuid(1))
  // The moved waypoint comes first, then its neighbours. The call comes asynchronously, hence the
  // wait.
  await vi.waitFor(() => expect(drafted()).toEqual([1, 0, 2]))
  expect(waypoints()[1]!.tulip.t_reviewStatus).toBe('auto')
  emitter.emit('waypoint-moved', uuid(3))
  // Waypoint 3 was edited and 4 has no status, so of the three only 2 is drafted.
  await vi.waitFor(() => expect(drafted()).toEqual([2]))
  emitter.emit('waypoints-shown', [uuid(0), uuid(4)])
  await vi.waitFor(() => expect(drafted()).toEqual([4]))
})

it('drafts all when asked, one run at a time, and says when the roads cannot be had', async () => {
  draftTulips.mockResolvedValue({ drafted: 0, failures: [new Error('offline')] })
  store.commit('requestAutoTulipRegeneration')
  await vi.waitFor(() => expect(toasts.map(({ kind }) => kind)).toEqual(['error']))
  // A full run hands over all five, whatever their status.
  expect(drafted()).toEqual([0, 1, 2, 3, 4])
})
