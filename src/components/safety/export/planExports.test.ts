import { effectScope, type EffectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { MapContext } from '@/components/map/context'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import type { PublishAnswer } from '@/types/safetyPlanPublication'
import { sitDown, type Desk } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { followPlanExports } from './planExports'

vi.mock('@/configs/organizerSuite', () => ({ organizerSuite: true, builtPart: () => '' }))
vi.mock('./planDependencies', () => ({ planDependencies: () => ({}) }))
// One byte each is enough, since the tests ask which files are written and what is told, not what
// is in them.
vi.mock('./planOutputs', () => ({
  planPdf: () => Promise.resolve({ bytes: Uint8Array.of(1), postPages: [] }),
  sealedPlan: () => Promise.resolve(Uint8Array.of(2)),
}))
const invoke = vi.hoisted(() => vi.fn<() => Promise<PublishAnswer>>())

const CODE = 'crew-2026-abcdef'
const LINK = `https://plans.example/#${CODE}`

let desk: Desk
let store: ProgramStore
let map: EffectScope
const pictures = { beginCaptureSession: vi.fn(), endCaptureSession: vi.fn(), capture: vi.fn() }
const logged: unknown[] = []

beforeEach(() => {
  for (const kind of ['warn', 'error', 'log'] as const)
    vi.spyOn(console, kind).mockImplementation((...words) => void logged.push(...words))
  // Both arrays are emptied in place: the console spies and the toasts module go on pushing into
  // these same objects.
  logged.length = toasts.length = 0
  desk = sitDown()
  Object.assign((globalThis as unknown as { platformAPI: object }).platformAPI, { ipc: { invoke } })
  store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }), needsSave: false })
  store.state.view.user = { email: 'a@b.example', authentication_token: 'token', user_id: 1 }
  // `followPlanExports` removes its listeners through `onScopeDispose`, which needs a running
  // scope. Stopping it after each test keeps an earlier test's listeners from answering the next
  // one's events.
  map = effectScope()
  map.run(() => followPlanExports({ store } as MapContext, pictures))
})
afterEach(() => map.stop())

/**
 * The listeners drop the promise of an export, so awaiting the dispatch does not await the work;
 * the toast is polled for instead.
 */
const said = (text: string) => vi.waitFor(() => expect(toasts.map((toast) => toast.text)).toContain(text))

test('a second export is refused while the first goes on', async () => {
  await store.dispatch('exportSafetyPlanPdf', { filePath: '/home/plan.pdf' })
  await store.dispatch('exportSafetyPlanPdf', { filePath: '/home/second.pdf' })
  await said('The safety plan is being exported already.')
  await said('Safety Plan Saved.')
  expect([...desk.files.keys()]).toEqual(['/home/plan.pdf'])
})

test('a failure leaves the map and the page as they were, and no log with the password', async () => {
  // The system's reason names the file, and the file the password.
  const filePath = `/home/${CODE.toUpperCase()}.vlsafety`
  desk.refused.add(filePath)
  await store.dispatch('exportSafetyPlanWeb', { eventCode: CODE, filePath })
  await said('Export Failed.')
  expect(store.state.view.loaderVisible).toBe(false)
  expect(pictures.endCaptureSession).toHaveBeenCalled()
  // Shows that the reason was logged at all; without it the next check would also pass on an empty
  // log.
  expect(logged.join()).toContain('EACCES')
  expect(logged.join()).not.toMatch(/abcdef/i)
})

test('a plan that is online but not recorded keeps its link', async () => {
  const failure = { code: 'not-registered', message: `Online at ${LINK}`, url: LINK } as const
  invoke.mockResolvedValue({ failure })
  // Goes in as capitals, and is expected in the roadbook in small letters.
  await store.dispatch('exportSafetyPlanWeb', { upload: { eventCode: CODE.toUpperCase() } })
  await said(`Safety Plan Online But Not Registered: Online at ${LINK}`)
  const { roadbook, needsSave } = store.state.roadbook
  expect([roadbook.safetyPlanWeb, needsSave]).toEqual([
    { eventCode: CODE, url: LINK, title: roadbook.name },
    true,
  ])
  expect(logged.join()).not.toMatch(/abcdef/i)
  expect(store.state.view.showSafetyPublishedModal).toBe(false)
})

test('a stage that was saved from another one is published under an ID of its own', async () => {
  const { roadbook } = store.state.roadbook
  const safetyPlanWeb = { eventCode: CODE, url: LINK, title: roadbook.name }
  store.commit('updateRoadbookMetadata', { safetyPlanWeb })
  const proposed = async () => {
    await store.dispatch('publishSafetyPlan')
    return store.state.view.safetyPublishModalData?.eventCode
  }
  // The name still equals the recorded title, so the recorded ID is offered again; after the
  // renaming to "Stage 2" it no longer is.
  expect(await proposed()).toBe(CODE)
  store.commit('updateRoadbookMetadata', { name: 'Stage 2' })
  expect(await proposed()).toBe('')
})
