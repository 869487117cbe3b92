/*
 * Starts the program against a local server that plays both the update feed and the collector of
 * usage events. The test takes up the offered update, sees its download fail, asks for the update
 * again and then checks which events arrived.
 */
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { startProgram } from '../../scripts/program.js'
import { expect, Program, test } from './program'

/**
 * The version is high enough to count as newer, and `serve` has nothing but a 404 for `gone.zip`.
 */
const FEED = {
  version: '99.0.0',
  // Each of these would ask the address that it names.
  releaseNotes:
    '# Faster\n<img src=x onerror="evil=1"><input type="image" src="x"><svg><image href="x" /></svg>',
  url: 'gone.zip',
  signature: '',
}

/** Stands in for the update feed and for the address that takes usage events. */
async function serve(): Promise<{ server: Server; address: string; events: string[] }> {
  // Returned before it is filled: the names are added as posts arrive, so a reader has to poll it.
  const events: string[] = []
  const server = createServer(async (request, response) => {
    const body = (await request.setEncoding('utf8').toArray()).join('')
    if (request.url === '/feed.json') return response.end(JSON.stringify(FEED))
    if (request.method === 'POST')
      events.push(...JSON.parse(body).events.map(({ name }: { name: string }) => name))
    response.writeHead(request.method === 'POST' ? 204 : 404).end()
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { server, address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`, events }
}

test('an update is offered with its notes, and a download that fails is told; uses are counted', async () => {
  const { server, address, events } = await serve()
  const program = new Program(
    await startProgram({
      env: {
        VL_UPDATE_FEED: `${address}/feed.json`,
        VL_ANALYTICS_SERVER: `${address}/collect`,
        VL_ANALYTICS_ID: 'G-1',
        VL_DISABLE_ANALYTICS: '',
        CI: '',
      },
    }),
  )
  try {
    const { page } = program
    const notes = page.getByRole('dialog')
    await expect(notes).toContainText('Version 99.0.0 is Available')
    await expect(notes.getByRole('heading', { name: 'Faster' })).toBeVisible()
    // Gives null only if no handler ran and none of these elements is left: `false || null`. A
    // handler that ran would give true.
    expect(
      await page.evaluate("'evil' in self || document.querySelector('.text :is(img, input, svg)')"),
    ).toBe(null)
    await page.keyboard.press('Enter')
    await expect(page.getByRole('alertdialog')).toContainText('Update download failed')
    await program.answer('OK')
    await expect(page.locator('#loading-popup')).toBeHidden()

    await program.clickMenu('Velmora', 'Check for updates')
    await expect(notes).toContainText('Version 99.0.0 is Available')
    await page.keyboard.press('Escape')
    await program.clickMenu('Help', 'Keyboard and Mouse Shortcuts')
    // Other events may come too, and in a different order.
    await expect
      .poll(() => events)
      .toEqual(expect.arrayContaining(['app_launch', 'main_window_open', 'keyboard_and_mouse_shortcuts']))
  } finally {
    // Runs after a failure as well, so that neither the program nor the server outlives the test.
    await program.running.stop()
    server.close()
  }
})
