/*
 * Checks how points get their heights from terrain tiles, with `fetch` and the PNG decoder
 * replaced. The queue `answers` decides what each request brings, and 100 m is the height once it
 * is empty. Tiles found or refused stay in the loader's memory from test to test, so each test
 * that fetches looks at columns of its own.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { settings } from '@/configs/settings'
import { sitDown } from '../../../test/fixtures/disk'
import { getElevation, reElevateWaypoints } from './heights'

// A tile is one colour here, and its bytes are the height in metres.
vi.mock('./decodePng', () => ({
  decodePng: async ([metres = 0]: Uint8Array) => {
    // The reverse of how a height is read from a colour: 100 m give 101000, which splits into 1,
    // 138 and 136.
    const colour = (metres + 10000) * 10
    return { width: 1, height: 1, data: [colour >> 16, (colour >> 8) & 255, colour & 255, 255] }
  },
}))

const answers: (number | Error)[] = []
const ask = vi.fn(async (_: string, __?: RequestInit) => {
  const answer = answers.shift() ?? 100
  if (answer instanceof Error) throw answer
  // Heights travel as a single byte, so they have to stay below 256; from 400 on a number is a
  // status.
  return answer < 400 ? new Response(new Uint8Array([answer])) : new Response('', { status: answer })
})
vi.stubGlobal('fetch', ask)
sitDown()

afterEach(() => {
  ask.mockClear()
  answers.length = 0
  Object.assign(settings, { VL_ELEVATION_TILE_SERVER: '', VL_MAPBOX_SERVER: '', VL_MAPBOX_ACCESS_TOKEN: '' })
})

/** Points on the equator, so many tiles apart. */
const route = (...columns: number[]) =>
  columns.map((column) => ({ lat: 0, lon: (360 / 2 ** 14) * (column + 0.5), ele: 7 as number | null }))

it('asks nobody and leaves all as it is without a server', async () => {
  const points = route(0, 1)
  expect(await reElevateWaypoints(points)).toBe(0)
  expect([points[0]!.ele, await getElevation(0, 0)]).toEqual([7, null])
  expect(ask).not.toHaveBeenCalled()
})

it('asks the given server for tiles of 512 pixels, with its key', async () => {
  Object.assign(settings, { VL_MAPBOX_SERVER: 'https://api.test', VL_MAPBOX_ACCESS_TOKEN: 'k&y' })
  expect(await getElevation(0.001, 0)).toBe(100)
  expect(ask.mock.calls[0]![0]).toBe(
    'https://api.test/v4/mapbox.mapbox-terrain-dem-v1/14/8192/8192@2x.pngraw?access_token=k%26y',
  )
})

it('gives every point in a tile its height, interpolates where a tile is missing, and leaves the ends open', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  settings.VL_ELEVATION_TILE_SERVER = 'https://dem.test/{z}/{x}/{y}.png?key=secret'
  const points = route(10, 11, 11.2, 12, 13, 14, 15)
  // The server has no sea; it falters once over the last tile.
  answers.push(404, 10, 404, 404, 20, new Error('reset'), 30)
  points.push(...route(14.3))
  // Columns 11, 11.2, 14, 15 and 14.3 lie in tiles that were found. Interpolated points don't
  // count.
  expect(await reElevateWaypoints(points)).toBe(5)
  // Columns 12 and 13 have known heights on both sides and are filled in. Column 10 has one on a
  // single side and stays null.
  expect(points.map(({ ele }) => ele)).toEqual([null, 10, 10, 12.5, 17.5, 20, 30, 20])
  expect(warn.mock.calls.join()).toContain('14/8202/8192,404')
  expect(warn.mock.calls.join()).not.toContain('secret')

  ask.mockClear()
  expect(await getElevation(points[0]!.lon, 0)).toBeNull()
  // The 404 is remembered, so the tile isn't asked for again.
  expect(ask).not.toHaveBeenCalled()
})

it('asks a silent server for no more than the first places of a long route', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.useFakeTimers()
  // Long after the last answer.
  vi.advanceTimersByTime(3_600_000)
  settings.VL_ELEVATION_TILE_SERVER = 'https://silent.test/{z}/{x}/{y}.png'
  // This request never answers and fails only when it is aborted. `mockClear` does not take the
  // implementation away again.
  ask.mockImplementation(
    (_, init) => new Promise((_, fail) => init?.signal?.addEventListener('abort', () => fail(new Error()))),
  )
  const looked = reElevateWaypoints(route(...Array.from({ length: 150 }, (_, i) => 100 + i)))
  await vi.advanceTimersByTimeAsync(17_000)
  expect(await looked).toBe(0)
  // The first batch of 50 runs into the silence together. Its retries, and the 100 places after
  // it, then fail without a request, because the server is left alone for ten seconds.
  expect(ask).toHaveBeenCalledTimes(50)
  vi.useRealTimers()
})
