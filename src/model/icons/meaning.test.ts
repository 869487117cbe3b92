/*
 * Checks how GPX tag templates are read into a meaning: first one text at a time, then for a whole
 * waypoint whose signs are joined into one text. The expectations name just the fields at stake,
 * and toMatchObject ignores the rest.
 */
import { expect, test } from 'vitest'
import type { IconElement } from '../elements'
import { signMeaning, waypointMeaning, type SignMeaning } from './meaning'

// Tag names are compared whole, so "assistance" must not count as "ass", nor "stop_for_restart" as
// "stop".
test.each<[string | undefined, Partial<SignMeaning>]>([
  ["<dss open='${open}' clear='${clear}'/>", { dss: true, ass: false }],
  ['<assistance/>', { assistance: true, ass: false }],
  ['<openrally:reset>0</openrally:reset>', { reset: true }],
  [
    "<dt open='${open}'>${time}</dt>,<dz open='${open}'/>",
    { dt: true, dz: true, dn: false, takesTime: true },
  ],
  ['<stop_for_restart/>', { restart: true, stop: false }],
  ['<danger>2</danger>,<speed>50</speed>', { danger: 2, danger2: true, speed: 50 }],
  [undefined, { danger: 0, speed: null, takesTime: false }],
])('the tags %s', (tags, meaning) => {
  expect(signMeaning(tags)).toMatchObject(meaning)
})

test('the signs of a waypoint speak together, notes first', () => {
  const icon = (gpx_tags?: string): IconElement => ({ type: 'Icon', eId: '1', gpx_tags })
  const tulip = { elements: [icon('<danger>3</danger>'), icon('<speed>90</speed>')] }
  const notes = { elements: [icon('<danger>2</danger>'), icon(), icon('<speed>30</speed>')] }
  // The notes' text is joined first, so their speed of 30 is found before the tulip's 90. Danger
  // takes the highest level wherever it stands, here the tulip's 3.
  const meaning = waypointMeaning({ tulip, notes, waypointIcon: undefined })
  expect(meaning).toMatchObject({ danger: 3, danger2: true, speed: 30 })
})
