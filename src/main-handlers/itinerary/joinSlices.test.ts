/*
 * Joins two plain slices of different shades and looks at the rows around their border.
 */
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { joinSlices } from './joinSlices'

function slice(height: number, shade: number): string {
  const picture = new PNG({ width: 4, height })
  picture.data.fill(shade)
  return `data:image/png;base64,${PNG.sync.write(picture).toString('base64')}`
}

test('pictures of a pane lie below each other, at the density of the screen', async () => {
  const slices = [
    { dataUrl: slice(6, 10), offset: 0 },
    { dataUrl: slice(6, 20), offset: 3 },
  ]
  // A width of 4 pixels for 2 CSS pixels makes the scale 2: the sheet is 10 rows high, and the
  // second slice starts at row 6, where only four of its six rows fit.
  const pane = { dir: '', filepath: '', slices, cssWidth: 2, cssHeight: 3, fullHeight: 5 }
  const { width, height, data } = PNG.sync.read(Buffer.from(await joinSlices(pane)))
  expect([width, height]).toEqual([4, 10])
  // A row takes 16 bytes, four pixels of four.
  expect([data[0], data[5 * 16], data[6 * 16], data[9 * 16]]).toEqual([10, 10, 20, 20])
})
