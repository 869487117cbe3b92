/*
 * Answers two requests from the page's emitter by placing a QR code in the middle of a cell. Both
 * events carry a uuid, and a cell acts only on its own. An address request opens the properties of
 * a code that is already there before it thinks of adding one.
 */
import { emitter } from '@/emitter'
import { catalogue } from '@/model/icons/catalogue'
import { findIconByName } from '@/utils/drawing/edits/elements'
import type { DrawingBase } from '../DrawingBase'
import { dropPositionCode, dropUrlCode } from './dropping'
import { showIconProperties } from './properties'

const NO_GRAB = { x: 0, y: 0 }

/** Codes that the store's operations ask for: they come as if dropped in the middle. */
export function bindCodeRequests(cell: DrawingBase): () => void {
  const releases = [
    emitter.on('add-position-code', (uuid) => {
      if (uuid === cell.uuid) void addPositionCode(cell)
    }),
    emitter.on('enter-code-address', (uuid) => {
      if (uuid === cell.uuid) void enterAddress(cell)
    }),
  ]
  // Ends both subscriptions; until then the emitter holds on to the cell.
  return () => releases.forEach((release) => release())
}

async function addPositionCode(cell: DrawingBase): Promise<void> {
  const { scene } = cell
  const record = catalogue.findByName('QR GPS')
  if (!scene || !record) return
  const { width, height } = scene.size
  await dropPositionCode(cell, record, { x: width / 2, y: height / 2 }, NO_GRAB)
}

async function enterAddress(cell: DrawingBase): Promise<void> {
  const { left, top, width, height } = cell.container.getBoundingClientRect()
  // Window coordinates, as a click would have, unlike the scene coordinates used for the position
  // code.
  const middle = { clientX: left + width / 2, clientY: top + height / 2 }
  const code = cell.waypoint && findIconByName(cell.waypoint, cell.kind, 'QR URL')
  const record = catalogue.findByName('QR URL')
  if (code) showIconProperties(cell, middle, code)
  else if (record) await dropUrlCode(cell, record, middle)
}
