/*
 * Builds the itinerary as an Excel workbook with a single sheet. The column widths are set first,
 * then a Writer moves down the sheet while the start sequence, the stage, the headings, the rows
 * and the totals are written in turn. The Writer holds the current row, which all these functions
 * share, so calling them in another order would rearrange the sheet. The section labels stand in
 * an extra column to the right and are merged afterwards, once it's known where the rows begin.
 */
import exceljs, { type Alignment, type Border, type Cell, type Font, type Worksheet } from 'exceljs'
import type { EventInfoTiming, ItineraryRow } from '@/types/itinerary'
import type { ItineraryDocument } from '@/types/itineraryDocuments'
import { sectionBands } from '@/utils/itinerary/sectionBands'
import { eventTypeOf, isTargetBracketed, markedTarget, printedColumns, type PrintedColumn } from './columns'
import { gapText } from './gapText'
import { dayTotalsLabel, latenessText, refuelLine, totalDistances, totalShares } from './totals'

/** The library wants the opacity first. */
const COLORS = {
  stage: 'FF4A4A4A',
  black: 'FF000000',
  white: 'FFFFFFFF',
  plain: 'FFF0F0F0',
  service: 'FF1E90FF',
  refuel: 'FFFDEF48',
  section: 'FFB0B0B0',
  shares: 'FFF8F8F8',
  typed: 'FF0066CC',
  cutOff: 'FFCC0000',
}

type Line = Border['style'] | undefined
interface Edges {
  top?: Line
  right?: Line
  bottom?: Line
  left?: Line
}

interface Look {
  font?: Partial<Font>
  fill?: string
  edges?: Edges
  align?: Alignment['horizontal']
  rotation?: number
  /** What becomes of a text that is wider than its cell; it shrinks unless told otherwise. */
  ifLong?: 'shrink' | 'wrap' | 'overflow'
}

const around = (style: Line): Edges => ({ top: style, right: style, bottom: style, left: style })
const THIN = around('thin')
const MEDIUM = around('medium')
const THICK = around('thick')

/**
 * Replaces font, alignment and border of the cell completely, so nothing of an earlier look
 * remains in them; the fill is touched only if one is given.
 */
function style(cell: Cell, look: Look): void {
  const { font, fill, edges = {}, align = 'center', rotation, ifLong = 'shrink' } = look
  cell.font = { name: 'Calibri', family: 2, size: 10, ...font }
  cell.alignment = {
    horizontal: align,
    vertical: 'middle',
    wrapText: ifLong === 'wrap',
    shrinkToFit: ifLong === 'shrink',
    textRotation: rotation,
  }
  if (fill) cell.fill = { type: 'pattern', pattern: 'solid', fgColor: { argb: fill } }
  // Edges without a line are dropped here. That is what makes { ...THIN, left: undefined } a thin
  // frame that is open on the left.
  cell.border = Object.fromEntries(
    Object.entries(edges).flatMap(([edge, line]) =>
      line ? [[edge, { style: line as Border['style'], color: { argb: COLORS.black } }]] : [],
    ),
  )
}

/** Fills the sheet from the top, one row after the other. */
class Writer {
  /**
   * Rows count from 1 in the library, so 0 means that none has been started: next has to come
   * before the first put.
   */
  private row = 0

  constructor(private readonly sheet: Worksheet) {}

  get last(): number {
    return this.row
  }

  /**
   * Without a height the row keeps the default one; a call that no put follows leaves a blank row.
   */
  next(height?: number): this {
    this.row++
    if (height) this.sheet.getRow(this.row).height = height
    return this
  }

  /** A text in these columns of the row, which become one cell. */
  put(text: string | number, from: number, to: number, look: Look): this {
    // The library throws when a range overlaps one that is merged already, so the ranges put into
    // one row must not overlap.
    if (to > from) this.sheet.mergeCells(this.row, from, this.row, to)
    const cell = this.sheet.getCell(this.row, from)
    // An empty text would cut off a long one beside it.
    cell.value = text === '' ? null : text
    // Excel takes the borders of a merged range from its single cells, so each column gets the
    // look, not just the one that holds the text.
    for (let column = from; column <= to; column++) style(this.sheet.getCell(this.row, column), look)
    return this
  }
}

function writeStartSequence(
  writer: Writer,
  { eventInfo, stageStartTime }: ItineraryDocument,
  timing: EventInfoTiming,
): void {
  const heading = { bold: true, color: { argb: COLORS.white } }
  writer.next(22).put('START SEQUENCE', 1, 6, {
    font: { ...heading, size: 14 },
    fill: COLORS.stage,
    edges: THICK,
  })
  if (eventInfo.eventName) writer.next(18).put(eventInfo.eventName, 1, 6, { font: { bold: true, size: 11 } })
  if (stageStartTime) writer.next(16).put(`Stage Start Time: ${stageStartTime}`, 1, 6, {})
  // The first call leaves a blank row, the second starts the headings.
  writer.next().next(16)
  const headings = ['Class', 'Participants', 'Gap (min)', 'Start Time', 'End Time', 'Duration']
  headings.forEach((text, index) =>
    writer.put(text, index + 1, index + 1, { font: heading, fill: COLORS.black, edges: THICK }),
  )
  for (const timed of timing.classes) {
    // The timing has no gap between the starters of a class, so it is looked up in the event by
    // id; a class that isn't found there shows 1.
    const entrants = eventInfo.classes.find(({ id }) => id === timed.classId)
    const { className, participantCount, startTime, endTime, durationMinutes } = timed
    const gap = entrants ? gapText(entrants) : '1'
    const texts = [className, participantCount, gap, startTime, endTime, `${durationMinutes} min`]
    writer.next(16)
    texts.forEach((text, index) =>
      writer.put(text, index + 1, index + 1, { edges: THICK, align: index ? 'center' : 'left' }),
    )
  }
  const gap = eventInfo.gapBetweenClassesMinutes
  if (gap > 0)
    writer
      .next()
      .next(16)
      .put(`Gap Between Classes: ${gap} min`, 1, 6, { font: { italic: true }, align: 'left' })
  const summary = [
    `Total Duration: ${timing.totalSequenceMinutes} min`,
    `First Start: ${timing.firstStartTime}`,
    `Last Start: ${timing.lastStartTime}`,
  ]
  // The two calls at the end leave two blank rows before the stage.
  writer
    .next()
    .next(18)
    .put(summary.join(' | '), 1, 6, { font: { bold: true }, fill: COLORS.plain, edges: THICK })
    .next()
    .next()
}

/** As high as a name in the first two columns needs. The library can't measure, so it leaves some room. */
function nameHeight(sheet: Worksheet, name: string): number {
  // Reads the widths of the columns, which must therefore be set before. Widths of 8 and 22 give
  // room for 21 letters a line: a name of 30 letters takes two lines and a height of 32, a short
  // one gets the minimum of 20.
  const room = 0.7 * (sheet.getColumn(1).width! + sheet.getColumn(2).width!)
  // East Asian characters are about twice as wide as Latin letters and count double.
  const letters = name.length + (name.match(/[\u2e80-\uffef]/g)?.length ?? 0)
  return Math.max(20, 16 * Math.ceil(letters / room))
}

function writeStage(writer: Writer, sheet: Worksheet, itinerary: ItineraryDocument, end: number): void {
  const stage: Look = {
    font: { bold: true, size: 12, color: { argb: COLORS.white } },
    fill: COLORS.stage,
    edges: { top: 'thin', bottom: 'thin' },
  }
  const { stageName, stageDate, sunrise, sunset, safetyCutOffHour, longestRefuelDistance } = itinerary
  writer
    .next(nameHeight(sheet, stageName))
    .put(stageName, 1, 2, { ...stage, align: 'left', ifLong: 'wrap' })
    .put(stageDate, 3, end, { ...stage, align: 'right' })
  const line: Look = { font: { bold: true }, fill: COLORS.plain }
  writer
    .next(14)
    .put(`SUNRISE ${sunrise}`, 1, 2, { ...line, edges: { bottom: 'thin' }, align: 'left' })
    .put(`SUNSET ${sunset}`, 3, end, { ...line, edges: { bottom: 'thin' }, align: 'right' })
  // An empty cut-off hour passes through as an empty text: the cells keep their fill and show
  // nothing.
  writer
    .next(14)
    .put(latenessText(itinerary), 1, 5, { ...line, edges: { left: 'thin' }, align: 'left' })
    .put(safetyCutOffHour && `SAFETY CUT-OFF HOUR: ${safetyCutOffHour}`, 6, end, {
      ...line,
      font: { bold: true, color: { argb: COLORS.cutOff } },
      edges: { right: 'thin' },
      align: 'right',
    })
  if (longestRefuelDistance && longestRefuelDistance > 0)
    writer.next(14).put(refuelLine(itinerary, longestRefuelDistance), 1, end, {
      font: { bold: true },
      fill: COLORS.refuel,
      edges: { ...THIN, top: undefined },
    })
}

function writeHeadings(
  writer: Writer,
  sheet: Worksheet,
  columns: readonly PrintedColumn[],
  carOffset: number,
) {
  const look: Look = { font: { size: 9, color: { argb: COLORS.white } }, fill: COLORS.black, edges: THIN }
  writer.next(14)
  columns.forEach(({ name, heading }, index) =>
    writer.put(name === 'target' ? 'ALLOTED' : heading[0], index + 1, index + 1, look),
  )
  writer.next(12)
  columns.forEach(({ name, heading }, index) => {
    // The offset replaces the lower heading only if at least seven columns stand before this one;
    // otherwise the column keeps its own second line.
    const isOffset = name === 'first-car' && index > 6
    const note = { ...look, font: { size: 8, color: { argb: COLORS.refuel } } }
    writer.put(isOffset ? `(+${carOffset})` : heading[1], index + 1, index + 1, isOffset ? note : look)
  })
  const [upper, lower] = [writer.last - 1, writer.last]
  // Control and location take the height of both heading rows. Merging keeps the upper cell, so
  // the lower texts of these two disappear, and the upper cells can be adjusted only afterwards.
  for (const column of [1, 2]) sheet.mergeCells(upper, column, lower, column)
  const control = sheet.getCell(upper, 1)
  control.value = 'TC\nSS'
  // The line break in the text shows only in a cell that wraps. A new object is assigned so that
  // the other settings stay as they were.
  control.alignment = { ...control.alignment, wrapText: true, shrinkToFit: false }
  const location = sheet.getCell(upper, 2)
  location.alignment = { ...location.alignment, horizontal: 'left' }
}

/** A place to refuel and its note on the next one are outlined together. */
const refuelEdges = (isNote: boolean, column: number, end: number): Edges => ({
  top: isNote ? 'thin' : 'medium',
  bottom: isNote ? 'medium' : 'thin',
  left: column === 1 ? 'medium' : 'thin',
  right: column === end ? 'medium' : 'thin',
})

/** Points. */
const ROW = 16

function writeRow(writer: Writer, columns: readonly PrintedColumn[], row: ItineraryRow): void {
  const end = columns.length
  const { rowType } = row
  writer.next(ROW)
  // A service location has no cells of its own: beside an empty first cell, its text spans the
  // remaining columns.
  if (rowType === 'service-location') {
    const look: Look = { fill: COLORS.service, edges: MEDIUM, align: 'left' }
    writer.put('', 1, 1, look).put(row.location, 2, end, { ...look, font: { bold: true } })
    return
  }
  const isRefuel = rowType === 'refuel' || rowType === 'refuel-info'
  const isStageEnd = rowType === 'dss' || rowType === 'ass'
  // Starts each cell with a plain look and then changes it by column and row type. The first
  // branch that matches wins, so the target of an arrival has to be tested before the target in
  // general.
  columns.forEach((column, index) => {
    const { name } = column
    const at = index + 1
    const text = name === 'target' ? markedTarget(column.text(row), row) : column.text(row)
    const look: Look = {
      font: {},
      fill: isRefuel ? COLORS.refuel : undefined,
      edges: isRefuel ? refuelEdges(rowType === 'refuel-info', at, end) : THIN,
      align: index < 2 ? 'left' : 'center',
    }
    if (index < 2)
      look.font = { bold: isStageEnd, italic: index === 1 && (isStageEnd || rowType === 'refuel-info') }
    else if (name === 'ssDistance') look.font = { bold: rowType === 'ass' }
    else if (name === 'estimated' || name === 'max') look.font = { bold: true }
    else if (name === 'target' && rowType === 'ass') {
      // The note begins in the empty cell before it, and no line runs through it.
      const edges = { ...THIN, left: undefined }
      // Excel lets a text run over into a neighbour only if that one is empty. This works together
      // with put, which writes empty texts as null, and with the missing line between the total
      // distance and the target.
      Object.assign(look, { font: { italic: true, size: 9 }, edges, align: 'right', ifLong: 'overflow' })
    } else if (name === 'totalDistance' && rowType === 'ass') look.edges = { ...THIN, right: undefined }
    else if (name === 'target') {
      look.font = { bold: rowType === 'dss' }
      // A target that was entered by hand stands out in its own colour.
      if (row.allotedTimeIsManualOverride) look.font.color = { argb: COLORS.typed }
      if (text && !isRefuel && !isTargetBracketed(row)) look.edges = MEDIUM
    }
    writer.put(text, at, at, look)
  })
}

function writeTotals(writer: Writer, { totals, stageDate }: ItineraryDocument, end: number): void {
  const lines = [
    { label: dayTotalsLabel(stageDate), texts: totalDistances(totals), fill: COLORS.plain, bold: true },
    { label: '', texts: totalShares(totals), fill: COLORS.shares, bold: false },
  ]
  for (const { label, texts, fill, bold } of lines) {
    const look: Look = { font: { bold }, fill, edges: { top: bold ? 'medium' : undefined, bottom: 'thin' } }
    writer.next(16).put(label, 1, 2, { ...look, align: 'left' })
    for (let column = 3; column <= end; column++) {
      const right = column === end ? 'thin' : undefined
      // Column 3 takes the first text and column 5 the third; from column 6 on there is none, and
      // the cells get only fill and lines.
      writer.put(texts[column - 3] ?? '', column, column, {
        ...look,
        edges: { ...look.edges, left: 'thin', right },
      })
    }
  }
}

/** The itinerary as a workbook that looks like its printed sheet; with a timing the start sequence heads it. */
export async function itineraryWorkbook(
  itinerary: ItineraryDocument,
  timing: EventInfoTiming | undefined,
  writtenAt: Date,
): Promise<Uint8Array> {
  const workbook = new exceljs.Workbook()
  workbook.creator = 'Velmora'
  workbook.created = writtenAt
  // The print is one page wide; a height of 0 lets it take as many pages as the rows need.
  const sheet = workbook.addWorksheet('Stage Itinerary', {
    views: [{ showGridLines: false }],
    pageSetup: { fitToPage: true, fitToWidth: 1, fitToHeight: 0 },
  })
  const { rows, units, carDueOffsetMinutes, sectionLabel } = itinerary
  const columns = printedColumns(eventTypeOf(rows), units)
  const end = columns.length
  // Somewhat longer texts shrink.
  const widthFor = (texts: readonly string[], least: number, most: number) =>
    Math.min(most, Math.max(least, ...texts.map((text) => Math.ceil(0.8 * text.length))))
  const classNames = timing?.classes.map(({ className }) => className) ?? []
  // The class names of the start sequence stand in the same column as the control ids, so both
  // decide its width. At 0.8 per letter a text of 20 letters asks for 16, and one of 40 would ask
  // for 32 but gets 24.
  const widths: Partial<Record<PrintedColumn['name'], number>> = {
    control: widthFor([...classNames, ...rows.map(({ controlId }) => controlId)], 8, 24),
    location: widthFor(
      rows.map(({ location }) => location),
      22,
      48,
    ),
  }
  // This has to precede the stage, whose row height is computed from these widths.
  columns.forEach(({ name }, index) => (sheet.getColumn(index + 1).width = widths[name] ?? 10))
  sheet.getColumn(end + 1).width = 8

  const writer = new Writer(sheet)
  if (timing?.classes.length) writeStartSequence(writer, itinerary, timing)
  writeStage(writer, sheet, itinerary, end)
  writeHeadings(writer, sheet, columns, carDueOffsetMinutes)
  // The row on the sheet that belongs to index 0 of the itinerary; the bands are placed relative
  // to it.
  const first = writer.last + 1
  for (const row of rows) writeRow(writer, columns, row)
  const bands = sectionBands(rows, { singleSectionLabel: sectionLabel })
  for (const { startIndex, endIndex, rowCount, label } of bands) {
    // The labels stand one column beyond the last one that the rows use, so these merges can't
    // collide with those of the rows.
    sheet.mergeCells(first + startIndex, end + 1, first + endIndex, end + 1)
    const cell = sheet.getCell(first + startIndex, end + 1)
    cell.value = label
    // Beside one or two rows a label would be cut off if it stood upright.
    const rotation = rowCount * ROW > 4.5 * label.length ? 90 : undefined
    style(cell, { font: { bold: true }, fill: COLORS.section, edges: THIN, rotation })
  }
  writeTotals(writer, itinerary, end)
  return new Uint8Array(await workbook.xlsx.writeBuffer())
}
