import {
  access,
  appendFile,
  copyFile,
  mkdir,
  mkdtemp,
  readFile,
  readdir,
  rename,
  stat,
  unlink,
} from 'node:fs/promises'
import { join } from 'node:path'
import { FS_CHANNELS, FS_SYNC_CHANNELS } from '@/api/channels'
import { exactBytes, isByteSource } from '@/api/plainValue'
import type { ByteSource, Encoding, FileRequests, FileStat, SyncFileRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import type { PathConfinement } from '../files/pathConfinement'
import { replaceFile } from '../files/replaceFile'
import { chooseFiles, chooseTarget } from './fileDialogs'
import { answerBlocking, handleRequests } from './requests'

function writable(data: unknown): string | Uint8Array {
  if (typeof data === 'string') return data
  if (isByteSource(data)) return exactBytes(data)
  throw new TypeError('Only text or bytes can be written to a file')
}

/** What a page may do with files: each path is judged before anything is touched. */
function confinedFiles({ assertPathAllowed }: PathConfinement) {
  return {
    async readFile(path: string, encoding?: Encoding) {
      assertPathAllowed(path)
      return readFile(path, encoding ?? 'utf8')
    },
    async readFileBuffer(path: string) {
      assertPathAllowed(path)
      return exactBytes(await readFile(path))
    },
    async writeFile(path: string, data: string | ByteSource, encoding?: Encoding) {
      assertPathAllowed(path)
      await replaceFile(path, writable(data), encoding ?? 'utf8')
    },
    async exists(path: string) {
      assertPathAllowed(path)
      return access(path).then(
        () => true,
        () => false,
      )
    },
    async mkdir(path: string, recursive?: boolean) {
      assertPathAllowed(path)
      await mkdir(path, { recursive: recursive ?? true })
    },
    async stat(path: string): Promise<FileStat> {
      assertPathAllowed(path)
      const found = await stat(path)
      return {
        size: found.size,
        mtime: found.mtime.toISOString(),
        isFile: found.isFile(),
        isDirectory: found.isDirectory(),
      }
    },
    async unlink(path: string) {
      assertPathAllowed(path)
      await unlink(path)
    },
  }
}

export function registerFileSystemHandlers(runtime: Runtime, confinement: PathConfinement): void {
  const { app, ipcMain } = runtime
  const { assertPathAllowed } = confinement
  const files = confinedFiles(confinement)

  answerBlocking<SyncFileRequests>(ipcMain, FS_SYNC_CHANNELS, {
    readFileSync: (_, ...args) => files.readFile(...args),
    readFileBufferSync: (_, path) => files.readFileBuffer(path),
    writeFileSync: (_, ...args) => files.writeFile(...args),
    existsSync: (_, path) => files.exists(path),
    mkdirSync: (_, ...args) => files.mkdir(...args),
    statSync: (_, path) => files.stat(path),
    unlinkSync: (_, path) => files.unlink(path),
  })

  handleRequests<FileRequests>(ipcMain, FS_CHANNELS, {
    readFile: (_, ...args) => files.readFile(...args),
    readFileBuffer: (_, path) => files.readFileBuffer(path),
    writeFile: (_, ...args) => files.writeFile(...args),
    exists: (_, path) => files.exists(path),
    mkdir: (_, ...args) => files.mkdir(...args),
    stat: (_, path) => files.stat(path),
    unlink: (_, path) => files.unlink(path),

    async appendFile(_, path, text, encoding) {
      assertPathAllowed(path)
      await appendFile(path, writable(text), encoding ?? 'utf8')
    },
    async readDir(_, path) {
      assertPathAllowed(path)
      return readdir(path)
    },
    async rename(_, from, to) {
      assertPathAllowed(from)
      assertPathAllowed(to)
      await rename(from, to)
    },
    async copyFile(_, from, to) {
      assertPathAllowed(from)
      assertPathAllowed(to)
      await copyFile(from, to)
    },
    async mkdtemp(_, prefix) {
      const path = join(app.getPath('temp'), prefix)
      assertPathAllowed(path)
      return mkdtemp(path)
    },

    async showOpenDialog(page, request) {
      const paths = await chooseFiles(runtime, page, request)
      return paths.length > 0 ? paths : null
    },
    showSaveDialog: (page, request) => chooseTarget(runtime, page, request),
    getUserDataPath: () => app.getPath('userData'),
  })
}
