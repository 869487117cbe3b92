import type { PdfText, PdfWriter } from '@/utils/pdf/pdfWriter'
import { SHEET_SIZES } from '@/utils/print/pageLayout'
import { dataUrlImage } from '@/utils/pictures/dataUrlImage'

export const MARGIN = 28
const FOOTER_H = 16

export const INK = '#111111'
export const LABEL = '#6b7280'
export const RULE = '#9ca3af'

export const NONE = '–'

/** The paper that a plan prints on, in points. */
export interface Sheet {
  pdf: PdfWriter
  width: number
  height: number
  /** Between the margins. */
  content: number
  /** Where the room for the footer begins. */
  bottom: number
}

export type PlanPageSize = 'A4' | 'Letter'

export function sheetOf(pdf: PdfWriter, pageSize: PlanPageSize): Sheet {
  const [width, height] = SHEET_SIZES[pageSize]
  return { pdf, width, height, content: width - 2 * MARGIN, bottom: height - MARGIN - FOOTER_H }
}

export const newPage = ({ pdf, width, height }: Sheet) => pdf.addPage(width, height)

type Style = Omit<PdfText, 'width' | 'height'>

/** One line, a little smaller where it is too long, and cut off with dots where that is not enough. */
export function line(
  { pdf }: Sheet,
  text: string,
  x: number,
  y: number,
  width: number,
  { smallest = 0.8, ...style }: Style & { smallest?: number },
): void {
  pdf.fittedText(text, x, y, { color: INK, ...style, width }, smallest)
}

/** A horizontal line. */
export function rule({ pdf }: Sheet, x: number, y: number, width: number, lineWidth = 0.5, stroke = RULE) {
  pdf.path(`M${x} ${y}H${x + width}`, { lineWidth, stroke })
}

/** Draws a picture into a square; false where that cannot be done. */
export function drawPicture(
  { pdf }: Sheet,
  address: string | null | undefined,
  x: number,
  y: number,
  side: number,
): boolean {
  try {
    const picture = dataUrlImage(address)
    if (!picture) return false
    pdf.picture(picture.bytes, x, y, { width: side, height: side })
    return true
  } catch {
    return false
  }
}

export interface Cell {
  label: string
  value: string
  /** Without one, the cell takes what the others leave. */
  width?: number
  big?: boolean
  align?: 'center'
}

/** A framed row of labelled values. */
export function cellRow(sheet: Sheet, y: number, height: number, cells: readonly Cell[]): number {
  const { pdf, content } = sheet
  const fixed = cells.reduce((sum, { width = 0 }) => sum + width, 0)
  const share = (content - fixed) / cells.filter(({ width }) => !width).length
  pdf.box(MARGIN, y, { width: content, height, lineWidth: 1.2, stroke: INK })
  let x = MARGIN
  for (const { label, value, width = share, big, align } of cells) {
    if (x > MARGIN) pdf.path(`M${x} ${y}V${y + height}`, { lineWidth: 1.2, stroke: INK })
    const style = { bold: true, align, width: width - 6 }
    pdf.fittedText(label, x + 3, y + 3, { ...style, size: 5.5, color: LABEL })
    const isLong = big && pdf.textWidth(value, { ...style, size: 7.5 }) > style.width
    if (isLong) pdf.text(value, x + 3, y + 10, { ...style, size: 6.5, color: INK, height: 16 })
    else pdf.fittedText(value, x + 3, y + (big ? 11 : 11.5), { ...style, size: big ? 11 : 9, color: INK })
    x += width
  }
  return y + height
}
