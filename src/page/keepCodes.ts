import { geoUrl } from '@/components/qr/geoUrl'
import { settings } from '@/configs/settings'
import { isIcon, type IconElement, type LayeredElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { deleteCustomUrlIcon } from '@/utils/drawing/edits/deleteElements'
import { changeElement, elementOf, elementsOf, POSITION_CODES } from '@/utils/drawing/edits/elements'
import {
  arrangeOrganizerNotes,
  isPlaceholderCode,
  ORG_QR_SIZE,
  qrPayloadFor,
  withCodes,
} from '@/utils/drawing/edits/organizerNotes'
import type { CellKind } from '@/utils/drawing/tulip/frame'
import { generateBrandedQr } from '@/components/qr/generateBrandedQr'
import { followEntries } from './followEntries'

const KINDS: readonly CellKind[] = ['tulip', 'notes', 'organizerNotes']

/**
 * Keeps the codes in the drawings true to their waypoints. What it writes is no step of the history: it belongs
 * to the edit, whose undo brings the old code back.
 */
export function keepCodes(store: ProgramStore): void {
  followEntries(store, (now, before) => keepCodesOf(store, now, before))
}

function keepCodesOf(store: ProgramStore, now: Waypoint, before: Waypoint | undefined): void {
  const hasMoved = before !== undefined && (now.lat !== before.lat || now.lon !== before.lon)
  const hasLostAddress = before?.customURL && !now.customURL
  if (now.organizerNotes) void keepOrganizerCodes(store, now, before)
  for (const kind of KINDS) {
    // A code may have been pasted from another waypoint.
    if (hasMoved || now[kind] !== before?.[kind]) void updateLatLonQRCode(store, now, kind, before)
    if (hasLostAddress) storeQuietly(store, now, kind, deleteCustomUrlIcon(now, kind))
  }
}

/** Makes position codes anew when the waypoint lies elsewhere than they say. */
async function updateLatLonQRCode(
  store: ProgramStore,
  waypoint: Waypoint,
  kind: CellKind,
  before: Waypoint | undefined,
): Promise<void> {
  const uri = geoUrl(waypoint)
  const wasHere = ({ eId }: LayeredElement) =>
    !before || (geoUrl(before) === uri && elementOf(before, kind, eId) !== undefined)
  // Codes of older roadbooks don't tell what they hold, and the organiser's have a shorter form.
  const isCurrent = (code: IconElement) =>
    code.qrUrl ? [uri, uri.split('?')[0]].includes(code.qrUrl) : wasHere(code)
  const codes = elementsOf(waypoint, kind)
    .filter(isIcon)
    .filter((icon) => POSITION_CODES.includes(icon.name ?? '') && !isCurrent(icon))
  if (!codes.length) return
  const src = await generateBrandedQr(uri)
  const { roadbook, revisions } = store.state.roadbook
  const now = roadbook.waypoints[revisions.indexOf(waypoint.t_uuid)]
  if (!now || geoUrl(now) !== uri) return
  const renew = (element: LayeredElement) => ({ ...element, src, qrUrl: uri }) as IconElement
  const renewed = codes.reduce((edited, { eId }) => changeElement(edited, kind, eId, renew), now)
  storeQuietly(store, now, kind, renewed)
}

/** The organiser's address codes follow the waypoint's address, and codes that came as pictures alone get theirs. */
async function keepOrganizerCodes(
  store: ProgramStore,
  waypoint: Waypoint,
  before: Waypoint | undefined,
): Promise<void> {
  const hasNewAddress = before !== undefined && before.customURL !== waypoint.customURL
  const pictures = new Map<string, { src: string; qrUrl: string; w?: number }>()
  for (const element of waypoint.organizerNotes!.elements) {
    if (element.type !== 'Icon') continue
    const isStale = hasNewAddress && element.name === 'QR URL'
    if (!isStale && !isPlaceholderCode(element)) continue
    const icon = isStale ? { name: element.name } : element
    const qrUrl = qrPayloadFor(icon, waypoint, settings.VL_DEFAULT_QR_URL)
    if (!qrUrl) continue
    try {
      const src = await generateBrandedQr(qrUrl)
      pictures.set(element.eId, { src, qrUrl, ...(isStale ? { url: qrUrl } : { w: ORG_QR_SIZE }) })
    } catch (error) {
      console.warn('[organizer-notes] could not generate a QR code for an existing icon', error)
    }
  }
  if (!pictures.size) return
  const { roadbook, revisions } = store.state.roadbook
  const now = roadbook.waypoints[revisions.indexOf(waypoint.t_uuid)]
  if (!now) return
  const edited = withCodes(now, pictures)
  // A picture that was the palette's may have had another size.
  const isLarger = now.organizerNotes?.elements.some(isPlaceholderCode)
  storeQuietly(store, now, 'organizerNotes', isLarger ? arrangeOrganizerNotes(edited) : edited)
}

function storeQuietly(store: ProgramStore, before: Waypoint, kind: CellKind, edited: Waypoint): void {
  if (edited === before) return
  const { waypointid, t_uuid } = before
  store.commit('updateWaypointLight', { waypointid, t_uuid, [kind]: edited[kind] })
}
