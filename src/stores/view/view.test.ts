/*
 * Runs the program store's commits and actions and checks both the view state and what leaves the
 * store. A substitute platform API records the latter: changed preferences go to `written`, other
 * IPC sends to `messages`, and credentials to `secrets`. These and the store are renewed before
 * each test. Fake timers hold delayed work back until a test advances the clock, so a test decides
 * when a write is due.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import type { StoredPreferences } from '@/api/platformAPI'
import type { PreferenceChanges } from '@/configs/preferences'
import type { ProgramStore } from '..'
import { createProgramStore } from '../createProgramStore'

let stored: StoredPreferences | null
let written: PreferenceChanges[]
let messages: unknown[][]
/**
 * Shared by every store that a test creates, as two windows share one credential storage.
 */
let secrets: Map<string, string>
let store: ProgramStore

beforeEach(() => {
  vi.useFakeTimers()
  stored = null
  written = []
  messages = []
  secrets = new Map()
  const api = createNoopPlatformAPI()
  globalThis.platformAPI = {
    ...api,
    app: {
      ...api.app,
      // A getter, because load() replaces `stored` after the API is in place; a plain value would
      // stay the null of the setup.
      get preferences() {
        return stored
      },
    },
    ipc: {
      ...api.ipc,
      send(channel, ...args) {
        if (channel === 'preferences-changed') written.push(args[0] as PreferenceChanges)
        else messages.push([channel, ...args])
      },
    },
    credentials: {
      get: async (name) => secrets.get(name) ?? null,
      // Map.set returns the map, so has() turns the answer into true.
      set: async (name, secret) => secrets.set(name, secret).has(name),
      delete: async (name) => void secrets.delete(name),
    },
  }
  store = createProgramStore()
})
afterEach(() => {
  vi.useRealTimers()
  globalThis.platformAPI = undefined
})

/**
 * Loads into the current store, not a new one: a second call in the same test meets the state that
 * the first one left.
 */
function load(preferences: StoredPreferences['preferences'], recovered = false) {
  stored = { preferences, recovered }
  store.commit('loadState')
  return store.state.view
}

test('a burst of changes is written once, and only what changed', () => {
  store.commit('loadState')
  for (let i = 0; i < 10; i++) store.commit('growIcons')
  store.commit('updateMapPosition', { lat: 1, lon: 2, zoom: 3, pitch: 0, bearing: 0 })
  // The write falls due 2000 ms after the changes: nothing at 1999, everything in one message a
  // millisecond later. Ten steps of the icon size leave only the final 75.
  vi.advanceTimersByTime(1999)
  expect(written).toEqual([])
  vi.advanceTimersByTime(1)
  expect(written).toEqual([{ iconSize: 75, mapPosition: { lat: 1, lon: 2, zoom: 3, pitch: 0, bearing: 0 } }])
})

test('a profile from before closes Street View once; a recovered one waits for the next start', () => {
  const view = load({
    googleStreetView: true,
    streetViewAutoOpenCleared: false,
    language: 'fr',
    autoTulipVectorOnly: true,
    showDigitalRoads: false,
  })
  expect(view).toMatchObject({ googleStreetView: false, showDigitalRoads: true })
  // No timer was advanced, so this correction goes out during the load itself, without the delay
  // of ordinary changes.
  expect(written).toEqual([{ googleStreetView: false, streetViewAutoOpenCleared: true }])
  expect(messages).toContainEqual(['language-loaded', 'fr'])
  // Emptied so that the language message of the first load cannot hide one sent by the second.
  messages = []
  expect(load({ googleStreetView: true }, true).googleStreetView).toBe(true)
  expect(messages).toEqual([])
})

test('signing in and out: the token stays in the credential storage, other windows follow', async () => {
  const user = { email: 'a@b.example', user_id: 1 }
  store.commit('updateCredentials', { user: { ...user, authentication_token: 'secret' } })
  // Advancing by 0 ms lets the promises of the credential storage settle without reaching the 2000
  // ms of a delayed write.
  await vi.advanceTimersByTimeAsync(0)
  expect([...secrets.keys()]).toEqual(['authentication_token'])
  expect(written.at(-1)).toMatchObject({ user })
  // toMatchObject would accept a user with an extra token, so the whole record is searched for it.
  expect(JSON.stringify(written)).not.toContain('secret')

  // Another window of the same profile.
  const other = createProgramStore()
  // The adopted user carries no token; the store has to fetch it from `secrets`.
  other.commit('adoptPreferences', { user })
  await vi.advanceTimersByTimeAsync(0)
  expect(other.state.view.user).toEqual({ ...user, authentication_token: 'secret' })
  const colleague = { email: 'c@d.example', user_id: 2 }
  // The storage still holds the first user's token, which must not be attached to another user.
  other.commit('adoptPreferences', { user: colleague })
  await vi.advanceTimersByTimeAsync(0)
  expect(other.state.view.user).toEqual(colleague)
  store.commit('logout')
  other.commit('adoptPreferences', { user: null })
  await vi.advanceTimersByTimeAsync(0)
  // Signed out is undefined in the view, but null in the written change below.
  expect([store.state.view.user, other.state.view.user, secrets.size]).toEqual([undefined, undefined, 0])
  expect(written.at(-1)).toEqual({ user: null })
})

test('the full-screen map remembers where the palette was', async () => {
  const { view } = store.state
  // Full screen forces 'large'. Starting from 'laptop' shows that the old layout returns, starting
  // from 'large' that the panes do even where the layout never changed.
  for (const layout of ['laptop', 'large'] as const) {
    store.commit('setLayout', layout)
    await store.dispatch('toggleFullScreenMap')
    expect(view).toMatchObject({ roadbookVisible: false, toolsVisible: false, layout: 'large' })
    await store.dispatch('toggleFullScreenMap')
    expect(view).toMatchObject({ roadbookVisible: true, toolsVisible: true, layout })
  }
  await store.dispatch('toggleFullScreenMap')
  // A layout set during full screen must not keep the next toggle from bringing both panes back.
  store.commit('setLayout', 'large')
  await store.dispatch('toggleFullScreenMap')
  expect(view).toMatchObject({ roadbookVisible: true, toolsVisible: true, layout: 'large' })
})

test('Street View and the review of drafts take turns', () => {
  const { view } = store.state
  const shown = () => [view.googleStreetView, view.autoTulipReview, view.autoTulipReviewFocusUuid]
  store.commit('toggleGoogleStreetView')
  store.commit('toggleAutoTulipReview', 'wpt_uuid_1')
  expect(shown()).toEqual([false, true, 'wpt_uuid_1'])
  store.commit('toggleGoogleStreetView', true)
  // Opening Street View ends the review but keeps its focus; only the explicit false further down
  // clears that to null.
  expect(shown()).toEqual([true, false, 'wpt_uuid_1'])
  store.commit('toggleAutoTulipVectorOnly')
  expect(shown().slice(0, 2)).toEqual([false, true])
  store.commit('toggleAutoTulipReview', false)
  expect(shown()).toEqual([false, false, null])
})

test('a drafting run counts each waypoint once and ends with the last', () => {
  const { view } = store.state
  store.commit('markAutoTulipGenerating', ['a', 'b'])
  // 'b' is already counted and '' is no waypoint, so the total grows from 2 to 3 only.
  store.commit('markAutoTulipGenerating', ['b', 'c', ''])
  store.commit('unmarkAutoTulipGenerating', ['a', 'b'])
  // Finished waypoints leave the list but stay in the total, until the last one resets both.
  expect([view.autoTulipGeneratingUuids, view.autoTulipGenerateTotal]).toEqual([['c'], 3])
  store.commit('unmarkAutoTulipGenerating', ['c'])
  expect([view.autoTulipGenerateSeen, view.autoTulipGenerateTotal]).toEqual([[], 0])
  store.commit('setAutoTulipPrepareProgress', { done: 2.7, total: -4 })
  // Fractions are cut off and negatives become 0; the done count is not held below the total.
  expect([view.autoTulipPrepareDone, view.autoTulipPrepareTotal]).toEqual([2, 0])
})

test('a removed map layer leaves the selection alone, unless it was chosen', () => {
  const { view } = store.state
  store.commit('addCustomTileLayer', { name: 'Club', url: 'https://x/{z}/{x}/{y}' })
  store.commit('addCustomTileLayer', { name: 'Other', url: 'https://y/{z}/{x}/{y}' })
  const [club, other] = view.customTileLayers.map((layer) => layer.id) as [string, string]
  // The fake clock stands still between the two commits, so a creation time alone could not tell
  // the ids apart.
  expect(club).not.toBe(other)
  store.commit('setActiveCustomTileLayer', club)
  store.commit('setPreferredMapSource', club)
  store.commit('removeCustomTileLayer', other)
  expect(view.activeCustomTileLayerId).toBe(club)
  // Both the active layer and the preferred source named this id, so both fall back.
  store.commit('removeCustomTileLayer', club)
  expect(view).toMatchObject({
    customTileLayers: [],
    activeCustomTileLayerId: '',
    preferredMapSource: 'map-src-google-sat',
  })
})

test('release notes that were closed stay closed for this version', () => {
  const { view } = store.state
  store.commit('updateReleaseNotes', { version: '2' })
  store.commit('hideReleaseNotes')
  store.commit('updateReleaseNotes', { version: '2' })
  expect(view.showReleaseNotes).toBe(false)
  // The closing holds for version 2 only; another version shows the notes again.
  store.commit('updateReleaseNotes', { version: '3' })
  expect(view.showReleaseNotes).toBe(true)
})

// The last one: a page never takes it back.
test('a run from the command line leaves the preferences alone', () => {
  store.commit('disableStatePersistence')
  store.commit('setTheme', 'dark')
  store.commit('saveState')
  // Well past the 2000 ms after which a change would be written.
  vi.advanceTimersByTime(5000)
  expect(written).toEqual([])
})
