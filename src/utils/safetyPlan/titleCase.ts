const SMALL_WORDS = new Set([
  'a',
  'an',
  'and',
  'as',
  'at',
  'by',
  'for',
  'in',
  'of',
  'on',
  'or',
  'the',
  'to',
  'vs',
])

/** Opening marks, the word, closing marks. */
const PIECE = /^([(["']*)(.*?)([)\]"',.:;!?]*)$/

/** "the PDF of a stage" gives "The PDF of a Stage": what holds capitals already stays as it is. */
export function titleCase(text: string): string {
  return text
    .split(' ')
    .map((piece, index) => {
      const [, opening, core, closing] = PIECE.exec(piece) ?? []
      if (!core || core !== core.toLowerCase() || (index && SMALL_WORDS.has(core))) return piece
      const [first, ...rest] = core
      return `${opening}${first!.toUpperCase()}${rest.join('')}${closing}`
    })
    .join(' ')
}

/** A text in the language of `t`; only English sets its labels in such capitals. */
export function englishTitleCase(text: string, t: (text: string) => string): string {
  const shown = t(text)
  return shown === text ? titleCase(text) : shown
}
