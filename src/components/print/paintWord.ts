import { CELL_FONT } from '@/components/cell/render/text'
import type { PaintedWord } from '@/utils/pdf/paintedFont'

/** Pixels to the font size: 1200 to the inch at the size of a note. */
const EM = 200
/** Room around the letters for accents and swashes. */
const MARGIN = 40
const BASELINE = 1.1 * EM

/** Paints a word that no shipped typeface has the letters for, with what the machine has. */
export function paintWord(word: string, bold: boolean): PaintedWord {
  const canvas = document.createElement('canvas')
  const font = `${bold ? 700 : 400} ${EM}px ${CELL_FONT}, sans-serif`
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.font = font
  const advance = context.measureText(word).width
  const columns = Math.ceil(advance) + 2 * MARGIN
  const rows = Math.ceil(1.5 * EM)
  canvas.width = columns
  canvas.height = rows
  context.font = font
  context.fillText(word, MARGIN, BASELINE)
  return {
    advance: advance / EM,
    left: -MARGIN / EM,
    bottom: (BASELINE - rows) / EM,
    width: columns / EM,
    height: rows / EM,
    columns,
    rows,
    stencil: stencilOf(context.getImageData(0, 0, columns, rows)),
  }
}

function stencilOf({ data, width, height }: ImageData): Uint8Array {
  const bytes = Math.ceil(width / 8)
  const stencil = new Uint8Array(bytes * height).fill(0xff)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const at = 4 * (y * width + x)
      // The light parts of coloured signs stay free, so that one can tell what they show.
      const isInk = data[at + 3]! > 127 && data[at]! + data[at + 1]! + data[at + 2]! < 480
      if (isInk) stencil[y * bytes + (x >> 3)]! &= ~(0x80 >> (x & 7))
    }
  return stencil
}
