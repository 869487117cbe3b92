import { expect, test } from 'vitest'
import { wordPainter } from './paintedWords'

/** Three letters, each an em wide and four columns, with ink in the middle one alone. */
const painted = {
  ...{ advance: 3, left: 0, bottom: 0, width: 3, height: 1, columns: 12, rows: 1 },
  stencil: new Uint8Array([0b11110000, 0b11111111]),
}
const paint = wordPainter({ regular: { 漢字帳: painted }, bold: {} })

test('a word that is cut off is cut out of its picture', () => {
  expect(paint('漢字帳', false)).toBe(painted)
  expect(paint('漢字', false)).toMatchObject({
    advance: 2,
    columns: 8,
    stencil: new Uint8Array([0b11110000]),
  })
  expect(paint('字', false)).toMatchObject({ advance: 1, columns: 4, stencil: new Uint8Array([0b00001111]) })
  expect(paint('漢', true).stencil).toEqual(new Uint8Array([0xff]))
})
