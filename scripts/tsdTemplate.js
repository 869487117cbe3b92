/**
 * Builds resources/tsd_template.xlsx, which the TSD sheet is filled into. Row 6 of the first and of the last
 * sheet is the pattern of all rows: its look is theirs. The sheets between stay as they are here.
 */
import { join } from 'node:path'
import exceljs from 'exceljs'
import { root } from './setup.js'

/**
 * Eight hex digits, alpha first: FF is opaque, then red, green and blue, so INK is red 1F, green
 * 29, blue 37.
 */
const INK = 'FF1F2937'
const HEAD = 'FF1B5FBF'
const RULE = 'FFD1D5DB'
const FIGURE = 'FFEFF4FB'

/**
 * The look is spread last, so it wins over the defaults: a given colour replaces INK, while name
 * and size stay unless named too.
 */
const font = (/** @type {object} */ look) => ({ name: 'Calibri', size: 11, color: { argb: INK }, ...look })
const fill = (/** @type {string} */ argb) => ({ type: 'pattern', pattern: 'solid', fgColor: { argb } })
const edges = (/** @type {string} */ argb) => {
  const line = { style: 'thin', color: { argb } }
  return { top: line, bottom: line, left: line, right: line }
}

const workbook = new exceljs.Workbook()
workbook.creator = 'Velmora'
// The same file for the same script.
workbook.created = workbook.modified = new Date(0)

/** @typedef {{ title: string, width: number, format?: string, bold?: boolean }} Column */

/** A title over the roadbook's name, the headings in row 5, the pattern in row 6. @param {Column[]} columns */
function table(name, title, columns) {
  // The split at 5 keeps the title block and headings in view while rows from 6 on scroll. In
  // print the width is pressed onto one page, a height of 0 lets the pages run on, and row 5
  // repeats on each.
  const sheet = workbook.addWorksheet(name, {
    views: [{ state: 'frozen', ySplit: 5 }],
    pageSetup: {
      paperSize: 9,
      orientation: 'landscape',
      fitToPage: true,
      fitToWidth: 1,
      fitToHeight: 0,
      printTitlesRow: '5:5',
    },
  })
  sheet.getCell('A1').value = title
  sheet.getCell('A1').font = font({ bold: true, size: 16 })
  for (const [address, value] of [
    ['A2', 'Name'],
    ['A3', 'Written'],
  ]) {
    sheet.getCell(address).value = value
    sheet.getCell(address).font = font({ color: { argb: 'FF6B7280' } })
  }
  // B2 and B3 get a look but no value here, so whatever is written there later appears in it.
  sheet.getCell('B2').font = font({ bold: true, size: 12 })
  sheet.getCell('B3').font = font({})
  sheet.getRow(5).height = 32
  columns.forEach(({ title, width, format, bold }, index) => {
    sheet.getColumn(index + 1).width = width
    const heading = sheet.getCell(5, index + 1)
    heading.value = title
    heading.font = font({ bold: true, color: { argb: 'FFFFFFFF' } })
    heading.fill = fill(HEAD)
    heading.alignment = { horizontal: 'center', vertical: 'middle', wrapText: true }
    heading.border = edges(HEAD)
    // This cell gets only a style, no value. A heading's `bold` also decides the tinted fill
    // below, and without a `format` the number format stays the default.
    const pattern = sheet.getCell(6, index + 1)
    pattern.font = font(bold ? { bold } : {})
    pattern.alignment = { horizontal: 'center' }
    pattern.border = edges(RULE)
    if (bold) pattern.fill = fill(FIGURE)
    if (format) pattern.numFmt = format
  })
  return sheet
}

/**
 * Two decimals always show and a third only when it is not zero: 1.5 reads 1.50, 1.234 reads
 * 1.234.
 */
const distance = '0.00#'

table('TSD', 'Time, speed, distance', [
  { title: 'No.', width: 9 },
  { title: 'Latitude', width: 16 },
  { title: 'Longitude', width: 16 },
  { title: 'Partial distance', width: 11, format: distance },
  { title: 'Total distance', width: 11, format: distance, bold: true },
  { title: 'Average speed', width: 11 },
  { title: 'Ideal time of the part', width: 14 },
  { title: 'Ideal time from the start', width: 14, bold: true },
  { title: 'Minutes', width: 11 },
])

const guide = workbook.addWorksheet('Guide')
guide.getColumn(1).width = 84
;[
  'How to read this workbook',
  'The sheet “TSD” has a row for every waypoint of the roadbook. The average speed holds from its row on.',
  'The ideal times follow the distances and the speeds: change one there, and the times below it change too.',
  'The sheet “Speeds” gives the time for a distance at each average speed.',
  'The sheet “Control Waypoints” lists the waypoints that a navigation device checks, with their radii in metres.',
].forEach((text, index) => {
  // The heading goes to row 1 and the rest start at row 3, leaving row 2 blank: index 1 gives row
  // 3, index 4 gives row 6.
  const cell = guide.getCell(index ? index + 2 : 1, 1)
  cell.value = text
  cell.alignment = { wrapText: true }
  cell.font = font(index ? {} : { bold: true, size: 16 })
})

/**
 * Runs from 30 to 30 + 5 × 18 = 120.
 */
const SPEEDS = Array.from({ length: 19 }, (_, index) => 30 + 5 * index)
const DISTANCES = [0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1]
const speeds = table('Speeds', 'Time for a distance at an average speed', [
  { title: 'Average speed', width: 11 },
  ...DISTANCES.map((title) => ({ title, width: 10, format: '[m]:ss.0' })),
])
// The figures here belong to no single roadbook, so the labels that `table` wrote are taken out
// again.
for (const address of ['A2', 'A3']) speeds.getCell(address).value = null
SPEEDS.forEach((speed, index) => {
  // Speeds fill rows 6 to 24. Excel counts time in days, hence the division by 24: 0.5 at 30 is
  // 1/60 of an hour, shown as 1:00.0.
  const row = speeds.getRow(6 + index)
  ;[speed, ...DISTANCES.map((way) => way / speed / 24)].forEach((value, column) => {
    const cell = row.getCell(column + 1)
    // Row 6 is both pattern and first row of figures, so its style is taken over but its value is
    // set like the others.
    cell.style = speeds.getCell(6, column + 1).style
    cell.value = value
  })
})

// Sheets stand in the order they are added, so this call must stay the last one that adds a sheet.
table('Control Waypoints', 'Control waypoints', [
  { title: 'Waypoint', width: 10, bold: true },
  { title: 'Control', width: 10 },
  { title: 'Type', width: 10 },
  { title: 'Average speed', width: 11 },
  { title: 'Opens at (m)', width: 10 },
  { title: 'Clears at (m)', width: 10 },
  { title: 'Total distance', width: 11, format: distance, bold: true },
  { title: 'Partial distance', width: 11, format: distance },
  { title: 'Latitude', width: 16 },
  { title: 'Longitude', width: 16 },
])

await workbook.xlsx.writeFile(join(root, 'resources/tsd_template.xlsx'))
