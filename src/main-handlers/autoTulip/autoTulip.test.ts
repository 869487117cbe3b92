/*
 * Tests the handlers of `registerAutoTulip` through the bridge, as a page would call them, against
 * a local server that plays the map service. A new folder, server and runtime are made before each
 * test, so no stored picture carries over. The server calls whatever `answer` holds at that
 * moment, which lets a test change its behaviour midway. `server.requests` then shows what was
 * fetched and, by what is missing, what came from the disk.
 */
import { mkdtempSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import type { RequestListener } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { encode } from 'jpeg-js'
import { PNG } from 'pngjs'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { createBridgeAPI } from '@/api/bridge'
import type { PlatformAPI } from '@/api/platformAPI'
import { applySettings, NO_SETTINGS } from '@/configs/settings'
import { createFakeRuntime } from '@/runtime/fake'
import type { DecodedImage } from '@/utils/autoTulip/tracing/roadPixels'
import { ASPHALT, drawCrossing, GRASS, spoke } from '../../../test/fixtures/drawnCrossing'
import { serveLocally, type LocalServer } from '../../../test/fixtures/localServer'
import { registerAutoTulip } from './autoTulip'

/**
 * `new PNG` takes the size from the image but not its pixels, so these are assigned afterwards.
 */
const png = (image: DecodedImage) =>
  PNG.sync.write(Object.assign(new PNG(image), { data: Buffer.from(image.data) }))
const roads = [0, 90, 180].map((bearing) => spoke(bearing))
const map = png(drawCrossing(GRASS, roads))
/**
 * The same roads in the colour of asphalt: the shapes match those of the map, and the colour gives
 * the surface.
 */
const aerialPixels = drawCrossing(
  GRASS,
  roads.map((road) => ({ ...road, colour: ASPHALT })),
)
// Such services send JPEG for pictures from the air, whatever the file is called.
const aerial = encode(aerialPixels, 90).data

/**
 * The style from the settings is part of the requested path, so `/air/` is enough to tell the two
 * pictures apart.
 */
const goodAnswer: RequestListener = ({ url }, to) => void to.end(url?.includes('/air/') ? aerial : map)
/**
 * JavaScript writes this longitude as `1e-7` by itself. The tests expect `0.0000001` in the
 * address and `0.00000` in the file name.
 */
const waypoint = { t_uuid: 'abc', lat: -33.9, lon: 1e-7 }
const request = { waypoint, entryBearing: 0, exitBearing: 0 }

let folder: string
let server: LocalServer
let answer: RequestListener
let invoke: PlatformAPI['ipc']['invoke']

beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'velmora-crops-'))
  answer = goodAnswer
  server = await serveLocally((...args) => answer(...args))
  applySettings({
    VL_MAPBOX_SERVER: server.address,
    VL_MAPBOX_ACCESS_TOKEN: 'secret',
    VL_CROP_STYLE_SATELLITE: 'us/air',
    VL_CROP_STYLE_STREETS: 'us/map',
  })
  const runtime = createFakeRuntime(folder)
  registerAutoTulip(runtime)
  invoke = createBridgeAPI(new runtime.BrowserWindow({}).webContents.port).ipc.invoke
})
afterEach(async () => {
  server.close()
  applySettings(NO_SETTINGS)
  // What has just been fetched may still be on its way to the disk.
  await rm(folder, { recursive: true, maxRetries: 10, retryDelay: 50 })
})

const stored = () => readdirSync(join(folder, 'auto-tulip-crops'))

it('reads roads and surfaces from pictures that are fetched once', async () => {
  const found = await invoke('auto-tulip:detect-nogo', request)
  expect(found).toMatchObject({ curves: [{ typeId: 18 }], trackOut: { typeId: 18 }, trackInTypeId: 18 })
  // Both pictures are asked for at the same time and may arrive in either order, hence the
  // sorting.
  expect(server.requests.toSorted()).toEqual([
    'GET /styles/v1/us/air/static/0.0000001,-33.9,18,0/512x512?access_token=secret',
    'GET /styles/v1/us/map/static/0.0000001,-33.9,18,0/512x512?access_token=secret',
  ])
  const names = ['satellite', 'streets'].map((layer) => `abc_-33.90000_0.00000_z18_512x512_${layer}.png`)
  expect(stored()).toEqual(names)

  expect(await invoke('auto-tulip:detect-nogo', request)).toEqual(found)
  const crops = await invoke('auto-tulip-review:request-crops', waypoint)
  expect(crops).toMatchObject({
    satellite: { cacheHit: true },
    streets: { cacheHit: true, styleId: 'us/map' },
  })
  expect(server.requests).toHaveLength(2)

  // Only the stored street picture is cut short, so it alone is fetched again: two requests become
  // three.
  writeFileSync(crops.streets.filePath, map.subarray(0, 900))
  expect(await invoke('auto-tulip:detect-nogo', request)).toEqual(found)
  expect(server.requests).toHaveLength(3)
})

it('keeps a log for its owner alone, without keys', async () => {
  await invoke('auto-tulip:detect-nogo', request)
  const path = join(folder, 'autotulip-debug.log')
  // The handler does not wait for its log, so the file may not exist yet. Its size is `undefined`
  // until then, and the poll goes on.
  await expect.poll(() => statSync(path, { throwIfNoEntry: false })?.size).toBeGreaterThan(0)
  // `90@h0t18` is a side road at a bearing of 90 degrees, with no handles and of type 18. As `.`
  // matches no line break, the pattern allows exactly one line.
  expect(readFileSync(path, 'utf8')).toMatch(
    /^\S+Z crop=abc_-33\.90000_0\.00000_z18_512x512_streets\.png entry=0\.0 exit=0\.0 curves=1 \[90@h0t18\] .*\n$/,
  )
  // Windows does not keep these permission bits, so they are compared elsewhere only.
  if (process.platform !== 'win32') expect(statSync(path).mode & 0o777).toBe(0o600)
})

// Each broken answer is given for both layers. The street picture therefore fails in every case,
// and its failure is the one that must reach the page.
it.each<[string, RequestListener]>([
  ['a refusal', (_, to) => void to.writeHead(401).end('no')],
  ['a page for people', (_, to) => void to.end('<html>')],
  ['half a picture', (_, to) => void to.end(map.subarray(0, map.length / 2))],
  ['half a picture from the air', (_, to) => void to.end(aerial.subarray(0, aerial.length / 2))],
  ['a cut line', (_, to) => void to.socket?.destroy()],
])('fails with %s, keeps nothing of it, and asks again the next time', async (_, broken) => {
  answer = broken
  // Success gives an empty text, which the next check refuses. Message and stack are both
  // searched, because the key is part of the address that was asked for and could turn up in
  // either.
  const failure = await invoke('auto-tulip:detect-nogo', request).then(
    () => '',
    (error: Error) => `${error.message} ${error.stack}`,
  )
  expect(failure).not.toBe('')
  expect(failure).not.toContain('secret')
  answer = goodAnswer
  // The other picture's request may still be on its way to fail.
  await expect
    .poll(() => invoke('auto-tulip:detect-nogo', request).catch(() => undefined))
    .toMatchObject({ curves: [{}] })
})

it('finds the roads without their surface when the aerial picture is broken, and says so', async () => {
  // The first 900 bytes still begin like a JPEG but lack its end marker, so `readPicture` throws
  // instead of giving a picture with a grey part.
  answer = ({ url }, to) => void to.end(url?.includes('/air/') ? aerial.subarray(0, 900) : map)
  const found = await invoke('auto-tulip:detect-nogo', request)
  // Type 6 is what the road gets when no surface can be read; with the whole aerial picture it was
  // 18.
  expect(found).toMatchObject({ curves: [{ typeId: 6 }], trackInTypeId: 6, isPartial: true })
})

it('finds nothing at once without a key', async () => {
  applySettings({ VL_MAPBOX_ACCESS_TOKEN: '' })
  expect(await invoke('auto-tulip:detect-nogo', request)).toEqual({ curves: [], trackOut: null })
  // `detect` returns before it asks for any crop, so nothing reaches the server.
  expect(server.requests).toEqual([])
})

// The id and the coordinates become part of a file name and of an address. Values that could lead
// out of either must be refused before a request is made.
it.each([
  { ...waypoint, t_uuid: '../../abc' },
  { ...waypoint, lat: '45/../..' as never },
  { ...waypoint, lon: NaN },
])('refuses $t_uuid at $lat, $lon', async (odd) => {
  await expect(invoke('auto-tulip:detect-nogo', { ...request, waypoint: odd })).rejects.toThrow()
  expect(server.requests).toEqual([])
})
