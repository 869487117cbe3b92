import type { IconElement, LayeredElement } from '../../../model/elements'
import type { Waypoint } from '../../../model/types'
import { changeElement, elementsOf, withElements } from '../../../utils/drawingEdits/elements'
import { generateBrandedQr } from '../../qr/generateBrandedQr'
import type { DrawingCell } from '../DrawingCell'

export function positionUri({ lat, lon }: Pick<Waypoint, 'lat' | 'lon'>): string {
  return `geo:${lat},${lon}?q=${lat},${lon}`
}

function isPositionCode(element: LayeredElement): element is IconElement {
  return element.type === 'Icon' && (element.name === 'QR GPS' || element.name === 'Lat Lon QRCode')
}

/**
 * Makes the cell's position code anew when the waypoint lies elsewhere than the code says. It is no
 * step of the history: it belongs to the move, whose undo brings the old code back.
 */
export async function renewPositionCode(cell: DrawingCell, hasMoved: boolean): Promise<void> {
  const { waypoint } = cell
  const code = waypoint && elementsOf(waypoint, cell.kind).find(isPositionCode)
  if (!code) return
  const uri = positionUri(waypoint)
  // Codes of older roadbooks don't tell what they hold, and the organiser's have a shorter form.
  const isCurrent = code.qrUrl ? uri.startsWith(code.qrUrl) : !hasMoved
  if (isCurrent) return
  const src = await generateBrandedQr(uri)
  const now = cell.waypoint
  if (!now || positionUri(now) !== uri) return
  storeQuietly(
    cell,
    now,
    changeElement(now, cell.kind, code.eId, (element) => ({ ...element, src, qrUrl: uri }) as IconElement),
  )
}

/** Takes the icon of the waypoint's own address away with the address. */
export function dropUrlIcon(cell: DrawingCell): void {
  const { waypoint } = cell
  if (!waypoint) return
  const elements = elementsOf(waypoint, cell.kind)
  const kept = elements.filter((element) => element.type !== 'Icon' || element.name !== 'Custom URL')
  if (kept.length < elements.length) storeQuietly(cell, waypoint, withElements(waypoint, cell.kind, kept))
}

function storeQuietly({ store, kind }: DrawingCell, before: Waypoint, edited: Waypoint): void {
  if (edited === before) return
  const { waypointid, t_uuid } = before
  store.commit('updateWaypointLight', { waypointid, t_uuid, [kind]: edited[kind] })
}
