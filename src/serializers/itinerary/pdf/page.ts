import type { PaperSize } from '@/types/itineraryDocuments'
import type { PdfText, PdfWriter } from '@/utils/pdf/pdfWriter'

/** Points. */
export const PAPER: Record<PaperSize, readonly [width: number, height: number]> = {
  A4: [595.28, 841.89],
  A5: [419.53, 595.28],
  LEGAL: [612, 1008],
  LETTER: [612, 792],
}

export const MARGIN = 14
/** The bars of the sections, right of everything else. */
export const SECTION_WIDTH = 24
export const ROW = 14

export const COLORS = {
  ink: '#000000',
  paper: '#ffffff',
  stage: '#4a4a4a',
  plain: '#f0f0f0',
  service: '#1e90ff',
  remoteService: '#add8e6',
  refuel: '#fdef48',
  section: '#b0b0b0',
  shares: '#f8f8f8',
}

/** What the parts of the document are drawn on. Each takes its top and gives its bottom. */
export interface Sheet {
  pdf: PdfWriter
  /** Between the left margin and the sections. */
  width: number
}

interface Edges {
  top?: number
  right?: number
  bottom?: number
  left?: number
}

/** Draws rules of these widths along the edges of a line of the document. */
export function drawEdges({ pdf, width }: Sheet, y: number, height: number, edges: Edges): void {
  const right = MARGIN + width
  const bottom = y + height
  const rules: [number | undefined, string][] = [
    [edges.top, `M${MARGIN} ${y}H${right}`],
    [edges.right, `M${right} ${y}V${bottom}`],
    [edges.bottom, `M${MARGIN} ${bottom}H${right}`],
    [edges.left, `M${MARGIN} ${y}V${bottom}`],
  ]
  for (const [lineWidth, path] of rules) if (lineWidth) pdf.path(path, { stroke: COLORS.ink, lineWidth })
}

/** A line of text in its room, in the middle of it unless told otherwise. */
export function drawText(
  { pdf }: Sheet,
  text: string,
  x: number,
  y: number,
  style: PdfText & { width: number },
): void {
  if (text) pdf.fittedText(text, x, y, { align: 'center', ...style }, 0.75)
}
