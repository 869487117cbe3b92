/*
 * Tests the account questions and the roadbook download against a real HTTP server on the loopback
 * address. A test fills the table of replies by path, runs the code, then looks at the answer, at
 * the recorded requests or at the files on disk. The server starts afresh for each test and the
 * settings point to it, so a test that needs another address sets it itself.
 */
import { createServer, type IncomingMessage } from 'node:http'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, statSync } from 'node:fs'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { settings } from '@/configs/settings'
import { askAccount } from './accountServer'
import { makeDownloadFolder, RoadbookDownload } from './roadbookDownload'

type Reply = [status: number, body: unknown]
/**
 * Keyed by path with query. Entries stay from one test to the next, so a test must set every path
 * whose answer matters to it.
 */
const replies: Record<string, Reply> = {}
const asked: IncomingMessage[] = []

const server = createServer((request, response) => {
  asked.push(request)
  // A path without an entry gets a 404, so an unexpected request shows up as a failure.
  const [status, body] = replies[request.url!] ?? [404, '']
  // For a 307 the body doubles as the target. That status makes a client repeat the same method
  // and body, which is how a password would travel on.
  const location = status === 307 ? { location: String(body) } : {}
  response.writeHead(status, location).end(typeof body === 'string' ? body : JSON.stringify(body))
})

beforeEach(async () => {
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  settings.VL_API_SERVER = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  settings.VL_API_KEY = 'key'
})
afterEach(async () => {
  Object.assign(settings, { VL_API_SERVER: '', VL_API_KEY: '' })
  // Emptied so that the first entry belongs to the test that is running.
  asked.length = 0
  await new Promise((done) => server.close(done))
})

test('a password goes to no server without a secure address', async () => {
  const ask = vi.spyOn(globalThis, 'fetch')
  // One has a plain foreign host, one merely begins like the loopback address, one has the right
  // host with the wrong scheme, and one is empty.
  for (const address of ['http://accounts.example', 'http://127.0.0.1.example', 'ftp://127.0.0.1', '']) {
    settings.VL_API_SERVER = address
    expect(await askAccount('signIn', { password: 'secret' }), address).toEqual({ failure: 0 })
  }
  expect(ask).not.toHaveBeenCalled()
  ask.mockRestore()
})

test('a password follows its server to secure addresses only', async () => {
  replies['/api/v2/auth/sign_in'] = [307, '/moved']
  replies['/moved'] = [200, { success: true }]
  expect(await askAccount('signIn', { password: 'secret' })).toEqual({ body: { success: true } })
  // The spy still calls the real fetch, so the first redirect does reach the local server.
  const ask = vi.spyOn(globalThis, 'fetch')
  replies['/moved'] = [307, 'http://accounts.example/sign_in']
  expect(await askAccount('signIn', { password: 'secret' })).toEqual({ failure: 0 })
  // Two calls, both local: the sign-in and its first redirect. The second target was refused
  // before it was asked.
  expect(ask.mock.calls.map(([address]) => new URL(String(address)).hostname)).toEqual([
    '127.0.0.1',
    '127.0.0.1',
  ])
  ask.mockRestore()
})

test('a question carries key and signature, and its answer comes back whole', async () => {
  replies['/api/v2/auth/get_config'] = [200, { success: true }]
  const answer = await askAccount('checkToken', { email: 'a@b' }, { email: 'a@b', token: 'secret' })
  expect(answer).toEqual({ body: { success: true } })
  expect(asked[0]?.headers).toMatchObject({ 'x-api-key': 'key', email: 'a@b', token: 'secret' })
})

test("an account's roadbooks lie in its folders, and what fails is noted while the rest comes", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'account-'))
  // Takes the name beforehand, so the download has to choose one with a number.
  mkdirSync(join(folder, 'Exported Roadbooks'))
  const root = await makeDownloadFolder(folder, 'Exported Roadbooks')
  expect(root).toMatch(/Exported Roadbooks \(1\)$/)

  const route = { name: '../Baja: day 1', folder_id: 8, updated_at: '2024-05-06T07:08:09.010Z' }
  // Folder 8 lies in folder 7. The folder id and the route id with dots would lead out of their
  // place if they were used in a path.
  Object.assign(replies, {
    '/api/v2/folders/': [200, { Roadbooks: { folders: [{ id: 7, folder_name: 'Rallye 2024/Été' }] } }],
    '/api/v2/folders?folder_id=7': [200, { Roadbooks: { folders: [{ id: 8, folder_name: 'Days' }] } }],
    '/api/v2/folders?folder_id=8': [200, { Roadbooks: { folders: [{ id: '../..', folder_name: 'Out' }] } }],
    '/api/v2/routes?page=1': [
      200,
      { routes: [{ id: 42 }, { id: 43 }, { id: '../44' }], pagination_info: { total_pages: 1 } },
    ],
    '/api/v2/routes/42': [200, { route }],
    '/api/v2/routes/43': [500, 'out of order'],
    '/api/v2/icons?tab_code=custom&id=5': [200, { icons: [] }],
  } satisfies Record<string, Reply>)

  const download = new RoadbookDownload(root, { email: 'a@b', token: 'secret' })
  await download.fetchAll(5)

  // Each character outside the plain set becomes one underscore: the slash and both accented
  // letters in the folder, the two dots, the slash and the colon in the route. The route's id ends
  // the name.
  const file = join(root, 'Rallye 2024__t_', 'Days', '___Baja_ day 1 42.vl2')
  expect(JSON.parse(readFileSync(file, 'utf8'))).toEqual({ route })
  expect(statSync(file).mtime.toISOString()).toBe(route.updated_at)
  expect(existsSync(join(root, '8', '___Baja_ day 1 42.vl2'))).toBe(true)
  expect(existsSync(download.iconSet)).toBe(true)
  // Exactly one line, so the route with dots in its id has left none. Node supplies the status
  // words for the 500 itself.
  expect(readFileSync(join(root, 'errors.txt'), 'utf8')).toBe(
    `${settings.VL_API_SERVER}/api/v2/routes/43\t500\tInternal Server Error\tout of order\n`,
  )
  // The folder made beforehand and the numbered one, so nothing was written beside them.
  expect(readdirSync(folder)).toHaveLength(2)
})
