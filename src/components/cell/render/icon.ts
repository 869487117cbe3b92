import { FabricText, Group, Rect, type FabricObject } from 'fabric'
import { colors, DEFAULT_ICON_WIDTH, ET_GROUP_LEFT_INSET, ET_ROW_HEIGHT } from '@/constants'
import type { EtMarker, IconElement } from '@/model/elements'
import { getIconSrcById } from '@/model/icons/catalogue'
import { isNumber } from '@/utils/data/isNumber'
import { iconCaption, markerLabels, type MarkerLabels } from '@/utils/drawing/cellTexts/iconLabels'
import { countEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { MARKER_FONT_SIZE, MARKER_SPACING } from '@/utils/drawing/etMarkers/markerLook'
import { loadSign } from '../pictures'
import type { Scene } from '../scene'
import { PictureShape } from '../shapes/PictureShape'
import { CELL_FONT } from './text'

const MARKER_GAP = 8
/** What a distance marker leaves of the cell's width. */
const MARKER_MARGIN = 6

/** How far a caption may stand out from its picture; icons side by side have a little more between them. */
const CAPTION_OVERHANG = 4

/** Where an icon's picture is, the first place that has one. */
export function iconAddress(
  { options, src, assetHash, id = '' }: IconElement,
  assets: Scene['iconAssets'],
): string {
  const shared = assetHash && assets[assetHash]
  return options?.src || src || shared || getIconSrcById(id)
}

const markerOf = (icon: IconElement, { waypoint }: Scene): EtMarker | undefined =>
  waypoint.etDistanceMarkers?.find((marker) => marker.index === icon.etDistanceIndex)

export function iconInputs(icon: IconElement, scene: Scene): unknown[] {
  return [
    icon,
    iconAddress(icon, scene.iconAssets),
    icon.etGroup ? markerOf(icon, scene) : iconCaption(icon, scene),
    icon.etGroup && countEtMarkers(scene.waypoint) > 1,
  ]
}

export async function renderIcon(icon: IconElement, scene: Scene): Promise<FabricObject[]> {
  if (icon.etGroup) return [await markerGroup(icon, scene)]
  const picture = await pictureShape(icon, scene)
  const caption = iconCaption(icon, scene)
  const object = caption === undefined ? picture : captioned(picture, caption, icon)
  object.set({
    left: number(icon.x) ?? 0,
    top: number(icon.y) ?? 0,
    angle: number(icon.angle) ?? 0,
    scaleX: number(icon.scaleX) || object.scaleX,
    scaleY: number(icon.scaleY) || object.scaleY,
    borderColor: 'red',
  })
  object.setCoords()
  return [object]
}

/** The icon's own picture at the width, and where it differs the height, that the element asks for. */
async function pictureShape(icon: IconElement, scene: Scene): Promise<PictureShape> {
  const shape = new PictureShape(await loadSign(iconAddress(icon, scene.iconAssets)))
  const w = number(icon.w) || DEFAULT_ICON_WIDTH
  const h = number(icon.h) || w
  shape.scaleX = w / shape.width
  shape.scaleY = h === w ? shape.scaleX : h / shape.height
  return shape
}

/** A picture with a bold caption right under it. */
function captioned(picture: PictureShape, caption: string, icon: IconElement): Group {
  const height = picture.height * picture.scaleY
  const share = icon.name === 'Elevation' ? 0.35 : 0.16
  const text = label(caption, Math.max(8, height * share))
  const widest = picture.width * picture.scaleX + CAPTION_OVERHANG
  if (text.width > widest) text.scaleToWidth(widest)
  picture.set({ left: 0, top: height / 2 })
  text.set({ left: 0, top: height - 1 + text.getScaledHeight() / 2 })
  return new Group([picture, text])
}

function label(text: string, fontSize: number, options: Partial<FabricText> = {}): FabricText {
  return new FabricText(text, { fontSize, fontFamily: CELL_FONT, fontWeight: 'bold', ...options })
}

/** A distance marker: its distance, and beside it the heading, the icon or the place for one. */
async function markerGroup(icon: IconElement, scene: Scene): Promise<Group> {
  const marker = markerOf(icon, scene)
  const labels = markerLabels(icon, marker)
  const distance = label(labels.distance, MARKER_FONT_SIZE, {
    charSpacing: 1000 * MARKER_SPACING,
    fill: '#44B973',
  })
  if (labels.distance.startsWith('@')) distance.styles = { 0: { 0: { deltaY: -3 } } }
  const side = await markerSide(icon, marker, labels, scene)

  const parts = side ? [distance, side] : [distance]
  let x = 0
  for (const part of parts) {
    const width = part.getScaledWidth()
    part.set({ left: x + width / 2, top: 0 })
    x += width + MARKER_GAP
  }
  // Its place is the marker's row, which nobody moves it out of.
  const group = new Group(parts, {
    lockMovementX: true,
    lockMovementY: true,
    hasControls: false,
    hoverCursor: 'pointer',
    borderColor: 'red',
  })
  const scale = Math.min(number(icon.scaleX) ?? 1, (scene.size.width - MARKER_MARGIN) / group.width)
  group.set({
    scaleX: scale,
    scaleY: scale,
    left: ET_GROUP_LEFT_INSET + (group.width * scale) / 2,
    top: number(icon.y) ?? 0,
  })
  group.setCoords()
  return group
}

async function markerSide(
  icon: IconElement,
  marker: EtMarker | undefined,
  { heading, suffix }: MarkerLabels,
  scene: Scene,
): Promise<FabricObject | null> {
  if (heading !== undefined) {
    const text = label(heading, MARKER_FONT_SIZE, {
      charSpacing: 1000 * MARKER_SPACING,
      textBackgroundColor: colors.CAP_YELLOW,
    })
    if (suffix) text.setSelectionStyles({ fontSize: 18 }, heading.length - suffix, heading.length)
    text.initDimensions()
    return text
  }
  if (icon.etType === 'distance') return null
  if (marker?.iconEId) return slotPicture(icon, scene)
  return scene.isForPrint ? null : iconPlaceholder()
}

/** An icon in a marker's slot, as large as it is whole there: a marker that has others beside it fills one row. */
async function slotPicture(icon: IconElement, { iconAssets, waypoint }: Scene): Promise<PictureShape> {
  const shape = new PictureShape(await loadSign(iconAddress(icon, iconAssets)))
  const width = number(icon.w) || DEFAULT_ICON_WIDTH
  const height = countEtMarkers(waypoint) > 1 ? Math.min(width, ET_ROW_HEIGHT) : width
  shape.scale(Math.min(width / shape.width, height / shape.height))
  return shape
}

function iconPlaceholder(): Group {
  const text = label('Add\nIcon', 13, { lineHeight: 1, fill: '#FF0000', textAlign: 'center' })
  const frame = new Rect({
    width: text.width + 12,
    height: text.height + 6,
    rx: 3,
    ry: 3,
    fill: null,
    stroke: '#FF0000',
    strokeWidth: 2,
  })
  return new Group([frame, text])
}

function number(value: unknown): number | undefined {
  return isNumber(value) ? value : undefined
}
