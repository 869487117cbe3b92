import exceljs, { type CellValue, type Worksheet } from 'exceljs'
import type { TsdSheetData, TsdSheetRow } from './prepareTsdData'

/** The row whose look all others take; those above it are headings. */
const TEMPLATE_ROW_NUM = 6

/** Column I, which the times are worked out from. */
const MINUTES_COLUMN = 9

const SECONDS_PER_DAY = 86400

const numberOr = (text: string | undefined): number | null => (text === undefined ? null : Number(text))

/** A formula carries its result for viewers that do not calculate. */
const formula = (text: string, result: number): CellValue => ({ formula: text, result })

/** Whole seconds, or hundredths too. Quotients such as 26.999999999999996 would lose a second. */
function timeOfDay(precision: TsdSheetData['precision'], minutes: string, value: number): CellValue {
  const seconds = value * 60
  if (precision === 3) return formula(`${minutes}*60/${SECONDS_PER_DAY}`, seconds / SECONDS_PER_DAY)
  const whole = Math.trunc(Number(seconds.toFixed(6)))
  return formula(`TRUNC(ROUND(${minutes}*60,6))/${SECONDS_PER_DAY}`, whole / SECONDS_PER_DAY)
}

/** A row for every waypoint, with the ideal times as formulas. */
function tsdRows({ waypoints, precision }: TsdSheetData): CellValue[][] {
  let sum = 0
  return waypoints.map((waypoint, index) => {
    const { lat, lon, speed } = waypoint
    const row = TEMPLATE_ROW_NUM + index
    const segment = numberOr(waypoint.segDistance)
    const cells = [index + 1, lat, lon, segment, numberOr(waypoint.totalDistance), speed]
    const before = waypoints[index - 1]?.speed ?? 0
    if (!index) return cells
    // Until a speed is in force there is no time to keep.
    const isTimed = speed > 0 && before > 0
    const minutes = isTimed ? ((segment ?? 0) / before) * 60 : 0
    sum += minutes
    return [
      ...cells,
      timeOfDay(precision, `I${row}`, minutes),
      timeOfDay(precision, `SUM(I${TEMPLATE_ROW_NUM}:I${row})`, sum),
      isTimed ? formula(`D${row}/F${row - 1}*60`, minutes) : 0,
    ]
  })
}

const controlRow = (waypoint: TsdSheetRow): CellValue[] => [
  waypoint.ordinal,
  waypoint.controlOrdinal,
  waypoint.wptType.toUpperCase(),
  waypoint.speed,
  waypoint.openRadius === '' ? null : waypoint.openRadius,
  waypoint.validateRadius === '' ? null : waypoint.validateRadius,
  numberOr(waypoint.totalDistance),
  numberOr(waypoint.segDistance),
  waypoint.lat,
  waypoint.lon,
]

/** Writes rows in the look of the template's. `formats` names other number formats by column. */
function fillRows(sheet: Worksheet, rows: CellValue[][], formats: Record<number, string> = {}): void {
  const template = sheet.getRow(TEMPLATE_ROW_NUM)
  const styles = Array.from({ length: sheet.columnCount }, (_, index) => template.getCell(index + 1).style)
  rows.forEach((values, index) => {
    const row = sheet.getRow(TEMPLATE_ROW_NUM + index)
    row.height = template.height
    styles.forEach((style, column) => {
      const cell = row.getCell(column + 1)
      const numFmt = formats[column + 1]
      cell.style = numFmt ? { ...style, numFmt } : style
      cell.value = values[column] ?? null
    })
  })
}

function sheetAt(workbook: exceljs.Workbook, index: number): Worksheet {
  const sheet = workbook.worksheets[index]
  if (!sheet) throw new Error('The template of the TSD sheet lacks a worksheet.')
  return sheet
}

/** The bytes of the workbook: the template with the roadbook's waypoints in its first and its fourth sheet. */
export async function fillTsdWorkbook(
  template: Uint8Array,
  data: TsdSheetData,
  writtenAt: Date,
): Promise<Uint8Array> {
  const workbook = new exceljs.Workbook()
  await workbook.xlsx.load(template as Uint8Array<ArrayBuffer> as never)
  const [tsd, controls] = [sheetAt(workbook, 0), sheetAt(workbook, 3)]
  for (const sheet of [tsd, controls]) {
    sheet.getCell('B2').value = data.name
    sheet.getCell('B3').value = writtenAt.toString()
    for (const address of ['B2', 'B3']) {
      const cell = sheet.getCell(address)
      cell.alignment = { ...cell.alignment, wrapText: false }
    }
    const surplus = sheet.rowCount - TEMPLATE_ROW_NUM
    if (surplus > 0) sheet.spliceRows(TEMPLATE_ROW_NUM + 1, surplus)
    if (!data.waypoints.length) sheet.spliceRows(TEMPLATE_ROW_NUM, 1)
  }
  if (data.waypoints.length) {
    const [distance, time] = data.precision === 3 ? ['0.000', '[h]:mm:ss.00'] : ['0.00', '[h]:mm:ss']
    fillRows(tsd, tsdRows(data), { 4: distance, 5: distance, 7: time, 8: time })
    const controlRows = data.waypoints.filter(({ controlOrdinal = 0 }) => controlOrdinal > 0).map(controlRow)
    fillRows(controls, controlRows, { 7: distance, 8: distance })
  }
  tsd.getColumn(MINUTES_COLUMN).hidden = true
  return new Uint8Array(await workbook.xlsx.writeBuffer())
}
