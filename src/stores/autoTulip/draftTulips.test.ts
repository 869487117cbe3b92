import type { RequestListener } from 'node:http'
import { text } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { applySettings, NO_SETTINGS } from '@/configs/settings'
import type { TulipDrawing } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import type { Passage } from '@/utils/autoTulip/junction/passage'
import { createProgramStore } from '@/stores/createProgramStore'
import { answerRoads, crossings } from '../../../test/fixtures/crossings'
import { serveLocally, type LocalServer } from '../../../test/fixtures/localServer'
import { openProfile } from '../../../test/fixtures/profile'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { draftTulips } from './draftTulips'

let server: LocalServer
let answer: RequestListener
let store: ProgramStore
/** Lets the server wait for the test. */
let hold: Promise<void> | undefined
let asked = 0
let places = 0

const crossing = crossings['a side road to the right']!
const waypoints = () => store.state.roadbook.roadbook.waypoints
const sideRoads = (index: number) => waypoints()[index]!.tulip.elements.filter(({ type }) => type === 'Road')
const status = (index: number) => waypoints()[index]!.tulip.t_reviewStatus
const draftAll = () =>
  draftTulips(
    store,
    waypoints().map(({ t_uuid }) => t_uuid),
  )

function open(...tulips: (TulipDrawing['elements'] | undefined)[]): void {
  // Roads that were looked up once are not asked for again.
  places++
  const empty = getEmptyWaypoint().tulip.elements
  const entries = tulips.map((elements, km): [number, Partial<Waypoint>] => [
    km,
    { lon: places, tulip: { elements: [...empty, ...(elements ?? [])] } },
  ])
  store.commit('setState', { roadbook: routeNorth('cross_country', entries), needsSave: false })
}

beforeEach(async () => {
  openProfile()
  asked = 0
  hold = undefined
  answer = async (request, response) => {
    asked++
    const question = decodeURIComponent(await text(request))
    await hold
    const centers = waypoints().map((center) => ({ crossing, center }))
    response.end(answerRoads(question, centers))
  }
  server = await serveLocally((...args) => answer(...args))
  applySettings({ VL_OVERPASS_SERVER: server.address })
  store = createProgramStore()
})
afterEach(() => {
  server.close()
  applySettings(NO_SETTINGS)
  delete globalThis.platformAPI
})

const drawn = (eId: string) => ({ type: 'Road' as const, end: { x: 30, y: -30 }, eId })

it('drafts tulips, which are unsaved and await their review', async () => {
  open(undefined, undefined)
  expect(await draftAll()).toEqual({ open: 2, drafted: 2, partial: 0, failures: [] })
  expect([0, 1].map(status)).toEqual(['auto', 'auto'])
  expect(sideRoads(1)).toMatchObject([{ typeId: 6, t_auto: true, end: { x: expect.closeTo(55.5, 0) } }])
  const { view, roadbook } = store.state
  expect(roadbook.needsSave).toBe(true)
  expect(view.autoTulipGeneratingUuids).toEqual([])
})

it('leaves alone what its author has drawn, before the run or during it', async () => {
  open([drawn('before')], undefined, undefined, undefined)
  let letGo = () => {}
  hold = new Promise((resolve) => (letGo = resolve))
  const run = draftAll()
  await vi.waitFor(() => expect(asked).toBeGreaterThan(1), 3000)
  const [, second, third, fourth] = waypoints() as [Waypoint, Waypoint, Waypoint, Waypoint]
  const elements = [...second.tulip.elements, drawn('during')]
  store.commit('updateWaypoint', { ...second, tulip: { ...second.tulip, elements } })
  store.commit('setTulipReviewStatus', { t_uuid: third.t_uuid, status: 'approved' })
  // What moves in the route meanwhile moves no draft to another waypoint.
  store.commit('deleteWaypoint', { index: 2, selection: -1 })
  letGo()
  await run
  expect(sideRoads(0)).toMatchObject([{ eId: 'before' }])
  expect(sideRoads(1)).toMatchObject([{ eId: 'during' }])
  expect(waypoints()[2]!.t_uuid).toBe(fourth.t_uuid)
  expect(sideRoads(2)).toMatchObject([{ t_auto: true }])
})

it('asks again for a waypoint that was moved, or that the route passes in another way since', async () => {
  open(undefined, undefined, undefined)
  let letGo = () => {}
  hold = new Promise((resolve) => (letGo = resolve))
  const passages = new Map<string, Passage>()
  const uuids = waypoints().map(({ t_uuid }) => t_uuid)
  const run = draftTulips(store, uuids, (uuid, passage) => passages.set(uuid, passage))
  await vi.waitFor(() => expect(asked).toBeGreaterThan(1), 3000)
  const [, second, third] = waypoints() as [Waypoint, Waypoint, Waypoint]
  store.commit('updateWaypoint', { ...second, lon: second.lon + 0.001 })
  // The route goes on from its last entry, on the road to the right.
  const end = { ...getEmptyWaypoint(), lat: third.lat, lon: third.lon + 0.01 }
  store.commit('appendWaypoints', [end])
  letGo()
  await run
  expect([0, 1, 2].map(status)).toEqual(['auto', 'auto', 'auto'])
  expect(passages.get(second.t_uuid)!.lon).toBe(second.lon + 0.001)
  expect(sideRoads(2)).toMatchObject([{ end: { x: expect.closeTo(0, 0), y: expect.closeTo(-55.5, 0) } }])
})

it('leaves tulips to be reviewed whose roads alone could not be looked up', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  open(undefined, undefined)
  const good = answer
  answer = (request, response) => {
    if (server.requests.length === 1) good(request, response)
    else response.writeHead(400).end()
  }
  const { drafted, failures } = await draftAll()
  expect([drafted, failures.length]).toEqual([1, 1])
  expect([0, 1].map(status)).toEqual(['auto', 'auto'])
})

it('writes nothing into a roadbook that was opened since', async () => {
  open(undefined, undefined)
  let letGo = () => {}
  hold = new Promise((resolve) => (letGo = resolve))
  const run = draftAll()
  const old = waypoints()
  await vi.waitFor(() => expect(asked).toBeGreaterThan(0), 3000)
  store.commit('setState', { roadbook: { ...store.state.roadbook.roadbook, waypoints: [...old] } })
  letGo()
  await run
  expect([0, 1].map(status)).toEqual([undefined, undefined])
})

it('ends as soon as it is called off, whatever the server does', async () => {
  open(undefined, undefined)
  hold = new Promise(() => {})
  const run = draftAll()
  await vi.waitFor(() => expect(asked).toBeGreaterThan(0), 3000)
  store.commit('resetAutoTulipGenerating')
  expect(await run).toEqual({ open: 2, drafted: 0, partial: 0, failures: [] })
  expect([0, 1].map(status)).toEqual([undefined, undefined])
})

it('keeps the roads of a tulip where they cannot be looked up, and its draft through an undo', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  open(undefined, undefined)
  await draftAll()
  const before = sideRoads(1)
  const [, second] = waypoints() as [Waypoint, Waypoint]
  store.commit('updateWaypoint', { ...second, lat: second.lat + 0.01 })
  answer = (_, response) => void response.writeHead(401).end()
  const { drafted, failures } = await draftTulips(store, [second.t_uuid])
  expect([drafted, failures.length]).toEqual([0, 1])
  expect(sideRoads(1)).toEqual(before)
  expect(warn).toHaveBeenCalled()
})

it('follows the route also while one of several sources fails, and keeps what only that one knew', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const good = answer
  answer = (request, response) =>
    request.method === 'POST' ? good(request, response) : void response.writeHead(401).end()
  applySettings({
    VL_OVERPASS_SERVER: server.address,
    VL_MAPBOX_SERVER: server.address,
    VL_MAPBOX_ACCESS_TOKEN: 'old',
  })
  open(undefined, undefined, undefined)
  await draftAll()
  const [, second, third] = waypoints() as [Waypoint, Waypoint, Waypoint]
  const elements = [...second.tulip.elements, { ...drawn('by another source'), t_auto: true }]
  store.commit('putDraftedTulips', [{ t_uuid: second.t_uuid, tulip: { ...second.tulip, elements } }])
  await draftAll()
  expect(sideRoads(1)).toHaveLength(2)

  // Now the route turns off to the right.
  store.commit('updateWaypoint', { ...third, lat: second.lat, lon: second.lon + 0.01 })
  await draftAll()
  expect(sideRoads(1)).toMatchObject([{ end: { x: expect.closeTo(0, 0), y: expect.closeTo(-55.5, 0) } }])
})

it('leaves services alone that refuse again and again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  open(...Array.from({ length: 60 }, () => undefined))
  applySettings({ VL_OVERPASS_SERVER: '', VL_MAPBOX_SERVER: server.address, VL_MAPBOX_ACCESS_TOKEN: 'old' })
  answer = (_, response) => void response.writeHead(401).end()
  const { drafted, failures } = await draftAll()
  expect(drafted).toBe(0)
  expect(failures.length).toBeLessThan(20)
  expect(server.requests.length).toBeLessThan(60)
})

it('keeps a draft when an earlier edit of the waypoint is undone', async () => {
  open(undefined, undefined)
  const [, second] = waypoints() as [Waypoint, Waypoint]
  store.commit('updateWaypoint', { ...second, showHeading: true })
  await draftAll()
  store.commit('undoEdit')
  expect(waypoints()[1]!.showHeading).toBeUndefined()
  expect(sideRoads(1)).toMatchObject([{ t_auto: true }])
})
