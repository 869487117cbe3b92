/*
 * Checks how typed or stored time texts become numbers and how numbers are printed again. Times of
 * day and durations are tested apart, because the same text can mean different things: "10" is no
 * time of day, but a duration of ten minutes.
 */
import { expect, test } from 'vitest'
import {
  addMinutesToClockTime,
  clockToMinutes,
  formatDuration,
  formatMinutesToTime,
  formatTimeString,
  parseAllotedTimeToSeconds,
  parseDuration,
} from './clockTexts'

test.each([
  ['7:05', 425],
  [' 07:05:30', 425],
  [':30', 30],
  ['10', null],
  ['x:30', null],
  ['', null],
])('the time of day %j is %s minutes past midnight', (text, minutes) => {
  expect(clockToMinutes(text)).toBe(minutes)
})

test.each([
  ['45', 45],
  ['45 min', 45],
  [' 1:30 ', 90],
  ['0:12', 12],
  [':30', 30],
  ['2:', 120],
  ['7.5', 8],
  ['1:05:59', 66],
  ['0:00', null],
  ['-5', null],
  ['abc', null],
  ['1:x', null],
  ['', null],
])('the duration %j is %s minutes', (text, minutes) => {
  expect(parseDuration(text)).toBe(minutes)
})

test('a duration can have seconds', () => {
  // More than three parts count as no duration, so "1:2:3:4" gives 0.
  expect(['7.5', '1:10:30', '1:2:3:4'].map(parseAllotedTimeToSeconds)).toEqual([450, 4230, 0])
})

test('a read duration shows whole minutes', () => {
  // Minutes are rounded before they are printed, so 1.5 becomes 2 and shows "0:02".
  expect([90, 1.5, 5, 0, null, undefined].map(formatDuration)).toEqual(['1:30', '0:02', '0:05', '', '', ''])
})

test('durations count started minutes and do not wrap', () => {
  expect([0, -5, 1, 60, 61, 3600, 90000].map(formatTimeString)).toEqual([
    '',
    '',
    '0:01',
    '0:01',
    '0:02',
    '1:00',
    '25:00',
  ])
})

test('clock times wrap past midnight either way and never print a sixtieth minute', () => {
  expect(addMinutesToClockTime('23:50', 20)).toBe('00:10')
  expect(addMinutesToClockTime('soon', 30)).toBe('00:30')
  expect(formatMinutesToTime(-1)).toBe('23:59')
  // Rounding comes before the split into hours and minutes; otherwise 59.6 would print "00:60".
  expect(formatMinutesToTime(59.6)).toBe('01:00')
  expect(formatMinutesToTime(1439.7)).toBe('00:00')
})
