/*
 * Checks both directions between numbers and text: how coordinates are written, and which typed
 * queries are read back as a position. The last test follows a query through to the map feature.
 */
import { expect, test } from 'vitest'
import { CoordFormat } from '@/model/types'
import { buildCoordinateGeocoderFeatures, parseCoordinateSearch } from './coordinateSearch'
import { coordsToString, latToString, lonToString } from './coordinateTexts'

// 40.99999999 must carry over into 41 full degrees instead of showing 60 minutes.
test.each([
  [latToString(40.7148), "40°42.888'N"],
  [lonToString(-74.00598), "74°00.359'W"],
  [latToString(40.99999999), "41°00.000'N"],
  [latToString(0), "0°00.000'N"],
  [lonToString(-74.00598, CoordFormat.decimal_degrees), '-74.00598°'],
  [coordsToString({ lat: 0.5, lon: -0.5 }), "0°30.000'N\n0°30.000'W"],
  [coordsToString(undefined), ''],
])('a coordinate reads %s', (text, expected) => expect(text).toBe(expected))

/**
 * Four places allow a difference below 0.00005 degrees, which covers text rounded to a thousandth
 * of a minute.
 */
const newYork = { lat: expect.closeTo(40.7148, 4), lon: expect.closeTo(-74.00598, 4) }
test.each([
  ['40.71480, -74.00598', newYork],
  ["40°42.888'N 74°00.359'W", newYork],
  ["40°42.888'N, 74°00.359'W", newYork],
  ['40°42\'53.3"N 74°00\'21.5"W', newYork],
  ['74.00598W, 40.7148', newYork],
  ['40.7N 74.0', { lat: 40.7, lon: 74 }],
  ['10 20', { lat: 10, lon: 20 }],
  ['45d30m10s N, 7E', { lat: expect.closeTo(45.50278, 4), lon: 7 }],
  ['-10 S, 20', { lat: -10, lon: 20 }],
  ['91, 10', null],
  ['10, 190', null],
  ['40N, 41N', null],
  ['40,7, -74,0', null],
  ['N40.5, 10', null],
  ['.5, 10', null],
  ['Marrakesh', null],
  ['', null],
])('the search for %j finds %j', (query, place) => expect(parseCoordinateSearch(query)).toEqual(place))

// The label is rounded, as 0.7148123 × 60 = 42.8887 reads 42.889, while the id and the centre keep
// every typed digit.
test('a typed position is offered exactly where it is', () => {
  expect(buildCoordinateGeocoderFeatures('40.7148123, -74')).toMatchObject([
    { id: 'coordinate.40.7148123,-74', center: [-74, 40.7148123], text: "Go to 40°42.889'N, 74°00.000'W" },
  ])
  expect(buildCoordinateGeocoderFeatures('Paris')).toEqual([])
})
