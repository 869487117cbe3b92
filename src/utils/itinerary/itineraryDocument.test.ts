import { expect, test } from 'vitest'
import { longStageDate } from './itineraryDocument'

test.each([
  ['2026-03-07', 'Saturday 7 March 2026'],
  [undefined, 'Date not set'],
  ['next week', 'next week'],
])('the date %s is written as "%s"', (stored, text) => expect(longStageDate(stored)).toBe(text))
