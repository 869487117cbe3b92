/*
 * Drives the export actions through a newly made store while a fixture plays the disk and the
 * dialogs. Paths put in `desk.choices` answer the dialogs, `desk.files` holds what was written,
 * and paths in `desk.refused` fail. The tests then look at the files, the notices and the store's
 * state to see that an export leaves the roadbook as it was.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { emitter } from '@/emitter'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { toasts } from '@/toasts'
import { sitDown, type Desk } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'

let desk: Desk
let store: ProgramStore

beforeEach(() => {
  // A failed export logs before it rethrows, which would clutter the output here. The list of
  // notices outlives a test, so it is emptied in place.
  vi.spyOn(console, 'error').mockReturnValue()
  toasts.length = 0
  desk = sitDown()
  store = createProgramStore()
  // Unsaved on purpose: an export that wrongly marked the roadbook as saved would show.
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }), needsSave: true })
  store.commit('recalculateDistances')
})

it.each([
  ['exportGpxAs', { device: 'Plain GPX' }, '<gpx '],
  ['exportKmlAs', undefined, '<kml '],
  ['exportErtfAs', 'unik4', 'Name;Type;Latitude;Longitude;Odometer\nWPT1;DSS;45,'],
] as const)('%s writes where the user says and saves nothing', async (action, request, content) => {
  const dispatch = () => store.dispatch(action as 'exportKmlAs', request as undefined)
  await dispatch()
  // With no choice laid out the dialog yields no path, so the export ends without a file or a
  // notice.
  expect([desk.files.size, toasts.length]).toEqual([0, 0])

  desk.choices = ['/media/stick/route']
  await dispatch()
  expect(desk.files.get('/media/stick/route')).toContain(content)
  expect(store.state.view.lastExportDir).toBe('/media/stick')
  expect(store.state.roadbook).toMatchObject({ needsSave: true, saving: false, filepath: '' })
})

it('tells why a file was not written, and lets the next one begin', async () => {
  desk.refused.add('/media/stick/a.kml')
  await expect(store.dispatch('exportKmlAs', { filePath: '/media/stick/a.kml' })).rejects.toThrow('EACCES')
  expect(toasts[0]?.text).toMatch(/^Failed to Export KML File: You may not write there./)
  expect(store.state.roadbook.saving).toBe(false)
})

it('never takes the place of a roadbook', async () => {
  // The upper-case ending checks that a roadbook's name is recognised in either case, before
  // anything is written.
  desk.files.set('/home/Leg.VL2', 'work')
  await expect(store.dispatch('exportKmlAs', { filePath: '/home/Leg.VL2' })).rejects.toThrow('roadbook')
  expect(desk.files.get('/home/Leg.VL2')).toBe('work')
})

it('waits for nobody while a save is writing', async () => {
  // The export returns at once and resolves; it is neither queued nor rejected.
  store.commit('saveBegan')
  await store.dispatch('exportKmlAs', { filePath: '/a.kml' })
  expect(desk.files.size).toBe(0)
})

it('completes the elevations first for a device that takes them, while their profile is shown', async () => {
  const complete = vi.fn((done: (ready: boolean) => void) => {
    store.commit('updateWaypointElevation', { wpId: 0, ele: 4321 })
    done(true)
  })
  emitter.on('elevation:ensure-data', complete)
  await store.dispatch('exportGpxAs', { device: 'Garmin', filePath: '/garmin.gpx' })
  await store.dispatch('exportGpxAs', { device: 'Rally Comp', filePath: '/comp.gpx' })
  store.state.view.showElevationProfile = false
  await store.dispatch('exportGpxAs', { device: 'RallySafe', filePath: '/safe.gpx' })
  expect(complete).not.toHaveBeenCalled()
  store.state.view.showElevationProfile = true
  await store.dispatch('exportGpxAs', { device: 'RallySafe', filePath: '/safe.gpx' })
  expect(desk.files.get('/safe.gpx')).toContain('<ele>4321</ele>')
  // The emitter is shared, so a listener left behind would answer later tests too.
  emitter.off('elevation:ensure-data', complete)
})
