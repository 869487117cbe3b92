/*
 * Makes an icon element for the tulip from a glyph's fields and the icon chosen for it. The
 * glyph's own place is scaled and moved to the junction, or a place in a column is taken if it has
 * none. Then the icon's name decides on a turn and on square sides, and whether it lies under the
 * roads. Changes that make an icon reach further are followed by another clamping to the tulip.
 */
import { DEFAULT_ICON_WIDTH, TRACK_START, TULIP_HEIGHT, TULIP_WIDTH } from '@/constants'
import type { IconElement, Point } from '@/model/elements'
import { newIconElement } from '@/model/icons/iconElement'
import type { IconRecord } from '@/model/icons/iconRecord'
import { centerWithin } from '@/utils/drawing/tulip/frame'
import { numberOf, type Fields } from '@/utils/data/unknownFields'
import { fromJunction, TULIP_GEOM_SCALE } from './tulipFrame'

/**
 * Split at a comma with a space, so a name may hold slashes. Names must be in lower case, as
 * `keyOf` makes them.
 */
const namesOf = (list: string) => new Set(list.split(', '))

/** Ground that the roads lead over. */
const BOTTOM_LAYER_ICON_NAMES = namesOf(
  'river, river / water, sandy wadi, wadi, summit, crest of hill, dune, dunes, sandy crest, sand spit, ' +
    'big bowl / cuvette, sandy plain, plain / chott, water marsh, lake / puddle, wading / water crossing, ' +
    'concrete in water, concrete',
)
/** Icons that are drawn at another angle than the app's glyphs. */
const ROTATE_90_ICON_NAMES = namesOf('sandy wadi, wadi, collapse / ditch / ravine')
const ROTATE_45_ICON_NAMES = namesOf('drop')
/** Icons that would be hard to read stretched. */
const NATIVE_ASPECT_ICON_RE = /^danger level \d/

/**
 * The first icon without a place stands at 20, 20, the second 58 below it, the third at 78, 20.
 */
const GLYPH_PLACE = 20
const GLYPH_PLACE_STEP = 58

interface Frame extends Point {
  w: number
  h: number
  angle: number
}

const keyOf = (icon: IconRecord) => icon.name.trim().toLowerCase()

export const liesBelowRoads = (icon: IconRecord) => BOTTOM_LAYER_ICON_NAMES.has(keyOf(icon))

/** The icon of a glyph where the app drew the glyph; one without a place stands beside the others. */
export function buildGlyphIconElement(icon: IconRecord, glyph: Fields, placedBefore: number): IconElement {
  const frame = turnedFor(icon, frameOf(glyph) ?? columnPlace(placedBefore))
  return newIconElement(icon, { ...frame, z: liesBelowRoads(icon) ? 0 : 1 })
}

function frameOf(glyph: Fields): Frame | undefined {
  const [left, top] = [numberOf(glyph.left), numberOf(glyph.top)]
  // Both coordinates are needed; a missing size, scale or angle has a default instead.
  if (left === null || top === null) return undefined
  const width = numberOf(glyph.width) ?? DEFAULT_ICON_WIDTH
  const height = numberOf(glyph.height) ?? width
  const scaleX = numberOf(glyph.scaleX) ?? 1
  const scaleY = numberOf(glyph.scaleY) ?? scaleX
  const { x, y } = fromJunction(left, top)
  return clampIconCentre({
    x: TRACK_START.x + x,
    y: TRACK_START.y + y,
    w: width * scaleX * TULIP_GEOM_SCALE,
    h: height * scaleY * TULIP_GEOM_SCALE,
    angle: numberOf(glyph.angle) ?? 0,
  })
}

/** A tulip is two icons high. */
const columnPlace = (placedBefore: number): Frame => ({
  x: GLYPH_PLACE + GLYPH_PLACE_STEP * Math.floor(placedBefore / 2),
  y: GLYPH_PLACE + GLYPH_PLACE_STEP * (placedBefore % 2),
  w: DEFAULT_ICON_WIDTH,
  h: DEFAULT_ICON_WIDTH,
  angle: 0,
})

function turnedFor(icon: IconRecord, frame: Frame): Frame {
  const name = keyOf(icon)
  let turned = frame
  // A wadi of 60 by 20 at 100 degrees becomes 20 by 60 at 370 % 360 = 10. It covers the same box,
  // so its centre can stay.
  if (ROTATE_90_ICON_NAMES.has(name))
    turned = { ...frame, w: frame.h, h: frame.w, angle: (frame.angle + 270) % 360 }
  else if (ROTATE_45_ICON_NAMES.has(name))
    turned = clampIconCentre({ ...frame, angle: (frame.angle + 45) % 360 })
  if (!NATIVE_ASPECT_ICON_RE.test(name)) return turned
  // The longer side counts for both, so the icon may grow and needs clamping again.
  const side = Math.max(turned.w, turned.h)
  return clampIconCentre({ ...turned, w: side, h: side })
}

/** Keeps the icon with all its corners in the tulip. */
function clampIconCentre(frame: Frame): Frame {
  // The box around a turned icon: at 90 degrees, one of 60 by 20 takes 20 across and 60 down.
  const angle = (frame.angle * Math.PI) / 180
  const [cos, sin] = [Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))]
  // A negative scale makes a side negative, which must not shrink the box; the frame itself keeps
  // the sign.
  const [w, h] = [Math.abs(frame.w), Math.abs(frame.h)]
  return {
    ...frame,
    x: centerWithin(frame.x, w * cos + h * sin, TULIP_WIDTH),
    y: centerWithin(frame.y, w * sin + h * cos, TULIP_HEIGHT),
  }
}
