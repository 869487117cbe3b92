/*
 * Covers how rows are grouped into section bands, and which columns each discipline shows. Bands
 * are built from bare section numbers, since grouping reads nothing else of a row.
 */
import { expect, test } from 'vitest'
import { dueColumns, showsSpeedColumns, showsStageTimeColumns, standardDueTime } from './columns'
import { bandForRow, sectionBands } from './sectionBands'

const numbered = (...numbers: (number | undefined)[]) => numbers.map((sectionNumber) => ({ sectionNumber }))

test('rows of a section that follow each other share a band', () => {
  const bands = sectionBands(numbered(1, undefined, 2, 2, undefined, 1), { singleSectionLabel: 'Day 1' })
  // Unnumbered rows join the band before them. Section 1 comes back as a new band, and with three
  // bands the single-section label goes unused.
  expect(bands.map(({ label, startIndex, endIndex }) => [label, startIndex, endIndex])).toEqual([
    ['Section 1', 0, 1],
    ['Section 2', 2, 4],
    ['Section 1', 5, 5],
  ])
  expect(bandForRow(bands, 4)?.rowCount).toBe(3)
  expect(bandForRow(bands, 6)).toBeUndefined()
  expect(sectionBands(numbered(undefined), { singleSectionLabel: 'Day 1' })[0]?.label).toBe('Day 1')
  // An empty label counts as none, so the numbered one stays.
  expect(sectionBands(numbered(2), { singleSectionLabel: '' })[0]?.label).toBe('Section 2')
})

test('each discipline shows its own columns', () => {
  const row = { firstBikeDue: '08:00', firstCarDue: '08:30' }
  const shown = (['CrossCountry', 'StageRally'] as const).map((type) => ({
    due: dueColumns(type).map((column) => `${column.label} ${standardDueTime(row, column)}`),
    speeds: showsSpeedColumns(type),
    times: showsStageTimeColumns(type),
  }))
  // A stage rally's only column is labelled for cars but prints the time held in `firstBikeDue`.
  expect(shown).toEqual([
    { due: ['First bike 08:00', 'First car 08:30'], speeds: true, times: true },
    { due: ['First car 08:00'], speeds: false, times: false },
  ])
})
