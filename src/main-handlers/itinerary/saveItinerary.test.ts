/*
 * Runs the registered itinerary exports from page message to finished file, with a fake runtime in
 * place of the desktop. A test puts a path into the dialog's chosen files, sends a save message
 * from a fake page, waits for the toast and then reads what lies on the disk. Folder and runtime
 * are shared variables that are made anew before each test, so chosen files and received messages
 * do not carry over. The path must be set before the message is sent, because the export asks for
 * it on its own.
 */
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import exceljs from 'exceljs'
import { beforeEach, expect, test, vi } from 'vitest'
import { createFakeRuntime } from '@/runtime/fake'
import type { ItineraryPdfPayload } from '@/types/itineraryDocuments'
import { calculateEventInfoTiming } from '@/utils/itinerary/startSequence'
import { desertDay, itineraryDocument } from '../../../test/fixtures/itinerary'
import { createCore } from '../core'
import { registerItineraryDocuments } from './saveItinerary'

let folder: string
let runtime: ReturnType<typeof createFakeRuntime>

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'itinerary-'))
  runtime = createFakeRuntime(folder, 'resources')
  registerItineraryDocuments(createCore(runtime, new Promise(() => {}), false))
})

const openPage = () => new runtime.BrowserWindow({}).webContents
const suggested = { dir: '', filepath: 'Itinerary.pdf' }

function pdfPayload(fields: Partial<ItineraryPdfPayload> = {}): ItineraryPdfPayload {
  return {
    ...itineraryDocument(),
    dir: folder,
    filepath: 'x.pdf',
    paperSize: 'A4',
    headerImage: null,
    ...fields,
  }
}

async function toastOf(page: ReturnType<typeof openPage>) {
  const told = () => page.received('show-toast')[0]?.[0].message
  // Only a stored file leads to a toast, so a failed export shows up here as a timeout after 50
  // seconds. The wait is long because the first export also loads its writer.
  return vi.waitUntil(told, 50_000)
}

/**
 * Latin-1 turns each byte into one character, so binary parts cannot spoil the text. The word
 * boundary keeps the page tree's "/Type /Pages" out of the count; without a match the result is
 * undefined, not 0.
 */
const pageCount = (path: string) => readFileSync(path, 'latin1').match(/\/Type \/Page\b/g)?.length

test('the itinerary is written as a PDF, and its page is told', async () => {
  const path = (runtime.dialog.chosenFiles[0] = join(folder, 'day.pdf'))
  const page = openPage()
  const { eventInfo } = pdfPayload()
  page.tell('save-itinerary-full-pdf', {
    ...pdfPayload(),
    calculatedTiming: calculateEventInfoTiming(eventInfo, '07:00'),
  })
  expect(await toastOf(page)).toBe('Full Itinerary PDF Export Complete: day.pdf')
  expect(pageCount(path)).toBe(1)
})

test('a long itinerary goes on over pages, also under a header image that cannot be read', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const path = (runtime.dialog.chosenFiles[0] = join(folder, 'week.pdf'))
  const page = openPage()
  const rows = Array.from({ length: 50 }, () => desertDay).flat()
  // The data decodes to three bytes, which is no PNG. The export must still finish, as writePdf
  // lists the program's own banner behind the page's image.
  page.tell('save-itinerary-pdf', pdfPayload({ rows, headerImage: 'data:image/png;base64,AAAA' }))
  await toastOf(page)
  expect(pageCount(path)).toBe(10)
})

test('the starts of the classes stand in short below the stage where they are asked for', async () => {
  // One page holds 43 rows and the totals.
  const rows = Array.from({ length: 43 }, () => desertDay[1]!)
  // The rows fill one page exactly, so whatever is added below them shows as a second page. That
  // happens for an explicit false, but not where the field is left out.
  const pages: (number | undefined)[] = []
  for (const itineraryOnly of [undefined, false]) {
    const path = (runtime.dialog.chosenFiles[0] = join(folder, 'day.pdf'))
    const page = openPage()
    page.tell('save-itinerary-pdf', pdfPayload({ rows, itineraryOnly }))
    await toastOf(page)
    pages.push(pageCount(path))
  }
  expect(pages).toEqual([1, 2])
})

test('nothing is announced where nothing was stored', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const told = vi.spyOn(runtime.dialog, 'showErrorBox')
  const page = openPage()
  const csv = { ...suggested, dir: folder, csvContent: 'TC1' }
  // No file has been chosen yet, so this export ends silently. The next one fails because its
  // folder does not exist, and the single error box must come from that one.
  page.tell('save-itinerary-csv', csv)
  runtime.dialog.chosenFiles = [join(folder, 'missing', 'day.csv')]
  page.tell('save-itinerary-csv', csv)
  await vi.waitUntil(() => told.mock.calls.length)
  expect(told.mock.calls).toHaveLength(1)
  expect(page.received('show-toast')).toEqual([])
})

test('the workbook shows what the printed sheet does', async () => {
  const path = (runtime.dialog.chosenFiles[0] = join(folder, 'day.xlsx'))
  const page = openPage()
  const itinerary = itineraryDocument(undefined, 'CrossCountry', {
    units: 'statute',
    carDueOffsetMinutes: 45,
    stageName: 'Rallye des Deux Fleuves 2026 – Deuxième étape, boucle du nord',
  })
  // The timing is sent along on purpose: with this content type the export has to drop it.
  page.tell('save-itinerary-xlsx', {
    ...itinerary,
    dir: folder,
    filepath: '',
    contentType: 'itinerary-only',
    calculatedTiming: calculateEventInfoTiming(itinerary.eventInfo, '07:00'),
  })
  await toastOf(page)
  const workbook = new exceljs.Workbook()
  await workbook.xlsx.readFile(path)
  const sheet = workbook.getWorksheet('Stage Itinerary')!
  // The values of an exceljs row count from 1, so the empty first place is cut off and column A
  // stands at index 0.
  const textsOf = (row: number) => (sheet.getRow(row).values as unknown[]).slice(1)
  expect(sheet.getCell('A1').value).toBe(itinerary.stageName)
  // It takes three lines, of 15 points each.
  expect(sheet.getCell('A1').alignment.wrapText).toBe(true)
  expect(sheet.getRow(1).height).toBeGreaterThan(45)
  expect(sheet.getCell('E3').master.address).toBe('A3')
  expect(sheet.getCell('J3').value).toBe('SAFETY CUT-OFF HOUR: 19:00')
  expect(sheet.getCell('A4').value).toBe('LONGEST DISTANCE BETWEEN REFUELING: 213.40 mi')
  expect(textsOf(6).slice(2)).toEqual(['MI', 'MI', 'MI', 'TIME', 'DUE', '(+45)', 'TIME', 'TIME'])
  const [, second, start] = [7, 8, 9].map(textsOf)
  expect(second).toEqual([
    ...['TC1', 'Oued Draa', undefined, '42.17', '42.17', '1:00*', '08:00', '08:30'],
    ...[undefined, undefined, 'Section 1'],
  ])
  // Columns F to J: the five minutes in brackets move both clock times on from the row above,
  // 08:00 to 08:05 and 08:30 to 08:35.
  expect(start!.slice(5, 10)).toEqual(['(0:05)', '08:05', '08:35', '3:05', '6:00'])
  expect(sheet.getCell('K14').value).toBe('Section 2')
})
