/*
 * Checks a drag of the whole box and one of its left edge.
 */
import { expect, test } from 'vitest'
import { dragCropBox } from './cropBox'

test('a crop stays inside its picture and large enough to grab', () => {
  const box = { left: 0.1, top: 0.2, right: 0.5, bottom: 0.6 }
  const all = { left: true, top: true, right: true, bottom: true }
  const moved = dragCropBox(box, all, { x: 0.9, y: -0.9 })
  expect(moved.left).toBeCloseTo(0.6)
  expect(moved).toMatchObject({ top: 0, right: 1 })
  // The right edge at 0.5 less the smallest size of 0.05 stops the left one at 0.45.
  expect(dragCropBox(box, { left: true }, { x: 0.9, y: 0.9 })).toEqual({ ...box, left: 0.45 })
})
