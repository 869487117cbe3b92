/*
 * Takes a safety plan out of the program in two ways, as a printed PDF and as a sealed upload, and
 * opens the result to check it. A small local server plays both the service that hands out an
 * upload address and the storage that receives the file. The program learns of it through
 * environment variables, so the server has to listen before the program starts. What was uploaded
 * waits in `stored` until the test decrypts it.
 */
import { createDecipheriv, pbkdf2Sync } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { unzipSync } from 'fflate'
import { decode } from 'jpeg-js'
import type { Page } from '@playwright/test'
import type { ProgramStore } from '../../src/stores'
import type { ViewState } from '../../src/stores/view/types'
import type { GpsFix } from '../../src/utils/gps/fix'
import { makeSafetyRoute } from '../fixtures/safetyRoute'
import { expect, test, type Program } from './program'
import { read, showRoute } from './route'

/** In the page. */
declare const store: ProgramStore

/** The service and its storage. */
const stored: Buffer[] = []
/**
 * Reads the whole body before it answers. A request ending in `/upload` gets an address on this
 * same host, a PUT is kept as the sealed plan, and others get an empty object.
 */
const service = createServer(async (request, response) => {
  const parts: Buffer[] = []
  for await (const part of request) parts.push(part as Buffer)
  const { host } = request.headers
  if (request.method === 'PUT') stored.push(Buffer.concat(parts))
  const answer = request.url?.endsWith('/upload') ? { uploadUrl: `http://${host}/storage?key=1` } : {}
  response.end(JSON.stringify(answer))
})

test.use({ start: { env: { ORGANIZER_SUITE: 'on' } } })
test.beforeAll(async () => {
  // Port 0 lets the system pick a free one. It is known only once the server listens, so the
  // address is put together afterwards.
  await new Promise<void>((done) => service.listen(0, '127.0.0.1', done))
  process.env.VL_API_SERVER = `http://127.0.0.1:${(service.address() as AddressInfo).port}`
  process.env.VL_SAFETY_PLAN_VIEWER = 'https://plans.example/'
})
test.afterAll(() => {
  delete process.env.VL_API_SERVER
  delete process.env.VL_SAFETY_PLAN_VIEWER
  service.close()
})

/** A route with two posts. */
async function openPlan({ page }: Program): Promise<void> {
  await expect(page.locator('#map canvas')).toBeVisible()
  await showRoute(page, makeSafetyRoute({ points: 40, waypoints: 2 }))
}

/** As the crew's viewer does. */
function open(sealed: Buffer, password: string) {
  // Bytes 5 to 20 are the salt, 21 to 32 the nonce, and the last 16 the tag; the encrypted archive
  // lies between. Of 100 bytes, 51 would be archive. `final` throws when the tag doesn't fit, so a
  // wrong password or a changed byte fails the test.
  const key = pbkdf2Sync(password, sealed.subarray(5, 21), 200_000, 32, 'sha256')
  const decipher = createDecipheriv('aes-256-gcm', key, sealed.subarray(21, 33))
  decipher.setAuthTag(sealed.subarray(-16))
  return unzipSync(Buffer.concat([decipher.update(sealed.subarray(33, -16)), decipher.final()]))
}

const DONE = { timeout: 60_000 }

/** A drive far from the posts is recorded. Answers how to read where the map has been since. */
async function recordMeanwhile(page: Page): Promise<() => Promise<{ lat: number; zoom: number }[]>> {
  // The handle leaves the array in the page, where it goes on growing. `jsonValue` copies it at
  // the moment the returned function is called.
  const views = await page.evaluateHandle(() => {
    store.commit('gpsSetRecordingStats', { ...store.state.gps.recording, status: 'recording' })
    store.commit('gpsSetConnection', { state: 'connected', detail: '' })
    let lat = 10
    // Five fixes a second, each 0.00001 degrees further north: a whole minute adds 0.003, so the
    // car stays close to latitude 10.
    setInterval(() => {
      lat += 1e-5
      store.commit('gpsSetFix', { valid: true, lat, lon: 10, receivedAt: Date.now() } as GpsFix)
    }, 200)
    const seen: { lat: number; zoom: number }[] = []
    const add = ({ lat, zoom }: ViewState['mapPosition']) =>
      seen.push({ lat: Number(lat), zoom: Number(zoom) })
    // A synchronous watcher sees every change. The usual one would run once for several changes in
    // a row and miss places in between.
    store.watch(({ view }) => view.mapPosition, add, { flush: 'sync' })
    return seen
  })
  await expect.poll(() => read(page, ({ view }) => Number(view.mapPosition.lat))).toBeCloseTo(10, 1)
  return () => views.jsonValue()
}

test('the plan is printed, while a drive is recorded too', async ({ program, page }) => {
  await openPlan(program)
  const views = await recordMeanwhile(page)
  const path = join(program.folder, 'plan.pdf')
  await program.dispatch('exportSafetyPlanPdf', { filePath: path })
  await expect(page.getByText('Safety Plan Saved.')).toBeVisible(DONE)
  // Two posts, and what they need.
  expect(readFileSync(path, 'latin1').match(/\/Type \/Page\b(?!s)/g)!.length).toBeGreaterThan(2)
  const seen = await views()
  // Latitudes below 11 belong to the car. The sequence car, car, post, post, car has two arrivals,
  // at 0 and 4; the first counts because nothing stands before it.
  const isAtCar = seen.map(({ lat }) => lat < 11)
  // It goes there once, and comes back after the last picture.
  expect(isAtCar.filter((now, index) => now && !isAtCar[index - 1])).toHaveLength(2)
  // Nearer than a recording lets the map come.
  expect(Math.max(...seen.map(({ zoom }) => zoom))).toBeGreaterThan(16.1)
})

test('the plan goes to its crew, sealed with the ID that its link ends in', async ({ program, page }) => {
  // Set before the map is drawn for the plan, this gives the brightness check at the end its
  // meaning.
  await page.evaluate("platformAPI.theme.setThemeSource('dark')")
  await openPlan(program)
  await page.evaluate(() => {
    // Puts a signed-in user straight into the state, so that no login is needed.
    const { store } = globalThis as unknown as { store: { state: { view: { user: unknown } } } }
    store.state.view.user = { email: 'a@b.example', authentication_token: 'token', user_id: 1 }
  })
  await program.clickMenuId('file-publish-safety-plan')
  const dialog = page.getByRole('alertdialog', { name: 'Publish Safety Plan' })
  const id = dialog.getByLabel('Event ID')
  await id.fill('short')
  await expect(dialog.getByText('The event ID needs at least 10 characters.')).toBeVisible()
  await expect(dialog.getByRole('button', { name: 'Publish' })).toBeDisabled()
  await id.fill('Crew-2026-abcdef')
  // The field shows capitals, while the link has small letters. The archive below is opened with
  // the small ones.
  await expect(id).toHaveValue('CREW-2026-ABCDEF')
  await expect(dialog.getByText('https://plans.example/#crew-2026-abcdef')).toBeVisible()
  // Enter on a radio button must not publish or close the dialog; in the ID field it does publish.
  await dialog.getByRole('radio').first().press('Enter')
  await expect(dialog).toBeVisible()
  await id.press('Enter')
  const published = page.getByRole('alertdialog', { name: 'Safety Plan Published' })
  await expect(published.getByText('https://plans.example/#crew-2026-abcdef')).toBeVisible(DONE)
  await page.keyboard.press('Enter')
  await expect(published).toBeHidden()
  expect(await read(page, ({ roadbook }) => roadbook.needsSave)).toBe(true)
  const archive = open(stored[0]!, 'crew-2026-abcdef')
  expect(Object.keys(archive).slice(0, 3)).toEqual(['plan.json', 'posts/1.jpg', 'posts/2.jpg'])
  // Paper is light, also where the screen is dark.
  const { data } = decode(archive['posts/1.jpg']!)
  // The first three values are red, green and blue of the top left pixel, each from 0 to 255.
  expect(Math.min(...data.subarray(0, 3))).toBeGreaterThan(100)
  expect(Buffer.from(archive['plan.pdf']!.subarray(0, 5)).toString()).toBe('%PDF-')
  // The ID is the plan's password.
  expect(program.running.output()).not.toMatch(/crew-2026-abcdef/i)
})
