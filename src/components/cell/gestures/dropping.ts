/*
 * Lets the user drop things onto a cell and turns each into an edit of its waypoint. The drop
 * listener selects the waypoint, then either finishes the road preview or passes the event to
 * handleDrop, which sorts texts, icons and picture files. Icons branch again by cell kind and
 * name, since codes, elevations and organizer notes need steps of their own. Data is read from the
 * event before anything waits; the slower work runs on afterwards.
 */
import type { Canvas } from 'fabric'
import { t } from '@/configs/i18nPage'
import { settings } from '@/configs/settings'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import { emitter } from '@/emitter'
import { addIcon } from '@/stores/view/icons/addIcons'
import { toast } from '@/toasts'
import { compressBlobImageToBase64 } from '@/utils/pictures/canvas/scaleImage'
import type { Point } from '@/model/elements'
import { catalogue, isTerrainIcon } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import { icon } from '@/serializers/json/elementForms'
import { elementOf, findIconByName } from '@/utils/drawing/edits/elements'
import { dropOrganizerIcon, qrPayloadFor } from '@/utils/drawing/edits/organizerNotes'
import { dropIcon } from '@/utils/drawing/edits/dropIcon'
import type { DrawingBase } from '../DrawingBase'
import { tallnessOf } from '../pictures'
import { SIGN } from '../render/layers'
import { addPicture } from './clipboard'
import { codeOf, dropPositionCode, dropUrlCode } from './codes'
import { askForProperties, showIconProperties } from './properties'
import { rearrange } from './rearrange'
import { RoadPreview } from './roadTools'
import { dropText } from './typing'

/** Icons of the palette, roads and texts of the toolbar, and pictures of the desktop, let go over a cell. */
export function bindDropping(cell: DrawingBase, canvas: Canvas): () => void {
  const { container, store } = cell
  const preview = new RoadPreview(cell, canvas)
  const pointer = (event: DragEvent): Point => {
    const { left, top } = container.getBoundingClientRect()
    // From window to container coordinates: clientX 100 over a container whose left is 40 gives x
    // 60.
    return { x: event.clientX - left, y: event.clientY - top }
  }
  const draggedRoad = () => {
    // Type 0 would be a valid number here, so callers compare with undefined and do not test for
    // truth.
    const tool = store.state.view.activeDragTool
    return cell.kind === 'tulip' && tool && tool.name === 'road' ? Number(tool.opt) : undefined
  }

  const onDragOver = (event: DragEvent) => {
    // The browser allows a drop only where dragover is cancelled.
    event.preventDefault()
    const typeId = draggedRoad()
    if (typeId !== undefined) preview.move(pointer(event), typeId)
  }
  const onDragLeave = ({ relatedTarget }: DragEvent) => {
    // The event also fires when the pointer moves onto a child of the container, and the preview
    // has to survive that. A null relatedTarget counts as having left.
    if (!(relatedTarget instanceof Node) || !container.contains(relatedTarget)) preview.clear()
  }
  const onDrop = (event: DragEvent) => {
    // Otherwise the browser may open a dropped file in place of the page.
    event.preventDefault()
    event.stopPropagation()
    cell.onDeselectAll()
    // Before the list scrolls to the selected row.
    const at = pointer(event)
    container.focus({ preventScroll: true, focusVisible: false })
    cell.selectWaypoint()
    const typeId = draggedRoad()
    if (typeId !== undefined) preview.drop(at, typeId)
    else handleDrop(cell, canvas, event, at)
    // Comes last because both draggedRoad and handleDrop read the tool.
    if (store.state.view.activeDragTool) store.commit('setActiveDragTool', '')
  }

  container.addEventListener('dragenter', accept)
  container.addEventListener('dragover', onDragOver)
  container.addEventListener('dragleave', onDragLeave)
  container.addEventListener('drop', onDrop)
  return () => {
    container.removeEventListener('dragenter', accept)
    container.removeEventListener('dragover', onDragOver)
    container.removeEventListener('dragleave', onDragLeave)
    container.removeEventListener('drop', onDrop)
  }
}

function accept(event: Event): void {
  event.preventDefault()
}

/** Takes a text, an icon or pictures. The drag's data has to be read at once: it goes with the event. */
function handleDrop(cell: DrawingBase, canvas: Canvas, event: DragEvent, at: Point): void {
  const { store, waypoint } = cell
  if (waypoint) store.commit('scrollMapToWithZoom', waypoint.waypointid)
  const tool = store.state.view.activeDragTool
  const data = event.dataTransfer
  const icon = data?.getData('icon')
  if (tool && tool.name === 'text') dropText(cell, canvas, at)
  else if (icon) {
    // A missing or unreadable offset becomes 0, which puts the grab at the icon's corner.
    const grab = { x: Number(data?.getData('offsetX')) || 0, y: Number(data?.getData('offsetY')) || 0 }
    void handleDropIcon(cell, icon, at, grab, event)
  } else if (cell.kind !== 'organizerNotes') {
    // Copied into an array during the event, so the files remain at hand while they are handled
    // one by one. Files that are not images are passed over silently.
    const files = [...(data?.files ?? [])].filter(({ type }) => type.startsWith('image/'))
    void handleDropImage(cell, files, at)
  }
}

async function handleDropIcon(
  cell: DrawingBase,
  json: string,
  at: Point,
  grab: Point,
  event: MouseEvent,
): Promise<void> {
  const record = readRecord(json)
  if (!record) return
  // It will make room for this icon's: what was entered there comes first.
  if (record.options) cell.store.commit('hidePropertiesPane')
  // The program's own are square.
  if (!record.system) {
    // A width of 0 counts as missing. The height then follows from the picture's own proportions.
    record.w ||= DEFAULT_ICON_WIDTH
    record.h = record.w * (await tallnessOf(record.src))
  }
  // Stands after the sizing, so these icons have their height too, and before the names, which do
  // not count in organizer notes.
  if (cell.kind === 'organizerNotes') return dropOnOrganizerNotes(cell, record, event)
  switch (record.name) {
    case 'QR URL':
      return dropUrlCode(cell, record, event)
    case 'QR GPS':
    case 'Lat Lon QRCode':
      return dropPositionCode(cell, record, at, grab)
    case 'Elevation':
      // One elevation per drawing: a second drop ends here without an edit. Otherwise the case
      // leaves the switch and is dropped like an ordinary icon.
      if (cell.waypoint && findIconByName(cell.waypoint, cell.kind, 'Elevation')) return
  }

  // Filled in by the edit's callback, so it can be read only after cell.edit has returned.
  let eId: string | undefined
  const drop = cell.edit((waypoint) => {
    const { scene } = cell
    if (!scene) return waypoint
    const dropped = dropIcon(
      waypoint,
      { record, pointer: at, grab },
      { ...scene, findIcon: catalogue.findById, isTerrainIcon },
    )
    eId = dropped.eId
    cell.toSelect = eId ? [eId] : []
    if (cell.kind === 'notes' && record.canvasHints?.type === 'SignIcon') cell.textToOpen = SIGN
    // Only an explicit false skips the rearranging; a result that does not mention it is
    // rearranged.
    return dropped.arranges === false ? dropped.waypoint : rearrange(cell, dropped.waypoint, eId)
  })
  // A sign that stood there already opens at once too, and not while something else is being typed.
  if (!drop) void cell.renderAll()
  if (record.name === 'Elevation') void fetchElevation(cell)
  askForProperties(cell, record, { eId, drop }, event)
}

async function dropOnOrganizerNotes(cell: DrawingBase, record: IconRecord, event: MouseEvent): Promise<void> {
  const { waypoint } = cell
  const qrUrl = waypoint && qrPayloadFor(record, waypoint, settings.VL_DEFAULT_QR_URL)
  // Without a payload, or when the code fails, the icon is still dropped, just without src and
  // qrUrl.
  const src = qrUrl && (await codeOf(qrUrl))
  const eId = crypto.randomUUID()
  cell.toSelect = [eId]
  const drop = cell.edit((now) => dropOrganizerIcon(now, record, eId, src ? { src, qrUrl } : undefined))
  // Looked up again after the edit, since the pane needs the element as it now stands in the
  // waypoint.
  const icon = cell.waypoint && elementOf(cell.waypoint, cell.kind, eId)
  if (icon?.type === 'Icon' && icon.options && 'url' in icon.options)
    showIconProperties(cell, event, icon, drop)
}

/** The icon in a drag's data, which may come from another program; null when it holds none. */
export function readRecord(json: string): IconRecord | null {
  try {
    // Text that is not JSON throws and an unfit form gives undefined; both end as null, and the
    // caller drops nothing.
    return (icon(JSON.parse(json), { skipped: 0 }) as IconRecord | undefined) ?? null
  } catch {
    return null
  }
}

/** A waypoint without an elevation gets one from the map; the label then shows it. */
async function fetchElevation(cell: DrawingBase): Promise<void> {
  const { waypoint } = cell
  if (!waypoint || waypoint.ele) return
  const { t_uuid } = waypoint
  // Waits until the listener on the other side calls resolve, so the drawing is rendered only
  // after the answer.
  await new Promise<unknown>((resolve) => emitter.emit('fetchElevationForDrop', { t_uuid, resolve }))
  await cell.renderAll()
}

async function handleDropImage(cell: DrawingBase, files: File[], at: Point): Promise<void> {
  // One after the other: addPicture takes its z from the number of elements, so each picture has
  // to be in before the next is measured.
  for (const file of files) {
    // A file that fails is reported to the user and leaves src undefined, and the loop goes on
    // with the next.
    const src = await compressBlobImageToBase64(file).catch((error: unknown) => {
      console.error(`${file.name} cannot be drawn`, error)
      toast.error(t('Not a picture that can be used: {name}', { name: file.name }))
    })
    if (!src) continue
    await addPicture(cell, src, at)
    await addIcon({ src })
  }
}
