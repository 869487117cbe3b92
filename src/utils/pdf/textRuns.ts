import bidiFactory from 'bidi-js'

/** Typefaces that a line of text can change between. */
export type Script = 'latin' | 'arabic' | 'other'

export interface TextRun {
  text: string
  script: Script
}

const bidi = bidiFactory()

/** All that is written from the left and that one typeface draws, as nearly every text here. */
const PLAIN = /^[\x20-\u0590\u1E00-\u1FFF\u20A0-\u20BF\u2010-\u2027]*$/
/** Belongs to the letter before it: accents, joiners, variants. */
const ATTACHED = /[\p{M}\u200C\u200D\uFE00-\uFE0F]/u
/** The PDF's typefaces turn whatever is of these scripts round, also the figures, which are read from the left. */
const TURNED_BY_FACE = /[\p{Script=Arabic}\p{Script=Hebrew}]/u

interface Piece extends TextRun {
  level: number
}

/**
 * One line of text as it is read from left to right on paper: words of Arabic and Hebrew in their
 * order from the right, numbers and Latin words among them the right way round.
 */
export function textRuns(
  line: string,
  scriptOf: (letter: string) => Script,
  /** Where the line begins; at its first letter's side unless told. */
  direction?: 'ltr',
): TextRun[] {
  if (PLAIN.test(line) && Array.from(line).every((letter) => scriptOf(letter) === 'latin'))
    return line ? [{ text: line, script: 'latin' }] : []
  return inVisualOrder(piecesOf(line, scriptOf, direction)).map(({ text, script, level }) => {
    const isFromRight = level % 2 === 1
    const isToBeTurned = script !== 'other' && isFromRight !== TURNED_BY_FACE.test(text)
    return { text: isToBeTurned ? mirrored(text) : text, script }
  })
}

function piecesOf(line: string, scriptOf: (letter: string) => Script, direction?: 'ltr'): Piece[] {
  const { levels } = bidi.getEmbeddingLevels(line, direction)
  const pieces: Piece[] = []
  let at = 0
  for (const letter of line) {
    const level = levels[at]!
    at += letter.length
    const last = pieces.at(-1)
    if (last && ATTACHED.test(letter)) {
      last.text += letter
      continue
    }
    const script = scriptOf(letter)
    // The typefaces lay out word by word, so words written from the right are set one by one.
    const isWordsEnd = level % 2 === 1 && (letter === ' ') !== last?.text.endsWith(' ')
    if (last?.level === level && last.script === script && !isWordsEnd) last.text += letter
    else pieces.push({ text: letter, script, level })
  }
  return pieces
}

/** Turns round every stretch of pieces that are at least as deep as each level, the deepest first. */
function inVisualOrder(pieces: Piece[]): Piece[] {
  const deepest = Math.max(0, ...pieces.map(({ level }) => level))
  for (let level = deepest; level > 0; level--) {
    for (let start = 0; start < pieces.length; start++) {
      let end = start
      while (end < pieces.length && pieces[end]!.level >= level) end++
      if (end > start + 1) pieces.splice(start, end - start, ...pieces.slice(start, end).reverse())
      start = Math.max(start, end)
    }
  }
  return pieces
}

const mirrored = (text: string): string =>
  Array.from(text, (letter) => bidi.getMirroredCharacter(letter) ?? letter)
    .reverse()
    .join('')
