/** What the PDF library keeps for itself and its SVG part, and this writer, reach into. */
export interface PdfDocument extends Omit<PDFKit.PDFDocument, 'ref' | 'page'> {
  page: PdfPage
  _ctm: number[]
  _pageBuffer: PdfPage[]
  _font: PdfFont
  _fontFamilies: Record<string, PdfFont>
  _registeredFonts: object
  _imageRegistry: Record<string, unknown>
  ref(data: object): PdfReference
  openImage(picture: Uint8Array): { width: number; height: number }
}

export interface PdfReference {
  data: Record<string, unknown>
  write(content: string | Uint8Array): void
  end(content?: string | Uint8Array): void
}

/** Where content goes: a page, or a form that pages refer to. */
export interface PdfPage {
  width: number
  height: number
  fonts: Record<string, unknown>
  xobjects: Record<string, unknown>
  ext_gstates: Record<string, unknown>
  patterns: Record<string, unknown>
  write(content: string): void
}

/** Lengths are thousandths of the font size. */
export interface PdfFont {
  readonly id: string
  readonly ascender: number
  readonly descender: number
  /** Of typefaces read from a file. */
  readonly font?: { hasGlyphForCodePoint(codePoint: number): boolean }
  encode(text: string, features?: unknown): readonly [readonly string[], readonly GlyphPosition[]]
  lineHeight(size: number, includeGap?: boolean): number
  finalize(): void
}

export interface GlyphPosition {
  advanceWidth: number
  xAdvance: number
  yAdvance: number
  xOffset: number
  yOffset: number
}
