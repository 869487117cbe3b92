import { Textbox, type FabricObject } from 'fabric'
import type { NotesSign } from '../../../model/elements'
import type { Size } from '../../../utils/tulip/frame'
import type { Mark } from '../../../utils/tulip/marks'
import { loadBackground, loadPicture, type Picture } from '../pictures'
import { MarksShape } from '../shapes/MarksShape'
import { PictureShape } from '../shapes/PictureShape'
import { CELL_FONT } from './text'

const SIGN_WIDTH = 100
const SIGN_TEXT = { width: 90, height: 30 }
const SIGN_PLACE = { left: 119, top: 30 }
const STRIKES = [
  [
    { x: 127, y: 7 },
    { x: 107, y: 53 },
  ],
  [
    { x: 133, y: 7 },
    { x: 113, y: 53 },
  ],
]
/** How long a drawing waits for a background from the web, in milliseconds. */
const BACKGROUND_PATIENCE = 4000

const FIXED = { selectable: false, evented: false }

/** The notes' background picture, which covers the whole cell; none while it cannot be had. */
export async function paintBackground(address: string, size: Size): Promise<FabricObject[]> {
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
export async function paintSignText(sign: NotesSign): Promise<FabricObject[]> {
  const text = new Textbox(String(sign.text ?? ''), {
    ...placeOf(sign),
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
  fitSignText(text)
  if (!sign.strikethrough) return [text]
  const strikes = STRIKES.map((points): Mark => ({
    kind: 'line',
    points,
    stroke: 'black',
    width: 2,
    cap: 'butt',
  }))
  return [text, new MarksShape(strikes, FIXED)]
}

/** A short text grows, a long one shrinks, until it fills the sign. */
export function fitSignText(text: Textbox): void {
  // Its lines break only where the author has broken them.
  text.set({ width: Number.MAX_SAFE_INTEGER })
  text.initDimensions()
  text.set({ width: Math.ceil(text.calcTextWidth()) + 1 })
  text.initDimensions()
  const scale = Math.min(SIGN_TEXT.width / text.width, SIGN_TEXT.height / text.height)
  text.set({ scaleX: scale, scaleY: scale })
  text.setCoords()
}

export async function paintSignPicture(sign: NotesSign): Promise<FabricObject[]> {
  if (!sign.icon?.src) return []
  try {
    const shape = new PictureShape(await loadPicture(sign.icon.src), { ...placeOf(sign), ...FIXED })
    shape.scale(SIGN_WIDTH / shape.width)
    return [shape]
  } catch (error) {
    console.error('[cell] sign drawn without its picture', error)
    return []
  }
}

/** Where the sign stands; its icon may have a place of its own. */
function placeOf({ icon }: NotesSign): { left: number; top: number } {
  const { left, top } = icon?.canvasHints?.options ?? {}
  return {
    left: typeof left === 'number' ? left : SIGN_PLACE.left,
    top: typeof top === 'number' ? top : SIGN_PLACE.top,
  }
}
