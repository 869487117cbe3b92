/*
 * Runs generatePdf and renderRowInto against the real page layout and PDF writer and checks where
 * rows land and which texts are written. Row drawing, pictures, typefaces, profile and word
 * painting are mocked, so no browser is needed. The mocked renderRow records page and position in
 * the shared rows array, which is emptied before each test. Texts are read from a spy on
 * PdfWriter's text method.
 */
import { readFileSync } from 'node:fs'
import { beforeEach, expect, test, vi } from 'vitest'
import { createNoopPlatformAPI } from '@/api/noopPlatform'
import type { Format } from '@/model/types'
import { PdfWriter } from '@/utils/pdf/pdfWriter'
import { ROW_HEIGHT } from '@/utils/print/pageLayout'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { getEmptySectionHeader } from '@/model/sections'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { settle } from '../../../test/fixtures/settle'
import { distanceColumns } from '@/components/list/roadRallyTexts'
import { generatePdf } from './generatePdf'
import { renderRowInto } from './renderRowInto'

const font = (name: string) => new Uint8Array(readFileSync(`resources/fonts/${name}`))
const fonts = { regular: font('Arimo-Regular.ttf'), bold: font('Arimo-Bold.ttf') }

/** Where each row was written, and on which page. */
const rows = vi.hoisted(() => [] as { page: number; x: number; y: number }[])

// Drawings need a browser.
vi.mock('./printedRow', () => ({
  drawPrintedRow: () => Promise.resolve([]),
  // pageCount is read while the row is being written, so it tells the page that the row is on.
  renderRow: (pdf: PdfWriter, _: unknown, x: number, y: number) => rows.push({ page: pdf.pageCount, x, y }),
}))
vi.mock('./printedPictures', () => {
  const banner = { svg: '<svg/>', width: 1669, height: 480 }
  return { programBanner: () => banner, headerPicture: () => banner }
})
// The fonts come from disk, and the bold one also serves as the display face. A plain object will
// do here, because generatePdf awaits it.
vi.mock('./typefaces', () => ({ readTypefaces: () => ({ ...fonts, display: fonts.bold }) }))
vi.mock('./printedProfile', () => ({}))
vi.mock('./paintWord', () => ({ paintWord: undefined }))

beforeEach(() => {
  // Emptied in place, because the mock holds this same array.
  rows.length = 0
  globalThis.platformAPI = createNoopPlatformAPI()
})

const options = {
  includeLexicon: false,
  includeElevationProfile: false,
  organizerVariant: 'clean',
  fuelRange: 0,
  itineraryRows: [],
} as const

function routeOf(format: Format, waypoints: number) {
  const route = makeRoute({ points: 400, waypoints, format })
  // Every third shown waypoint gets a section header: with 40 shown, those at 1, 4, 7 and so on up
  // to 37, which makes 13. A header that is already there stays.
  if (format === 'road_rally')
    for (const [index, waypoint] of route.waypoints.filter(({ show }) => show).entries())
      if (index % 3 === 1) waypoint.sectionHeader ??= getEmptySectionHeader(true)
  settle(route)
  return route
}

/**
 * A Map keeps the order of insertion, so the counts come in the order in which the pages were
 * first written on.
 */
function perPage(): number[] {
  const counts = new Map<number, number>()
  for (const { page } of rows) counts.set(page, (counts.get(page) ?? 0) + 1)
  return [...counts.values()]
}

test.each([
  ['A5', 595.28, [5, 5, 2]],
  ['A4', 841.89, [7, 5]],
  ['Letter', 792, [7, 5]],
  ['Legal', 1008, [9, 3]],
])('cross-country rows fill %s pages', async (pageSize, height, expected) => {
  await generatePdf(routeOf('cross_country', 12), { ...options, pageSize })
  expect(perPage()).toEqual(expected)
  // More than 26 points must remain on the page beneath the lowest row.
  expect(Math.max(...rows.map(({ y }) => y)) + ROW_HEIGHT + 26).toBeLessThan(height)
})

test.each([
  ['A5', 595.28 / 0.895],
  ['A4', 841.89],
  ['Letter', 792],
  ['Legal', 1008],
])('road-rally rows under many section headers stay on their %s page', async (pageSize, height) => {
  await generatePdf(routeOf('road_rally', 40), { ...options, pageSize })
  expect(rows).toHaveLength(40)
  expect(Math.max(...rows.map(({ y }) => y)) + ROW_HEIGHT + 26).toBeLessThan(height)
})

test('the next note is as far away as its row overleaf says', async () => {
  const texts = vi.spyOn(PdfWriter.prototype, 'text')
  const route = makeRoute({ points: 400, waypoints: 60, format: 'road_rally' })
  // Without section headers each A5 page takes five rows, so the rows that open a later page have
  // the indexes 5, 10, 15 and so on.
  for (const waypoint of route.waypoints) delete waypoint.sectionHeader
  settle(route)
  await generatePdf(route, { ...options, pageSize: 'A5' })
  const printed = texts.mock.calls.map(([text]) => text)
  // The announced distance is the text written right after the words NEXT NOTE, so this relies on
  // the order of the calls.
  const announced = printed.flatMap((text, index) => (text === 'NEXT NOTE' ? [printed[index + 1]] : []))
  const overleaf = route.waypoints.filter(({ show }) => show).filter((_, index) => index && index % 5 === 0)
  expect(announced).toEqual(overleaf.map((row) => distanceColumns(row, route.settings)[1]!.text))
})

test('a roll holds its copies side by side, on as many sheets as they need', async () => {
  await generatePdf(routeOf('cross_country', 150), { ...options, pageSize: 'Roll', rollWidth: 3 })
  // Three copies share a sheet, their left edges 432 points apart.
  expect(new Set(rows.map(({ x }) => x))).toEqual(new Set([17.5, 449.5, 881.5]))
  expect(Math.max(...rows.map(({ page }) => page))).toBe(2)
  expect(Math.max(...rows.map(({ y }) => y)) + ROW_HEIGHT).toBeLessThan(14400)
})

test('the roadbook is printed as it was when the print began, with the control numbers of the list', async () => {
  const texts = vi.spyOn(PdfWriter.prototype, 'text')
  const route = routeOf('road_rally', 12)
  const opening = route.waypoints[0]!
  opening.sectionHeader = { ...getEmptySectionHeader(true), t_tcStartId: 'From 1', t_tcEndId: 'To 2' }
  // The callback first runs once the first row is written. All that is written later must come
  // from the copy, not from the changed route.
  await generatePdf(route, { ...options, pageSize: 'A4' }, () => {
    route.name = 'Renamed'
    route.settings.units = 'statute'
  })
  const printed = texts.mock.calls.map(([text]) => text)
  expect(printed).toEqual(expect.arrayContaining(['From 1', 'To 2', 'Kilometers']))
  expect(printed).not.toContain('Renamed')
})

test('a row in another document is scaled to its room, with or without its header', async () => {
  const pdf = new PdfWriter(fonts, { title: 'Post' })
  pdf.addPage(612, 792)
  const stage = stageFacts(routeOf('cross_country', 3), [])
  const [waypoint] = stage.route.waypoints
  const place = { x: 36, y: 100, maxWidth: 539.28 }
  expect(await renderRowInto(pdf, stage, waypoint!, place)).toBeCloseTo(114.5, 1)
  // Both heights have the same scale, so the 20.44 points between them are the header's.
  expect(await renderRowInto(pdf, stage, waypoint!, { ...place, header: false })).toBeCloseTo(94.06, 1)
})
