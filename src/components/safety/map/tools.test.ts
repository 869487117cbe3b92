/*
 * Runs `safetyTools` against a real store with a stubbed pointer and document, and follows
 * `placeAtCurrentFix` from no fix to a placed icon.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import type { MapContext } from '@/components/map/context'
import { createProgramStore } from '@/stores/createProgramStore'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import type { DrawnItems } from './items'
import { safetyTools } from './tools'

vi.mock('@/configs/organizerSuite', () => ({ organizerSuite: true, builtPart: () => '' }))

test('an icon is placed where the receiver is, once it knows that', () => {
  vi.stubGlobal('document', new EventTarget())
  const store = createProgramStore()
  // With -1 no waypoint is selected, so the new item goes to the stage, where the last line looks
  // for it.
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }), selectedWptId: -1 })
  const context = { store, pointer: { on: vi.fn() } } as unknown as MapContext
  const tools = effectScope().run(() => safetyTools(context, {} as DrawnItems, () => {}))!
  const { gps, roadbook } = store.state

  expect(tools.placeAtCurrentFix('steward')).toBeNull()
  gps.fix = { ...gps.fix!, valid: true, lat: 45, lon: 6 }
  // The fix is valid now, but no icon is named or armed.
  expect(tools.placeAtCurrentFix()).toBeNull()
  store.commit('setGeoSafetyCurrentIconId', 'post-chief')
  tools.placeAtCurrentFix()
  // The receiver's `lon` has become the item's `lng`.
  expect(roadbook.roadbook.stageGeoSafetyItems).toMatchObject([{ iconId: 'post-chief', lat: 45, lng: 6 }])
})
