/*
 * Drives the store's open, import, append and prepend actions against a disk held in memory, and
 * checks what ends up in the roadbook, the view, the toasts and the files. Each test starts from
 * an open roadbook of ten points with one undoable step and nothing to save, so a failed opening
 * shows as a changed object, a lost history or a different number of points. The later groups
 * cover tracks, which bring places but no file to save to, and the thinning question, which comes
 * after the opening has already resolved.
 */
import { DOMParser } from '@xmldom/xmldom'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { createSafetyIcon } from '@/model/safety/items'
import { serialize } from '@/serializers/json/serialize'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { questions } from '@/stores/questions'
import { toasts } from '@/toasts'
import type { IconElement } from '@/model/elements'
import { drawnIcon } from '@/utils/drawing/measure/iconBox'
import { sitDown, type Desk } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'

const point = (tag: string, lat: string, lon: string) => `<${tag} lat="${lat}" lon="${lon}"/>`
/**
 * Five points on one meridian, 45.10 to 45.14, a waypoint at 45.1005 beside them, and a last point
 * whose latitude is no number. That makes six readable places and one damaged part, the counts
 * that the import tests expect.
 */
const GPX = `<gpx>${point('wpt', '45.1005', '7')}<trk><trkseg>${[0, 1, 2, 3, 4]
  .map((step) => point('trkpt', `45.1${step}`, '7'))
  .join('')}${point('trkpt', 'here', '7')}</trkseg></trk></gpx>`

let desk: Desk
let store: ProgramStore
const state = () => store.state.roadbook
/**
 * Latitudes alone identify the points here, since the tracks in these tests run along longitude 7.
 */
const places = () => state().roadbook.waypoints.map(({ lat }) => lat)

beforeEach(() => {
  for (const kind of ['error', 'warn', 'log'] as const) vi.spyOn(console, kind).mockReturnValue()
  // Both lists are shared by the modules that import them, so they are emptied in place; otherwise
  // the notices of one test would reach the next.
  toasts.length = questions.length = 0
  desk = sitDown({
    '/home/Leg 2.VL2': serialize(makeRoute({ points: 30, waypoints: 5, format: 'road_rally' })),
    '/home/track.gpx': GPX,
    '/home/broken.vl2': '{"route": {"waypoints": [',
  })
  store = createProgramStore()
  store.commit('setState', { roadbook: makeRoute({ points: 10 }) })
  // Leaves one step to undo. The failure tests rely on it to see that the history of the open
  // roadbook survives.
  store.commit('rotateWaypointTick', 0)
  // Must come last: with unsaved changes, each opening would first ask what to do with them.
  store.commit('setState', { needsSave: false })
})

describe('opening', () => {
  it('puts the roadbook in place, measured, saved and without a past', async () => {
    await store.dispatch('openFile', '/home/Leg 2.VL2')
    expect(state()).toMatchObject({ filepath: '/home/Leg 2.VL2', needsSave: false })
    expect(state().roadbook.t_totalDistance).toBeGreaterThan(0.4)
    expect(state().commandHistory.canUndo()).toBe(false)
    expect(store.state.view).toMatchObject({
      recentFiles: ['/home/Leg 2.VL2'],
      preferredFormat: 'road_rally',
    })
    // The backup keeps the file's own ending, capitals included, and holds the same text as the
    // file that was opened.
    const copy = [...desk.files].find(([path]) =>
      path.startsWith('/home/Backup_of_Leg_2_as_saved_on_Tue_Mar_04'),
    )
    expect(copy?.[0]).toMatch(/\.VL2$/)
    expect(copy?.[1]).toBe(desk.files.get('/home/Leg 2.VL2'))
  })

  // Three placeholders are unknown at first. The number 99901 is among the user's icons and fills
  // two of them, in the tulip and as the waypoint icon; 99902 is not, so 3 - 2 leaves the one that
  // the notice counts.
  it("finds its author's own icons by the numbers that the oldest roadbooks know them by", async () => {
    const numbers = {
      icons: [{ index: 99901, scale: 0.5 }],
      trayIcons: [{ index: 99902 }],
      waypointIcon: 99901,
    }
    const route = { data: { waypoints: [{ lat: 45, lon: 7, ...numbers }] } }
    desk.files.set('/home/old.vl2', JSON.stringify({ route }))
    const own = { id: 'own', name: 'Camel', src: '/my-icons/own', legacy_id: 99901, w: 50, h: 50 }
    platformAPI!.icons.list = async () => ({ icons: [own], isDamaged: false })
    platformAPI!.icons.pictureSync = () => 'data:image/png;base64,AA=='
    await store.dispatch('openFile', '/home/old.vl2')
    const { tulip, notes, waypointIcon } = state().roadbook.waypoints[0]!
    const camel = { name: 'Camel', src: 'data:image/png;base64,AA==' }
    // The width of 32 is the placeholder's: the 50 in the user's icon record is left out when its
    // other fields are copied over.
    expect([tulip.elements[1], waypointIcon]).toMatchObject([{ ...camel, type: 'Icon', w: 32 }, camel])
    expect(notes.elements[0]).toMatchObject({ name: '', legacy_id: 99902 })
    expect(toasts.map(({ text }) => text).join()).toContain('1 icon(s) are unknown')
  })

  // Objects inherit valueOf and toString, so looking up either name in a plain object can yield a
  // function where nothing was stored. With no height given, the icon is expected to be as tall as
  // it is wide, 40.
  it('opens a roadbook whose pictures and icons have the names of what every object has', async () => {
    const route = makeRoute({ points: 2, waypoints: 2 })
    route.waypoints[0]!.notes.elements = [
      {
        type: 'Icon',
        eId: '1',
        id: '',
        name: 'valueOf',
        src: '',
        assetHash: 'toString',
        x: 50,
        y: 50,
        w: 40,
      },
    ]
    desk.files.set('/home/odd.vl2', serialize(route))
    await store.dispatch('openFile', '/home/odd.vl2')
    expect(state().filepath).toBe('/home/odd.vl2')
    expect(drawnIcon(state().roadbook.waypoints[0]!.notes.elements[0] as IconElement).h).toBe(40)
  })

  it('tells what a roadbook of another program has become, and never writes over its file', async () => {
    const instructions = [{ lat: 45, long: 7 }, null, { lat: 45.01, long: 7, instruction: true }]
    desk.files.set('/home/Loop.TLP', JSON.stringify({ instructions }))
    await store.dispatch('openFile', '/home/Loop.TLP')
    // The null entry is the malformed point, so two of three remain. The empty filepath keeps a
    // later save from landing on the Tulip file, and a file of that kind is not listed among the
    // recent ones either.
    expect(state()).toMatchObject({ filepath: '', needsSave: false, roadbook: { waypoints: { length: 2 } } })
    expect(store.state.view).toMatchObject({
      recentFiles: [],
      showImportWarning: true,
      importWarning: { software: 'Tulip', summary: 'Imported 2 waypoints; 1 malformed point(s) skipped' },
    })
  })

  // The first two names both lead to a file that does exist one folder up, so they must fail for
  // where they point and not for being absent. The third carries a drive letter, and the last lies
  // in the right folder but is not there.
  it.each(['../leg.tvrx', '/home/leg.tvrx', 'C:leg.tvrx', 'gone.tvrx'])(
    'reads the sections of a workspace from its own folder: not %s',
    async (name) => {
      vi.stubGlobal('DOMParser', DOMParser)
      desk.files.set('/home/leg.tvrx', GPX)
      desk.files.set('/home/stage/stage.tprj', `<workspace><file name="${name}"/></workspace>`)
      const { roadbook } = state()
      await expect(store.dispatch('openFile', '/home/stage/stage.tprj')).rejects.toThrow()
      expect(toasts[0]?.text).toBe(`Could Not Read Section File "${name}" from the RiverNotes Workspace`)
      // Compares identity, not content: a failed read must end before the open roadbook is
      // replaced, even by an equal one.
      expect(state().roadbook).toBe(roadbook)
    },
  )

  // The broken file stops before its first waypoint, so there is nothing to recover. The dataset
  // is recognised by its content, since its .json ending takes the same path as a roadbook's.
  it.each([
    ['/home/broken.vl2', /^Failed to Open File.*\(The file holds no roadbook\.\)$/],
    ['/home/gone.vl2', /^File not found: \/home\/gone\.vl2/],
    ['/home/event.json', /\(FIA Rally Dataset files are not supported in this version\)$/],
  ])('leaves the open roadbook and its history where %s does not open', async (path, message) => {
    desk.files.set('/home/event.json', '{"information":{"eventName":"Cup"},"stages":[]}')
    const { roadbook } = state()
    await expect(store.dispatch('openFile', path)).rejects.toThrow()
    expect(state().roadbook).toBe(roadbook)
    // The step made before each test is still there to undo.
    expect(state().commandHistory.canUndo()).toBe(true)
    expect(toasts[0]?.text).toMatch(message)
    expect(store.state.view.loaderVisible).toBe(false)
  })

  it.each([
    ['Cancel', 'typed meanwhile'],
    ['Discard', 'Leg'],
  ])('asks about what was edited while the file was being read: %s', async (button, name) => {
    const { fileSystem } = globalThis.platformAPI!
    const { readFileBuffer } = fileSystem
    // Commits an edit before handing over the bytes, so the route's revision no longer matches the
    // one noted when the opening began. That makes open() ask again before it replaces anything.
    fileSystem.readFileBuffer = async (path) => {
      store.commit('editRoadbookHeader', { property: 'name', text: 'typed meanwhile' })
      return readFileBuffer(path)
    }
    desk.files.set('/home/a.vl2', serialize({ ...makeRoute({ points: 5 }), name: 'Leg' }))
    desk.buttons = [button]
    // Resolves for both buttons: keeping the open roadbook is an answer, not a failure.
    await store.dispatch('openFile', '/home/a.vl2')
    expect(state()).toMatchObject({ roadbook: { name }, needsSave: button === 'Cancel' })
    // One question, not two: nothing was unsaved at the start, so the first check passes without a
    // dialog.
    expect(desk.said).toEqual(['Unsaved Changes'])
  })

  it('leaves the open roadbook where the new one cannot be worked out', async () => {
    const { roadbook } = state()
    // Throws from inside the mutations that put the new roadbook in place, when the old one has
    // already been reset. Only the restoring in replaceRoadbook can bring it back.
    const fail = store.subscribe(({ type }) => {
      if (type === 'recalculateTrackTypes') throw new Error('no memory left')
    })
    await expect(store.dispatch('openFile', '/home/Leg 2.VL2')).rejects.toThrow('no memory left')
    expect(state().roadbook).toBe(roadbook)
    fail()
    store.commit('rotateWaypointTick', 0)
    // One step from the setup and one from the line above: the failed opening has left no entry of
    // its own.
    expect(state().commandHistory.commands).toHaveLength(2)
  })

  it('opens what is left of a roadbook that breaks off, and never writes over it', async () => {
    const whole = desk.files.get('/home/Leg 2.VL2')!
    // Cuts the text at 60 percent, within the waypoints. Those before the cut must come back
    // unchanged and in order, hence the comparison with the start of the full route.
    const cut = whole.slice(0, whole.length * 0.6)
    desk.files.set('/home/cut.vl2', cut)
    // A complete roadbook followed by leftover text counts as whole, so it keeps its filepath,
    // whereas the cut one gets none and cannot be saved over.
    desk.files.set('/home/doubled.vl2', whole + cut)
    await store.dispatch('openFile', '/home/cut.vl2')
    expect(places().length).toBeGreaterThan(15)
    expect(places()).toEqual(
      makeRoute({ points: 30 })
        .waypoints.slice(0, places().length)
        .map(({ lat }) => lat),
    )
    expect(state()).toMatchObject({ filepath: '', roadbook: { current_style: 'road_rally' } })
    expect(toasts[0]?.text).toMatch(/breaks off/)

    await store.dispatch('openFile', '/home/doubled.vl2')
    expect(places()).toHaveLength(30)
    expect(state().filepath).toBe('/home/doubled.vl2')
  })

  it('opens a roadbook whose folder takes no backup', async () => {
    // A failed copy is reported as a warning and does not stop the opening.
    vi.spyOn(globalThis.platformAPI!.fileSystem, 'copyFile').mockRejectedValue(new Error('EROFS'))
    await store.dispatch('openFile', '/home/Leg 2.VL2')
    expect(state().roadbook.waypoints).toHaveLength(30)
    expect(toasts.map(({ kind }) => kind)).toContain('warning')
  })
})

describe('importing a track', () => {
  it.each([
    ['page.gpx', '<html><p>Please sign in</p></html>'],
    ['empty.tlp', '{"instructions":[]}'],
    [
      'areas.kml',
      '<kml><Placemark><LinearRing><coordinates>1,1 2,2</coordinates></LinearRing></Placemark></kml>',
    ],
  ])('leaves the open roadbook where %s holds none', async (name, text) => {
    desk.files.set(`/home/${name}`, text)
    // Opening and appending must both refuse a file without a track. The ring in the KML file
    // outlines an area and does not count as one.
    await expect(store.dispatch('openFile', `/home/${name}`)).rejects.toThrow('no track')
    await expect(store.dispatch('appendTrack', `/home/${name}`)).rejects.toThrow('no track')
    expect(places()).toHaveLength(10)
  })

  // The last place is cut in the middle of a number and must be dropped. In the KML file the
  // remainder, 7,4, would even pass for a place at latitude 4. The GPX file also shows that a
  // decimal comma is read: 45,1 becomes 45.1.
  it.each([
    [
      'cut.gpx',
      '<gpx><trk><trkseg><trkpt lat="45,1" lon="7"/><trkpt lat="45,2" lon="7"/><trkpt lat="4',
      [45.1, 45.2],
    ],
    ['cut.kml', '<kml><Placemark><LineString><coordinates>7,45.1 7,45.2\n7,4', [45.1, 45.2]],
  ])('tells that %s breaks off', async (name, text, latitudes) => {
    desk.files.set(`/home/${name}`, text)
    await store.dispatch('openFile', `/home/${name}`)
    expect(places()).toEqual(latitudes)
    expect(toasts[0]?.text).toMatch(/breaks off/)
  })

  it.each([
    ['stops.gpx', '<gpx><wpt lat="45" lon="7"><desc>Tree</desc></wpt></gpx>'],
    [
      'stops.kml',
      '<kml><Placemark><name>Tree</name><Point><coordinates>7,45</coordinates></Point></Placemark></kml>',
    ],
  ])('tells that the names in %s are no part of a track', async (name, text) => {
    desk.files.set(`/home/${name}`, text)
    await store.dispatch('openFile', `/home/${name}`)
    // The stop itself is kept as a point; its name or description is what gets lost, and the
    // notice says so.
    expect(places()).toEqual([45])
    expect(toasts[0]?.text).toMatch(/names and notes .* left out/)
  })

  it('asks for the options first, then never saves over the track', async () => {
    desk.choices = ['/home/track.gpx']
    await store.dispatch('importFileDialog', { specificType: ['gpx'] })
    expect(store.state.view).toMatchObject({ showImportFile: true, importFilePath: '/home/track.gpx' })
    // The dialog has so far only noted the path and shown the options; the open roadbook still has
    // its ten points.
    expect(places()).toHaveLength(10)

    const prefs = { ...state().importPrefs, style: 'cross_country_dakar', simplifyTrack: true } as const
    await store.dispatch('openFile', { file: '/home/track.gpx', prefs })
    // On a straight line the points between the ends add no shape, so 45.11 to 45.13 go, while the
    // waypoint at 45.1005 stays.
    expect(places()).toEqual([45.1, 45.1005, 45.14])
    expect(state()).toMatchObject({ filepath: '', roadbook: { current_style: 'cross_country_dakar' } })
    expect(toasts[0]?.text).toMatch(/^1 damaged/)
  })

  // The open roadbook has ten points, so an appended track starts at index 10 and a prepended one
  // at 0. A single undo must take back the insertion together with its simplification.
  it.each([
    ['appendTrack', [10, 13]],
    ['prependTrack', [0, 3]],
  ] as const)('%s is one step that can be undone', async (action, [start, end]) => {
    const before = places()
    await store.dispatch(action, '/home/track.gpx')
    expect(places().slice(start, end)).toEqual([45.1, 45.1005, 45.14])
    expect(toasts[0]?.text).toBe('Track Simplified on Import: 6 → 3 Track Points')
    state().commandHistory.undo()
    expect(places()).toEqual(before)
  })

  it('gives the points of a roadbook inserted twice identities of their own', async () => {
    await store.dispatch('appendTrack', '/home/Leg 2.VL2')
    await store.dispatch('prependTrack', '/home/Leg 2.VL2')
    const { waypoints } = state().roadbook
    // 10 + 30 + 30 points. Both insertions read the same file, so ids taken over from it unchanged
    // would occur twice.
    expect(waypoints).toHaveLength(70)
    expect(new Set(waypoints.map(({ t_uuid }) => t_uuid)).size).toBe(70)
  })

  it('inserts drawings whole and with their pictures, whatever format they come from', async () => {
    const route = makeRoute({ points: 2, format: 'cross_country_dakar' })
    route.iconAssets = { hash: 'data:image/png;base64,AAAA' }
    route.waypoints[0]!.tulip.elements = [
      { type: 'Icon', eId: 'i', assetHash: 'hash', src: '', x: 215, y: 60, w: 40, h: 40 },
    ]
    desk.files.set('/home/dakar.vl2', serialize(route))
    await store.dispatch('appendTrack', '/home/dakar.vl2')
    expect(state().roadbook.iconAssets).toEqual(route.iconAssets)
    // Index 10 is the first inserted point. Its drawing moves 40 to the left, from 215 to 175, and
    // the icon still refers to its picture by hash, which is why iconAssets must come along.
    expect(state().roadbook.waypoints[10]!.tulip.elements[0]).toMatchObject({ assetHash: 'hash', x: 175 })
  })
})

describe('a track with far more points than it needs', () => {
  const path = '/home/dense.vl2'
  beforeEach(() => {
    const route = makeRoute({ points: 6000, waypoints: 10 })
    // Places all 6000 points on one straight line. None of the 5990 that are not waypoints is then
    // needed for the shape, which gives the preview of 5990 before and 0 after.
    route.waypoints.forEach((waypoint, index) =>
      Object.assign(waypoint, { lat: 45 + index / 10_000, lon: 7 }),
    )
    desk.files.set(path, serialize(route))
  })

  it('is thinned on opening, if the author agrees', async () => {
    await store.dispatch('openFile', path)
    // Opening does not wait for the thinning question, so the test has to.
    await vi.waitFor(() => expect(questions).toHaveLength(1))
    expect(questions[0]!.trackPoints).toEqual({ before: 5990, after: 0 })
    questions[0]!.answer({ confirmed: true, dontAskAgain: false })
    await vi.waitFor(() => expect(places()).toHaveLength(10))
    expect(state()).toMatchObject({ needsSave: true, filepath: path })
    // The ten waypoints left are numbered from 0 to 9 without gaps.
    expect(state().roadbook.waypoints.map(({ waypointid }) => waypointid)).toEqual([...Array(10).keys()])
  })

  // Both chosen points lie on the straight line and would go like their neighbours. The marker
  // refers to its point by t_uuid and the safety item is attached to its own, so removing either
  // point would leave something without its place.
  it('keeps the points that a distance marker measures to, and those with a part of the safety plan', async () => {
    await store.dispatch('openFile', path)
    const { t_uuid } = state().roadbook.waypoints[1000]!
    const planned = state().roadbook.waypoints[1500]!.t_uuid
    store.commit('setETDistanceCapIcons', { trackPointId: t_uuid, type: 'cap' })
    const item = createSafetyIcon('steward', { lat: 45, lng: 6 })
    store.commit('addGeoSafetyItemToWaypoint', { waypointId: planned, item })
    await store.dispatch('removeExtraTrackPoints', { skipConfirm: true })
    expect(
      state()
        .roadbook.waypoints.filter(({ show }) => !show)
        .map((point) => point.t_uuid),
    ).toEqual([t_uuid, planned])
  })
})
