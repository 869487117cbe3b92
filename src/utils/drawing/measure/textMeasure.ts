/** Widths of the bold letters that notes are printed in, from the blank on, in thousandths of the font size. */
const WIDTHS = [
  278, 333, 474, 556, 556, 889, 722, 238, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556,
  556, 556, 556, 556, 556, 333, 333, 584, 584, 584, 611, 975, 722, 722, 722, 722, 667, 611, 778, 722, 278,
  556, 722, 611, 833, 722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 333, 278, 333, 584,
  556, 333, 556, 611, 556, 611, 556, 333, 611, 611, 278, 278, 556, 278, 889, 611, 611, 611, 611, 389, 556,
  333, 611, 556, 778, 556, 556, 500, 389, 280, 389, 584,
] // prettier-ignore

/** Printed lines come out a little wider than the sum of their letters where another typeface stands in. */
const RESERVE = 1.03

/** Width of a text on one line, in font sizes. */
export function widthOf(text: string): number {
  let width = 0
  for (const letter of text) {
    const code = letter.codePointAt(0)!
    // Accents add nothing to their letter.
    const letterWidth = WIDTHS[(code > 126 ? letter.normalize('NFD').codePointAt(0)! : code) - 32]
    if (!letterWidth) return foreignWidth(text) * RESERVE
    width += letterWidth
  }
  return (width * RESERVE) / 1000
}

const PEN_SIZE = 100
let pen: OffscreenCanvasRenderingContext2D | undefined

/** Letters that the table lacks join and stack in ways that only the browser knows; without one it is a guess. */
function foreignWidth(text: string): number {
  if (typeof OffscreenCanvas === 'undefined')
    return Array.from(text).reduce((width, letter) => width + (LETTER.test(letter) ? 1 : 0.65), 0)
  pen ??= new OffscreenCanvas(1, 1).getContext('2d')!
  pen.font = `bold ${PEN_SIZE}px Arial`
  return pen.measureText(text).width / PEN_SIZE
}

const ARABIC = /\p{sc=Arabic}/u
/** How far Arabic letters reach over the first and under the last line, together. */
const ARABIC_REACH = 0.35

/** Of a text that states neither. */
export const TEXT_SIZE = 18
export const LINE_HEIGHT = 1.25

/** Of the small letter beside or under a heading, which is never larger than the number. */
export const suffixSize = (fontSize: number): number => Math.min(18, fontSize)
/** Of a heading, between its number and the letter under it. */
export const HEADING_LINES = 0.8

export const heightOfHeading = (content: string, fontSize: number): number =>
  1.13 * (content.includes('\n') ? fontSize * HEADING_LINES + suffixSize(fontSize) : fontSize)

/** Height of a text in so many lines, in font sizes. */
export const heightOf = ({ reach }: MeasuredText, lines: number, lineHeight: number): number =>
  1.13 * ((lines - 1) * lineHeight + 1) + reach

/** The widest word that is kept whole, in font sizes. */
const LONGEST_WORD = 16
/** Chinese and Japanese have no blanks: their lines end after any letter, but begin with no stop. */
const LETTER = /[\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/u
const LETTERS = `${LETTER.source}[ー、。，．！？：；）」』】]*`
const LETTER_OR_WORD = new RegExp(String.raw`${LETTERS}|\s|((?!${LETTERS})\S)+`, 'gu')

/** The parts of a line between which it may be broken. */
export function lineParts(line: string): string[] {
  const parts = line.match(LETTER_OR_WORD) ?? []
  return parts.flatMap((part) =>
    part.length > LONGEST_WORD && widthOf(part) > LONGEST_WORD ? Array.from(part) : part,
  )
}

/** True for a text whose lines also end within words. */
export const breaksWords = (text: string): boolean =>
  text.split(/\s/).some((word) => lineParts(word).length > 1)

/** Arabic letters reach further up and down than Latin ones, and square ones fill their line. */
export function leastLineHeight(text: string): number {
  if (ARABIC.test(text)) return 1.2
  return LETTER.test(text) ? 0.9 : 0
}

/** A text whose words have been measured, to be tried at many sizes. */
export interface MeasuredText {
  paragraphs: number[][]
  widestWord: number
  /** Between two words. */
  blank: number
  /** What its letters need above and below their lines. */
  reach: number
}

const BLANK = widthOf(' ')

export function measure(text: string): MeasuredText {
  const inParts = breaksWords(text)
  const paragraphs = text
    .split('\n')
    .map((line) => (inParts ? lineParts(line) : line.split(/\s/)).map(widthOf))
  return {
    paragraphs,
    widestWord: Math.max(0, ...paragraphs.flat()),
    blank: inParts ? 0 : BLANK,
    reach: ARABIC.test(text) ? ARABIC_REACH : 0,
  }
}

/** The lines that a text takes in a box of this width, and the longest of them; both widths in font sizes. */
export function wrap({ paragraphs, blank }: MeasuredText, width: number): { lines: number; longest: number } {
  let lines = 0
  let longest = 0
  for (const words of paragraphs) {
    let line = -blank
    for (const word of words) {
      const whole = line + blank + word
      if (line > 0 && whole > width) {
        // Without the reserve it can still fit, and fill the line.
        longest = Math.max(longest, whole / RESERVE > width ? line : width)
        lines++
        line = word
      } else line = whole
    }
    longest = Math.max(longest, line)
    lines++
  }
  return { lines, longest }
}
