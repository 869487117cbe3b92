import type { PdfText, PdfWriter } from '../pdf/pdfWriter'

/** Where an author's words stand, and their size where they are few enough. */
interface Room extends Pick<PdfText, 'align'> {
  width: number
  height: number
  size: number
}

/** A name in the middle of its band; a long one takes several smaller lines. */
export function renderTitle(pdf: PdfWriter, name: string, x: number, y: number, room: Room): void {
  const line = name.replace(/\s+/g, ' ').trim()
  const style = { align: 'center', ...room, bold: true } as const
  const fitted = { ...style, size: pdf.fittingSize(line, style) }
  pdf.text(line, x, y + (room.height - pdf.textHeight(line, fitted)) / 2, fitted)
}

/** A text of several lines, from the top of its room. */
export function renderCentred(pdf: PdfWriter, text: string, x: number, y: number, room: Room): void {
  const style = { ...room, align: 'center' } as const
  pdf.text(text.trim(), x, y, { ...style, size: pdf.fittingSize(text.trim(), style) })
}
