/*
 * Feeds the review helpers small routes and lists of ids and compares the status, uuid, action or
 * run state they return. The status and route cases share one waypoint builder, while the case of
 * overlapping runs passes the lists returned by one call on to the next.
 */
import { expect, test } from 'vitest'
import type { ReviewStatus } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint } from '@/model/types'
import {
  keymapAction,
  markGenerating,
  nextReviewableUuid,
  reviewStatusOf,
  shouldRegenerateTulip,
  unmarkGenerating,
} from './review'

function tulip(t_uuid: string, status?: string, hasDraftedRoad = false): Waypoint {
  const waypoint = { ...getEmptyWaypoint(), t_uuid }
  const road = { type: 'Road', eId: 'road', t_auto: true } as const
  const elements = [...waypoint.tulip.elements, ...(hasDraftedRoad ? [road] : [])]
  // The cast lets a stored value that is no known status, such as 'old', reach the fallback on
  // drafted roads.
  return { ...waypoint, tulip: { elements, t_reviewStatus: status as ReviewStatus } }
}

test.each([
  ['approved', true, 'approved'],
  ['old', true, 'auto'],
  ['old', false, undefined],
])('a tulip marked "%s" (drafted roads: %s) is %s', (stored, hasRoad, status) => {
  expect(reviewStatusOf(tulip('a', stored, hasRoad))).toBe(status)
})

test.each([
  ['c', 'a'],
  ['a', 'c'],
  ['elsewhere', 'a'],
])('the review goes on from %s to %s', (from, to) => {
  // From 'c' the search meets 'd' (edited) and wraps round to 'a'. An unknown uuid has index -1,
  // and -1 + 1 starts it at 'a'.
  const route = [tulip('a', 'auto'), tulip('b', 'approved'), tulip('c', 'auto'), tulip('d', 'edited')]
  expect(nextReviewableUuid(route, from)).toBe(to)
  // 'a' is still 'auto' here, but the tulip just left is not offered again.
  expect(nextReviewableUuid(route.slice(0, 2), 'a')).toBeNull()
})

test.each([
  ['auto', true],
  [undefined, true],
  ['approved', false],
  ['edited', false],
] as const)('a tulip marked "%s" is drafted again: %s', (status, isDrafted) => {
  expect(shouldRegenerateTulip(status)).toBe(isDrafted)
})

test('keys are those that the review shows', () => {
  // 'toString' is inherited by plain objects, so it gives null only because own keys are checked.
  const keys = ['A', 'E', 'Enter', 'enter', 'Tab', 'toString', undefined]
  expect(keys.map((key) => keymapAction(key))).toEqual(['approve', 'edit', 'approve', null, null, null, null])
})

test('runs that overlap count each waypoint once and end together', () => {
  const first = markGenerating([], [], ['x', 'y', ''])
  const second = markGenerating(first.active, first.seen, ['y', 'z'])
  expect(second).toEqual({ active: ['x', 'y', 'z'], seen: ['x', 'y', 'z'], total: 3 })
  // The repeated 'x' and the unknown id change nothing.
  expect(unmarkGenerating(second.active, ['x', 'x', 'elsewhere'])).toEqual({
    active: ['y', 'z'],
    drained: false,
  })
  expect(unmarkGenerating(['y'], ['y'])).toEqual({ active: [], drained: true })
})
