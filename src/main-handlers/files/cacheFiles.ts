/*
 * Adapts Node's promise-based file calls to the interface of the disk cache, sending writes
 * through replaceFile so that an old entry stays until its successor is complete wherever the
 * folder permits.
 */
import { mkdir, readFile, readdir, stat, unlink } from 'node:fs/promises'
import type { CacheFiles } from '@/utils/files/diskCache'
import { replaceFile } from './replaceFile'

/** The core's files as a disk cache uses them. */
export const cacheFiles: CacheFiles = {
  readFileBuffer: (path) => readFile(path),
  writeFile: (path, data) => replaceFile(path, data),
  mkdir: async (path) => void (await mkdir(path, { recursive: true })),
  readDir: (path) => readdir(path),
  // In this body `stat` is the imported function, since a method's name is no binding within
  // itself.
  async stat(path) {
    const { size, mtime } = await stat(path)
    return { size, mtime: mtime.toISOString() }
  },
  unlink,
}
