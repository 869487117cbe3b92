/*
 * Pins the precedence in distanceBoxColor: t_wps overrides t_close, t_close beats t_wpm, t_wpm
 * beats t_wpc, and an empty waypoint gives 'none'.
 */
import { expect, test } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { distanceBoxColor } from './rowLook'

test.each([
  [{ t_close: true, t_wpm: true }, '#8ffe89'],
  [{ t_close: true, t_wps: true }, '#febaa1'],
  [{ t_wpm: true, t_wpc: true }, '#9de9ec'],
  [{}, 'none'],
])('the distance box of %o is %s', (fields, color) => {
  expect(distanceBoxColor({ ...getEmptyWaypoint(), ...fields })).toBe(color)
})
