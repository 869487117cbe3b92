import type { Canvas } from 'fabric'
import { t } from '@/configs/i18nPage'
import { settings } from '@/configs/settings'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import { emitter } from '@/emitter'
import { addIcon } from '@/stores/view/icons/addIcons'
import { toast } from '@/toasts'
import { compressBlobImageToBase64 } from '@/utils/pictures/canvas/scaleImage'
import type { IconElement, Point } from '@/model/elements'
import { catalogue, isTerrainIcon } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import { icon } from '@/serializers/json/elementForms'
import { addElements, elementOf, elementsOf, findIconByName } from '@/utils/drawing/edits/elements'
import { dropOrganizerIcon, qrPayloadFor } from '@/utils/drawing/edits/organizerNotes'
import { dropIcon } from '@/utils/drawing/edits/dropIcon'
import { needsPropertiesForItinerary } from '@/utils/controls/controlEditFields'
import { generateBrandedQr } from '@/components/qr/generateBrandedQr'
import { geoUrl } from '@/components/qr/geoUrl'
import type { DrawingBase } from '../DrawingBase'
import { tallnessOf } from '../pictures'
import { SIGN } from '../render/layers'
import { addPicture } from './clipboard'
import { showIconProperties, type ClickPlace } from './properties'
import { RoadPreview } from './roadTools'
import { dropText, rearrange } from './typing'

/** A code printed smaller than this does not scan. */
const QR_DROP_WIDTH = 80

/** Icons of the palette, roads and texts of the toolbar, and pictures of the desktop, let go over a cell. */
export function bindDropping(cell: DrawingBase, canvas: Canvas): () => void {
  const { container, store } = cell
  const preview = new RoadPreview(cell, canvas)
  const pointer = (event: DragEvent): Point => {
    const { left, top } = container.getBoundingClientRect()
    return { x: event.clientX - left, y: event.clientY - top }
  }
  const draggedRoad = () => {
    const tool = store.state.view.activeDragTool
    return cell.kind === 'tulip' && tool && tool.name === 'road' ? Number(tool.opt) : undefined
  }

  const onDragOver = (event: DragEvent) => {
    event.preventDefault()
    const typeId = draggedRoad()
    if (typeId !== undefined) preview.move(pointer(event), typeId)
  }
  const onDragLeave = ({ relatedTarget }: DragEvent) => {
    if (!(relatedTarget instanceof Node) || !container.contains(relatedTarget)) preview.clear()
  }
  const onDrop = (event: DragEvent) => {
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
    const grab = { x: Number(data?.getData('offsetX')) || 0, y: Number(data?.getData('offsetY')) || 0 }
    void handleDropIcon(cell, icon, at, grab, event)
  } else if (cell.kind !== 'organizerNotes') {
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
  if (cell.kind === 'organizerNotes') return dropOnOrganizerNotes(cell, record, event)
  switch (record.name) {
    case 'QR URL':
      return dropUrlCode(cell, record, event)
    case 'QR GPS':
    case 'Lat Lon QRCode':
      return dropPositionCode(cell, record, at, grab)
    case 'Elevation':
      if (cell.waypoint && findIconByName(cell.waypoint, cell.kind, 'Elevation')) return
  }

  // The program's own are square.
  if (!record.system) record.h = (record.w || DEFAULT_ICON_WIDTH) * (await tallnessOf(record.src))
  let eId: string | undefined
  const isChanged = cell.edit((waypoint) => {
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
    return dropped.arranges === false ? dropped.waypoint : rearrange(cell, dropped.waypoint, eId)
  })
  // A sign that stood there already opens at once too, and not while something else is being typed.
  if (!isChanged) void cell.renderAll()
  if (record.name === 'Elevation') void fetchElevation(cell)
  askForProperties(cell, record, eId, event)
}

async function dropOnOrganizerNotes(cell: DrawingBase, record: IconRecord, event: MouseEvent): Promise<void> {
  const { waypoint } = cell
  const qrUrl = waypoint && qrPayloadFor(record, waypoint, settings.VL_DEFAULT_QR_URL)
  const src = qrUrl && (await codeOf(qrUrl))
  const eId = crypto.randomUUID()
  cell.toSelect = [eId]
  cell.edit((now) => dropOrganizerIcon(now, record, eId, src ? { src, qrUrl } : undefined))
  const icon = cell.waypoint && elementOf(cell.waypoint, cell.kind, eId)
  if (icon?.type === 'Icon' && icon.options && 'url' in icon.options)
    showIconProperties(cell, event, icon, cell.store.state.roadbook.commandHistory.lastStep)
}

/** Opens the properties of a dropped icon that has some, or that the itinerary needs them of. */
function askForProperties(
  cell: DrawingBase,
  record: IconRecord,
  eId: string | undefined,
  event: ClickPlace,
): void {
  const { waypoint, store } = cell
  if (!waypoint) return
  const icon =
    record.position === 'wpm'
      ? waypoint.waypointIcon
      : elementsOf(waypoint, record.target ?? cell.kind).find((one) => one.eId === eId)
  if (!icon || (icon.type === 'Text' && !record.options)) return
  const { roadbook, commandHistory } = store.state.roadbook
  if (record.options || needsPropertiesForItinerary(icon as IconElement, roadbook.current_style))
    showIconProperties(cell, event, icon as IconElement, commandHistory.lastStep)
}

/** The icon in a drag's data, which may come from another program; null when it holds none. */
export function readRecord(json: string): IconRecord | null {
  try {
    return (icon(JSON.parse(json), { skipped: 0 }) as IconRecord | undefined) ?? null
  } catch {
    return null
  }
}

export async function dropUrlCode(cell: DrawingBase, record: IconRecord, event: ClickPlace): Promise<void> {
  if (cell.waypoint?.customURL) return
  const url = settings.VL_DEFAULT_QR_URL
  const src = url && (await codeOf(url))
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
  const half = QR_DROP_WIDTH / 2
  const place =
    scene.format === 'road_rally' && cell.kind === 'notes'
      ? { x: scene.size.width / 2, y: scene.size.height / 2 - 10 }
      : { x: at.x - grab.x + half, y: at.y - grab.y + half }
  addCode(cell, record, { src, targetType: cell.kind, qrUrl, angle: 0, ...place })
}

/** Draws a code after the palette's icon; answers its `eId`. */
function addCode(
  cell: DrawingBase,
  { type: _, ...record }: IconRecord,
  fields: Omit<IconElement, 'type' | 'eId'>,
): string {
  const eId = crypto.randomUUID()
  const code: IconElement = { ...record, type: 'Icon', eId, w: QR_DROP_WIDTH, ...fields }
  cell.toSelect = [eId]
  cell.edit((waypoint) => rearrange(cell, addElements(waypoint, cell.kind, code), eId))
  return eId
}

async function codeOf(text: string): Promise<string | null> {
  try {
    return await generateBrandedQr(text)
  } catch (error) {
    console.error('[cell] no QR code could be made', error)
    return null
  }
}

/** A waypoint without an elevation gets one from the map; the label then shows it. */
async function fetchElevation(cell: DrawingBase): Promise<void> {
  const { waypoint } = cell
  if (!waypoint || waypoint.ele) return
  const { t_uuid } = waypoint
  await new Promise<unknown>((resolve) => emitter.emit('fetchElevationForDrop', { t_uuid, resolve }))
  await cell.renderAll()
}

async function handleDropImage(cell: DrawingBase, files: File[], at: Point): Promise<void> {
  for (const file of files) {
    const src = await compressBlobImageToBase64(file).catch((error: unknown) => {
      console.error(`${file.name} cannot be drawn`, error)
      toast.error(t('Not a picture that can be used: {name}', { name: file.name }))
    })
    if (!src) continue
    await addPicture(cell, src, at)
    await addIcon({ src })
  }
}
