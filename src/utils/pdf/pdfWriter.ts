import PDFDocument from 'pdfkit'
import SVGtoPDF from 'svg-to-pdfkit'
import { sleep } from '../data/sleep'
import { PaintedFont, type PaintWord } from './paintedFont'
import type { PdfDocument, PdfPage } from './pdfDocument'
import { splitScripts } from './svgTexts'
import { textRuns, type Script, type TextRun } from './textRuns'

/** Files of the typefaces, as TTF, OTF or WOFF. */
export interface PdfFonts {
  regular: Uint8Array
  bold: Uint8Array
  arabic?: Uint8Array
  arabicBold?: Uint8Array
  /** For the maker's name and the like. */
  display?: Uint8Array
}

export interface PdfInfo {
  title: string
  author?: string
  creator?: string
  producer?: string
  subject?: string
  keywords?: string
}

export interface PdfText {
  size: number
  bold?: boolean
  /** In the typeface `display`. */
  display?: boolean
  oblique?: boolean
  color?: string
  align?: 'left' | 'center' | 'right' | 'justify'
  /** The text wraps at this width. */
  width?: number
  /** Lines that would go beyond this height are left out. */
  height?: number
  /** Further room between lines. */
  lineGap?: number
}

export interface PdfShape {
  fill?: string
  stroke?: string
  lineWidth?: number
}

export interface PdfBox extends PdfShape {
  width: number
  height: number
  radius?: number
}

export interface PdfPicture {
  width: number
  height: number
  /** Where a picture of another shape stands in its room; in the middle unless told otherwise. */
  align?: 'center' | 'right'
}

interface Line {
  runs: TextRun[]
  width: number
  /** Ends a paragraph, and so is not stretched. */
  isLast: boolean
}

const FORM = 'form:'

/**
 * Writes a PDF page by page, for the page and for the core. Lengths are points from the page's top
 * left corner. At the same time the same calls give the same bytes.
 */
export class PdfWriter {
  private readonly document: PdfDocument
  private readonly bytes: Promise<Uint8Array<ArrayBuffer>>
  private readonly pages: { page: PdfPage; ctm: number[] }[] = []
  private readonly forms = new Set<string>()
  private readonly scripts = new Map<string, Script>()
  private isInSvg = false
  private readonly painted: Record<'regular' | 'bold', PaintedFont[]> = { regular: [], bold: [] }

  constructor(
    fonts: PdfFonts,
    { title, author, creator, producer, subject, keywords }: PdfInfo,
    /** Draws words in scripts that the typefaces lack. */
    private readonly paintWord?: PaintWord,
  ) {
    const info = {
      Title: title,
      Author: author,
      Creator: creator,
      Producer: producer,
      Subject: subject,
      Keywords: keywords,
    }
    const document = new PDFDocument({
      autoFirstPage: false,
      bufferPages: true,
      // Without a font of its own choice the library reads none from disk.
      font: null as unknown as string,
      info: Object.fromEntries(Object.entries(info).filter(([, text]) => text)),
    })
    for (const [name, file] of Object.entries(fonts)) if (file) document.registerFont(name, file)

    const parts: Uint8Array<ArrayBuffer>[] = []
    this.bytes = new Promise((resolve, reject) => {
      document.on('data', (part: Uint8Array<ArrayBuffer>) => parts.push(part))
      document.on('end', () => resolve(joinBytes(parts)))
      document.on('error', reject)
    })
    this.document = document as unknown as PdfDocument
    for (const face of ['arabic', 'arabicBold'] as const) if (fonts[face]) this.placeMarks(face)
  }

  get pageCount(): number {
    return this.pages.length
  }

  /** All that is drawn on the page is scaled. */
  addPage(width: number, height: number, scale = 1): void {
    const { document } = this
    document.addPage({ size: [width, height], margin: 0 })
    if (scale !== 1) document.scale(scale)
    this.pages.push({ page: document.page, ctm: document._ctm })
  }

  /** Goes on drawing on an earlier page, counted from 0. */
  showPage(index: number): void {
    const { page, ctm } = this.pages[index]!
    this.document.switchToPage(index)
    this.document.page = page
    this.document._ctm = ctm
  }

  /** Draws with its origin at this point and scaled. */
  within(x: number, y: number, scale: number, draw: () => void): void {
    this.document.save().translate(x, y).scale(scale)
    try {
      draw()
    } finally {
      this.document.restore()
    }
  }

  /** Draws with its origin at this point, turned so that texts read upwards. */
  upwards(x: number, y: number, draw: () => void): void {
    this.document.save().translate(x, y).rotate(-90)
    try {
      draw()
    } finally {
      this.document.restore()
    }
  }

  /** Draws a text and gives the height that it took. */
  text(text: string, x: number, y: number, style: PdfText): number {
    const { align = 'left', width = 0, color = '#000000', oblique } = style
    const lines = this.linesOf(text, style)
    const { document } = this
    const { lineHeight, ascender } = this.measures(style)
    lines.forEach((line, index) => {
      const room = width - line.width
      const spaces = line.runs.reduce((count, run) => count + run.text.split(' ').length - 1, 0)
      const isStretched = align === 'justify' && !line.isLast && spaces > 0
      let left = x + (align === 'center' ? room / 2 : align === 'right' ? room : 0)
      for (const run of line.runs) {
        this.use(run, style)
        document.fillColor(color)
        const wordSpacing = isStretched ? room / spaces : 0
        const baseline = y + index * lineHeight + ascender
        document.text(run.text, left, baseline, {
          lineBreak: false,
          baseline: 'alphabetic',
          wordSpacing,
          oblique,
        })
        left += this.runWidth(run, style) + wordSpacing * (run.text.split(' ').length - 1)
      }
    })
    return lines.length * lineHeight
  }

  /** Draws one line, smaller where it would be wider than its room and cut off where even that is not enough. */
  fittedText(text: string, x: number, y: number, style: PdfText & { width: number }, smallest = 0.6): void {
    const { size, width } = style
    const line = text.replace(/\s+/g, ' ').trim()
    const scale = Math.max(smallest, Math.min(1, (0.999 * width) / (this.textWidth(line, style) || 1)))
    const shown = this.shortened(line, { ...style, size: size * scale }, width)
    const ascent = this.measures(style).ascender
    // Smaller texts stand on the same line.
    this.text(shown, x, y + ascent * (1 - scale), { ...style, size: size * scale, width: width + 1 })
  }

  /**
   * The largest size, up to that of the style, at which a text is whole in its room, without a word broken.
   * None is smaller than this share of it.
   */
  fittingSize(text: string, style: PdfText & { width: number; height: number }, smallest = 0.45): number {
    const { width, height, size: largest } = style
    // In scripts without blanks a line ends anywhere.
    const words = text.split(/\s+/).filter((word) => !/\p{Lo}{8}/u.test(word))
    const isWhole = (size: number) =>
      this.textHeight(text, { ...style, size, height: undefined }) <= height &&
      words.every((word) => this.textWidth(word, { ...style, size }) <= width)
    let size = largest
    while (size > largest * smallest && !isWhole(size)) size -= 0.25
    return size
  }

  textWidth(text: string, style: PdfText): number {
    return this.runsOf(text, style).reduce((width, run) => width + this.runWidth(run, style), 0)
  }

  textHeight(text: string, style: PdfText): number {
    return this.linesOf(text, style).length * this.measures(style).lineHeight
  }

  box(x: number, y: number, { width, height, radius = 0, ...look }: PdfBox): void {
    if (radius) this.document.roundedRect(x, y, width, height, radius)
    else this.document.rect(x, y, width, height)
    this.paint(look)
  }

  /** Draws what an SVG path describes. */
  path(d: string, look: PdfShape): void {
    this.document.path(d)
    this.paint(look)
  }

  /** In pixels, of a PNG or JPEG; fails for anything else. */
  pictureSize(picture: Uint8Array): { width: number; height: number } {
    const { width, height } = this.document.openImage(picture)
    return { width, height }
  }

  /** Draws a PNG or JPEG, whole, into a room. */
  picture(picture: Uint8Array, x: number, y: number, { width, height, align = 'center' }: PdfPicture): void {
    this.document.image(picture as Buffer, x, y, { fit: [width, height], align, valign: 'center' })
  }

  /**
   * Draws an SVG, its units scaled to points. It must be styled by attributes; pictures in it are data
   * URLs of PNG and JPEG, or forms.
   */
  svg(svg: string, x: number, y: number, scale = 1): void {
    this.within(x, y, scale, () => this.drawSvg(svg))
  }

  /**
   * Writes an SVG of this size once, for others to show as an image: gives the address that their
   * `<image>` takes.
   */
  form(name: string, { width, height }: { width: number; height: number }, svg: () => string): string {
    const address = FORM + name
    if (!this.forms.has(address)) {
      this.forms.add(address)
      this.document._imageRegistry[address] = {
        width,
        height,
        orientation: 1,
        label: `Form${this.forms.size}`,
        // Images fill a square of one unit, with y up.
        obj: this.record([1 / width, 0, 0, -1 / height, 0, 1], () => this.drawSvg(svg())),
      }
    }
    return address
  }

  async finish(): Promise<Uint8Array<ArrayBuffer>> {
    const { document } = this
    // A page is compressed when it ends: hundreds at once would hold the window up for seconds.
    for (const page of document._pageBuffer.splice(0)) {
      document._pageBuffer.push(page)
      document.flushPages()
      await sleep()
    }
    document.end()
    return this.bytes
  }

  private drawSvg(svg: string): void {
    const { document } = this
    this.isInSvg = true
    SVGtoPDF(document as unknown as PDFKit.PDFDocument, splitScripts(svg, this.scriptOf), 0, 0, {
      assumePt: true,
      fontCallback: (family, bold, italic, options) => {
        options.fauxItalic = italic
        const script = family === 'arabic' || family === 'other' ? family : 'latin'
        return this.faceFor(script, bold || family.includes('Bold'))
      },
      // Only what the program has put there itself: an address would be read as a file's.
      imageCallback: (address) => (/^(data:image\/|form:)/.test(address) ? address : ''),
      warningCallback: (message) => console.warn('[pdf]', message),
    })
    this.isInSvg = false
  }

  private record(matrix: number[], draw: () => void) {
    const { document } = this
    const { page, _ctm } = document
    const form = document.ref({ Type: 'XObject', Subtype: 'Form', BBox: [0, 0, 1, 1] })
    const content: string[] = []
    const resources = { fonts: {}, xobjects: {}, ext_gstates: {}, patterns: {} }
    document.page = { ...resources, width: 1, height: 1, write: (line) => content.push(line) }
    document._ctm = [1, 0, 0, 1, 0, 0]
    try {
      document.save().transform(...(matrix as [number, number, number, number, number, number]))
      draw()
      document.restore()
    } finally {
      document.page = page
      document._ctm = _ctm
    }
    form.data.Resources = {
      Font: resources.fonts,
      XObject: resources.xobjects,
      ExtGState: resources.ext_gstates,
      Pattern: resources.patterns,
    }
    form.end(content.join('\n'))
    return form
  }

  private paint({ fill, stroke, lineWidth = 1 }: PdfShape): void {
    const { document } = this
    document.lineWidth(lineWidth)
    if (fill && stroke) document.fillAndStroke(fill, stroke)
    else if (fill) document.fill(fill)
    else document.stroke(stroke ?? '#000000')
  }

  private linesOf(text: string, style: PdfText): Line[] {
    const { width = Infinity, height = Infinity } = style
    const lines = text.split(/\r\n?|\n/).flatMap((paragraph) => {
      const broken = this.broken(paragraph, style, width)
      return broken.map((line, index) => ({ line, isLast: index === broken.length - 1 }))
    })
    const room = Math.max(1, Math.floor(height / this.measures(style).lineHeight + 0.01))
    if (lines.length > room) {
      lines.length = room
      const last = lines.at(-1)!
      last.line = this.shortened(`${last.line}…`, style, width)
    }
    return lines.map(({ line, isLast }) => {
      const runs = this.runsOf(line, style)
      return { runs, width: runs.reduce((sum, run) => sum + this.runWidth(run, style), 0), isLast }
    })
  }

  /** Takes letters off the end, before the dots that tell so, until the line fits. */
  private shortened(line: string, style: PdfText, width: number): string {
    let letters = Array.from(line)
    while (letters.length > 1 && this.textWidth(letters.join(''), style) > width)
      letters = [...letters.slice(0, letters.at(-1) === '…' ? -2 : -1), '…']
    return letters.join('')
  }

  /** Breaks between words, and within one that is wider than the room. */
  private broken(paragraph: string, style: PdfText, width: number): string[] {
    const lines: string[] = []
    let line = ''
    const fits = (tried: string) => this.textWidth(tried, style) <= width
    if (fits(paragraph)) return [paragraph]
    for (const word of paragraph.split(' ')) {
      const longer = line ? `${line} ${word}` : word
      if (fits(longer)) {
        line = longer
        continue
      }
      if (line) lines.push(line)
      line = word
      while (line && !fits(line)) {
        const letters = Array.from(line)
        let count = letters.length - 1
        while (count > 1 && !fits(letters.slice(0, count).join(''))) count--
        if (count < 1) break
        lines.push(letters.slice(0, count).join(''))
        line = letters.slice(count).join('')
      }
    }
    return [...lines, line]
  }

  private runsOf(text: string, { display }: PdfText): TextRun[] {
    return textRuns(text, display ? () => 'latin' : this.scriptOf)
  }

  private readonly scriptOf = (letter: string): Script => {
    const known = this.scripts.get(letter)
    if (known) return known
    const code = letter.codePointAt(0)!
    const script = this.has('regular', code)
      ? 'latin'
      : this.has('arabic', code)
        ? 'arabic'
        : this.paintWord
          ? 'other'
          : 'latin'
    this.scripts.set(letter, script)
    return script
  }

  /**
   * The dots of Arabic letters are signs of their own, without a width. The SVG part leaves such signs
   * out, and takes their heights upside down.
   */
  private placeMarks(face: 'arabic' | 'arabicBold'): void {
    this.document.font(face)
    const font = this.document._font
    const encode = font.encode.bind(font)
    font.encode = (text, features) => {
      const [glyphs, positions] = encode(text, features)
      if (!this.isInSvg) return [glyphs, positions]
      const placed = positions.map((one) => ({
        ...one,
        advanceWidth: one.advanceWidth || 1,
        yOffset: -one.yOffset,
      }))
      return [glyphs, placed]
    }
  }

  private has(face: keyof PdfFonts, code: number): boolean {
    const { document } = this
    if (!(face in document._registeredFonts)) return false
    document.font(face)
    return document._font.font!.hasGlyphForCodePoint(code)
  }

  private runWidth(run: TextRun, style: PdfText): number {
    return this.use(run, style).widthOfString(run.text)
  }

  private measures({ size, lineGap = 0, ...style }: PdfText) {
    const { _font } = this.use({ text: '', script: 'latin' }, { ...style, size })
    return {
      lineHeight: _font.lineHeight(size, true) + lineGap,
      ascender: (_font.ascender / 1000) * size,
    }
  }

  private use({ text, script }: TextRun, { size, bold = false, display }: PdfText): PdfDocument {
    const face = display ? 'display' : this.faceFor(script, bold, text)
    this.document.font(face).fontSize(size)
    return this.document
  }

  private faceFor(script: Script, bold: boolean, word?: string): string {
    if (script === 'latin') return bold ? 'bold' : 'regular'
    if (script === 'arabic') return bold ? 'arabicBold' : 'arabic'
    const fonts = this.painted[bold ? 'bold' : 'regular']
    let font = fonts.find((one) => one.hasRoomFor(word))
    if (!font) {
      const name = `Painted${bold ? 'Bold' : ''}${fonts.length}`
      font = new PaintedFont(this.document, name, (text) => this.paintWord!(text, bold))
      fonts.push(font)
      this.document._fontFamilies[name] = font
    }
    return font.id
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
