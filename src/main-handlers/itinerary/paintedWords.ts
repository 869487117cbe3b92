import type { ItineraryPdfPayload } from '@/types/itineraryDocuments'
import type { PaintedWord, PaintWord } from '@/utils/pdf/paintedFont'

/** Stands for letters that nobody has painted. */
const BLANK: PaintedWord = {
  advance: 0.6,
  left: 0,
  bottom: 0,
  width: 0.6,
  height: 1,
  columns: 8,
  rows: 1,
  stencil: new Uint8Array([0xff]),
}

/** The letters of a word from one share of its length to another, as where a text is cut off. */
function cutOut(word: PaintedWord, from: number, to: number): PaintedWord {
  const { columns, rows, stencil } = word
  const margin = -word.left / word.width
  const place = (share: number) => Math.round(columns * (margin + share * (1 - 2 * margin)))
  const [start, end] = [place(from), place(to)]
  const cut = { columns: end - start, width: (word.width * (end - start)) / columns, left: 0 }
  const [before, after] = [Math.ceil(columns / 8), Math.ceil(cut.columns / 8)]
  const copy = new Uint8Array(after * rows).fill(0xff)
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < cut.columns; column++) {
      const at = start + column
      const isInk = !(stencil[row * before + (at >> 3)]! & (0x80 >> (at & 7)))
      if (isInk) copy[row * after + (column >> 3)]! &= ~(0x80 >> (column & 7))
    }
  return { ...word, ...cut, advance: word.advance * (to - from), stencil: copy }
}

/** Gives the words that the page has painted: no typeface of the program has their letters. */
export function wordPainter(words: ItineraryPdfPayload['paintedWords']): PaintWord {
  return (text, bold) => {
    const painted = words?.[bold ? 'bold' : 'regular'] ?? {}
    if (Object.hasOwn(painted, text)) return painted[text]!
    const [whole, word] = Object.entries(painted).find(([longer]) => longer.includes(text)) ?? []
    if (!whole || !word) return BLANK
    const start = whole.indexOf(text)
    return cutOut(word, start / whole.length, (start + text.length) / whole.length)
  }
}
