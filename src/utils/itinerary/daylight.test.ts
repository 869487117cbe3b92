/*
 * Checks sunrise and sunset from the raw minutes up to the printed texts, and the zone offsets
 * that they rest on. Fixed dates and positions keep the results independent of the clock of the
 * computer that runs them.
 */
import { expect, test } from 'vitest'
import { utcOffsetMinutes } from '../data/timeZones'
import { daylightFigures, daylightWindow, itineraryDaylight, routeTimeZone } from './daylight'

test('sunrise and sunset are those of the almanac, by the clocks of the place', () => {
  expect(daylightWindow('2026-06-21', 40, -4, 120)).toEqual({
    sunrise: 407,
    sunset: 1308,
    daylightMinutes: 901,
  })
  // Without an offset the minutes are in UTC. The day exceeds 720 minutes even at the equator,
  // since refraction and the sun's upper edge widen the hour angle to about 90.83 degrees, and
  // eight minutes for each make 727.
  expect(daylightWindow('2026-03-20', 0, 0)).toEqual({ sunrise: 364, sunset: 1091, daylightMinutes: 727 })
  expect(itineraryDaylight('2026-06-21', 48.8566, 2.3522, routeTimeZone(48.8566, 2.3522))).toEqual({
    sunrise: '05:47',
    sunset: '21:58',
  })
  expect(routeTimeZone(24.7, 46.7)).toBe('Asia/Riyadh')
  expect(routeTimeZone(91, 0)).toBeNull()
})

test('where the sun stays up or down, the figures say so', () => {
  const figures = (date: string) => daylightFigures(daylightWindow(date, 78, 15))
  expect(figures('2026-06-21')).toEqual({ sunrise: 'no sunset', sunset: 'no sunset' })
  expect(figures('2026-12-21')).toEqual({ sunrise: 'no sunrise', sunset: 'no sunrise' })
})

test('no date, no position or no zone gives no figures, never those of this computer', () => {
  expect(daylightWindow('2026-13-01', 40, 0)).toBeNull()
  expect(daylightWindow('21/06/2026', 40, 0)).toBeNull()
  expect(daylightWindow('2026-06-21', 91, 0)).toBeNull()
  expect(itineraryDaylight('2026-06-21', 40, 0, 'Nowhere/Else')).toBeNull()
  expect(daylightFigures(null)).toEqual({ sunrise: '', sunset: '' })
})

// Summer time makes the offset depend on the date, and zones west of Greenwich give negative
// minutes.
test.each([
  ['Europe/Paris', '2025-07-01', 120],
  ['Europe/Paris', '2025-01-15', 60],
  ['UTC', '2025-01-15', 0],
  ['Asia/Kolkata', '2025-01-15', 330],
  ['America/St_Johns', '2025-01-15', -210],
  ['Europe/Paris', '2025-13-01', null],
  ['', '2025-01-15', null],
])('the clocks of %s on %s', (zone, date, offset) => expect(utcOffsetMinutes(zone, date)).toBe(offset))
