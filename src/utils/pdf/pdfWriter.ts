import PDFDocument from 'pdfkit'
import SVGtoPDF from 'svg-to-pdfkit'

/** TrueType files of the text's typeface. */
export interface PdfFonts {
  regular: Uint8Array
  bold: Uint8Array
}

export interface PdfText {
  size: number
  bold?: boolean
  color?: string
  align?: 'left' | 'center' | 'right'
  /** The text wraps at this width. */
  width?: number
}

export interface PdfBox {
  width: number
  height: number
  radius?: number
  fill?: string
  stroke?: string
  lineWidth?: number
}

/** Writes a PDF page by page. Lengths are points from the page's top left corner. */
export class PdfWriter {
  private readonly document: PDFKit.PDFDocument
  private readonly bytes: Promise<Uint8Array<ArrayBuffer>>

  constructor(fonts: PdfFonts, info: { title: string; author?: string }) {
    this.document = new PDFDocument({
      autoFirstPage: false,
      // Without a font of its own choice the library reads none from disk.
      font: null as unknown as string,
      info: { Title: info.title, ...(info.author && { Author: info.author }) },
    })
    this.document.registerFont('regular', fonts.regular)
    this.document.registerFont('bold', fonts.bold)
    const parts: Uint8Array<ArrayBuffer>[] = []
    this.bytes = new Promise((resolve, reject) => {
      this.document.on('data', (part: Uint8Array<ArrayBuffer>) => parts.push(part))
      this.document.on('end', () => resolve(joinBytes(parts)))
      this.document.on('error', reject)
    })
  }

  addPage(width: number, height: number): void {
    this.document.addPage({ size: [width, height], margin: 0 })
  }

  /** Draws a text and gives the height that it took. */
  text(text: string, x: number, y: number, style: PdfText): number {
    const height = this.textHeight(text, style)
    this.document.fillColor(style.color ?? '#000000')
    // With its height given, a text near the foot adds no page.
    this.document.text(text, x, y, {
      width: style.width,
      height: height + 1,
      align: style.align,
      lineBreak: style.width !== undefined,
    })
    return height
  }

  textWidth(text: string, style: PdfText): number {
    return this.use(style).widthOfString(text)
  }

  textHeight(text: string, style: PdfText): number {
    return this.use(style).heightOfString(text, { width: style.width })
  }

  box(x: number, y: number, { width, height, radius = 0, fill, stroke, lineWidth = 1 }: PdfBox): void {
    const shape = this.document.roundedRect(x, y, width, height, radius).lineWidth(lineWidth)
    if (fill && stroke) shape.fillAndStroke(fill, stroke)
    else if (fill) shape.fill(fill)
    else shape.stroke(stroke ?? '#000000')
  }

  /** Draws an SVG whose units are points, styled by attributes alone. */
  svg(svg: string | SVGElement, x: number, y: number, size: { width: number; height: number }): void {
    SVGtoPDF(this.document, svg, x, y, {
      ...size,
      assumePt: true,
      fontCallback: (_, bold) => (bold ? 'bold' : 'regular'),
      warningCallback: (message) => console.warn('[pdf]', message),
    })
  }

  finish(): Promise<Uint8Array<ArrayBuffer>> {
    this.document.end()
    return this.bytes
  }

  private use({ size, bold }: PdfText): PDFKit.PDFDocument {
    return this.document.font(bold ? 'bold' : 'regular').fontSize(size)
  }
}

function joinBytes(parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let start = 0
  for (const part of parts) {
    whole.set(part, start)
    start += part.length
  }
  return whole
}
