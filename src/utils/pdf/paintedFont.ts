import type { PdfDocument, PdfFont, PdfReference } from './pdfDocument'

/** A word as a stencil. Lengths are shares of the font size, from the word's start on its line, y up. */
export interface PaintedWord {
  /** How far the next word begins. */
  advance: number
  left: number
  bottom: number
  width: number
  height: number
  columns: number
  rows: number
  /** A bit for each point, rows from the top and filled up to whole bytes; 0 is ink. */
  stencil: Uint8Array
}

/** Draws a word with whatever typefaces the machine has. */
export type PaintWord = (word: string, bold: boolean) => PaintedWord

const GLYPHS = 255
const EM = 1000

/**
 * A typeface of the document whose signs are painted words, for scripts that no shipped typeface has.
 * They take the text's colour and can be searched and copied like any other.
 */
export class PaintedFont implements PdfFont {
  readonly name: string
  readonly ascender = 905
  readonly descender = -212
  readonly lineGap = 0
  readonly xHeight = 519
  readonly bbox = [0, -212, EM, 905]
  readonly unicode: number[][] = []
  private readonly words = new Map<string, number>()
  private readonly painted: PaintedWord[] = []
  private dictionary: PdfReference | undefined

  constructor(
    private readonly document: PdfDocument,
    readonly id: string,
    private readonly paint: (word: string) => PaintedWord,
  ) {
    this.name = id
  }

  /** For a word that it has, it always has. */
  hasRoomFor(word = ''): boolean {
    return this.words.has(word) || this.words.size < GLYPHS
  }

  encode(word: string) {
    const code = this.codeOf(word)
    const width = this.painted[code]!.advance * EM
    const position = { advanceWidth: width, xAdvance: width, yAdvance: 0, xOffset: 0, yOffset: 0 }
    return [[code.toString(16).padStart(2, '0')], [position]] as const
  }

  widthOfString(word: string, size: number): number {
    return this.painted[this.codeOf(word)]!.advance * size
  }

  lineHeight(size: number): number {
    return ((this.ascender - this.descender) / EM) * size
  }

  ref(): PdfReference {
    return (this.dictionary ??= this.document.ref({}))
  }

  finalize(): void {
    const { dictionary, painted } = this
    if (!dictionary) return
    const stencils = painted.map((word) => this.writeStencil(word))
    const names = painted.map((_, code) => `w${code}`)
    Object.assign(dictionary.data, {
      Type: 'Font',
      Subtype: 'Type3',
      FontBBox: [0, 0, 0, 0],
      FontMatrix: [1 / EM, 0, 0, 1 / EM, 0, 0],
      FirstChar: 0,
      LastChar: painted.length - 1,
      Widths: painted.map(({ advance }) => advance * EM),
      Encoding: { Type: 'Encoding', Differences: [0, ...names] },
      CharProcs: Object.fromEntries(painted.map((word, code) => [names[code]!, this.writeGlyph(word, code)])),
      Resources: { XObject: Object.fromEntries(stencils.map((stencil, code) => [`S${code}`, stencil])) },
      ToUnicode: this.writeUnicode(),
    })
    dictionary.end()
    this.dictionary = undefined
  }

  private codeOf(word: string): number {
    const known = this.words.get(word)
    if (known !== undefined) return known
    const code = this.words.size
    this.words.set(word, code)
    this.painted.push(this.paint(word))
    this.unicode.push(Array.from(word, (letter) => letter.codePointAt(0)!))
    return code
  }

  private writeStencil({ columns, rows, stencil }: PaintedWord): PdfReference {
    const image = this.document.ref({
      Type: 'XObject',
      Subtype: 'Image',
      ImageMask: true,
      BitsPerComponent: 1,
      Width: columns,
      Height: rows,
    })
    image.end(stencil)
    return image
  }

  private writeGlyph({ advance, left, bottom, width, height }: PaintedWord, code: number) {
    const [w, x, y, dx, dy] = [advance, left, bottom, width, height].map((share) => Math.round(share * EM))
    const glyph = this.document.ref({})
    glyph.end(`${w} 0 ${x} ${y} ${x! + dx!} ${y! + dy!} d1\n${dx} 0 0 ${dy} ${x} ${y} cm /S${code} Do`)
    return glyph
  }

  private writeUnicode(): PdfReference {
    const hex = (text: string) =>
      text
        .split('')
        .map((unit) => unit.charCodeAt(0).toString(16).padStart(4, '0'))
        .join('')
    const entries = Array.from(
      this.words,
      ([word, code]) => `<${code.toString(16).padStart(2, '0')}> <${hex(word)}>`,
    )
    const blocks: string[] = []
    for (let i = 0; i < entries.length; i += 100) {
      const block = entries.slice(i, i + 100)
      blocks.push(`${block.length} beginbfchar\n${block.join('\n')}\nendbfchar`)
    }
    const map = this.document.ref({})
    map.end(
      `/CIDInit /ProcSet findresource begin\n12 dict begin\nbegincmap\n` +
        `/CIDSystemInfo << /Registry (Adobe) /Ordering (UCS) /Supplement 0 >> def\n` +
        `/CMapName /Adobe-Identity-UCS def\n/CMapType 2 def\n` +
        `1 begincodespacerange\n<00> <ff>\nendcodespacerange\n${blocks.join('\n')}\n` +
        `endcmap\nCMapName currentdict /CMap defineresource pop\nend\nend`,
    )
    return map
  }
}
