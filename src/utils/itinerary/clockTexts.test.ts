import { expect, test } from 'vitest'
import {
  addMinutesToClockTime,
  clockToMinutes,
  formatDuration,
  formatMinutesToTime,
  formatTimeString,
  parseAllotedTimeToSeconds,
  parseClockTime,
  parseDuration,
  parseTimeOfDay,
  parseTimeToMinutes,
} from './clockTexts'

test.each([
  // text, parseClockTime, clockToMinutes, parseTimeOfDay, parseTimeToMinutes, parseAllotedTimeToSeconds
  ['7:05', 425, 425, 425, 425, 25500],
  ['07:05:30', 0, 425, 425, 425, 25530],
  [' 07:05', 0, 425, 425, 425, 25500],
  [':30', 0, null, 30, 30, 0],
  ['x:30', 0, null, null, 30, 0],
  ['10', 0, null, null, 0, 600],
  ['99:99', 6039, 6039, 6039, 6039, 362340],
  ['', 0, null, null, 0, 0],
] as const)('%j is read by each rule in its own way', (text, strict, clock, ofDay, lenient, alloted) => {
  expect([
    parseClockTime(text),
    clockToMinutes(text),
    parseTimeOfDay(text),
    parseTimeToMinutes(text),
    parseAllotedTimeToSeconds(text),
  ]).toEqual([strict, clock, ofDay, lenient, alloted])
})

test.each([
  ['45', 45],
  [' 1:30 ', 90],
  [':30', 30],
  ['1:', 60],
  ['1:05:59', 65],
  ['1h', 1],
  ['0:00', null],
  ['-5', null],
  ['abc', null],
  ['1:x', null],
  ['', null],
])('the typed duration %j is %s minutes', (text, minutes) => {
  expect(parseDuration(text)).toBe(minutes)
})

test('a read duration shows whole minutes', () => {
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
  expect(formatMinutesToTime(59.6)).toBe('01:00')
  expect(formatMinutesToTime(1439.7)).toBe('00:00')
})
