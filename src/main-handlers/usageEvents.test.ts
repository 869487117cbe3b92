/*
 * Starts the core against a local HTTP server and checks which usage events reach it. The server's
 * address comes from the settings file, the account and the switches from the environment. One
 * case expects a request, the other two none.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { createBridgeAPI } from '@/api/bridge'
import { startCore } from '@/background'
import { NO_SETTINGS, settings } from '@/configs/settings'
import { beginLaunch } from '@/main-handlers/launch/beginLaunch'
import { createFakeRuntime } from '@/runtime/fake'

afterEach(() => {
  vi.unstubAllEnvs()
  // Starting the core fills this shared object; the next case must begin with empty values.
  Object.assign(settings, NO_SETTINGS)
})

test.each([
  { VL_ANALYTICS_ID: 'G-1', counts: true },
  { VL_ANALYTICS_ID: '', counts: false },
  { VL_ANALYTICS_ID: 'G-1', VL_DISABLE_ANALYTICS: '1', counts: false },
])('events reach the account that the installation names: %o', async ({ counts, ...environment }) => {
  // Holds the URL and the parsed body of each request in turn.
  const received: unknown[] = []
  const server = createServer(async (request, response) => {
    const body = (await request.setEncoding('utf8').toArray()).join('')
    received.push(request.url, JSON.parse(body))
    response.end()
  })
  // Port 0 lets the system pick a free one, which is read back below.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}/collect`
  const folder = mkdtempSync(join(tmpdir(), 'usage-'))
  writeFileSync(join(folder, 'settings.json'), JSON.stringify({ VL_ANALYTICS_SERVER: address }))
  // The blanks come first so that a case can override them; an inherited `CI` would otherwise
  // block the case that counts.
  for (const [name, value] of Object.entries({ CI: '', VL_DISABLE_ANALYTICS: '', ...environment }))
    vi.stubEnv(name, value)
  vi.spyOn(console, 'log').mockImplementation(() => {})

  const runtime = createFakeRuntime(folder)
  // Unpackaged, the core would only log its own events and `app_launch` would not reach the page.
  Object.assign(runtime.app, { isPackaged: true })
  startCore(beginLaunch(runtime)!)
  const { webContents: page } = await vi.waitUntil(() => runtime.windows[0])
  page.tell('page-ready')
  createBridgeAPI(page.port).telemetry.trackEvent('undo', { feature: 'x' })
  // Silence has no event to wait for, so the other cases allow 100 ms for a stray request.
  if (counts) await vi.waitUntil(() => received.length, { timeout: 10_000 })
  else await new Promise((resolve) => setTimeout(resolve, 100))
  server.close()

  expect(received).toEqual(
    counts
      ? [
          '/collect?measurement_id=G-1',
          {
            client_id: expect.stringMatching(/^[\da-f-]{36}$/),
            events: [{ name: 'undo', params: { feature: 'x', page_title: 'Velmora Desktop' } }],
          },
        ]
      : [],
  )
  // The launch is handed to the page and not sent by the core, which is why the server sees `undo`
  // alone.
  expect(page.received('telemetry-track')).toEqual(counts ? [['app_launch']] : [])
})
