/*
 * Fills the real workbook template from small made-up routes and checks the cells that come out.
 * Each case builds a route with `leg`, sends it through `prepareTsdData` and `fillTsdWorkbook`,
 * and loads the resulting bytes again, so it sees what a file would hold and not the objects in
 * memory. In the sheets examined, entries begin at row 6, below five rows of headings.
 */
import { readFileSync } from 'node:fs'
import exceljs, { type Cell } from 'exceljs'
import { expect, test } from 'vitest'
import type { Route, Waypoint } from '@/model/types'
import { icons } from '../../../test/fixtures/icons'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { prepareTsdData } from './prepareTsdData'
import { fillTsdWorkbook } from './workbook'

/**
 * The path is relative, so the tests have to run from the folder that holds `resources`.
 */
const template = readFileSync('resources/tsd_template.xlsx')

async function written(route: Route) {
  const workbook = new exceljs.Workbook()
  const bytes = await fillTsdWorkbook(template, prepareTsdData(route), new Date())
  await workbook.xlsx.load(bytes as never)
  // Sheets are taken by position, the first and the fourth; reordering the template's sheets
  // breaks this.
  const [tsd, , , controls] = workbook.worksheets
  return { tsd: tsd!, controls: controls! }
}

/** Entries at these distances, with the speed that is in force from each on. */
const leg = (...entries: [distance: number, speed: number, fields?: Partial<Waypoint>][]) =>
  routeNorth(
    'road_rally',
    entries.map(([t_distance, t_speed, fields], index) => {
      // Floating point makes 1.15 - 1 slightly less than 0.15, which is what puts the rounding of
      // times to the test.
      const t_partialDistance = t_distance - (entries[index - 1]?.[0] ?? 0)
      return [t_distance, { t_distance, t_partialDistance, t_speed, t_ordinal: index + 1, ...fields }]
    }),
  )

/** As a viewer shows it that does not calculate. The library reads times as dates. */
const secondsIn = (cell: Cell) => (Number(cell.result) - Date.UTC(1899, 11, 30)) / 1000

test('ideal times begin with the first speed and lose no second to rounding', async () => {
  const { tsd } = await written(leg([0, 0], [1, 20], [1.15, 20], [1.5, 0], [2, 60], [3.5, 60]))
  const rows = [7, 8, 9, 10, 11].map((row) => tsd.getRow(row))
  // Row 8 covers 0.15 at speed 20, thus 27 seconds, where cutting off the fraction could give 26.
  // Row 11 covers 1.5 at 60, thus 90. The entry with speed 0 and the one after it add nothing, so
  // the total in H11 is 117.
  expect(rows.map((row) => secondsIn(row.getCell('G')))).toEqual([0, 27, 0, 0, 90])
  expect(secondsIn(rows[4]!.getCell('H'))).toBeCloseTo(117)
  expect(rows.map((row) => row.getCell('I').formula)).toEqual([
    undefined,
    'D8/F7*60',
    undefined,
    undefined,
    'D11/F10*60',
  ])
  expect(tsd.getCell('G6').value).toBeNull()
  expect(tsd.getCell('H11').numFmt).toBe('[h]:mm:ss')
  expect(tsd.getColumn('I').hidden).toBe(true)
})

test('a sheet of thousandths has hundredths of seconds', async () => {
  const route = leg([0, 60], [1.2341, 60])
  route.settings.hundredthsStyle = 'thousandths'
  const { tsd } = await written(route)
  expect(tsd.getCell('E7').value).toBe(1.234)
  // The time follows from the rounded distance: 1.234 at 60 takes 74.04 seconds, while 1.2341
  // would take 74.046 and miss the tolerance of 0.005.
  expect(secondsIn(tsd.getCell('G7'))).toBeCloseTo(74.04, 2)
  expect(tsd.getCell('G7').numFmt).toBe('[h]:mm:ss.00')
  expect(['D6', 'E6', 'D7', 'E7'].map((cell) => tsd.getCell(cell).numFmt)).toEqual(Array(4).fill('0.000'))
})

test('the control waypoints have a sheet of their own, in the look of the template', async () => {
  const control = { waypointIcon: { ...icons.waypointMasked, eId: '1' }, t_controlOrdinal: 1 }
  const route = leg([0, 0], [1.5, 50, control], [2, 50, { ...control, t_controlOrdinal: 2 }])
  route.name = 'A & <B>'
  const { controls } = await written(route)
  expect(controls.getCell('B2').value).toBe('A & <B>')
  // The library counts columns from 1 and leaves index 0 of `values` empty, hence the slice from
  // 1.
  expect((controls.getRow(6).values as unknown[]).slice(1, 9)).toEqual([2, 1, 'WPM', 50, 800, 90, 1.5, 1.5])
  expect(controls.getCell('G7').style).toEqual(controls.getCell('G6').style)
  // Five heading rows and two controls; the first entry is no control and gets no row.
  expect(controls.rowCount).toBe(7)
})

test('a roadbook without entries leaves the headings', async () => {
  const { tsd, controls } = await written(leg())
  expect([tsd.rowCount, controls.rowCount]).toEqual([5, 5])
})
