/*
 * Draws the shortcut sheet as a one-page PDF from the sections and number pad in `shortcuts`. Each
 * drawing function starts at a given height and moves down: a row answers its own height, a
 * section or the number pad the height at which the next thing starts. `writeShortcutSheet` passes
 * that on from section to section, column by column.
 */
import { PdfWriter, type PdfFonts } from '@/utils/pdf/pdfWriter'
import { numberPad, printColumns, type ShortcutPiece, type ShortcutSection } from './shortcuts'

/**
 * Sizes are in PDF points, 72 to the inch.
 */
const PAGE = { width: 841.89, height: 595.28 }
const MARGIN = { top: 20, left: 20, right: 10 }
const COLUMN = { gap: 18, top: 72 }
const ROW_GAP = 9
const CAP = { height: 19, padding: 6 }
const TEXT = { size: 10.5, color: '#1a1d21' }
const KEY = { size: 9.5, bold: true, color: '#1a1d21' }
const HEADING = { size: 13.5, bold: true }

interface Column {
  left: number
  width: number
}

/**
 * Answers the width drawn, so that a row knows where to go on. Without a given width a cap fits
 * its text but is never narrower than high, which keeps single letters square.
 */
function drawCap(pdf: PdfWriter, key: string, x: number, y: number, width?: number, idle = false): number {
  const own = width ?? Math.max(CAP.height, pdf.textWidth(key, KEY) + 2 * CAP.padding)
  const color = idle ? '#b4bac2' : KEY.color
  pdf.box(x, y, {
    width: own,
    height: CAP.height,
    radius: 3,
    fill: '#f4f5f6',
    stroke: idle ? '#dfe1e5' : '#b4bac2',
    lineWidth: 0.7,
  })
  pdf.text(key, x, y + 4, { ...KEY, color, width: own, align: 'center' })
  return own
}

/** Sets a row's keys and words one after the other and gives the row's height. */
function drawRow(pdf: PdfWriter, pieces: ShortcutPiece[], y: number, { left, width }: Column): number {
  let x = left
  let line = y
  // Starts a new line if the next piece would cross the column's right edge. A piece at the start
  // of a line stays there even if it is too wide, since a new line would give it no more room.
  const place = (wanted: number) => {
    if (x > left && x + wanted > left + width) {
      x = left
      line += CAP.height + 3
    }
  }
  for (const piece of pieces) {
    if ('key' in piece) {
      place(pdf.textWidth(piece.key, KEY) + 2 * CAP.padding)
      x += drawCap(pdf, piece.key, x, line) + 3
      continue
    }
    // A text is split so that it can wrap between words; a sign stays whole.
    const words = 'sign' in piece ? [piece.sign] : piece.text.split(' ')
    if ('text' in piece) x += x > left ? 4 : 0
    for (const word of words) {
      const length = pdf.textWidth(word, TEXT)
      place(length)
      pdf.text(word, x, line + 3.5, TEXT)
      x += length + 3
    }
    if ('text' in piece) x += 3
  }
  // One line gives 19, two give 41: a step of 22 and the last cap's 19.
  return line + CAP.height - y
}

function drawSection(pdf: PdfWriter, section: ShortcutSection, top: number, column: Column): number {
  let y = top + pdf.text(section.title, column.left, top, section.isPlain ? TEXT : HEADING) + ROW_GAP
  for (const pieces of section.rows) y += drawRow(pdf, pieces, y, column) + ROW_GAP
  return y + ROW_GAP
}

function drawNumberPad(pdf: PdfWriter, top: number, { left }: Column): number {
  let y = top + pdf.text(numberPad.title, left, top, HEADING) + ROW_GAP
  y += pdf.text(numberPad.text, left, y, TEXT) + ROW_GAP
  numberPad.keys.forEach((key, index) => {
    // Three keys to a row, 30 apart with caps of 26. Key 4 lands in the middle, 30 to the right
    // and 23 down.
    const x = left + (index % 3) * 30
    drawCap(pdf, key, x, y + Math.floor(index / 3) * (CAP.height + 4), 26, key === numberPad.idle)
  })
  // Room for exactly three rows is counted, whatever the number of keys.
  return y + 3 * (CAP.height + 4) + 2 * ROW_GAP
}

/** The sheet of keyboard and mouse shortcuts on a landscape A4 page. */
export function writeShortcutSheet(fonts: PdfFonts): Promise<Uint8Array<ArrayBuffer>> {
  const title = 'Velmora Keyboard Shortcuts'
  const pdf = new PdfWriter(fonts, { title })
  pdf.addPage(PAGE.width, PAGE.height)
  pdf.text(title, 0, MARGIN.top, { size: 24, bold: true, width: PAGE.width, align: 'center' })

  const room = PAGE.width - MARGIN.left - MARGIN.right
  // Every column gives up one gap, the last one too: three columns are 811.89 / 3 - 18 = 252.63
  // wide.
  const width = room / printColumns.length - COLUMN.gap
  printColumns.forEach((sections, index) => {
    const column = { left: MARGIN.left + index * (width + COLUMN.gap), width }
    let y = COLUMN.top
    // The number pad heads the last column, and its answer moves that column's sections below it.
    if (index === printColumns.length - 1) y = drawNumberPad(pdf, y, column)
    for (const section of sections) y = drawSection(pdf, section, y, column)
  })
  return pdf.finish()
}
