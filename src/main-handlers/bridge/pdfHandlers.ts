/*
 * Writes PDF bytes to a path that a page names and proposes paths for temporary files. A proposed
 * path gets no special treatment: writePDFToFile judges it like any other.
 */
import { randomBytes } from 'node:crypto'
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { PDF_CHANNELS } from '@/api/channels'
import { exactBytes } from '@/api/plainValue'
import type { PdfRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import type { PathConfinement } from '../files/pathConfinement'
import { replaceFile } from '../files/replaceFile'
import { handleRequests } from './requests'

/** A fresh name built from cleaned parts, so that a caller can't choose where the file goes. */
function temporaryFileName(prefix?: string, extension?: string): string {
  const start = (prefix || 'vl').replace(/[^A-Za-z0-9_-]/g, '_').slice(0, 32)
  // "pdf" and ".pdf" both give ".pdf", the second by way of "..pdf"; "../x" gives ".x". When only
  // the dot is left, the name ends in ".tmp".
  const ending = `.${extension ?? ''}`.replace(/[^A-Za-z0-9.]/g, '').replace(/^\.+/, '.')
  // Eight hex digits keep names apart that one process makes from the same prefix.
  const random = randomBytes(4).toString('hex')
  return `${start}-${process.pid}-${random}${ending === '.' ? '.tmp' : ending.slice(0, 16)}`
}

export function registerPDFHandlers({ app, ipcMain }: Runtime, { assertPathAllowed }: PathConfinement): void {
  handleRequests<PdfRequests>(ipcMain, PDF_CHANNELS, {
    async writePDFToFile(_, path, bytes) {
      assertPathAllowed(path)
      await replaceFile(path, exactBytes(bytes))
    },
    getTempPath: () => app.getPath('temp'),
    async getTempFilePath(_, prefix, extension) {
      const folder = app.getPath('temp')
      // Only the folder is made; the file is left to the caller.
      await mkdir(folder, { recursive: true })
      return join(folder, temporaryFileName(prefix, extension))
    },
  })
}
