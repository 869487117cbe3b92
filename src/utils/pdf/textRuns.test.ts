/*
 * Checks how lines of mixed scripts are split and ordered, comparing the runs as they look once
 * the typefaces have turned them.
 */
import { expect, test } from 'vitest'
import { textRuns, type Script } from './textRuns'

const scriptOf = (letter: string): Script =>
  /\p{Script=Arabic}/u.test(letter) ? 'arabic' : /\p{Script=Han}/u.test(letter) ? 'other' : 'latin'

/** Each run turned as its typeface will turn it, so that the whole reads as on paper. */
const onPaper = (line: string, direction?: 'ltr') =>
  textRuns(line, scriptOf, direction).map(({ text, script }) =>
    script === 'arabic' ? Array.from(text).reverse().join('') : text,
  )

test.each([
  ['Tarmac', ['Tarmac']],
  ['Ørsted – 45°', ['Ørsted – 45°']],
  ['رالي الصحراء', ['ءارحصلا', ' ', 'يلار']],
  ['رالي (2026)', ['(', '2026', ')', ' ', 'يلار']],
  ['to رالي الصحراء CP2', ['to ', 'ءارحصلا', ' ', 'يلار', ' CP2']],
  ['٥٠', ['٥٠']],
  ['السرعة ٥٠ كم', ['مك', ' ', '٥٠', ' ', 'ةعرسلا']],
  ['١٢:٣٠ CP٥٠', ['١٢', ':', '٣٠', ' CP', '٥٠']],
  ['to 漢字 CP2', ['to ', '漢字', ' CP2']],
])('%s is set in its reading order', (line, runs) => {
  expect(onPaper(line)).toEqual(runs)
})

// A full stop has no direction of its own and takes the line's: set from the left it follows the
// word, otherwise the first Arabic letter makes the line run from the right.
test('a line that begins on the left keeps its full stop on the right', () => {
  expect(onPaper('رالي.', 'ltr')).toEqual(['يلار', '.'])
  expect(onPaper('رالي.')).toEqual(['.', 'يلار'])
})
