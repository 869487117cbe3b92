/*
 * Runs FeedUpdater against an HTTP server on the loopback address and a program folder in a
 * temporary directory. A test calls `publish` to set what the server answers, then drives the
 * updater through its events; where an update is to be put in place, `installUpdate` is run on the
 * same folder. The installed version is 1.2.3, both in the fake app and in the folder's
 * package.json. Folder, server and updater are made anew before each test, while the key pair is
 * shared.
 */
import { generateKeyPairSync, sign } from 'node:crypto'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { strToU8, zipSync } from 'fflate'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { settings } from '@/configs/settings'
import { installUpdate } from '../../../scripts/update.js'
import { createFakeRuntime } from '../fake'
import type { AutoUpdaterEvents } from '../runtime'
import { FeedUpdater } from './updater'

const { publicKey, privateKey } = generateKeyPairSync('ed25519')

let root: string
let server: Server
let answers: Record<string, string | Uint8Array>
let updater: FeedUpdater

/**
 * `inside` is the version that the archive itself holds, so it can contradict the one in the feed.
 * `extra` comes last among the entries and may replace them. The answers are exchanged as a whole,
 * so nothing of an earlier call stays on the server.
 */
function publish(version: string, { inside = version, key = privateKey, extra = {} } = {}) {
  const archive = zipSync({
    'package.json': strToU8(JSON.stringify({ version: inside })),
    'src/new.ts': strToU8('new'),
    ...extra,
  })
  // Ed25519 does its own hashing, so no digest is named here; `verify` in the updater gets null as
  // well.
  const signature = sign(null, archive, key).toString('base64')
  answers = {
    '/feed.json': JSON.stringify({ version, releaseNotes: '# New', url: 'program.zip', signature }),
    '/program.zip': archive,
  }
}

/**
 * Must be called before the step that causes the event, since an event that has already gone out
 * is missed.
 */
const heard = <K extends keyof AutoUpdaterEvents>(event: K) =>
  new Promise<AutoUpdaterEvents[K][0]>((resolve) => updater.once(event, resolve as never))

async function downloadUpdate() {
  const available = heard('update-available')
  updater.checkForUpdates()
  await available
  // Both listeners are in place before the download begins. A refusal comes back as its message,
  // so a test can compare it like any other outcome.
  const outcome = Promise.race([
    heard('update-downloaded').then(() => 'downloaded'),
    heard('error').then((error) => error!.message),
  ])
  updater.downloadUpdate()
  return outcome
}

beforeEach(async () => {
  root = mkdtempSync(join(tmpdir(), 'program-'))
  for (const folder of ['src', 'node_modules']) mkdirSync(join(root, folder))
  writeFileSync(join(root, 'src/old.ts'), 'old')
  writeFileSync(join(root, 'package.json'), '{"version":"1.2.3"}')
  server = createServer(({ url = '' }, response) => {
    // A path without an answer gives 404 and an empty body.
    const answer = answers[url]
    response.writeHead(answer ? 200 : 404, { 'Content-Length': answer?.length ?? 0 }).end(answer)
  })
  // Port 0 lets the system choose a free one, so the feed's address can only be set once the
  // server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  settings.VL_UPDATE_FEED = `http://127.0.0.1:${(server.address() as AddressInfo).port}/feed.json`
  settings.VL_UPDATE_KEY = publicKey.export({ format: 'der', type: 'spki' }).toString('base64')
  updater = new FeedUpdater(createFakeRuntime(root).app)
})
afterEach(() => void server.close())

test('a signed update takes the place of the program and leaves the packages', async () => {
  // Compared as text, 1.10.0 would come before 1.2.3; the parts must be compared as numbers.
  publish('1.10.0')
  expect(await downloadUpdate()).toBe('downloaded')
  // Downloaded but not yet agreed to: this run must leave the old program as it is.
  installUpdate(root)
  expect(existsSync(join(root, 'src/old.ts'))).toBe(true)
  updater.quitAndInstall()
  installUpdate(root)
  expect(readdirSync(root).sort()).toEqual(['dist', 'node_modules', 'package.json', 'src'])
  // The folder is exchanged as a whole, so old.ts goes although the archive does not mention it.
  expect(readdirSync(join(root, 'src'))).toEqual(['new.ts'])
})

test("an update keeps the installation's settings and brings new ones", async () => {
  mkdirSync(join(root, 'resources'))
  writeFileSync(join(root, 'resources/settings.json'), '{"VL_FORUM":"own"}')
  publish('2.0.0', {
    extra: {
      'resources/velmora.svg': strToU8('new'),
      'resources/settings.json': strToU8('{"VL_FORUM":"new","VL_TILES_USGS":"new"}'),
    },
  })
  await downloadUpdate()
  updater.quitAndInstall()
  installUpdate(root)
  expect(readdirSync(join(root, 'resources')).sort()).toEqual(['settings.json', 'velmora.svg'])
  const kept = JSON.parse(readFileSync(join(root, 'resources/settings.json'), 'utf8'))
  expect(kept).toEqual({ VL_FORUM: 'own', VL_TILES_USGS: 'new' })
})

test('an update of another hand, or an old one under a new name, is refused', async () => {
  publish('2.0.0', { key: generateKeyPairSync('ed25519').privateKey })
  expect(await downloadUpdate()).toMatch('signature of its maker')
  answers['/feed.json'] = JSON.stringify({ version: '2.0.0', url: 'program.zip' })
  expect(await downloadUpdate()).toMatch('signature of its maker')
  // The signature is right this time, so it is the version inside the archive that leads to the
  // refusal.
  publish('2.0.0', { inside: '1.0.0' })
  expect(await downloadUpdate()).toMatch('not version 2.0.0')
})

test('an update reaches no file outside the program', async () => {
  // Signature and version are both right here, so the refusal comes from `prepareUpdate`, which
  // gets the unpacked files.
  publish('2.0.0', { extra: { '../../../outside.ts': strToU8('') } })
  expect(await downloadUpdate()).toMatch('outside.ts lies outside the program')
})

test.each(['1.2.3', '1.2.2'])('version %s is no update for 1.2.3', async (version) => {
  publish(version)
  const current = heard('update-not-available')
  updater.checkForUpdates()
  expect(await current).toEqual({ version, releaseNotes: '# New' })
})
