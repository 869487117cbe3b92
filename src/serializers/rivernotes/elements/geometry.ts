import type { IconElement, LayeredElement, Point, TextElement } from '@/model/elements'
import { centerWithin } from '@/utils/drawing/tulip/frame'
import type { Frame, GlyphBox } from '../drawing/primitives'
import type { DrawnPicture } from '../drawing/pictures'
import iconInk from '../pictures/iconInk.json'
import { knownPicture } from '../pictures/pictureMap'

/** The drawn part of an icon: its size and the way from the icon's middle to its own, in icon widths. */
interface ArtMetrics {
  unitW: number
  unitH: number
  offX: number
  offY: number
}

const WHOLE_ICON: ArtMetrics = { unitW: 1, unitH: 1, offX: 0, offY: 0 }
const WHOLE_PICTURE = { fracW: 1, fracH: 1, offX: 0, offY: 0 }
const inkOfIcons = new Map<string, ArtMetrics>(Object.entries(iconInk))
const metricsOf = (src = '') => inkOfIcons.get(src) ?? WHOLE_ICON

/** Damaged files hold pictures of no size, or of any. */
const clampSide = (side: number) => Math.min(400, Math.max(6, side))

const radians = (degrees: number) => (degrees * Math.PI) / 180

function turn({ x, y }: Point, degrees: number): Point {
  const [cos, sin] = [Math.cos(radians(degrees)), Math.sin(radians(degrees))]
  return { x: x * cos - y * sin, y: x * sin + y * cos }
}

type Place = Required<Pick<IconElement, 'x' | 'y' | 'w' | 'h' | 'angle'>>
type PictureBox = GlyphBox & { angleDeg?: number }

/** Lays an icon over a picture so that what is drawn covers what was drawn. */
export function pictureIconGeometry(picture: PictureBox, hash: string, src: string): Place {
  const { ink = WHOLE_PICTURE, rotation = 0 } = knownPicture(hash)
  const { unitW, unitH, offX, offY } = metricsOf(src)
  const { w, h, angleDeg = 0 } = picture
  const inkBox = [w * ink.fracW, h * ink.fracH]
  const [inkW, inkH] = rotation % 180 ? inkBox.toReversed() : inkBox
  const side = clampSide(Math.min(inkW! / unitW, inkH! / unitH))
  const angle = angleDeg + rotation
  const inPicture = turn({ x: ink.offX * w, y: ink.offY * h }, angleDeg)
  const inIcon = turn({ x: offX * side, y: offY * side }, angle)
  return {
    w: side,
    h: side,
    angle,
    x: picture.centerX + inPicture.x - inIcon.x,
    y: picture.centerY + inPicture.y - inIcon.y,
  }
}

/** The picture's own art stays where it is. */
export const passthroughIconGeometry = ({ w, h, centerX, centerY, angleDeg }: DrawnPicture): Place => ({
  w: clampSide(w),
  h: clampSide(h),
  x: centerX,
  y: centerY,
  angle: angleDeg,
})

interface Size {
  w: number
  h: number
}

/** The width of a letter as the program draws it, for a font of size 1. */
function textAdvanceEm(character: string): number {
  if (/[!|iIl./:; ']/.test(character)) return 0.33
  return /\d/.test(character) ? 0.56 : 0.72
}

const CAP_SUFFIX_SIZE = 18

/** About the room that a text takes. */
export function textRenderBox({ text, fontSize = 18, capStatic }: TextElement): Size {
  const lines = text.split('\n')
  const widths = lines.map((line) => Array.from(line).reduce((sum, one) => sum + textAdvanceEm(one), 0))
  const furtherLine = capStatic ? CAP_SUFFIX_SIZE : fontSize
  return {
    w: fontSize * Math.max(...widths),
    h: 1.2 * (fontSize + furtherLine * (lines.length - 1)),
  }
}

const SMALLEST_FONT = 8

/** A text that is wider than this gets smaller, so that its lines stay whole. */
export function shrinkToFit(text: TextElement, widest: number, w = textRenderBox(text).w): boolean {
  if (text.capStatic || w <= widest) return false
  text.fontSize = Math.max(SMALLEST_FONT, Math.floor((text.fontSize! * widest) / w))
  return true
}

function iconInkBox({ w = 0, h = w, angle = 0, src, assetHash }: IconElement): Size {
  const { unitW, unitH } = assetHash ? WHOLE_ICON : metricsOf(src)
  const [inkW, inkH] = [unitW * w, unitH * (assetHash ? h : w)]
  const [cos, sin] = [Math.abs(Math.cos(radians(angle))), Math.abs(Math.sin(radians(angle)))]
  return { w: inkW * cos + inkH * sin, h: inkW * sin + inkH * cos }
}

/** Brings icons and texts that stand over the cell's edge back into it, clear of what the row prints above and below. */
export function clampElementsToCanvas(
  elements: readonly LayeredElement[],
  { width, height }: Frame,
  rowFrame = 0,
): void {
  for (const element of elements) {
    if (element.type !== 'Icon' && element.type !== 'Text') continue
    const { w, h } = element.type === 'Icon' ? iconInkBox(element) : textRenderBox(element)
    element.x = centerWithin(element.x ?? 0, w, width)
    element.y = rowFrame + centerWithin((element.y ?? 0) - rowFrame, h, height - 2 * rowFrame)
  }
}
