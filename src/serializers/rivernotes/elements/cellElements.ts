/*
 * Makes elements out of the parts of a parsed cell, for tulips and notes alike. A picture is
 * looked up by its hash, and what that yields decides whether letters, an icon or the picture's
 * own art takes its place. Drawn marks and typed exclamation marks become catalogue icons, and the
 * remaining texts become text elements. No stacking order is set here, so callers number the
 * elements once their list is complete.
 */
import type { IconElement, LineElement, PathStep, TextElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import { newIconElement } from '@/model/icons/iconElement'
import { nearestArrowVerticalDirection } from '../drawing/arrows'
import type { DrawnLine } from '../drawing/decorations'
import type { DrawnCell } from '../drawing/parseDrawnNotes'
import type { DrawnPicture } from '../drawing/pictures'
import { boxAround, centerOf, type GlyphBox } from '../drawing/primitives'
import { hashFpictureElement } from '../pictures/hash'
import {
  pictureIconSrc,
  RIVERNOTES_DANGER_ICON_SRC,
  RIVERNOTES_GLOBAL_DANGER_ICON_SRC,
  RIVERNOTES_LESS_VISIBLE_ICON_SRC,
  RIVERNOTES_STEP_DOWN_ICON_SRC,
  RIVERNOTES_STEP_GLYPH_HASH,
} from '../pictures/pictureMap'
import { resolvePicture, type ResolvedPicture } from '../pictures/resolvePicture'
import { dangerCaptions } from './dangerCaptions'
import { passthroughIconGeometry, pictureIconGeometry } from './geometry'
import { buildTulipTextElement, capHeadingTextElement, letteringElement } from './texts'

/**
 * The path keeps its coordinates; `pathOffset` and `left`/`top` start out equal, which leaves the
 * line where it was drawn. For a path from (10, 20) to (30, 60) both are (20, 40). Moving the line
 * later means changing `left` or `top` only.
 */
export function lineElement({ sourceIndex: _, ...line }: DrawnLine): LineElement {
  // A closing `Z` step has no coordinates. The path needs at least one other step, or there is no
  // box to take the middle of.
  const points = line.path.flatMap((step: PathStep) => (step[0] === 'Z' ? [] : [{ x: step[1], y: step[2] }]))
  const middle = centerOf(boxAround(points)!)
  return {
    type: 'Line',
    eId: crypto.randomUUID(),
    ...line,
    strokeLineCap: 'round',
    pathOffset: middle,
    left: middle.x,
    top: middle.y,
    scaleX: 1,
    scaleY: 1,
    angle: 0,
  }
}

export interface PlacedPicture extends ResolvedPicture {
  /**
   * Absent when there is nothing to show for the picture; callers leave such entries out of their
   * elements but still count them.
   */
  element?: IconElement | TextElement
}

/** Puts an icon, letters or its own art in the place of a picture. */
export function placePicture(
  picture: DrawnPicture,
  arrows: DrawnCell['arrowStrokes'],
  art: ReadonlyMap<string, string>,
): PlacedPicture {
  const hash = hashFpictureElement(picture.element)
  // One glyph serves for steps in either direction, so the hash is not enough: the nearest arrow
  // tells a step down. In other cases the icon is chosen by flip and hash.
  const isStepDown =
    hash === RIVERNOTES_STEP_GLYPH_HASH && nearestArrowVerticalDirection(picture, arrows) === 'down'
  const src = isStepDown ? RIVERNOTES_STEP_DOWN_ICON_SRC : pictureIconSrc(picture.flip, hash)
  const resolved = resolvePicture(picture.element, src, art)
  const { lettering, icon } = resolved
  // Letters win over an icon if both are there.
  if (lettering) return { ...resolved, element: letteringElement(lettering, picture) }
  if (!icon) return resolved
  // Own art keeps the picture's width and height, within limits, while a catalogue icon is fitted
  // as a square over the inked part.
  const place = resolved.art ? passthroughIconGeometry(picture) : pictureIconGeometry(picture, hash, icon.src)
  return { ...resolved, element: newIconElement(icon, place) }
}

/** The icon that shows what a drawn symbol shows, in its place. */
export function markerIconElement(marker: GlyphBox, src: string | undefined): IconElement[] {
  // Without a catalogue entry the list is empty, and the symbol drops out in the caller's
  // `flatMap`.
  const icon = src ? catalogue.findByProp('src', src) : undefined
  return icon ? [newIconElement(icon, pictureIconGeometry(marker, '', icon.src))] : []
}

/** The symbols and texts of a cell, in the order in which they lie on each other. */
export function symbolsAndTexts(cell: DrawnCell): { symbols: IconElement[]; texts: TextElement[] } {
  // Red marks are taken out of the texts here, otherwise they would appear both as icon and as
  // text. A single red "!!" gives a danger of level 2.
  const { dangers, rest } = dangerCaptions(cell.texts)
  return {
    symbols: [
      // The icon stands upright, where the drawn one is wider than high.
      ...cell.lessVisible.flatMap((mark) =>
        markerIconElement({ ...mark, h: Math.max(mark.w, mark.h) }, RIVERNOTES_LESS_VISIBLE_ICON_SRC),
      ),
      ...cell.boxedDanger.flatMap((mark) =>
        markerIconElement(mark, RIVERNOTES_GLOBAL_DANGER_ICON_SRC[mark.level]),
      ),
      ...dangers.flatMap((mark) => markerIconElement(mark, RIVERNOTES_DANGER_ICON_SRC[mark.level])),
    ],
    texts: [
      ...rest.map((text) => buildTulipTextElement(text)),
      ...cell.capHeadings.flatMap(capHeadingTextElement),
    ],
  }
}
