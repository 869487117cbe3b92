/*
 * Tests the file handlers from a page's side. The handlers are registered on a fake runtime, a
 * fake page asks through the bridge API, and the outcome is compared with real files in a
 * temporary folder. Folder, runtime and page are made anew before each test, so no test depends on
 * another. Blocking requests go through askBlocking under their channel names.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { createBridgeAPI } from '@/api/bridge'
import type { PlatformAPI } from '@/api/platformAPI'
import { createFakeRuntime, type FakePage } from '@/runtime/fake'
import { createPathConfinement } from '../files/pathConfinement'
import { registerFileSystemHandlers } from './fileSystemHandlers'

let folder: string
let page: FakePage
let files: PlatformAPI['fileSystem']
/**
 * The files that the fake dialogs answer with; a test sets them after registration.
 */
let dialog: { chosenFiles: string[] }

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'files-'))
  const runtime = createFakeRuntime(folder)
  registerFileSystemHandlers(
    runtime,
    createPathConfinement((name) => runtime.app.getPath(name)),
  )
  dialog = runtime.dialog
  page = new runtime.BrowserWindow({}).webContents
  files = createBridgeAPI(page.port).fileSystem
})

const refused = 'is outside the allowed directories'
/**
 * The path need not exist, since the refusal has to come before the disk is asked.
 */
const system = process.platform === 'win32' ? 'C:\\Windows\\x' : '/etc/hostname'

test('a system location is refused before anything is touched', async () => {
  const source = join(folder, 'a.vl2')
  writeFileSync(source, 'route')
  await expect(files.exists(system)).rejects.toThrow(refused)
  // Only the target is forbidden here, and the source must still lie in its place afterwards: both
  // ends are judged before the move.
  await expect(files.rename(source, system)).rejects.toThrow(refused)
  expect(existsSync(source)).toBe(true)
  // A blocking request doesn't reject; the refusal comes back as a reply with ok set to false.
  expect(await page.askBlocking('platform:fs:existsSync', system)).toMatchObject({
    ok: false,
    error: expect.stringContaining(refused),
  })
})

test('every part of an auto-saved copy is on the disk when its writer hears so', async () => {
  const path = join(folder, 'autosave-1.json.tmp')
  await files.writeFile(path, 'first')
  const handle = await open(path)
  // The handle is opened only to reach the prototype that all file handles share. So the spy also
  // sees the sync of the handle that appendFile opens for itself.
  const sync = vi.spyOn(Object.getPrototypeOf(handle) as typeof handle, 'sync')
  await handle.close()
  await files.appendFile(path, ' and last')
  expect(sync).toHaveBeenCalledOnce()
  sync.mockRestore()
  expect(readFileSync(path, 'utf8')).toBe('first and last')
})

test('what is written comes back, and nothing but text and bytes is written', async () => {
  const path = join(folder, 'a')
  // In latin1 this word takes five bytes, in UTF-8 seven, so an encoding heeded on one side only
  // would garble it.
  await files.writeFile(path, 'Größe', 'latin1')
  expect(await files.readFile(path, 'latin1')).toBe('Größe')
  // A view of two bytes within a buffer of four: only 1 and 2 may reach the disk.
  await files.writeFile(path, new Uint8Array([0, 1, 2, 3]).subarray(1, 3))
  expect(await files.readFileBuffer(path)).toStrictEqual(new Uint8Array([1, 2]))
  await expect(files.writeFile(path, undefined as unknown as string)).rejects.toThrow(TypeError)
  // The refused write has left the two bytes from before.
  expect(readFileSync(path)).toHaveLength(2)
})

test('a blocked page always gets an answer', async () => {
  const path = join(folder, 'b')
  // The file must not exist yet at this step; the write below creates it.
  expect(await page.askBlocking('platform:fs:readFileSync', path)).toMatchObject({
    ok: false,
    error: expect.stringContaining(`ENOENT: no such file or directory, open '${path}'`),
  })
  expect(await page.askBlocking('platform:fs:writeFileSync', path, 'x')).toMatchObject({ ok: true })
  expect(await page.askBlocking('platform:fs:readFileSync', path)).toEqual({ ok: true, value: 'x' })
})

test('an existing folder is no failure unless asked for', async () => {
  // The folder is already there, and mkdir is recursive by default, which accepts that.
  await files.mkdir(folder)
  await expect(files.mkdir(folder, false)).rejects.toThrow('EEXIST')
})

test('a cancelled dialog answers null', async () => {
  expect([await files.showOpenDialog({}), await files.showSaveDialog({})]).toEqual([null, null])
  dialog.chosenFiles = ['/a']
  // The open dialog answers with the whole list, the save dialog with a single path.
  expect([await files.showOpenDialog({}), await files.showSaveDialog({})]).toEqual([['/a'], '/a'])
})

test.skipIf(process.platform === 'win32')('a pipe is refused: it might never end', async () => {
  const pipe = join(folder, 'pipe.vl2')
  // Nobody writes to this pipe, so a plain read would wait for ever.
  execFileSync('mkfifo', [pipe])
  await expect(files.readFileBuffer(pipe)).rejects.toThrow('is no file')
})
