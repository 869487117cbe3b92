/*
 * Serves the file requests of pages, blocking or not. confinedFiles builds the handlers that both
 * kinds share; registerFileSystemHandlers offers them to answerBlocking under their Sync names,
 * and to handleRequests together with those for appending, moving, copying and dialogs. A handler
 * that takes a path passes it to assertPathAllowed first, so a refusal throws before the disk is
 * touched. Whole files are written by replaceFile, with options that depend on the path.
 */
import {
  access,
  appendFile,
  copyFile,
  mkdir,
  mkdtemp,
  readFile,
  readdir,
  stat,
  unlink,
} from 'node:fs/promises'
import { join, relative } from 'node:path'
import { FS_CHANNELS, FS_SYNC_CHANNELS } from '@/api/channels'
import { exactBytes, isByteSource } from '@/api/plainValue'
import type { ByteSource, Encoding, FileRequests, FileStat, SyncFileRequests } from '@/api/platformAPI'
import { isNative } from '@/model/fileKinds'
import type { Runtime, WebContents } from '@/runtime/runtime'
import { moveFile } from '../files/moveFile'
import type { PathConfinement } from '../files/pathConfinement'
import { replaceFile } from '../files/replaceFile'
import { keepDuringSave } from '../windows/autosaves'
import { chooseFiles, chooseTarget } from './fileDialogs'
import { answerBlocking, handleRequests } from './requests'

/**
 * Types don't bind what a page really sends: undefined, for example, ends here in a TypeError.
 */
function writable(data: unknown): string | Uint8Array {
  if (typeof data === 'string') return data
  if (isByteSource(data)) return exactBytes(data)
  throw new TypeError('Only text or bytes can be written to a file')
}

/** A pipe or a device may never come to its end. */
async function assertFile(path: string): Promise<void> {
  // A missing path passes, so that the read that follows reports the usual ENOENT. A folder passes
  // too and fails in the read.
  const found = await stat(path).catch(() => undefined)
  if (found && !found.isFile() && !found.isDirectory()) throw new Error(`${path} is no file`)
}

/** What a page may do with files: each path is judged before anything is touched. */
function confinedFiles({ assertPathAllowed }: PathConfinement, userData: () => string) {
  // Tells whether a path lies in the profile: seen from /p, /p/a.vl2 is "a.vl2", but /q/a is
  // "../q/a".
  const isOwn = (path: string) => !relative(userData(), path).startsWith('..')
  return {
    async readFile(_: WebContents, path: string, encoding?: Encoding) {
      assertPathAllowed(path)
      await assertFile(path)
      return readFile(path, encoding ?? 'utf8')
    },
    async readFileBuffer(_: WebContents, path: string) {
      assertPathAllowed(path)
      await assertFile(path)
      return exactBytes(await readFile(path))
    },
    async writeFile({ id }: WebContents, path: string, data: string | ByteSource, encoding?: Encoding) {
      assertPathAllowed(path)
      // Checked before replaceFile starts, so that unusable data can't cost the file its old
      // content.
      const content = writable(data)
      // Native files also get a keepCopy function, which passes the same content and the writing
      // page's id to keepDuringSave.
      await replaceFile(path, content, {
        encoding,
        // Copies of roadbooks are for their author alone, whoever may read the profile.
        mode: isOwn(path) ? 0o600 : undefined,
        keepCopy: isNative(path) ? () => keepDuringSave(userData(), id, path, content) : undefined,
      })
    },
    async exists(_: WebContents, path: string) {
      assertPathAllowed(path)
      // Any failure counts as absent, even a lack of rights; only a refused path rejects.
      return access(path).then(
        () => true,
        () => false,
      )
    },
    async mkdir(_: WebContents, path: string, recursive?: boolean) {
      assertPathAllowed(path)
      // By default missing parents are made and an existing folder is accepted; with false the
      // latter fails with EEXIST.
      await mkdir(path, { recursive: recursive ?? true })
    },
    async stat(_: WebContents, path: string): Promise<FileStat> {
      assertPathAllowed(path)
      const found = await stat(path)
      // The page gets plain values, so the methods of the result are called here and the time
      // becomes ISO text.
      return {
        size: found.size,
        mtime: found.mtime.toISOString(),
        isFile: found.isFile(),
        isDirectory: found.isDirectory(),
      }
    },
    async unlink(_: WebContents, path: string) {
      assertPathAllowed(path)
      await unlink(path)
    },
  }
}

export function registerFileSystemHandlers(runtime: Runtime, confinement: PathConfinement): void {
  const { app, ipcMain } = runtime
  const { assertPathAllowed } = confinement
  const files = confinedFiles(confinement, () => app.getPath('userData'))

  answerBlocking<SyncFileRequests>(ipcMain, FS_SYNC_CHANNELS, {
    readFileSync: files.readFile,
    readFileBufferSync: files.readFileBuffer,
    writeFileSync: files.writeFile,
    existsSync: files.exists,
    mkdirSync: files.mkdir,
    statSync: files.stat,
    unlinkSync: files.unlink,
  })

  handleRequests<FileRequests>(ipcMain, FS_CHANNELS, {
    ...files,
    async appendFile(_, path, text, encoding) {
      assertPathAllowed(path)
      // With flush the data is on the disk before the promise settles, so a page that hears of
      // success can build on it.
      await appendFile(path, writable(text), { encoding: encoding ?? 'utf8', flush: true })
    },
    async readDir(_, path) {
      assertPathAllowed(path)
      return readdir(path)
    },
    async rename(_, from, to) {
      assertPathAllowed(from)
      // The target is judged before the move too, so a refusal leaves the source in place.
      assertPathAllowed(to)
      await moveFile(from, to)
    },
    async copyFile(_, from, to) {
      assertPathAllowed(from)
      assertPathAllowed(to)
      await copyFile(from, to)
    },
    async mkdtemp(_, prefix) {
      const path = join(app.getPath('temp'), prefix)
      // The joined path is judged, not the prefix, because join resolves dots: "../x" would lead
      // out of the temporary folder.
      assertPathAllowed(path)
      return mkdtemp(path)
    },

    async showOpenDialog(page, request) {
      const paths = await chooseFiles(runtime, page, request)
      // chooseFiles gives an empty list for a cancelled dialog, but pages expect null from this
      // request.
      return paths.length > 0 ? paths : null
    },
    showSaveDialog: (page, request) => chooseTarget(runtime, page, request),
    getUserDataPath: () => app.getPath('userData'),
  })
}
