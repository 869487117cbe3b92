/*
 * Pins down the plane geometry, the compass names, the offsets from a track and the title casing
 * with small worked cases. Positions are given in metres from a point on the equator, where a
 * degree of longitude is as long as one of latitude, so expected distances can be read straight
 * from the numbers.
 */
import { expect, test } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { createSafetyIcon, createSafetyLabel, createSafetyPolygon } from '@/model/safety/items'
import {
  compassPoint,
  distanceToRingM,
  lengthMetres,
  M_PER_DEG,
  offsetFromTrack,
  pointInPolygon,
  polygonOffsetFromTrack,
} from './geometry'
import { titleCase } from './titleCase'

/** Metres north and east of a place on the equator. */
const at = (north: number, east: number) => ({ lat: north / M_PER_DEG, lng: east / M_PER_DEG })
/**
 * Four corners, with the first not repeated: ring functions close it themselves, while
 * `lengthMetres` walks three sides and gives 300.
 */
const square = [at(0, 0), at(0, 100), at(100, 100), at(100, 0)]

test('a marshal on the tape of an area stands in it', () => {
  // 1.5 m outside the east edge is within the 2 m tolerance, 2.5 m is not, and a tolerance of 0
  // leaves just the true inside.
  expect(pointInPolygon(at(50, 101.5), square)).toBe(true)
  expect(pointInPolygon(at(50, 102.5), square)).toBe(false)
  expect(pointInPolygon(at(50, 101.5), square, 0)).toBe(false)
  expect(pointInPolygon(at(50, 50), square, 0)).toBe(true)
  expect(distanceToRingM(at(50, 90), square)).toBeCloseTo(10, 3)
  // A ring without corners has no edge, and the minimum of nothing is Infinity.
  expect(distanceToRingM(at(0, 0), [])).toBe(Infinity)
})

test.each([
  [0, 'N'],
  [22.5, 'NE'],
  [337.5, 'N'],
  [720, 'N'],
  [-45, 'NW'],
])('%d degrees is %s', (bearing, point) => expect(compassPoint(bearing)).toBe(point))

test('items are measured from the nearest point of the track', () => {
  const track = [0, 100, 200].map((north) => {
    const { lat, lng: lon } = at(north, 0)
    return { ...getEmptyWaypoint(), lat, lon }
  })
  const offset = (metres: number, index: number) => ({ metres: expect.closeTo(metres, 0), index })
  // 160 m north lies 0.6 of the way from the second point to the third, so the third, index 2, is
  // nearer.
  expect(offsetFromTrack(createSafetyIcon('steward', at(160, 30)), track)).toEqual(offset(30, 2))
  expect(offsetFromTrack(createSafetyIcon('steward', at(30, 40)), track.slice(0, 1))).toEqual(offset(50, 0))
  expect(offsetFromTrack(createSafetyLabel(0, 0, 'Gate'), track)).toBeNull()
  // The corners lie 90, 25 and 60 m east of the track; the second wins, and at 110 m north its
  // nearest point is index 1.
  const area = createSafetyPolygon([at(110, 90), at(110, 25), at(190, 60)])
  expect(polygonOffsetFromTrack(area, track)).toEqual(offset(25, 1))
  expect(polygonOffsetFromTrack(area, [])).toBeNull()
  expect(lengthMetres(square)).toBeCloseTo(300, 0)
})

test.each([
  ['set the post area of a stage', 'Set the Post Area of a Stage'],
  ['the PDF export', 'The PDF Export'],
  ['(draft) notes', '(Draft) Notes'],
  ['SS1 start', 'SS1 Start'],
  ['Service in', 'Service in'],
  [' in a', ' in a'],
])('%j reads %j as a title', (text, title) => expect(titleCase(text)).toBe(title))
