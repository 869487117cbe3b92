/*
 * Runs the FIA dataset export, the KMZ export and the opening of datasets through a store, with a
 * fixture desk in place of the platform's files. The tests dispatch an action, then look at the
 * store's state, the toasts and the files on the desk. `desk.choices` holds the path that a file
 * dialog answers, so a test sets it before an export that is to write. Desk and store are made
 * anew for each test, while the list of toasts is shared and has to be emptied.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { KmzEntry } from '@/api/platformAPI'
import { createSafetyPolygon } from '@/model/safety/items'
import type { FiaEventDetails } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { sitDown, type Desk } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'
import { twoLaps } from '../../../../test/fixtures/twoLaps'

// With `organizerSuite` false, `writeFiaDataset` would return without a word and opening a dataset
// would throw.
vi.mock('@/configs/organizerSuite', () => ({ organizerSuite: true, builtPart: () => '' }))
// The real artwork reads icon files and draws on a canvas. Null is an answer that the export has
// to cope with anyway: it stands for a picture that failed.
vi.mock('./kmzArtwork', () => ({
  kmzArtwork: { icon: async () => null, safetyIcon: async () => null, sideBySide: async () => null },
}))

/**
 * Without an `eventId`, so that the first export has to make one.
 */
const details: FiaEventDetails = {
  eventName: 'Desert Cup',
  startDate: '2025-06-14',
  endDate: '2025-06-14',
  location: 'Tozeur',
  iocCountryCode: 'TUN',
  timeZone: 'Africa/Tunis',
  eventCode: '../DC',
}

let desk: Desk
let store: ProgramStore

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  // Emptied in place, since the code under test adds to this same array.
  toasts.length = 0
  desk = sitDown()
  store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }), needsSave: false })
})

it('keeps the event with the roadbook, also when nothing is written', async () => {
  await store.dispatch('exportFiaDatasetAs')
  expect(store.state.view).toMatchObject({
    showFiaExportModal: true,
    fiaExportModalData: { eventName: store.state.roadbook.roadbook.name },
  })
  // No path has been chosen, so no file and no notice come of this. The details are committed
  // before the dataset is built, which is why `needsSave` is true all the same.
  await store.dispatch('writeFiaDataset', details)
  const { roadbook, needsSave } = store.state.roadbook
  expect([desk.files.size, toasts.length, needsSave]).toEqual([0, 0, true])
  expect(roadbook.fiaEventDetails).toMatchObject({
    ...details,
    eventId: expect.stringMatching(/^[\da-f-]{36}$/),
  })

  desk.choices = ['/media/stick/event.json']
  // The stored details carry their `eventId` back in, and an id that is there is kept. A new one
  // here would give the same event another identity.
  await store.dispatch('writeFiaDataset', roadbook.fiaEventDetails!)
  const written = JSON.parse(String(desk.files.get('/media/stick/event.json'))) as {
    information: { id: string }
  }
  expect(written.information.id).toBe(roadbook.fiaEventDetails!.eventId)
  expect(toasts[0]?.text).toMatch(/^FIA Dataset Exported Successfully · \d+ KB · 2 To Check$/)
})

it('proposes the time zone at the start of the route, and says what must be fixed', async () => {
  const { roadbook } = store.state.roadbook
  const place = { lat: roadbook.waypoints[0]!.lat, lng: roadbook.waypoints[0]!.lon }
  // All three corners lie on the first waypoint. Waypoints call the longitude `lon`, places on the
  // map call it `lng`.
  roadbook.stageGeoSafetyItems = [createSafetyPolygon([place, place, place], 'safety', { kind: 'spectator' })]
  await store.dispatch('exportFiaDatasetAs')
  expect(store.state.view.fiaExportModalData?.timeZone).toBe('Europe/Paris')
  desk.choices = ['/event.json']
  await store.dispatch('writeFiaDataset', details)
  expect(toasts[0]).toMatchObject({
    stays: Infinity,
    text: expect.stringMatching(/ · 1 Must-Fix: "Spectator .* cannot be published until/),
  })
})

it('asks for what is missing', async () => {
  // A blank location counts as missing, just like an undefined zone. The check comes before the
  // commit, so the roadbook takes none of these details.
  await store.dispatch('writeFiaDataset', { ...details, location: ' ', timeZone: undefined })
  expect(toasts[0]?.text).toBe('FIA Dataset Needs: location, timeZone')
  expect(store.state.roadbook.roadbook.fiaEventDetails).toBeUndefined()
})

it('opens a dataset, and what is there of one that breaks off', async () => {
  desk.choices = ['/stick/event.json']
  await store.dispatch('writeFiaDataset', details)
  const text = String(desk.files.get('/stick/event.json'))
  // Storing the event's details has marked the roadbook as changed.
  store.commit('setState', { needsSave: false })
  await store.dispatch('openFile', '/stick/event.json')
  const state = store.state.roadbook
  expect(state).toMatchObject({ filepath: '', needsSave: false, roadbook: { name: 'Desert Cup' } })
  expect(state.roadbook.waypoints).toHaveLength(20)
  expect(store.state.view.importWarning?.software).toBe('FIA Rally Dataset')

  // Cuts just before a key in the later three quarters of the text, so the JSON ends inside an
  // object and cannot be parsed as a whole.
  desk.files.set('/stick/cut.json', text.slice(0, text.indexOf('"elevation"', text.length / 4)))
  toasts.length = 0
  await store.dispatch('openFile', '/stick/cut.json')
  const left = state.roadbook.waypoints.length
  expect(left > 5 && left < 20).toBe(true)
  expect(toasts.map(({ text }) => text)).toContainEqual(expect.stringMatching(/^The file breaks off/))

  // Whole JSON this time, but without a stage. The open must reject and leave the roadbook from
  // the cut file in place.
  desk.files.set('/stick/empty.json', '{"information":{"eventName":"Cup"},"stages":[]}')
  await expect(store.dispatch('openFile', '/stick/empty.json')).rejects.toThrow('holds no track')
  expect(state.roadbook.waypoints).toHaveLength(left)
})

it('takes the due times from the itinerary, which nobody has seen yet, as the KMZ does', async () => {
  store.commit('setState', { roadbook: twoLaps('cross_country') })
  const second = store.state.roadbook.roadbook.waypoints.filter(({ show }) => show)[1]!
  second.organizerNotes = { elements: [{ type: 'Text', eId: 'n', text: 'Gate' }] }
  // Keeps the entries that it is given, so that the text of the last one can be searched below.
  const createKmz = vi.fn(async (_: KmzEntry[]) => new Uint8Array())
  Object.assign(globalThis.platformAPI!, { zip: { createKmz } })
  await store.dispatch('exportKmzAs', { filePath: '/event.kmz' })
  // Twenty minutes are allowed for a way of two.
  expect(createKmz.mock.calls[0]![0].at(-1)!.data).toContain('First due: 23:50')

  desk.choices = ['/event.json']
  // 23:50 on 7 March and half an hour make 00:20 on 8 March, so the due time crosses midnight and
  // the event needs its second day. The offset +01:00 is that of Africa/Tunis.
  await store.dispatch('writeFiaDataset', { ...details, startDate: '2026-03-07', endDate: '2026-03-08' })
  // The first car is due half an hour after the first bike.
  expect(desk.files.get('/event.json')).toContain('"firstCarDueDateTime":"2026-03-08T00:20:00+01:00"')
})
