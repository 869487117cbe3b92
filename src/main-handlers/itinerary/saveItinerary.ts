/*
 * Answers the pages' requests to save an itinerary as PDF, workbook, CSV or PNG. A table gives
 * each message channel its texts, file filter and writer, and one shared routine takes every
 * request through the same steps: check, ask for a target, vet the path, produce the content,
 * replace the file, tell the page. An error in any of these steps ends in a single error box, and
 * a toast appears only after the file has been stored.
 */
import { phrase } from '@/configs/i18n'
import { basename, join } from 'node:path'
import type { PageMessages } from '@/api/channels'
import type { FileFilter } from '@/api/platformAPI'
import { FILE_KINDS, isNative } from '@/model/fileKinds'
import type { WebContents } from '@/runtime/runtime'
import { writeFailureText } from '@/utils/files/openFailure'
import { chooseTarget } from '../bridge/fileDialogs'
import type { Core } from '../core'
import { replaceFile } from '../files/replaceFile'
import { onPageMessage } from '../windows/pageMessages'

/**
 * Derived from the message types, so a new message with this prefix does not compile until the
 * table below has an entry for it.
 */
type Channel = Extract<keyof PageMessages, `save-itinerary-${string}`>

interface Document<K extends Channel> {
  /**
   * This text, like those for success and failure, is translated only when an export runs, so it
   * follows a change of language.
   */
  title: string
  /** Where the page suggests no name. */
  name: string
  filter: FileFilter
  success: string
  failure: string
  /** Fails before anybody is asked for a name. */
  check?(itinerary: PageMessages[K][0]): void
  /** The writers are large, and loaded when they are first needed. */
  write(itinerary: PageMessages[K][0], resources: string): Promise<string | Uint8Array>
}

const DOCUMENTS: { [K in Channel]: Document<K> } = {
  'save-itinerary-pdf': {
    title: phrase('Save Itinerary PDF'),
    name: 'itinerary.pdf',
    filter: FILE_KINDS.pdf,
    success: phrase('Itinerary PDF Export Complete'),
    failure: phrase('PDF Export Failed'),
    // Passes no timing, which is the only difference from the full PDF below.
    write: async (itinerary, resources) => (await import('./writePdf')).writePdf(itinerary, resources),
  },
  'save-itinerary-full-pdf': {
    title: phrase('Save Full Itinerary PDF'),
    name: 'itinerary_full.pdf',
    filter: FILE_KINDS.pdf,
    success: phrase('Full Itinerary PDF Export Complete'),
    failure: phrase('PDF Export Failed'),
    write: async (itinerary, resources) =>
      (await import('./writePdf')).writePdf(itinerary, resources, itinerary.calculatedTiming),
  },
  'save-itinerary-xlsx': {
    title: phrase('Save Itinerary Excel'),
    name: 'itinerary.xlsx',
    filter: { name: 'Excel', extensions: ['xlsx'] },
    success: phrase('Itinerary Excel Export Complete'),
    failure: phrase('Excel Export Failed'),
    async write(itinerary) {
      const { itineraryWorkbook } = await import('@/serializers/itinerary/workbook')
      // A page may send its timing with either content type; only "full" lets it into the
      // workbook.
      const timing = itinerary.contentType === 'full' ? itinerary.calculatedTiming : undefined
      return itineraryWorkbook(itinerary, timing, new Date())
    },
  },
  'save-itinerary-csv': {
    title: phrase('Save Itinerary CSV'),
    name: 'itinerary.csv',
    filter: FILE_KINDS.csv,
    success: phrase('Itinerary CSV Export Complete'),
    failure: phrase('CSV Export Failed'),
    write: async ({ csvContent }) => csvContent,
  },
  'save-itinerary-png': {
    title: phrase('Save Itinerary PNG'),
    name: 'itinerary.png',
    filter: { name: 'PNG', extensions: ['png'] },
    success: phrase('Itinerary PNG Export Complete'),
    failure: phrase('PNG Export Failed'),
    check({ slices }) {
      // The error lands in the catch of the save routine, so the user sees the failure box and no
      // file dialog.
      if (!slices.length) throw new Error('Nothing was captured.')
    },
    write: async (pane) => (await import('./joinSlices')).joinSlices(pane),
  },
}

/** Writes the itinerary that a page has gathered where its user wants it. */
export function registerItineraryDocuments({ runtime, translator: { t }, confinement }: Core): void {
  const { app, BrowserWindow, dialog, ipcMain } = runtime

  async function save<K extends Channel>(
    page: WebContents,
    document: Document<K>,
    itinerary: PageMessages[K][0],
  ) {
    try {
      document.check?.(itinerary)
      // Only the last part of the suggested name is used: "a/day.pdf" with the folder "/trip" is
      // offered as "/trip/day.pdf". An empty folder gives way to the user's documents, an empty
      // name to the default of the document.
      const path = await chooseTarget(runtime, page, {
        title: t(document.title),
        defaultPath: join(
          itinerary.dir || app.getPath('documents'),
          basename(itinerary.filepath || document.name),
        ),
        filters: [document.filter],
        properties: ['showOverwriteConfirmation'],
      })
      // Without a target there is nothing to report, neither as success nor as failure.
      if (!path) return
      confinement.assertPathAllowed(path)
      // Holds for all kinds of export, since the user can type any name in the dialog.
      if (isNative(path)) throw new Error(t('This name is that of a roadbook. Choose another one.'))
      // The content is complete before the replacement begins, so a writer that fails leaves an
      // older file at this path as it was.
      await replaceFile(path, await document.write(itinerary, app.resourcesPath))
      page.send('show-toast', { type: 'success', message: `${t(document.success)}: ${basename(path)}` })
    } catch (error) {
      console.error('[itinerary] export failed:', error)
      const window = BrowserWindow.fromWebContents(page)
      await dialog.showErrorBox(window, t(document.failure), writeFailureText(error, t))
    }
  }

  // The type parameter ties the channel to its own payload and table entry. Nothing waits for the
  // export, so a second request can start while the first still has its dialog open.
  const offer = <K extends Channel>(channel: K) =>
    onPageMessage(ipcMain, channel, (page, ...[itinerary]) => void save(page, DOCUMENTS[channel], itinerary))
  for (const channel of Object.keys(DOCUMENTS) as Channel[]) offer(channel)
}
