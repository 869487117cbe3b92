/*
 * Makes QR codes and puts them into a cell's drawing as icons, either dropped from the palette or
 * asked for through the emitter. Both kinds get their picture from codeOf and enter the drawing
 * through addCode. The URL code then opens its properties, while the position code is complete at
 * once.
 */
import { generateBrandedQr } from '@/components/qr/generateBrandedQr'
import { geoUrl } from '@/components/qr/geoUrl'
import { settings } from '@/configs/settings'
import { emitter } from '@/emitter'
import type { IconElement, Point } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import { addElements, findIconByName } from '@/utils/drawing/edits/elements'
import type { Command } from '@/utils/route/commands/command'
import type { DrawingBase } from '../DrawingBase'
import { askForProperties, showIconProperties, type ClickPlace } from './properties'
import { rearrange } from './rearrange'

/** A code printed smaller than this does not scan. */
const QR_DROP_WIDTH = 80

/**
 * A request has no dragged icon, so there is no offset to take off the pointer.
 */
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
  const middle = { clientX: left + width / 2, clientY: top + height / 2 }
  // An existing URL code is opened for editing rather than joined by a second one.
  const code = cell.waypoint && findIconByName(cell.waypoint, cell.kind, 'QR URL')
  const record = catalogue.findByName('QR URL')
  if (code) showIconProperties(cell, middle, code)
  else if (record) await dropUrlCode(cell, record, middle)
}

export async function dropUrlCode(cell: DrawingBase, record: IconRecord, event: ClickPlace): Promise<void> {
  // A waypoint that already has its own address gets no further code.
  if (cell.waypoint?.customURL) return
  const url = settings.VL_DEFAULT_QR_URL
  const src = url && (await codeOf(url))
  // Null means that the making failed. A missing default address gives another empty value and
  // goes on, with an icon that has no src or url yet.
  if (src === null) return
  // Without an address of its own it goes when the pane closes.
  const code = src ? { src, url } : {}
  askForProperties(cell, record, addCode(cell, record, { ...code, x: 100, y: 64 }), event)
}

export async function dropPositionCode(
  cell: DrawingBase,
  record: IconRecord,
  at: Point,
  grab: Point,
): Promise<void> {
  const { scene } = cell
  if (!scene) return
  const qrUrl = geoUrl(scene.waypoint)
  const src = await codeOf(qrUrl)
  if (!src) return
  // Pointer minus grab is the dragged icon's corner, and half the width leads to its middle:
  // pointer 200, grab 15 gives 200 - 15 + 40 = 225. Road rally notes ignore the pointer: a cell of
  // 300 by 200 puts the code at 150, 90.
  const half = QR_DROP_WIDTH / 2
  const place =
    scene.format === 'road_rally' && cell.kind === 'notes'
      ? { x: scene.size.width / 2, y: scene.size.height / 2 - 10 }
      : { x: at.x - grab.x + half, y: at.y - grab.y + half }
  addCode(cell, record, { src, targetType: cell.kind, qrUrl, angle: 0, ...place })
}

/** Draws a code after the palette's icon. */
function addCode(
  cell: DrawingBase,
  { type: _, ...record }: IconRecord,
  fields: Omit<IconElement, 'type' | 'eId'>,
): { eId: string; drop?: Command } {
  const eId = crypto.randomUUID()
  // The fields come last, so they override what the palette's record says, its width included.
  const code: IconElement = { ...record, type: 'Icon', eId, w: QR_DROP_WIDTH, ...fields }
  cell.toSelect = [eId]
  // The command goes back to the caller, which hands it to the properties pane along with the eId.
  const drop = cell.edit((waypoint) => rearrange(cell, addElements(waypoint, cell.kind, code), eId))
  return { eId, drop }
}

export async function codeOf(text: string): Promise<string | null> {
  try {
    // The await has to stay inside the try, or a rejection would get past the catch. Callers check
    // for null instead of catching.
    return await generateBrandedQr(text)
  } catch (error) {
    console.error('[cell] no QR code could be made', error)
    return null
  }
}
