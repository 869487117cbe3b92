/*
 * Checks which texts isEmail accepts, including domain labels of 63 characters, the longest
 * allowed, and 64.
 */
import { expect, test } from 'vitest'
import { isEmail } from './email'

test.each([
  ['a@b', true],
  ['crew.one+day2@rally-office.example', true],
  [`a@${'x'.repeat(63)}.example`, true],
  [`a@${'x'.repeat(64)}.example`, false],
  ['a@b.', false],
  [' a@b', false],
  ['a@-b', false],
  ['a', false],
])('%s', (text, valid) => expect(isEmail(text)).toBe(valid))
