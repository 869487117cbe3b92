/*
 * Checks small helpers of the planner by plain values: stepping between posts, reading a dropped
 * icon, shifting a popup into view and editing a contact.
 */
import { expect, test } from 'vitest'
import type { SafetyPost } from '@/utils/safetyPlan/posts'
import { withContactValue } from './contactFields'
import { droppedIconId, dragText } from './map/drops'
import { steppedPost } from './map/plannerEvents'
import { shiftInto } from './map/keepPopupInView'

// Steps go round at both ends: 9 leads on to 3, and 3 back to 9. A start between posts goes to the
// nearest one in that direction, so 4 leads on to 6.
test.each([
  [-1, 1, 3],
  [-1, -1, 9],
  [9, 1, 3],
  [3, -1, 9],
  [4, 1, 6],
  [8, -1, 6],
  [2, -1, 9],
] as const)('from waypoint %d a step of %d leads to the post at %d', (from, step, to) => {
  const posts = [3, 6, 9].map((index) => ({ index }) as SafetyPost)
  expect(steppedPost(posts, from, step)?.index).toBe(to)
})

test('only the planner’s own icons can be dropped on the map', () => {
  const dropped = (text: string) => droppedIconId({ getData: () => text })
  expect(dropped(dragText('steward'))).toBe('steward')
  expect(['', 'null', 'Gate', '{"type":"safety-icon","iconId":5}'].map(dropped)).toEqual(
    Array(4).fill(undefined),
  )
})

test('a popup moves no further than it must, and shows its start where it is too long', () => {
  // The answer is how far the start lies past its bound: -30 minus 8 is -38.
  expect(shiftInto(-30, 200, 8, 500)).toBe(-38)
  expect(shiftInto(300, 520, 8, 500)).toBe(20)
  expect(shiftInto(0, 900, 8, 500)).toBe(-8)
  expect(shiftInto(10, 400, 8, 500)).toBe(0)
})

test('a value that is cleared leaves a contact', () => {
  // A blank value removes the field.
  expect(withContactValue({ name: 'Eve', phone: '1' }, 'phone', ' ')).toEqual({ name: 'Eve' })
  expect(withContactValue(undefined, 'callSign', ' Ford ')).toEqual({ callSign: 'Ford' })
})
