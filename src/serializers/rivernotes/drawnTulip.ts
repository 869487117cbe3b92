/*
 * Turns the parsed drawing of a tulip into the elements of the waypoint's tulip. It changes the
 * waypoint and the import summary in place and returns nothing. Track, roads, lines and rings
 * first go into one list ordered by their place in the drawing; pictures, symbols and texts are
 * laid over them. Pictures meant for the ground are held apart and come first in the finished
 * list. Sizes and places are settled before that list is stored, and the position in it becomes
 * the `z` of an element.
 */
import { isIcon, type LayeredElement, type RoadElement } from '@/model/elements'
import { waypointMeaning } from '@/model/icons/meaning'
import { trackOf } from '@/model/trackTypes'
import { InitialDropZ, type Waypoint } from '@/model/types'
import { keepInside } from '@/utils/drawing/edits/keepInside'
import { measure, wrap } from '@/utils/drawing/measure/textMeasure'
import { FRAME } from '@/utils/drawing/tulipRoom'
import { parseDrawnTulip, type DrawnRoad } from './drawing/parseDrawnTulip'
import { ftextLineEmWidth, TULIP_FRAME } from './drawing/primitives'
import { isControlGlyphHash } from './controls'
import {
  lineElement,
  markerIconElement,
  placePicture,
  symbolsAndTexts,
  type PlacedPicture,
} from './elements/cellElements'
import { clampElementsToCanvas, shrinkToFit } from './elements/geometry'
import type { RiverNotesImportSummary } from './importSummary'
import { hashFpictureElement } from './pictures/hash'
import { knownPicture, RIVERNOTES_ROUNDABOUT_ICON_SRC } from './pictures/pictureMap'
import { countPictures } from './pictures/resolvePicture'
import type { RiverNotesWaypoint } from './section'

/** Where there is no track, a picture that covers so much of the tulip is one of the route. */
const PASTED_ROUTE_ART_MIN_FRAME_FRACTION = 0.5
/** Wider ones would break into lines. */
const WIDEST_TEXT = 196

/** Builds the waypoint's tulip after the drawing of it: the track, the roads, and what stands beside them. */
export function applyDrawnTulip(
  waypoint: Waypoint,
  { canvases }: RiverNotesWaypoint,
  index: number,
  summary: RiverNotesImportSummary,
): void {
  const drawn = parseDrawnTulip(canvases.tulip)
  // An angle of 0 would count as none.
  if (drawn.tickAngleDeg !== undefined) waypoint.distanceTickMarkAngle = drawn.tickAngleDeg || 360

  // The waypoint must already have a tulip with a track. This same object is changed below and
  // goes into the new list, so it is not replaced by a new one.
  const track = trackOf(waypoint.tulip)!
  const strokes: { sourceIndex: number; element: LayeredElement }[] = [
    // Without a track in the drawing the waypoint keeps its own, under everything.
    { sourceIndex: drawn.track?.sourceIndex ?? -1, element: track },
    ...drawn.roads.map((road) => ({ sourceIndex: road.sourceIndex, element: roadElement(road) })),
    ...drawn.lines.map((line) => ({ sourceIndex: line.sourceIndex, element: lineElement(line) })),
    // The ring is a road too: the track runs over it.
    ...drawn.roundabouts.flatMap(({ sourceIndex, ...ring }) =>
      markerIconElement(ring, RIVERNOTES_ROUNDABOUT_ICON_SRC).map((element) => ({ sourceIndex, element })),
    ),
  ]
  if (drawn.track) {
    const { start, roadInEnd, roadInHandles, roadOutEnd, roadOutHandles, roadInTypeId, roadOutTypeId } =
      drawn.track
    // `start` is written to the outgoing road alone. Fields of the two roads that are not named
    // here keep their values.
    Object.assign(track.roadIn, { end: roadInEnd, handles: roadInHandles, typeId: roadInTypeId })
    Object.assign(track.roadOut, { start, end: roadOutEnd, handles: roadOutHandles, typeId: roadOutTypeId })
  }
  // The sort is stable: strokes with the same index stay in the order track, roads, lines, rings.
  strokes.sort((a, b) => a.sourceIndex - b.sourceIndex)

  // The area decides, not the single sides: a picture as wide as the frame and half as high just
  // reaches the limit.
  const isPastedRoute = ({ w, h }: { w: number; h: number }) =>
    !drawn.track && w * h >= PASTED_ROUTE_ART_MIN_FRAME_FRACTION * TULIP_FRAME.width * TULIP_FRAME.height
  const pictures = drawn.pictures
    .filter(({ element }) => !isControlGlyphHash(hashFpictureElement(element)))
    .map((picture): PlacedPicture => {
      const placed = placePicture(picture, drawn.arrowStrokes, summary.passedThroughIconAssets)
      // Only the hash is kept of a pasted route, so no element is placed for it, yet
      // `countPictures` still gets its entry. A picture that resolved to something other than its
      // own art stays, however large it is.
      return placed.art && isPastedRoute(picture) ? { hash: placed.hash } : placed
    })
  countPictures(pictures, index, summary)
  const { symbols, texts } = symbolsAndTexts(drawn)
  summary.iconsMapped += drawn.roundabouts.length + symbols.length
  summary.textElementsImported += texts.length

  const elementsOf = (placed: readonly PlacedPicture[]) => placed.flatMap(({ element }) => element ?? [])
  const above = [
    ...strokes.map(({ element }) => element),
    ...elementsOf(pictures.filter((picture) => !drawsBelowTrack(picture))),
    ...symbols,
    ...texts,
  ]
  // `x` is the middle of a text, so a smaller font alone would move its left edge. That edge is
  // therefore worked out before `shrinkToFit` changes the font size. With 14 font sizes of
  // measured width and a font of 20, 280 is too wide: the font becomes 14, the width 196, and the
  // middle lies 98 right of the edge.
  for (const text of texts) {
    const { longest } = wrap(measure(text.text), Infinity)
    const left = text.x! - (text.fontSize! * Math.max(...text.text.split('\n').map(ftextLineEmWidth))) / 2
    if (shrinkToFit(text, WIDEST_TEXT, longest * text.fontSize!))
      text.x = left + (longest * text.fontSize!) / 2
  }
  // The new elements are passed in because the waypoint still holds its old ones here. At danger 3
  // the icons also keep clear of a strip of `FRAME` at the top and bottom.
  const isFramed = waypointMeaning({ ...waypoint, tulip: { elements: above } }).danger === 3
  clampElementsToCanvas(above.filter(isIcon), TULIP_FRAME, isFramed ? FRAME : 0)
  const whole = above.map((element) => (element.type === 'Text' ? keepInside(element, TULIP_FRAME) : element))
  waypoint.tulip.elements = [...elementsOf(pictures.filter(drawsBelowTrack)), ...whole]
  waypoint.tulip.elements.forEach((element, z) => (element.z = z))
}

/**
 * An icon without a template, or a template without `z`, counts as 0. The ground mark of a known
 * picture is enough by itself, whatever the template says.
 */
const drawsBelowTrack = ({ icon, hash }: PlacedPicture): boolean =>
  Number(icon?.template?.z ?? 0) === InitialDropZ.belowTrack || !!knownPicture(hash).isGround

const roadElement = ({ sourceIndex: _, ...road }: DrawnRoad): RoadElement => ({
  type: 'Road',
  eId: crypto.randomUUID(),
  ...road,
})
