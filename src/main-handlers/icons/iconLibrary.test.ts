/*
 * Drives the icon library as two pages do, through the bridge of a fake runtime, with a real
 * `icons.json` in a temporary folder. Each test writes the file it starts from, sends requests
 * from one or both pages, and compares the answers with what then lies on disk. The last one asks
 * for pictures by the addresses that the list gave out.
 */
import { mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, it, vi } from 'vitest'
import { createBridgeAPI } from '@/api/bridge'
import type { IconRecord } from '@/model/icons/iconRecord'
import { createFakeRuntime } from '@/runtime/fake'
import { registerIconLibrary } from './iconLibrary'

const PNG = 'data:image/png;base64,iVBORw0KGgo='
const icon = (id: string, src = PNG + id): IconRecord => ({ id, name: '', src })

let folder: string
const stored = () => JSON.parse(readFileSync(join(folder, 'icons.json'), 'utf8')) as { icons: IconRecord[] }

// A new folder for each test, so no library is carried over to the next.
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'icons-'))
})

/**
 * Without a text there is no file at all, which is another case than an empty one. Both windows
 * belong to one runtime and so share one library.
 */
function open(text?: string) {
  if (text !== undefined) writeFileSync(join(folder, 'icons.json'), text)
  const runtime = createFakeRuntime(folder)
  const serve = registerIconLibrary(runtime)
  const windows = [1, 2].map(() => new runtime.BrowserWindow({}).webContents)
  return { serve, windows, pages: windows.map(({ port }) => createBridgeAPI(port).icons) }
}

it('starts with an empty library', async () => {
  const { pages } = open()
  expect(await pages[0]!.list()).toEqual({ icons: [], isDamaged: false })
  // Listing alone has already written the empty library.
  expect(stored()).toEqual({ icons: [] })
})

it('keeps every change of two windows that change the library at once, and tells both', async () => {
  const { pages, windows } = open(JSON.stringify({ icons: [icon('old')] }))
  const [one, two] = pages
  // All requests start before any is answered. One old icon, twenty added and one removed leave
  // 20; the 21 changes give 21 messages in each window, the one that asked included.
  await Promise.all([
    ...Array.from({ length: 20 }, (_, i) => (i % 2 ? one! : two!).add([icon(`${i}`)])),
    one!.remove('old', '__MY_ICONS'),
  ])
  expect(stored().icons).toHaveLength(20)
  for (const { received } of windows.map((window) => ({ received: window.received('icons-changed') })))
    expect(received).toHaveLength(21)
})

it('reads the file anew when something else has changed it', async () => {
  const { pages } = open(JSON.stringify({ icons: [icon('a')] }))
  await pages[0]!.list()
  // The list is read again because the modification time, size or inode of the file differs from
  // what was remembered; here at least the size does.
  writeFileSync(join(folder, 'icons.json'), JSON.stringify({ icons: [icon('a'), icon('b')] }))
  expect((await pages[0]!.list()).icons).toHaveLength(2)
})

// The first text breaks off within its only icon, so nothing can be rescued; the second parses but
// has no `icons`; the third loses one entry of two. All three count as damaged.
it.each([
  ['is cut off', '{"icons":[{"id":"a","src":"data:image/png;ba'],
  ['is no library', '[]'],
  ['holds what is no icon', JSON.stringify({ icons: [icon('a'), null] })],
])('sets a library aside that %s, before the first change', async (_, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { pages } = open(text)
  expect((await pages[0]!.list()).isDamaged).toBe(true)
  // Reading leaves the folder as it is; the copy is made only when a change is about to overwrite
  // the damaged file.
  expect(readdirSync(folder)).toEqual(['icons.json'])
  await pages[0]!.add([icon('new')])
  const aside = readdirSync(folder).find((name) => name.includes('damaged'))!
  expect(readFileSync(join(folder, aside), 'utf8')).toBe(text)
  expect(stored().icons.at(-1)!.id).toBe('new')
})

it('keeps the icons that stand before the place where a file breaks off', async () => {
  // Two zones put a `},{` inside the third icon, the same characters that separate icons.
  const zones = [
    { type: 'tfz', direction: 'in' },
    { type: 'tfz', direction: 'out' },
  ] as const
  const whole = JSON.stringify({ icons: [icon('a'), icon('b'), { ...icon('c'), options: { zones } }] })
  // The cut falls inside the word "out". Closing the text at the last `},{`, between the zones,
  // gives no valid JSON; one step further up, before icon c, it does, and a and b remain.
  const { pages } = open(whole.slice(0, -9))
  const { icons, isDamaged } = await pages[0]!.list()
  expect(icons.map(({ id }) => id)).toEqual(['a', 'b'])
  expect(isDamaged).toBe(true)
})

it('reads icons that lack an id or a name, and a file that an editor has marked', async () => {
  const { pages } = open(
    `\uFEFF${JSON.stringify({ icons: [{ src: PNG }, { src: PNG, id: 'a' }, icon('a')] })}`,
  )
  // The first icon gets a random id, the second keeps "a", and the third gets a new one because
  // "a" is taken. Nothing is dropped, so the file does not count as damaged.
  const { icons, isDamaged } = await pages[0]!.list()
  expect(new Set(icons.map(({ id }) => id)).size).toBe(3)
  expect(icons.every(({ name }) => name === '')).toBe(true)
  expect(isDamaged).toBe(false)
})

it('hands pictures out one by one, without what could do harm', async () => {
  const hostile = '<svg xmlns="http://www.w3.org/2000/svg"><script>alert(1)</script><path d="M0 0"/></svg>'
  const { serve, pages } = open(
    JSON.stringify({
      icons: [
        icon('png'),
        icon('svg', `data:image/svg+xml;base64,${btoa(hostile)}`),
        icon('web', 'https://x.org/a.png'),
      ],
    }),
  )
  // These sources are no longer the stored ones but addresses under `/my-icons/`, which `serve`
  // answers.
  const [png, svg, web] = (await pages[0]!.list()).icons
  const answer = await serve(png!.src)
  expect(answer!.headers.get('content-type')).toBe('image/png')
  expect(await (await serve(svg!.src))!.text()).not.toContain('script')
  expect((await serve(web!.src))!.status).toBe(404)
  // Null means that the path is not one of the library's, unlike the 404 for a picture it cannot
  // give.
  expect(await serve('/index.html')).toBeNull()
})
