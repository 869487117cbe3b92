import { closeSync, fsyncSync, openSync, renameSync } from 'node:fs'
import { open, rename } from 'node:fs/promises'
import { dirname } from 'node:path'

/** Not every system opens a folder, and not every drive flushes one; a drive that fails or is gone must be told. */
function unlessDriveFails(error: NodeJS.ErrnoException): undefined {
  if (error.code === 'EIO') throw error
}

/** Brings what was created or moved in a folder to the disk: a power cut takes it back for up to half a minute. */
export async function flushFolder(folder: string): Promise<void> {
  const handle = await open(folder).catch(unlessDriveFails)
  await handle
    ?.sync()
    .catch(unlessDriveFails)
    .finally(() => handle.close())
}

/** Moves a file into place for good. */
export async function moveFile(from: string, to: string): Promise<void> {
  await rename(from, to)
  await flushFolder(dirname(to))
}

function flushFolderSync(folder: string): void {
  let handle: number | undefined
  try {
    handle = openSync(folder, 'r')
    fsyncSync(handle)
  } catch (error) {
    unlessDriveFails(error as NodeJS.ErrnoException)
  } finally {
    if (handle !== undefined) closeSync(handle)
  }
}

/** The same for callers that cannot wait. */
export function moveFileSync(from: string, to: string): void {
  renameSync(from, to)
  flushFolderSync(dirname(to))
}
