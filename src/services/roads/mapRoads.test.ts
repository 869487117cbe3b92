/*
 * Checks both sources of road data, Overpass and vector tiles, against a local HTTP server and a
 * profile folder made for each test. The server calls whatever function `answer` holds at that
 * moment, so a test can change the reply midway. Opening a page loads the modules anew: what they
 * kept in memory is gone, while the files in the folder remain. That tells the two kinds of cache
 * apart.
 */
import { readdirSync, writeFileSync } from 'node:fs'
import type { IncomingMessage, RequestListener } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { gzipSync } from 'fflate'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { directionOf } from '@/utils/autoTulip/bearings'
import { serveLocally, type LocalServer } from '../../../test/fixtures/localServer'
import { openProfile } from '../../../test/fixtures/profile'
import { makeTile } from '../../../test/fixtures/vectorTile'

const junction = { lat: 45.12246, lon: 7.1 }
const METER = 1 / 111_195

/** A place seen from the junction. */
const at = (bearing: number, meters: number) => {
  // `y` grows downwards, as on a screen, so it is subtracted to go north.
  const { x, y } = directionOf(bearing)
  return {
    lat: junction.lat - y * meters * METER,
    lon: junction.lon + (x * meters * METER) / Math.cos((junction.lat * Math.PI) / 180),
  }
}
/**
 * The empty surface and the note are there to be dropped: of these tags, only `highway` may come
 * back.
 */
const way = (id: number, highway: string, ...geometry: { lat: number; lon: number }[]) => ({
  type: 'way',
  id,
  tags: { highway, surface: '', note: 'x' },
  geometry,
})
const mainRoad = way(1, 'primary', at(200, 300), junction, at(20, 300))
const sideRoad = way(2, 'track', at(110, 60), at(110, 3))

let folder: string
let server: LocalServer
let answer: RequestListener

beforeEach(async () => {
  folder = openProfile()
  answer = (_, to) => void to.end(JSON.stringify({ elements: [mainRoad, { type: 'node' }, sideRoad] }))
  // The wrapper looks up `answer` at each request. Passing `answer` itself would fix the reply for
  // the whole test.
  server = await serveLocally((...args) => answer(...args))
})
afterEach(() => {
  server.close()
  delete globalThis.platformAPI
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/** The modules as they are in a page that has just started. */
async function openPage(settingsGiven: object) {
  // Settings and services have to be imported after this, and together, so that the services see
  // the very settings object that is filled here.
  vi.resetModules()
  const { applySettings } = await import('@/configs/settings')
  applySettings(settingsGiven)
  const { queryRoadsWithGeometry } = await import('./overpassService')
  const { queryRoadsAtPointViaMvtApi } = await import('./mapboxVectorTileService')
  return { queryRoadsWithGeometry, queryRoadsAtPointViaMvtApi }
}

const openWithRoadData = () => openPage({ VL_OVERPASS_SERVER: server.address })
const openWithTiles = () => openPage({ VL_MAPBOX_SERVER: server.address, VL_MAPBOX_ACCESS_TOKEN: 'secret' })

it('asks once for the ways around a place and keeps what it answers', async () => {
  let question = ''
  const good = answer
  answer = async (request: IncomingMessage, to) => {
    question = decodeURIComponent(await text(request))
    good(request, to)
  }
  const { queryRoadsWithGeometry } = await openWithRoadData()
  const [roads] = await Promise.all([queryRoadsWithGeometry(junction), queryRoadsWithGeometry(junction)])
  expect(question).toBe(
    'data=[out:json][timeout:10];\nway["highway"](around:80,45.12246,7.1);\nout body geom;',
  )
  // `toEqual` treats an undefined property as absent, so this demands that `type` is gone. The
  // node in the answer is skipped as well.
  expect(roads).toEqual([
    { ...mainRoad, type: undefined, tags: { highway: 'primary' } },
    { ...sideRoad, type: undefined, tags: { highway: 'track' } },
  ])
  expect(readdirSync(join(folder, 'overpass-cache'))).toEqual(['overpass_45.12246_7.1_80.json'])

  const later = await openWithRoadData()
  // A shift of a millionth of a degree vanishes when the latitude is rounded to 45.12246, so the
  // file of the first page serves.
  expect(await later.queryRoadsWithGeometry({ ...junction, lat: junction.lat + 1e-6 })).toEqual(roads)
  // One request covers the two simultaneous calls and the later page.
  expect(server.requests).toEqual(['POST /api/interpreter'])
})

/** Has the work done on a clock that runs ahead, with this answer to every request. */
async function hurry<T>(answer: () => Response, work: () => Promise<T>): Promise<T> {
  vi.stubGlobal('fetch', async () => answer())
  // `setImmediate` stays real, because the loop below needs it to let promises and file access go
  // on between the steps of the clock.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'] })
  let isOver = false
  const outcome = work().finally(() => (isOver = true))
  // `outcome` is awaited only after the loop. Without this handler, a failure before then would
  // count as an unhandled rejection.
  outcome.catch(() => undefined)
  while (!isOver) {
    await new Promise(setImmediate)
    vi.advanceTimersByTime(10)
  }
  return outcome
}

it('keeps its requests half a second apart, also when six ask at once', async () => {
  const { queryRoadsWithGeometry } = await openWithRoadData()
  const times: number[] = []
  const answer = () => {
    times.push(Date.now())
    return new Response('{"elements":[]}')
  }
  await hurry(answer, () =>
    Promise.all([1, 2, 3, 4, 5, 6].map((lat) => queryRoadsWithGeometry({ lat, lon: 1 }))),
  )
  const gaps = times.slice(1).map((time, i) => time - times[i]!)
  expect(gaps).toHaveLength(5)
  // The clock moves in steps of 10 ms, so the limit leaves some room below the 500.
  expect(Math.min(...gaps)).toBeGreaterThan(480)
})

// The first server answers with status 200 and an empty list. Only its remark tells that this does
// not mean "no roads here".
it.each([
  ['gave up', '{"elements":[],"remark":"runtime error: Query timed out"}', 200],
  ['is busy', '', 429],
])('takes a server that %s for no answer, after three attempts', async (_, body, status) => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const { queryRoadsWithGeometry } = await openWithRoadData()
  const answer = vi.fn(() => new Response(body, { status }))
  await expect(hurry(answer, () => queryRoadsWithGeometry(junction))).rejects.toThrow()
  expect(answer).toHaveBeenCalledTimes(3)
  expect(warn).toHaveBeenCalledWith('Overpass query failed after 3 attempts:', expect.any(String))
  // Not even a cache folder exists, so the failure can't be taken for an answer later.
  expect(readdirSync(folder)).toEqual([])
})

const line = (...places: { lat: number; lon: number }[]) =>
  places.map(({ lat, lon }): [number, number] => [lon, lat])

it('reads the roads of a vector tile, each street for itself', async () => {
  const [x, y] = [34060, 23543]
  // The two lines of the first feature have to come back as two roads. The first passes the
  // junction between ends 150 m away, so distance counts to the line and not to its points. The
  // railway touches the junction and is left out for its class, the track because it stays some 89
  // m away.
  const tile = makeTile(16, x, y, [
    // Two streets that look the same, and no point of the first one near the junction.
    {
      properties: { class: 'street', surface: 'paved' },
      lines: [line(at(200, 150), at(20, 150)), line(at(110, 2), at(110, 90))],
    },
    { properties: { class: 'major_rail' }, lines: [line(at(300, 90), junction)] },
    { properties: { class: 'track' }, lines: [line(at(100, 90), at(80, 90))] },
  ])
  // The handler sends packed bytes without naming an encoding, so `fetch` does not unpack them and
  // the service has to.
  answer = (_, to) => void to.end(gzipSync(tile))
  const found = [2, 2].map((length) =>
    expect.objectContaining({
      class: 'street',
      surface: 'paved',
      geometry: expect.objectContaining({ length }),
    }),
  )

  const page = await openWithTiles()
  const answers = await Promise.all([1, 2].map(() => page.queryRoadsAtPointViaMvtApi(junction)))
  expect(answers).toEqual([found, found])
  expect(server.requests).toEqual([`GET /v4/mapbox.mapbox-streets-v8/16/${x}/${y}.mvt?access_token=secret`])

  const stored = join(folder, 'auto-tulip-tiles', `tile_16_${x}_${y}.mvt`)
  expect(await (await openWithTiles()).queryRoadsAtPointViaMvtApi(junction)).toEqual(found)
  expect(server.requests).toHaveLength(1)
  // Cuts the stored tile to 20 bytes. The next page can't read it and fetches the tile again
  // instead of failing, hence the second request.
  writeFileSync(stored, tile.subarray(0, 20))
  expect(await (await openWithTiles()).queryRoadsAtPointViaMvtApi(junction)).toEqual(found)
  expect(server.requests).toHaveLength(2)
})

it('fails without tiles, and asks for them again', async () => {
  const { queryRoadsAtPointViaMvtApi } = await openWithTiles()
  // The text decides the status: 401 with words, 404 without. All calls use one page, so a failure
  // kept in memory would spoil the good answer at the end.
  for (const broken of ['Not authorised', '']) {
    answer = (_, to) => void to.writeHead(broken ? 401 : 404).end(broken)
    await expect(queryRoadsAtPointViaMvtApi(junction)).rejects.toThrow(/40[14]/)
  }
  answer = (_, to) => void to.end(makeTile(16, 0, 0, [], 'water'))
  // A tile without roads is a valid answer and gives an empty list.
  expect(await queryRoadsAtPointViaMvtApi(junction)).toEqual([])
})

it('asks for the neighbouring tiles near an edge, also across the 180th meridian', async () => {
  vi.resetModules()
  const { tilesAround } = await import('./mapboxVectorTileService')
  // The western edge of column 34060, of 65536 at zoom 16. At this latitude 0.002 degrees are some
  // 157 m, well beyond the radius of 35, so that place needs one tile; on the edge itself it takes
  // two.
  const edge = (34060 / 65536) * 360 - 180
  expect(tilesAround({ lat: 45.1234, lon: edge + 0.002 }, 35)).toHaveLength(1)
  expect(tilesAround({ lat: 45.1234, lon: edge }, 35)).toHaveLength(2)
  // The equator is an edge between rows too, which makes four tiles: two columns in each of two
  // rows. West of column 0 the count goes on at 65535, not at -1.
  expect(tilesAround({ lat: 0, lon: -180 }, 35).map(({ x }) => x)).toEqual([65535, 0, 65535, 0])
})

// Without a server in the settings both queries give an empty list and do not throw.
it('finds nothing at once where no service is named', async () => {
  const page = await openPage({})
  expect(await page.queryRoadsWithGeometry(junction)).toEqual([])
  expect(await page.queryRoadsAtPointViaMvtApi(junction)).toEqual([])
})
