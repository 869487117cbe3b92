import { Textbox, type FabricObject } from 'fabric'
import type { NotesSign } from '@/model/elements'
import type { SignPlace } from '@/utils/drawing/notesLayout/rowOverNotes'
import type { Size } from '@/utils/drawing/measure/boxes'
import type { Mark } from '@/utils/drawing/tulip/marks'
import { loadBackground, loadPicture, type Picture } from '../pictures'
import { MarksShape } from '../shapes/MarksShape'
import { PictureShape } from '../shapes/PictureShape'
import { CELL_FONT, unbreak } from './text'

/** Of a sign's picture, and of the text that fills it; a name in two lines may be higher. */
const SIGN_LIMITS = { maxWidth: 100, maxTextWidth: 80, maxTextHeight: 30, maxTwoLines: 40 }
/** What the point of a signpost takes from its text. */
const POINT = 12
/** From the sign's middle. */
const STRIKES = [
  [
    { x: 8, y: -23 },
    { x: -12, y: 23 },
  ],
  [
    { x: 14, y: -23 },
    { x: -6, y: 23 },
  ],
]
/** How long a drawing waits for a background from the web, in milliseconds. */
const BACKGROUND_PATIENCE = 4000

const FIXED = { selectable: false, evented: false }

/** The notes' background picture, which covers the whole cell; none while it cannot be had. */
export async function renderBackground(address: string, size: Size): Promise<FabricObject[]> {
  try {
    const picture = await soon(loadBackground(address))
    const factor = Math.max(size.width / picture.width, size.height / picture.height)
    const [width, height] = [size.width / factor, size.height / factor]
    const cutout = { x: (picture.width - width) / 2, y: (picture.height - height) / 2, width, height }
    const place = { left: size.width / 2, top: size.height / 2, scaleX: factor, scaleY: factor }
    return [new PictureShape(picture, { ...place, ...FIXED }, cutout)]
  } catch (error) {
    console.error('[cell] notes drawn without their background', error)
    return []
  }
}

function soon(loading: Promise<Picture>): Promise<Picture> {
  const late = new Promise<never>((_, reject) => {
    setTimeout(() => reject(new Error('The picture takes too long')), BACKGROUND_PATIENCE)
  })
  return Promise.race([loading, late])
}

/** The bold text of the notes' road sign, which can be typed into, and the strokes that cancel it. */
export async function renderSign(sign: NotesSign, place: SignPlace): Promise<FabricObject[]> {
  const text = new Textbox(String(sign.text ?? ''), {
    fontSize: sign.fontSize || 40,
    fontFamily: CELL_FONT,
    fontWeight: 'bold',
    textAlign: 'center',
    lineHeight: 1,
    lockMovementX: true,
    lockMovementY: true,
    lockRotation: true,
    lockScalingX: true,
    lockScalingY: true,
    controls: {},
  })
  text.set({ kind: 'Sign' })
  scaleTextToFit(text, sign, place)
  if (!sign.strikethrough) return [text]
  const strikes = STRIKES.map((points): Mark => ({
    kind: 'line',
    points: points.map(({ x, y }) => ({ x: place.x + x * place.scale, y: place.y + y * place.scale })),
    stroke: 'black',
    width: 2,
    cap: 'butt',
  }))
  return [text, new MarksShape(strikes, FIXED)]
}

/** A short text grows, a long one shrinks, until it fills the sign; in two lines where that shows it larger. */
export function scaleTextToFit(text: Textbox, sign: NotesSign, place: SignPlace): void {
  const { scale: size } = place
  const { maxTextWidth, maxTextHeight, maxTwoLines } = SIGN_LIMITS
  const width = maxTextWidth - Math.abs(pointOf(sign)) * POINT
  const scaleTo = (height: number) => size * Math.min(width / text.width, height / text.height)
  unbreak(text)
  const oneLine = text.width
  let scale = scaleTo(maxTextHeight)
  // Wide enough for the longer half of a name.
  text.set({ width: oneLine * 0.65 })
  text.initDimensions()
  text.set({ width: Math.ceil(text.calcTextWidth()) + 1 })
  if (text.textLines.length === 2 && scaleTo(maxTwoLines) > scale) scale = scaleTo(maxTwoLines)
  else text.set({ width: oneLine })
  text.initDimensions()
  // While one types, the canvas keeps a text's upper edge instead of its middle.
  const { left, top } = placeOf(sign, place)
  text.set({ left: left - (pointOf(sign) * POINT * size) / 2, top, scaleX: scale, scaleY: scale })
  text.setCoords()
}

/** To which side a signpost points: -1 to the left, 1 to the right. */
function pointOf({ icon }: NotesSign): -1 | 0 | 1 {
  const name = icon?.name ?? ''
  return name.endsWith('Left') ? -1 : name.endsWith('Right') ? 1 : 0
}

export async function renderSignPicture(sign: NotesSign, place: SignPlace): Promise<FabricObject[]> {
  if (!sign.icon?.src) return []
  try {
    const shape = new PictureShape(await loadPicture(sign.icon.src), { ...placeOf(sign, place), ...FIXED })
    shape.scale((place.scale * SIGN_LIMITS.maxWidth) / shape.width)
    return [shape]
  } catch (error) {
    console.error('[cell] sign drawn without its picture', error)
    return []
  }
}

/** Where the sign stands; its icon may have a place of its own. */
function placeOf({ icon }: NotesSign, { x, y }: SignPlace): { left: number; top: number } {
  const { left, top } = icon?.canvasHints?.options ?? {}
  return { left: typeof left === 'number' ? left : x, top: typeof top === 'number' ? top : y }
}
