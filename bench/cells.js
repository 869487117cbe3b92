/*
 * Times the drawing of 100 roadbook cells that hold no drawing yet. Preparation starts the
 * program, opens a roadbook of 400 junctions and keeps the components of the cells past the first
 * 50 in the page's global undrawn. Each run takes the next 100 off that list and awaits them one
 * after another, so no cell is drawn twice. The page takes the time itself, which leaves the way
 * to and from it out.
 */
import { startProgram } from '../scripts/program.js'

/**
 * Cells per run, and the base of the limit: 5 ms each, so 500 ms. With two cells in each of 400
 * rows, 750 remain after the first 50: enough for seven runs, of which the bench makes six.
 */
const CELLS = 100

/** A roadbook of drawn junctions with a note each, whose rows out of view hold nothing yet. */
const openRoadbook = `(async () => {
  const road = (x, y, typeId) => ({ type: 'Road', eId: x + ' ' + y, end: { x, y }, typeId })
  const icon = { type: 'Icon', eId: 'icon', x: 150, y: 100, src: '/icons/90b3db00-b6bf-4f20-bfd4-2dbabb7ce4ba.svg' }
  const text = { type: 'Text', eId: 'text', x: 99, y: 50, width: 180, text: 'Ford, then sandy ruts' }
  store.commit('resetRoadbook', store.state.view)
  await store.dispatch('addWaypoint', {})
  const route = store.state.roadbook.roadbook
  const [one] = route.waypoints
  const waypoints = Array.from({ length: 400 }, (_, index) => ({
    ...one,
    t_uuid: 'point-' + index,
    waypointid: index,
    lat: 45 + index * 1e-2,
    tulip: { elements: [road(50, 0, 18), road(-35, -35, 17), ...one.tulip.elements, icon] },
    notes: { elements: [icon, text] },
  }))
  store.commit('setState', { roadbook: { ...route, waypoints } })
  store.commit('recalculateDistances')
  await new Promise((done) => setTimeout(done, 500))
  const cells = [...document.querySelectorAll('.tulipcanvas, .notescanvas')]
  globalThis.undrawn = cells.slice(50).map((cell) => cell._drawingComponent)
})()`

/** Opens the next ones for editing; answers the time that it took. */
const drawCells = `(async () => {
  const cells = undrawn.splice(0, ${CELLS})
  const started = performance.now()
  for (const cell of cells) await cell.renderAll(true)
  return performance.now() - started
})()`

/** @type {import('./shared/figure').TimeFigure} */
export default {
  name: `${CELLS} drawing cells from nothing`,
  limitMs: 5 * CELLS,
  async prepare() {
    const program = await startProgram()
    // Must come before the first run, which reads the list that this script leaves in the page.
    await program.page.evaluate(openRoadbook)
    return { run: () => program.page.evaluate(drawCells), end: () => program.stop() }
  },
}
