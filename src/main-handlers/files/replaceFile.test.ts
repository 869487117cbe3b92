import {
  chmodSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import * as files from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { replaceFile } from './replaceFile'

vi.mock('node:fs/promises', { spy: true })

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'replace-'))
})

test.skipIf(process.platform === 'win32')(
  'keeps the mode, follows links and leaves nothing behind',
  async () => {
    const file = join(folder, 'stage.vl2')
    writeFileSync(file, 'old')
    chmodSync(file, 0o664)
    symlinkSync('stage.vl2', join(folder, 'link.vl2'))
    symlinkSync('later.vl2', join(folder, 'dangling.vl2'))

    await replaceFile(join(folder, 'link.vl2'), 'new')
    await replaceFile(join(folder, 'dangling.vl2'), 'first')
    expect(readFileSync(file, 'utf8')).toBe('new')
    expect(statSync(file).mode & 0o777).toBe(0o664)
    expect(lstatSync(join(folder, 'link.vl2')).isSymbolicLink()).toBe(true)
    expect(readFileSync(join(folder, 'later.vl2'), 'utf8')).toBe('first')
    expect(readdirSync(folder).sort()).toEqual(['dangling.vl2', 'later.vl2', 'link.vl2', 'stage.vl2'])
  },
)

test('a failure names the file that was asked for', async () => {
  await expect(replaceFile(join(folder, 'missing', 'a.vl2'), 'x')).rejects.toThrow(
    `ENOENT: no such file or directory, open '${join(folder, 'missing', 'a.vl2')}'`,
  )
  mkdirSync(join(folder, 'taken'))
  await expect(replaceFile(join(folder, 'taken'), 'x')).rejects.toThrow('EISDIR')
})

test('a disk without room for another file keeps the old one', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  vi.mocked(files.open).mockRejectedValueOnce(Object.assign(new Error('disk full'), { code: 'ENOSPC' }))
  await expect(replaceFile(file, 'new')).rejects.toThrow('disk full')
  expect(readFileSync(file, 'utf8')).toBe('old')
})

test('a network share that knows no modes takes the file', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  const handle = await files.open(file)
  const refuse = vi
    .spyOn(Object.getPrototypeOf(handle) as typeof handle, 'chmod')
    .mockRejectedValueOnce(Object.assign(new Error('not supported'), { code: 'ENOTSUP' }))
  await handle.close()
  await replaceFile(file, 'new')
  expect(refuse).toHaveBeenCalled()
  expect(readFileSync(file, 'utf8')).toBe('new')
})

test('a file in a folder that takes no others keeps its content when writing fails half-way', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  vi.mocked(files.open).mockRejectedValueOnce(Object.assign(new Error('protected'), { code: 'EACCES' }))
  vi.mocked(files.writeFile).mockImplementationOnce(async () => {
    writeFileSync(file, 'n')
    throw new Error('disk full')
  })
  await expect(replaceFile(file, 'new')).rejects.toThrow('disk full')
  expect(readFileSync(file, 'utf8')).toBe('old')
})
