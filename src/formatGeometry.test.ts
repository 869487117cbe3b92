/*
 * Pins both cell widths of a format: each pair adds up to 398, and a format without an entry falls
 * back to 199.
 */
import { expect, test } from 'vitest'
import { notesWidthFor, tulipWidthFor } from './formatGeometry'
import type { Format } from './model/types'

test.each([
  ['cross_country', 199, 199],
  ['cross_country_dakar', 239, 159],
  ['a format of another version', 199, 199],
])('%s: a tulip of %i beside notes of %i', (format, tulip, notes) => {
  expect([tulipWidthFor(format as Format), notesWidthFor(format as Format)]).toEqual([tulip, notes])
})
