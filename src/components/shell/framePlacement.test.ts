/*
 * Checks the placing of frames with numbers that can be worked out by hand from one room and one
 * frame.
 */
import { expect, test } from 'vitest'
import { centre, clampIntoView, placeProperties } from './framePlacement'

const room = { left: 0, top: 30, width: 1200, height: 870 }
const frame = { width: 400, height: 300 }

// The left edge stops at 1200 - 400 - 10 = 790 and the top at 30 + 870 - 300 - 10 = 590. Beside
// the roadbook a gap of 12 is kept: 640 - 400 - 12 = 228, or 560 + 12 = 572.
test.each([
  ['where it is asked for', { left: '120px', top: '200px' }, undefined, { left: 120, top: 200 }],
  ['at a share of the window', { left: '40%', top: '30%' }, undefined, { left: 480, top: 261 }],
  ['with room for itself on the right', { left: 900, top: 100 }, undefined, { left: 790, top: 100 }],
  ['off the edge', { left: 5, top: 0 }, undefined, { left: 10, top: 30 }],
  ['beside the roadbook', { left: 900, top: 100 }, { left: 640 }, { left: 228, top: 100 }],
  ['beside a roadbook on the left', {}, { right: 560 }, { left: 572, top: 30 }],
  ['beside a roadbook that leaves little room', {}, { right: 900 }, { left: 790, top: 30 }],
  ['above the lower edge', { left: 100, top: 880 }, undefined, { left: 100, top: 590 }],
])('a properties pane opens %s', (_, wanted, roadbook, place) =>
  expect(placeProperties(room, frame, wanted, roadbook)).toEqual(place),
)

test('the title bar of a frame stays within reach', () => {
  expect(centre(room, { width: 400, height: 2000 })).toEqual({ left: 400, top: 30 })
  // At least 120 pixels stay visible on the right, and 40 at the bottom: 1200 - 120 = 1080 and 30
  // + 870 - 40 = 860.
  expect(clampIntoView({ left: 5000, top: 5000 }, room, frame)).toEqual({ left: 1080, top: 860 })
  expect(clampIntoView({ left: -5000, top: -50 }, room, frame)).toEqual({ left: -270, top: 30 })
  expect(clampIntoView({ left: 900, top: 700 }, room, frame)).toEqual({ left: 900, top: 700 })
})
