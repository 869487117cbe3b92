/** Widths of the bold letters that notes are printed in, from the blank on, in thousandths of the font size. */
const WIDTHS = [
  278, 333, 474, 556, 556, 889, 722, 238, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556, 556,
  556, 556, 556, 556, 333, 333, 584, 584, 584, 611, 975, 722, 722, 722, 722, 667, 611, 778, 722, 278, 556, 722,
  611, 833, 722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 333, 278, 333, 584, 556, 333, 556,
  611, 556, 611, 556, 333, 611, 611, 278, 278, 556, 278, 889, 611, 611, 611, 611, 389, 556, 333, 611, 556, 778,
  556, 556, 500, 389, 280, 389, 584,
] // prettier-ignore
/** Of letters that the table lacks: alphabets, and from the Hangul on scripts of square letters. */
const FOREIGN = 780
const SQUARE = 1000
const FIRST_SQUARE = 0x1100

/** Printed lines come out a little wider than the sum of their letters where another typeface stands in. */
const RESERVE = 1.03

function letterWidth(letter: string): number {
  const code = letter.codePointAt(0)!
  // Accents add nothing to their letter.
  const plain = code > 126 ? letter.normalize('NFD').codePointAt(0)! : code
  return WIDTHS[plain - 32] ?? (plain >= FIRST_SQUARE ? SQUARE : FOREIGN)
}

/** Width of a text on one line, in font sizes. */
export function widthOf(text: string): number {
  let width = 0
  for (const letter of text) width += letterWidth(letter)
  return (width * RESERVE) / 1000
}

/** Height of so many lines, in font sizes. */
export const heightOf = (lines: number, lineHeight: number): number => 1.13 * ((lines - 1) * lineHeight + 1)

/** A text whose words have been measured, to be tried at many sizes. */
export interface MeasuredText {
  paragraphs: number[][]
  widestWord: number
}

/** The widest word that is kept whole, in font sizes: Chinese has no blanks, and some authors forget them. */
const LONGEST_WORD = 16

export const breaksWords = (text: string): boolean =>
  text.split(/\s/).some((word) => word.length > LONGEST_WORD && widthOf(word) > LONGEST_WORD)

export function measure(text: string): MeasuredText {
  const paragraphs = text.split('\n').map((line) => line.split(/\s/).map(widthOf))
  return { paragraphs, widestWord: breaksWords(text) ? 1 : Math.max(0, ...paragraphs.flat()) }
}

const BLANK = widthOf(' ')

/**
 * The lines that a text takes in a box of this width, and the longest of them; both widths in font
 * sizes. A word that is wider than the box is broken where the line ends.
 */
export function wrap({ paragraphs }: MeasuredText, width: number): { lines: number; longest: number } {
  let lines = 0
  let longest = 0
  for (const words of paragraphs) {
    let line = 0
    for (const [index, word] of words.entries()) {
      if (index && line + BLANK + word > width) {
        longest = Math.max(longest, line)
        lines++
        line = word
      } else line += index ? BLANK + word : word
      // A broken line ends before the letter that it has no room for.
      const full = Math.max(1, width - 1)
      for (; line > width; line -= full) {
        longest = width
        lines++
      }
    }
    longest = Math.max(longest, line)
    lines++
  }
  return { lines, longest: Math.min(longest, width) }
}
