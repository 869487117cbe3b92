import { Textbox, type FabricObject } from 'fabric'
import type { NotesDrawing, NotesSign } from '../../../model/elements'
import { loadBackground, loadPicture, type Picture } from '../pictures'
import type { Scene } from '../scene'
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
export async function paintBackground({ waypoint, kind, size }: Scene): Promise<FabricObject[]> {
  const address = kind === 'notes' && waypoint.notes.backgroundImageUrl
  if (!address) return []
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

/** The notes' road sign: its picture, and the text over it that can be typed into. */
export async function paintSign(sign: NotesSign): Promise<{ picture: FabricObject[]; text: FabricObject[] }> {
  const place = { ...SIGN_PLACE, ...hintedPlace(sign) }
  const text = new Textbox(sign.text ?? '', {
    ...place,
    fontSize: sign.fontSize || 40,
    fontFamily: CELL_FONT,
    fontWeight: 'bold',
    textAlign: 'center',
    lineHeight: 1,
    width: 10,
    lockMovementX: true,
    lockMovementY: true,
    lockRotation: true,
    lockScalingX: true,
    lockScalingY: true,
    controls: {},
  })
  fitSignText(text)
  text.set({ kind: 'Sign' })
  const strikes = new MarksShape(
    STRIKES.map((points) => ({ kind: 'line', points, stroke: 'black', width: 2, cap: 'butt' })),
    { ...FIXED, kind: 'Sign' },
  )
  return {
    picture: await signPicture(sign, place),
    text: sign.strikethrough ? [text, strikes] : [text],
  }
}

/** A short text grows, a long one shrinks, until it fills the sign. */
export function fitSignText(text: Textbox): void {
  text.set({ width: 10 })
  text.initDimensions()
  const scale = Math.min(SIGN_TEXT.width / text.width, SIGN_TEXT.height / text.height)
  text.set({ scaleX: scale, scaleY: scale })
  text.setCoords()
}

async function signPicture({ icon }: NotesSign, place: typeof SIGN_PLACE): Promise<FabricObject[]> {
  if (!icon?.src) return []
  try {
    const shape = new PictureShape(await loadPicture(icon.src), { ...place, ...FIXED })
    shape.scale(SIGN_WIDTH / shape.width)
    return [shape]
  } catch (error) {
    console.error('[cell] sign drawn without its picture', error)
    return []
  }
}

function hintedPlace({ icon }: NotesSign): Partial<typeof SIGN_PLACE> {
  const { left, top } = icon?.canvasHints?.options ?? {}
  return {
    ...(typeof left === 'number' && { left }),
    ...(typeof top === 'number' && { top }),
  }
}

export function signOf({ waypoint, kind }: Scene): NotesSign | undefined {
  return kind === 'notes' ? (waypoint.notes as NotesDrawing).sign : undefined
}
