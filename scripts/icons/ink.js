/** Measures what is drawn of an icon, so that it can be laid exactly over another picture. */
import { Resvg } from '@resvg/resvg-js'

const SIDE = 500
/** Fainter points are the soft edge of a line. */
const VISIBLE = 40

/** The drawn part's size and the way from the icon's middle to its own, in icon widths. @param {string} svg */
export function inkOf(svg) {
  const { pixels } = new Resvg(svg, { fitTo: { mode: 'width', value: SIDE } }).render()
  let [left, top, right, bottom] = [SIDE, SIDE, 0, 0]
  for (let y = 0; y < SIDE; y++)
    for (let x = 0; x < SIDE; x++) {
      if (pixels[(y * SIDE + x) * 4 + 3] < VISIBLE) continue
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y + 1)
    }
  const share = (/** @type {number} */ length) => Math.round((length / SIDE) * 1000) / 1000
  return {
    unitW: share(right - left),
    unitH: share(bottom - top),
    offX: share((left + right - SIDE) / 2),
    offY: share((top + bottom - SIDE) / 2),
  }
}
