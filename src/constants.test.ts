/*
 * Checks that the widths in `Constants` follow the current format while the plain exports keep
 * those of cross country.
 */
import { afterEach, expect, test } from 'vitest'
import { Constants, TRACK_START, TULIP_WIDTH } from './constants'
import { getCapCoordReserved, notesWidthFor, setCurrentFormat, tulipWidthFor } from './formatGeometry'
import type { Format } from './model/types'

// The format is shared by the whole module, so a test that changed it would affect the next.
afterEach(() => setCurrentFormat('cross_country'))

test('the cells follow the open roadbook, the plain constants stay', () => {
  expect([Constants.TULIP_WIDTH, Constants.NOTES_WIDTH, getCapCoordReserved()]).toEqual([199, 199, 26])
  setCurrentFormat('cross_country_dakar')
  // Changes only a throwaway: the getter makes a new object at each read.
  Constants.TRACK_START.x = 0
  expect(Constants).toMatchObject({ TULIP_WIDTH: 239, NOTES_WIDTH: 159, TRACK_START: { x: 119.5, y: 84 } })
  expect([TULIP_WIDTH, TRACK_START, getCapCoordReserved()]).toEqual([199, { x: 99.5, y: 84 }, 0])
})

test('a format of another version is drawn like cross country', () => {
  expect([tulipWidthFor('kart' as Format), notesWidthFor('kart' as Format)]).toEqual([199, 199])
})
