/*
 * Checks what typed durations and times of day become, durations sign by sign as the colon moves.
 */
import { expect, test } from 'vitest'
import { typedClockTime, typedDuration, withColon } from './typedTime'

/** Types one sign after the other, as a hand does. */
const typing = (signs: string) => typedDuration([...signs].reduce((text, sign) => withColon(text + sign), ''))

// While 1750 is typed it passes through 1:75; minutes are cut to 59 only at the end, or 17:50
// could never be reached.
test.each([
  ['130', '1:30'],
  ['1230', '12:30'],
  ['0005', '0:05'],
  ['1750', '17:50'],
  ['45', '0:45'],
  ['90', '1:30'],
  ['1:05', '1:05'],
  ['1:75', '1:59'],
  ['0', ''],
  [':30', '0:30'],
  ['2:', '2:00'],
  ['x', ''],
])('typed as %s, a target time is %s', (signs, time) => expect(typing(signs)).toBe(time))

// Foreign letters refuse the text before signs are dropped; otherwise "1 h after sunset" would
// become 01:00.
test.each([
  ['730', '07:30'],
  ['7', '07:00'],
  ['23:59', '23:59'],
  ['1830', '18:30'],
  ['18h30', '18:30'],
  ['2400', undefined],
  ['7:30 pm', undefined],
  ['1 h after sunset', undefined],
  ['', undefined],
])('typed as %s, a time of day is %s', (text, time) => expect(typedClockTime(text)).toBe(time))
