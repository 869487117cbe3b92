/*
 * Checks that a track half without a road type gets one from the road leading into it.
 */
import { expect, it } from 'vitest'
import { getEmptyWaypoint } from './emptyWaypoint'
import { inheritTrackType, trackOf } from './trackTypes'
import type { Waypoint } from './types'

function typed(inType?: number, outType?: number): Waypoint {
  const waypoint = getEmptyWaypoint()
  const track = trackOf(waypoint.tulip)!
  track.roadIn.typeId = inType
  track.roadOut.typeId = outType
  return waypoint
}

const inherited = (waypoint: Waypoint) => {
  const track = trackOf(waypoint.tulip)!
  return [track.roadIn.t_inheritedTrackType, track.roadOut.t_inheritedTrackType]
}

// The previous road out decides, not its road in: 4 and 8 give 8. A typed 0 falls through `||` to
// 8.
it.each([
  [typed(), typed(4, 8), [8, 8]],
  [typed(4), typed(undefined, 8), [4, 4]],
  [typed(undefined, 17), typed(undefined, 8), [8, 17]],
  [typed(0), typed(undefined, 8), [8, 8]],
])('takes the road type over from the waypoint before (case %#)', (waypoint, previous, expected) => {
  expect(inherited(inheritTrackType(waypoint, previous))).toEqual(expected)
})

it('passes an inherited type on, and leaves alone what is right already', () => {
  const second = inheritTrackType(typed(), typed(undefined, 8))
  // `second` has no typed out type, so this 8 comes from its inherited one.
  const third = inheritTrackType(typed(), second)
  expect(inherited(third)).toEqual([8, 8])
  // `toBe` compares identity: types that already match return the same object, not a copy.
  expect(inheritTrackType(third, second)).toBe(third)
})
