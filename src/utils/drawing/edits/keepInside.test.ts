/*
 * Checks where keepInside puts elements in a cell of 199 by 135. Its default margin of 4 leaves 4
 * to 195 across and 4 to 131 down.
 */
import { expect, it } from 'vitest'
import type { LayeredElement } from '@/model/elements'
import { keepInside } from './keepInside'

const cell = { width: 199, height: 135 }

// The first icon, 50 wide, needs 25 on either side of its middle: 195 - 25 = 170 across and 4 + 25
// = 29 down.
it.each<[string, LayeredElement, Partial<LayeredElement>]>([
  ['an icon that sticks out', { type: 'Icon', eId: 'i', x: 190, y: -20, w: 50 }, { x: 170, y: 29 }],
  ['an icon that lies inside', { type: 'Icon', eId: 'i', x: 60, y: 70, w: 50 }, { x: 60, y: 70 }],
  ['a short text', { type: 'Text', eId: 't', text: 'Gate', x: 60, y: 70 }, { x: 60, y: 70, fontSize: 18 }],
  [
    'an arrow that sticks out',
    {
      type: 'ArrowDistance',
      eId: 'a',
      points: [
        { x: 210, y: 40 },
        { x: 210, y: 96 },
      ],
    },
    {
      points: [
        { x: 190.5, y: 40 },
        { x: 190.5, y: 96 },
      ],
    },
  ],
  [
    'a stroke wider than the cell',
    {
      type: 'Line',
      eId: 'l',
      path: [
        ['M', 0, 10],
        ['L', 382, 30],
      ],
      left: 191,
      top: 20,
    },
    { left: 99.5, top: 20, scaleX: 0.5, scaleY: 0.5 },
  ],
])('%s', (_, element, placed) => {
  // Compares the fields named in the row and ignores the others.
  expect(keepInside(element, cell)).toMatchObject(placed)
})

it('a sentence is pasted whole', () => {
  const text = 'Keep left of the wall, then ford the river and follow the sandy ruts up to the gate.'
  const pasted = keepInside({ type: 'Text', eId: 't', text, x: 25, y: 25 }, cell)
  // x is the middle of the text, so half the width reaches back to its left edge, which must not
  // pass the cell's.
  expect(Number(pasted.x) - Number(pasted.type === 'Text' && pasted.width) / 2).toBeGreaterThanOrEqual(0)
  expect(pasted).toMatchObject({ fontSize: expect.toSatisfy((size: number) => size >= 12) as number })
})
