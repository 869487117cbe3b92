/*
 * Plays whole launches that write files without a user, from the command line to the exit code,
 * against a fake runtime. The launch helper starts the core, and then a fake page takes each order
 * and answers it with what the test's work function returns. Tests judge a run by the files on the
 * disk, the exit code and the collected lines of standard error. The process arguments and the
 * spied outputs are global, so they are put back after each test.
 */
import { existsSync, mkdtempSync, readFileSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { startCore } from '@/background'
import { createFakeRuntime } from '@/runtime/fake'
import { beginLaunch } from './beginLaunch'

const argv = process.argv
let folder: string
let runtime: ReturnType<typeof createFakeRuntime>
/**
 * Everything written to standard error since the test began, also over two launches.
 */
let said: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'run-'))
  runtime = createFakeRuntime(folder)
  said = ''
  vi.spyOn(process.stderr, 'write').mockImplementation((text) => Boolean((said += String(text))))
  for (const method of ['log', 'warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
})
afterEach(() => {
  process.argv = argv
  vi.restoreAllMocks()
})

type Work = (action: string, request: { file?: string; filePath?: string }) => string | void

/** Starts the program with these arguments; its page does its work as the given function says. */
async function launch(args: string[], work: Work, warnings: string[] = []) {
  process.argv = ['node', 'velmora', ...args]
  // Holds only for launches that are accepted; a refused one gives undefined here.
  startCore(beginLaunch(runtime)!)
  const { webContents: page } = await vi.waitUntil(() => runtime.windows[0], 20_000)
  page.port.on('order', (id, _channel, action, request) => {
    // The answer waits for the next turn of the event loop, so it cannot arrive while the order is
    // still being sent. An empty text means success, any other text is the reason of a failure.
    setImmediate(() =>
      page.tell('order-ended', id as number, work(action as string, request as object) ?? '', warnings),
    )
  })
  // Comes after the listener is in place, or the first order could go by unheard.
  page.tell('page-ready')
  return page
}
const ended = () => vi.waitUntil(() => runtime.app.ended)
const into = (name: string) => join(folder, name)

test('writes one file after the other, over old ones, and then ends', async () => {
  writeFileSync(into('a.gpx'), 'old')
  const calls: unknown[] = []
  await launch(
    [
      '--open=route.vl2',
      '--change-format=road_rally',
      `--kml=${into('a.kml')}`,
      `--kml=${into('b.kml')}`,
      `--gpx=${into('a.gpx')}`,
      '--quit',
    ],
    (action, request) => {
      calls.push([action, request])
      if (request.filePath) writeFileSync(request.filePath, 'new')
    },
  )
  await ended()
  expect([runtime.app.exitCode, said]).toEqual([0, ''])
  // The outputs follow the order of the program's own table, not of the command line: GPX comes
  // first although both KML files were named before it. A switch that is repeated keeps all its
  // values.
  expect(calls).toEqual([
    ['openFile', { file: join(process.cwd(), 'route.vl2') }],
    ['changeFormat', 'road_rally'],
    ['exportGpxAs', { filePath: into('a.gpx') }],
    ['exportKmlAs', { filePath: into('a.kml') }],
    ['exportKmlAs', { filePath: into('b.kml') }],
  ])
  expect(readFileSync(into('a.gpx'), 'utf8')).toBe('new')
})

test('tells every file that failed, whatever lies there from before, and writes the others', async () => {
  writeFileSync(into('a.gpx'), 'old')
  // Dates the old file to 1970, so it cannot pass for one that this run has written. The page
  // reports success for it without writing anything.
  utimesSync(into('a.gpx'), 1, 1)
  const outputs = { gpx: 'a.gpx', 'plain-gpx': 'plain.gpx', kml: 'a.kml' }
  const switches = Object.entries(outputs).map(([name, file]) => `--${name}=${into(file)}`)
  await launch(['route.vl2', ...switches, '--quit'], (action, { filePath }) => {
    if (filePath === into('plain.gpx')) return 'No space left'
    if (action === 'exportKmlAs') writeFileSync(filePath!, 'new')
  })
  await ended()
  expect(runtime.app.exitCode).toBe(1)
  // Both failures are told in the order of the outputs, and neither keeps the KML file after them
  // from being written.
  expect(said.trim().split('\n')).toEqual([
    `velmora: ${into('a.gpx')}: nothing was written`,
    `velmora: ${into('plain.gpx')}: No space left`,
  ])
  expect(existsSync(into('a.kml'))).toBe(true)
})

test('tells what was left out of a file that it has opened', async () => {
  // Discarding the result makes each order a success, also the opening, which has no path to write
  // to.
  const work: Work = (_, { filePath }) => void (filePath && writeFileSync(filePath, 'new'))
  await launch(['--open=track.gpx', `--kml=${into('a.kml')}`, '--quit'], work, ['2 parts were damaged'])
  await ended()
  // Parts left out are told, but do not count as a failure.
  expect(runtime.app.exitCode).toBe(0)
  expect(said).toMatch(/^velmora: 2 parts were damaged\n/)
})

test('writes nothing when the roadbook does not open or the editor is lost', async () => {
  const args = ['--open=route.vl2', `--gpx=${into('a.gpx')}`, '--quit']
  const work = vi.fn(() => 'File not found')
  await launch(args, work)
  await ended()
  // One call means that only the opening was ordered, and no export after it.
  expect([runtime.app.exitCode, work.mock.calls.length]).toEqual([1, 1])

  // The first runtime has already ended and still lists its window, so the second launch needs its
  // own. The collected text is not cleared.
  runtime = createFakeRuntime(folder)
  const page = await launch(args, (action) => {
    if (action === 'exportGpxAs') page.crash('oom')
  })
  await ended()
  expect(runtime.app.exitCode).toBe(1)
  expect(said).toContain('the editor ended: oom')
})

test.each([
  ['without a roadbook', ['--gpx=a.gpx'], 'name the roadbook'],
  ['without a path to write to', ['a.vl2', '--gpx=', '--quit'], '--gpx=FILE'],
  ['with a misspelt output', ['a.vl2', '--gxp=a.gpx', '--quit'], 'name a file to write'],
  ['to write over its source', ['--open=a.gpx', '--gpx=./a.gpx', '--quit'], 'name another file'],
  ['to write two outputs into one file', ['a.vl2', '--gpx=a', '--kml=./a'], 'another file for each'],
  ['with an unknown format', ['a.vl2', '--gpx=a.gpx', '--change-format=rally'], 'not one of the formats'],
  ['with an unknown page size', ['a.vl2', '--pdf=a.pdf', '--pagesize=A9'], 'not one of the page sizes'],
  ['while the program runs', ['a.vl2', '--gpx=a.gpx'], 'the program is running'],
])('refuses to start %s', (_, args, reason) => {
  // Applies to every row, yet only the last one fails for it: the arguments are checked before the
  // lock is asked for. Paths are compared once resolved, so "a.gpx" and "./a.gpx" count as the
  // same file.
  runtime.app.isFirst = false
  process.argv = ['node', 'velmora', ...args]
  expect(beginLaunch(runtime)).toBeUndefined()
  expect(runtime.app.exitCode).toBe(1)
  expect(said).toContain(reason)
})

test.each([
  ['with its roadbook', undefined, join(process.cwd(), 'a.vl2')],
  ['with what the user has opened meanwhile', '/b.vl2', '/b.vl2'],
])('without --quit the editor then opens as usual, %s', async (_, opened, file) => {
  const openFromDesktop = (path: string) =>
    runtime.app.emit('open-file', { preventDefault: () => undefined }, path)
  // The file is opened from outside while the run is still at work. It is kept until an editor
  // asks for it, and then takes the place of the roadbook from the command line.
  const page = await launch(['a.vl2', `--gpx=${into('a.gpx')}`], () => {
    if (opened) openFromDesktop(opened)
  })
  // The editor for the user is a second window, not the one that did the writing.
  const { webContents: later } = await vi.waitUntil(() =>
    runtime.windows.find(({ webContents }) => webContents !== page),
  )
  later.tell('page-ready')
  await vi.waitFor(() =>
    expect(later.received('order')).toEqual([[expect.any(Number), 'dispatch', 'openFile', { file }]]),
  )
  expect(runtime.app.ended).toBe(false)

  // Now that an editor is there, a further file goes straight to its window as a plain message
  // instead of a numbered order.
  openFromDesktop('/c.vl2')
  expect(later.received('dispatch')).toEqual([['openFile', { file: '/c.vl2' }]])
})
