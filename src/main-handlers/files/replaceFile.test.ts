/*
 * Runs replaceFile on real files in a temporary folder and checks what is left there: content,
 * mode, owner, links and neighbouring files. Failures that a test can't easily provoke, such as a
 * full disk or a refused folder, come from single calls that are made to reject. Which call is hit
 * depends on the order in which replaceFile opens, flushes and moves, so a change to that order
 * needs a look at these tests.
 */
import {
  chmodSync,
  chownSync,
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  statSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import * as files from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { replaceFile } from './replaceFile'

// With `spy` the real functions still run, but their calls are recorded and a single one can be
// replaced.
vi.mock('node:fs/promises', { spy: true })

let folder: string
// Each test gets its own folder, which lets it compare the complete listing.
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
    // This link has no target yet: realpath fails while lstat finds the link, so the write goes
    // through it and creates later.vl2.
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

// The new file beside the target can't be opened either, but that error is dropped. The write in
// place then fails under the name that the caller knows, not under a temporary one.
test('a failure names the file that was asked for', async () => {
  await expect(replaceFile(join(folder, 'missing', 'a.vl2'), 'x')).rejects.toThrow(
    `ENOENT: no such file or directory, open '${join(folder, 'missing', 'a.vl2')}'`,
  )
  // A folder is no regular file, so it is written to directly and the system's own error comes
  // back.
  mkdirSync(join(folder, 'taken'))
  await expect(replaceFile(join(folder, 'taken'), 'x')).rejects.toThrow('EISDIR')
})

const refusal = (code: string) => Object.assign(new Error(code), { code })

test('a save is over when its move has reached the disk as well', async () => {
  const file = join(folder, 'stage.vl2')
  // The class of file handles isn't exported. Any open handle leads to its prototype, and a spy
  // there also sees the handles that replaceFile opens itself.
  const someHandle = await files.open(folder)
  const sync = vi.spyOn(Object.getPrototypeOf(someHandle) as typeof someHandle, 'sync')
  await someHandle.close()
  vi.clearAllMocks()

  await replaceFile(file, 'new')
  const [moved] = vi.mocked(files.rename).mock.invocationCallOrder
  const [written, settled] = sync.mock.invocationCallOrder
  // Flushing the new file must come before the move, and flushing the folder after it.
  expect([written, moved, settled]).toEqual([written, moved, settled].sort((a, b) => a! - b!))
  expect(vi.mocked(files.open).mock.lastCall).toEqual([folder])

  // Not every drive can flush a folder, but one that is gone has kept nothing.
  sync.mockImplementationOnce(async () => {}).mockRejectedValueOnce(refusal('EINVAL'))
  await replaceFile(file, 'newer')
  // The first flush is the new file's and succeeds; the second is the folder's. EINVAL is passed
  // over there, whereas EIO fails the save even though the move has been made.
  sync.mockImplementationOnce(async () => {}).mockRejectedValueOnce(refusal('EIO'))
  await expect(replaceFile(file, 'lost')).rejects.toThrow('EIO')
  sync.mockRestore()
})

test('a disk without room for another file keeps the old one', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  // ENOSPC must not lead to writing in place, which would empty the old file first. With nothing
  // to clear away, the error reaches the caller.
  vi.mocked(files.open).mockRejectedValueOnce(refusal('ENOSPC'))
  await expect(replaceFile(file, 'new')).rejects.toThrow('ENOSPC')
  expect(readFileSync(file, 'utf8')).toBe('old')

  // What a killed save has left may be all that is in the way.
  const left = join(folder, '.stage.vl2.0123abcd.tmp')
  writeFileSync(left, 'half')
  // A time of zero makes the leftover older than the minute that a file still being written is
  // granted. It is removed, and the second attempt meets the real `open`.
  utimesSync(left, 0, 0)
  vi.mocked(files.open).mockRejectedValueOnce(refusal('ENOSPC'))
  await replaceFile(file, 'new')
  expect(readFileSync(file, 'utf8')).toBe('new')
  expect(readdirSync(folder)).toEqual(['stage.vl2'])
})

test('a network share that knows no modes takes the file', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  const handle = await files.open(file)
  const refuse = vi
    .spyOn(Object.getPrototypeOf(handle) as typeof handle, 'chmod')
    .mockRejectedValueOnce(refusal('ENOTSUP'))
  await handle.close()
  // The refused chmod is ignored and the new file still takes the old one's place.
  await replaceFile(file, 'new')
  expect(refuse).toHaveBeenCalled()
  expect(readFileSync(file, 'utf8')).toBe('new')
})

test('a copy of the new content is kept while the file itself is written over', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  // `steps` is declared further down, which works because this runs only during a later save.
  const keepCopy = vi.fn(async () => {
    steps.push(`kept beside ${readFileSync(file, 'utf8')}`)
    return async () => void steps.push(`forgotten beside ${readFileSync(file, 'utf8')}`)
  })
  const steps: string[] = []
  await replaceFile(file, 'second', { keepCopy })
  expect(keepCopy).not.toHaveBeenCalled()
  // Refusing the file beside the target forces the write in place. The copy is made while the file
  // still holds "second" and forgotten once it holds "third".
  vi.mocked(files.open).mockRejectedValueOnce(refusal('EACCES'))
  await replaceFile(file, 'third', { keepCopy })
  expect(steps).toEqual(['kept beside second', 'forgotten beside third'])
})

// Giving files to another owner takes root. Where getuid doesn't exist, as on Windows, the test is
// skipped too.
test.skipIf(process.getuid?.() !== 0)('keeps the owner and the group, in place where it has to', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  chownSync(file, 1234, 2345)
  await replaceFile(file, 'new')
  const owners = () => [statSync(file).uid, statSync(file).gid, readFileSync(file, 'utf8')]
  expect(owners()).toEqual([1234, 2345, 'new'])

  const handle = await files.open(file)
  const refused = refusal('EPERM')
  vi.spyOn(Object.getPrototypeOf(handle) as typeof handle, 'chown').mockRejectedValueOnce(refused)
  await handle.close()
  const { ino } = statSync(file)
  await replaceFile(file, 'newer')
  // An unchanged inode shows that the file itself was written over; a move would have brought in
  // another one.
  expect([...owners(), statSync(file).ino]).toEqual([1234, 2345, 'newer', ino])
  expect(readdirSync(folder)).toEqual(['stage.vl2'])
})

test('what a killed save has left beside the file goes with the next one', async () => {
  const file = join(folder, 'stage.vl2')
  // Of the three neighbours only the first may go: the second is too recent, and "mine" isn't
  // eight hexadecimal digits.
  for (const name of [
    'stage.vl2',
    '.stage.vl2.0123abcd.tmp',
    '.stage.vl2.4567cdef.tmp',
    '.stage.vl2.mine.tmp',
  ])
    writeFileSync(join(folder, name), 'x')
  const long = new Date(Date.now() - 3_600_000)
  utimesSync(join(folder, '.stage.vl2.0123abcd.tmp'), long, long)
  await replaceFile(file, 'new')
  // The other one is being written at this moment.
  const left = ['.stage.vl2.4567cdef.tmp', '.stage.vl2.mine.tmp', 'stage.vl2']
  // Clearing away after a save isn't awaited by replaceFile, so the listing is polled.
  await vi.waitFor(() => expect(readdirSync(folder).sort()).toEqual(left))
})

test('a file in a folder that takes no others keeps its content when writing fails half-way', async () => {
  const file = join(folder, 'stage.vl2')
  writeFileSync(file, 'old')
  vi.mocked(files.open).mockRejectedValueOnce(refusal('EACCES'))
  // The first write leaves one letter and fails. The next call is real again and puts the old
  // content back.
  vi.mocked(files.writeFile).mockImplementationOnce(async () => {
    writeFileSync(file, 'n')
    throw new Error('disk full')
  })
  await expect(replaceFile(file, 'new')).rejects.toThrow('disk full')
  expect(readFileSync(file, 'utf8')).toBe('old')
})
