/*
 * Checks the cleaning of pasted text and its fit into a field.
 */
import { expect, test } from 'vitest'
import { sanitizePastedText, spliceWithMaxLength } from './pastedText'

test('pasted text loses control characters and never pushes out what was there', () => {
  expect(sanitizePastedText('a\r\nb\tc\u0000\u0085')).toBe('a  b c')
  expect(sanitizePastedText('a\nb\u0007', true)).toBe('a\nb')
  // `ab` and `ef` leave room for one character of five, so only `X` goes in.
  expect(spliceWithMaxLength('abcdef', 'XYZ', 2, 4, 5)).toBe('abXef')
  expect(spliceWithMaxLength('abcdef', 'XYZ', 6, 6, 4)).toBe('abcdef')
  expect(spliceWithMaxLength('abc', 'XYZ', 0, 3)).toBe('XYZ')
})
