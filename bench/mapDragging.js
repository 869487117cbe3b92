/*
 * Measures how long the page's thread is busy per frame while the pointer drags over the large
 * map. A real mouse press starts the drag; the runs then send mousemove events from inside the
 * page.
 */
import { openLargeMap } from './shared/openLargeMap.js'

/**
 * Used in the page's loop and again as the divisor, so that the limit of 16 ms holds for one
 * frame.
 */
const FRAMES = 60

/** Moves the pressed pointer once a frame. */
const drag = `(async () => {
  const { left, top, width, height } = document.querySelector('#map').getBoundingClientRect()
  for (let frame = 0; frame < ${FRAMES}; frame++) {
    const place = { clientX: left + width / 2 + 20 + frame, clientY: top + height / 2, buttons: 1 }
    window.dispatchEvent(new MouseEvent('mousemove', place))
    await new Promise(requestAnimationFrame)
  }
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: 'a frame while a point is dragged on the map, in the page’s own thread',
  limitMs: 16,
  async prepare() {
    const { page, busy, end } = await openLargeMap()
    const box = await page.locator('#map').boundingBox()
    if (!box) throw new Error('There is no map')
    await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2)
    // Pressed once and not released between runs, so each run goes on with the same drag.
    await page.mouse.down()
    return { run: async () => (await busy(drag)) / FRAMES, end }
  },
}
