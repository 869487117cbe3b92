import { readFile } from 'node:fs/promises'
import { basename, join } from 'node:path'
import type { PageMessages } from '@/api/channels'
import { isNative } from '@/model/fileKinds'
import type { TsdSheetData } from '@/serializers/excelTSD/prepareTsdData'
import type { WebContents } from '@/runtime/runtime'
import { writeFailureText } from '@/utils/files/openFailure'
import { chooseTarget } from './bridge/fileDialogs'
import type { Core } from './core'
import { replaceFile } from './files/replaceFile'
import { onPageMessage } from './windows/pageMessages'

/** Fills the template of the TSD sheet; ends when the file is complete. */
async function generateXLS(template: string, data: TsdSheetData, path: string): Promise<void> {
  // The library is large, and few routes need it.
  const { fillTsdWorkbook } = await import('@/serializers/excelTSD/workbook')
  await replaceFile(path, await fillTsdWorkbook(await readFile(template), data, new Date()))
}

/** Writes the TSD sheet of a page's roadbook where its user, or the command line, wants it. */
export function registerTsdSheet(core: Core): void {
  const {
    runtime,
    confinement,
    translator: { t },
  } = core
  const { app, BrowserWindow, dialog, ipcMain } = runtime

  async function write(page: WebContents, ...[sheet, given]: PageMessages['generate-tsd-sheet']) {
    const { dir, filename, ...data } = sheet
    const window = BrowserWindow.fromWebContents(page)
    let written = ''
    try {
      if (!given) window?.focus()
      const path =
        given ??
        (await chooseTarget(runtime, page, {
          defaultPath: join(dir, filename),
          filters: [{ name: 'XLSX', extensions: ['xlsx'] }],
          properties: ['showOverwriteConfirmation'],
        }))
      if (!path) return
      confinement.assertPathAllowed(path)
      if (isNative(path)) throw new Error(t('This name is that of a roadbook. Choose another one.'))
      await generateXLS(join(app.resourcesPath, 'tsd_template.xlsx'), data, path)
      written = path
      const message = `${t('TSD Sheet Export Complete')}: ${basename(path)}`
      page.send('show-toast', { type: 'success', message })
      if (!given) page.send('tsd-exported')
    } catch (error) {
      // Who started the program from a script reads the sentence alone.
      if (!core.unattended) console.error('[tsd] export failed:', error)
      await dialog.showErrorBox(window, t('Export failed.'), writeFailureText(error, t))
    } finally {
      page.send('tsd-complete', written)
    }
  }
  onPageMessage(ipcMain, 'generate-tsd-sheet', (page, ...request) => void write(page, ...request))
}
