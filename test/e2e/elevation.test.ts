/*
 * Checks heights from a local tile server against a slope whose value is known at every pixel. The
 * same formula draws the tiles and gives the expected heights, so a mistake in finding tile or
 * pixel shows as a difference in metres. The server starts before the program, which gets its
 * address through the environment. The list of requests and the promise that holds back the
 * answers are shared between server and test, which lets the test edit the track during the lookup
 * and later show that nothing is fetched twice.
 */
import { writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { PNG } from 'pngjs'
import type { ProgramStore } from '../../src/stores'
import { DEM_TILE_SIZE, lonLatToTilePixel } from '../../src/utils/elevation/terrainTile'
import { test as base, expect } from './program'
import { read } from './route'

/** In the page. */
declare const store: ProgramStore

/** A slope that rises by 0.1 m a pixel to the east and by 0.2 m to the south. */
const [WEST, NORTH] = [(8470 - 1) * DEM_TILE_SIZE, (5887 - 3) * DEM_TILE_SIZE]
/**
 * Takes pixels counted across all tiles, not within one. The top left pixel of tile 8470/5887 is
 * one tile size east and three south of the origin, so its height is 0.1 + 0.6 = 0.7 times the
 * tile size.
 */
const slope = (x: number, y: number) => 0.1 * (x - WEST) + 0.2 * (y - NORTH)

/**
 * On an even slope, interpolating between neighbouring pixels gives the formula's own value, apart
 * from the rounding in the tiles.
 */
function groundAt(lat: number, lon: number): number {
  const { x, y, px, py } = lonLatToTilePixel(lon, lat)
  return slope(x * DEM_TILE_SIZE + px, y * DEM_TILE_SIZE + py)
}

function tile(column: number, row: number): Buffer {
  const png = new PNG({ width: DEM_TILE_SIZE, height: DEM_TILE_SIZE })
  for (let y = 0; y < DEM_TILE_SIZE; y++)
    for (let x = 0; x < DEM_TILE_SIZE; x++) {
      const height = slope(column * DEM_TILE_SIZE + x, row * DEM_TILE_SIZE + y)
      // Tenths of a metre above -10000 fill red, green and blue, and 255 is the opaque alpha. A
      // height of 0 becomes 100000, which is stored as 1, 134, 160.
      png.data.writeUInt32BE(Math.round((height + 10000) * 10) * 256 + 255, (y * DEM_TILE_SIZE + x) * 4)
    }
  // Colour type 2 is RGB, so the alpha byte is dropped from the file.
  return PNG.sync.write(png, { colorType: 2 })
}

/** Tiles that were asked for, by their place. */
const asked: string[] = []
/** Until this is over, the server keeps its answers. */
let answering = Promise.resolve()

const test = base.extend({
  start: async ({}, use) => {
    const server = createServer(async ({ url = '' }, response) => {
      const [, column = '', row = ''] = /^\/14\/(\d+)\/(\d+)\.png\?key=secret$/.exec(url) ?? []
      // Entered before the wait, so a request counts even while its answer is held back. The path
      // /14/8470/5887.png becomes "8470/5887".
      asked.push(`${column}/${row}`)
      await answering
      response.setHeader('Access-Control-Allow-Origin', '*').end(tile(Number(column), Number(row)))
    })
    // Port 0 lets the system pick a free one, which is read back once the server listens.
    await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
    const { port } = server.address() as AddressInfo
    await use({ env: { VL_ELEVATION_TILE_SERVER: `http://127.0.0.1:${port}/{z}/{x}/{y}.png?key=secret` } })
    // Connections that are kept alive would otherwise hold up the closing of the server.
    server.closeAllConnections()
    server.close()
  },
})

/** Eight kilometres through several tiles, with more points than are looked up one by one. */
const places = Array.from({ length: 400 }, (_, i) => [45.2 + i * 1.3e-4, 6.1 + i * 1.8e-4] as const)
const points = places.map(([lat, lon]) => `<trkpt lat="${lat}" lon="${lon}"/>`).join('')

test('an imported track gets the height of the ground at every point, and the profile shows it', async ({
  program,
  page,
}) => {
  const file = join(program.folder, 'track.gpx')
  writeFileSync(file, `<gpx><trk><trkseg>${points}</trkseg></trk></gpx>`)
  // Without simplifying, all 400 points stay, so the index of a waypoint is also its index in
  // places.
  const open = () => program.dispatch('openFile', { file, prefs: { simplifyTrack: false } })
  const heights = () => read(page, ({ roadbook }) => roadbook.roadbook.waypoints.map(({ ele }) => ele))
  const profile = page.getByText('ELEVATION PROFILE').locator('../..')

  let answer = () => {}
  // Has to be set before the file is opened, or the first tiles could be answered before the
  // deletion below.
  answering = new Promise((resolve) => (answer = resolve))
  await open()
  await expect(profile.getByText('Calculating elevation…')).toBeVisible()
  // Removed while the heights are still on their way: the points after it move up by one, and each
  // must still get the height of its own place.
  await program.commit('deleteWaypoint', { index: 7, selection: -1 })
  answer()
  await expect(profile.getByText('Calculating elevation…')).toBeHidden()

  const left = places.filter((_, index) => index !== 7)
  const ground = left.map(([lat, lon]) => groundAt(lat, lon))
  const errors = (await heights()).map((ele, index) => Math.abs(ele! - ground[index]!))
  // The tiles are rounded to 0.1 m, which accounts for up to 0.05 m of this.
  expect(Math.max(...errors)).toBeLessThan(0.3)
  expect(asked.length).toBe(new Set(asked).size)
  await expect(profile.locator('dl')).toContainText(`Start${Math.round(ground[0]!)}m`)
  await expect(profile.locator('path.ground')).toBeVisible()

  // The next time all is on disk.
  const before = asked.length
  await page.evaluate(() => (store.state.roadbook.needsSave = false))
  await page.reload()
  await open()
  // The file is read anew, so point 7 is back and 399 is the last index. With 0 digits the height
  // may be off by less than 0.5 m.
  await expect.poll(async () => (await heights())[399]).toBeCloseTo(groundAt(...places[399]!), 0)
  expect(asked.length).toBe(before)
  expect(program.running.output()).not.toContain('secret')
})
