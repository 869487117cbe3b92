/** Starts the program on a profile of its own, for tests and pictures of it. */
import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { chromium } from '@playwright/test'
import { root } from './setup.js'

/**
 * @typedef {object} ProgramOptions
 * @property {string[]} [args] Command line, such as `['--open=route.vl2']`.
 * @property {Record<string, string | Uint8Array | object | null>} [profile] Files to lay into the profile first;
 *   a record is written as JSON: `{ 'view_config.json': { language: 'fr' } }`. Without preferences
 *   of its own the profile is one in use; `{ 'view_config.json': null }` makes it a first start.
 * @property {string} [profileFolder] A profile that is kept; otherwise a new one is made and removed again.
 * @property {Record<string, string>} [env]
 */

/** @returns {Promise<number>} */
const freePort = () =>
  new Promise((resolve) => {
    const server = createServer().listen(0, '127.0.0.1', () => {
      const address = server.address()
      server.close(() => resolve(typeof address === 'object' && address ? address.port : 0))
    })
  })

/** A profile in use: nothing opens by itself. */
const USED_PROFILE = { 'view_config.json': { mapPosition: {}, showLanguagePane: false } }

/** Tests and pictures ask no public service, whether there is a network or not; `env` names servers of their own. */
const NO_SERVICES = Object.fromEntries(
  Object.keys(JSON.parse(readFileSync(join(root, 'resources/settings.json'), 'utf8'))).map((name) => [
    name,
    '',
  ]),
)

/** @param {string} folder @param {NonNullable<ProgramOptions['profile']>} files */
function seed(folder, files) {
  for (const [name, content] of Object.entries(files)) {
    if (content === null) continue
    const path = join(folder, name)
    mkdirSync(dirname(path), { recursive: true })
    const isRaw = typeof content === 'string' || content instanceof Uint8Array
    writeFileSync(path, isRaw ? content : JSON.stringify(content))
  }
}

/** @param {number} port @param {() => boolean} hasEnded */
async function connect(port, hasEnded) {
  for (let attempt = 0; attempt < 600 && !hasEnded(); attempt++) {
    const answer = await fetch(`http://127.0.0.1:${port}/json/version`).catch(() => undefined)
    if (answer?.ok) return chromium.connectOverCDP(`http://127.0.0.1:${port}`)
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  throw new Error('The program opened no window')
}

/** @param {import('@playwright/test').Browser} browser */
function contextOf(browser) {
  const context = browser.contexts()[0]
  if (!context) throw new Error('The program has no window')
  return context
}

/** A window opens empty and becomes an editor a moment later. @param {import('@playwright/test').BrowserContext} context */
async function firstEditor(context) {
  for (let attempt = 0; attempt < 400; attempt++) {
    const page = context.pages().find((page) => page.url().startsWith('http://velmora.localhost/index.html'))
    if (page && (await page.evaluate("'store' in globalThis").catch(() => false))) return page
    await new Promise((resolve) => setTimeout(resolve, 25))
  }
  throw new Error('The program shows no editor')
}

/**
 * Starts the built program and waits for its first window.
 * @param {ProgramOptions} [options]
 */
export async function startProgram({ args = [], profile = {}, profileFolder, env = {} } = {}) {
  const folder = profileFolder ?? mkdtempSync(join(tmpdir(), 'velmora-profile-'))
  seed(folder, profileFolder ? profile : { ...USED_PROFILE, ...profile })
  const port = await freePort()
  const child = spawn(process.execPath, [join(root, 'scripts/start.js'), ...args], {
    env: {
      ...process.env,
      ...NO_SERVICES,
      VL_DIAG_USERDATA: folder,
      VL_DIAG_PORT: String(port),
      VL_DISABLE_ANALYTICS: '1',
      ...env,
    },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  // A caller that fails on its way must not leave the program running.
  const end = () => child.kill()
  process.once('exit', end)
  child.once('exit', () => process.removeListener('exit', end))
  let output = ''
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (data) => (output += data))
  /** @type {Promise<number | null>} */
  const exited = new Promise((resolve) => child.once('exit', resolve))

  const browser = await connect(port, () => child.exitCode !== null).catch((error) => {
    child.kill()
    throw new Error(`${error.message}\n${output}`)
  })
  const context = contextOf(browser)
  const page = await firstEditor(context)
  await page.waitForLoadState()

  return {
    page,
    context,
    /** The profile's folder. */
    folder,
    /** Playwright gives up on a page that has crashed: a new connection sees it come back. */
    reconnect: async () => firstEditor(contextOf(await connect(port, () => child.exitCode !== null))),
    /** The exit code, once the program has ended. */
    exited,
    /** Everything the program has written to its console. */
    output: () => output,
    /** Ends the program as a power cut would. */
    async kill() {
      child.kill('SIGKILL')
      await exited
      await browser.close().catch(() => {})
    },
    async stop() {
      child.kill()
      await exited
      await browser.close().catch(() => {})
      if (!profileFolder) rmSync(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}
