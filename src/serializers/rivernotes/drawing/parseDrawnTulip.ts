/*
 * Turns the drawing of a tulip into its track, side roads and roundabouts, besides the marks,
 * lines, texts and pictures that a notes cell has too. The track comes first, because its start is
 * the junction from which side roads are measured. One pass in drawing order then skips what is
 * already accounted for and tries each primitive as a roundabout, then a road, then a decoration.
 * Roads are kept relative to the junction, roundabouts by their place on the cell.
 */
import type { Point } from '@/model/elements'
import { captionFrom } from './captions'
import {
  hasSymbol,
  isGreenRowFill,
  isRedControlDisc,
  isRedHashMark,
  isRoundaboutCircle,
  isRouteColor,
  isSideRoadStroke,
  isStroke,
  lineWidth,
  sideRoadMinWidthFor,
  strokeTypeId,
} from './classify'
import { clipPolylineToBox } from './clipping'
import { DecorationCollector } from './decorations'
import { detectPrintedGlyphs } from './glyphClusters'
import { findMainTrack, interiorHandles, isTickStub, type DrawnTrack } from './mainTrack'
import { findMarks } from './marks'
import type { DrawnCell } from './parseDrawnNotes'
import { drawnPictureFrom } from './pictures'
import {
  canvasPoints,
  flattenCanvas,
  pointAttribute,
  radiiOf,
  toCanvas,
  TULIP_FRAME,
  type DrawnPrimitive,
  type GlyphBox,
} from './primitives'
import { redCombPrims } from './redCombs'

/** A side road; its points are relative to the junction. */
export interface DrawnRoad {
  sourceIndex: number
  start: Point
  end: Point
  handles: Point[]
  /**
   * True for a bar at either end of the stroke; `end` is then the barred end.
   */
  showNoGoLine: boolean
  typeId: number
}

/** The outer edge of a ring of road. */
interface DrawnRoundabout extends GlyphBox {
  sourceIndex: number
}

export interface DrawnTulip extends DrawnCell {
  /**
   * Undefined when none is found; the roads are then measured from a fixed junction.
   */
  track?: DrawnTrack
  /** Of the distance tick, in whole degrees clockwise from up. */
  tickAngleDeg?: number
  roads: DrawnRoad[]
  roundabouts: DrawnRoundabout[]
}

/** The junction of a tulip that has no track. */
const VL_TRACK_START: Point = { x: 119.5, y: 84 }
const ROAD_MAX_HANDLES = 6

export function parseDrawnTulip(canvas: readonly Element[]): DrawnTulip {
  const primitives = flattenCanvas(canvas)
  const { marks, consumed } = findMarks(primitives, TULIP_FRAME)
  const stubs = primitives.filter(isTickStub)
  // Without this the pass below could draw a tick once more as a road or line. `findMainTrack`
  // gets the stubs as a list of their own.
  for (const stub of stubs) consumed.add(stub)
  const { track, tickAngleDeg } = findMainTrack(primitives, stubs)
  const junction = track?.start ?? VL_TRACK_START
  const printed = detectPrintedGlyphs(primitives)
  const combs = redCombPrims(primitives)
  // Depends on the whole drawing: a stroke of width 4 is a road by itself, but a decoration beside
  // one of width 6.
  const minRoadWidth = sideRoadMinWidthFor(primitives)
  const decorations = new DecorationCollector(TULIP_FRAME)
  const tulip: DrawnTulip = {
    ...marks,
    track,
    tickAngleDeg,
    roads: [],
    roundabouts: [],
    lines: decorations.lines,
    texts: [],
    pictures: [],
  }
  for (const primitive of primitives) {
    const { element } = primitive
    if (consumed.has(primitive)) continue
    // The track is drawn by itself, and so are a row's colour and its control.
    if (isStroke(element) && isRouteColor(element)) continue
    if (isGreenRowFill(element) || isRedControlDisc(element)) continue
    // A single red stroke ends here; one that belongs to a comb goes on to the checks below.
    if (isRedHashMark(element) && !combs.has(primitive)) continue

    const isRoundabout = isRoundaboutCircle(element)
    // A ring stays a roundabout even if it was also taken for part of a printed glyph.
    if (!isRoundabout && printed.has(primitive)) continue
    const isRoad = isSideRoadStroke(element, minRoadWidth)
    if (isStroke(element) && !isRoundabout && !isRoad) {
      decorations.add(primitive)
      continue
    }
    // Roads and roundabouts end a run of decorations too. Primitives skipped further up do not, so
    // strokes on both sides of them can still belong together.
    decorations.breakRun()
    if (isRoundabout) tulip.roundabouts.push(...drawnRoundaboutFrom(primitive))
    else if (isRoad) tulip.roads.push(...drawnRoadFrom(primitive, junction))
    else if (element.localName === 'ftext')
      tulip.texts.push(...captionFrom(primitive, primitives, TULIP_FRAME))
    else if (element.localName === 'fpicture')
      tulip.pictures.push(...drawnPictureFrom(primitive, TULIP_FRAME))
  }
  return tulip
}

function drawnRoundaboutFrom(primitive: DrawnPrimitive): DrawnRoundabout[] {
  const { element, scaleX, scaleY, sourceIndex } = primitive
  const [center, radii] = [pointAttribute(element, 'pos'), radiiOf(element)]
  if (!center || !radii) return []
  const { x, y } = toCanvas(primitive, center, TULIP_FRAME)
  // The radius reaches the middle of the stroke, so half its width is added to get the outer edge.
  // Radius 20 and width 5 give 22.5, which makes a side of about 40 on the cell when no group
  // scales the ring.
  const half = lineWidth(element) / 2
  // The icon is round, whatever the frame has made of the ring.
  const side =
    2 *
    Math.max(
      (radii.x + half) * Math.abs(scaleX) * TULIP_FRAME.scale.x,
      (radii.y + half) * Math.abs(scaleY) * TULIP_FRAME.scale.y,
    )
  return [{ sourceIndex, centerX: x, centerY: y, w: side, h: side }]
}

/** A road from the junction outwards; a bar stands at its far end. */
function drawnRoadFrom(primitive: DrawnPrimitive, junction: Point): DrawnRoad[] {
  const { element, sourceIndex } = primitive
  // Direction and ends are judged by what clipping leaves, not by the points as drawn. Fewer than
  // two points make no road.
  const points = clipPolylineToBox(canvasPoints(primitive, TULIP_FRAME), TULIP_FRAME)
  if (points.length < 2) return []
  const away = ({ x, y }: Point) => Math.hypot(x - junction.x, y - junction.y)
  const [barAtStart, barAtEnd] = [hasSymbol(element, 'start', 'bar'), hasSymbol(element, 'end', 'bar')]
  const hasBar = barAtStart || barAtEnd
  // A bar decides before distance does: a stroke barred only at its start is reversed, one barred
  // at its end or at both stays. Without a bar the end nearer the junction becomes the start, so a
  // line from x 34.5 to 124.5 beside a junction at 134.5 is turned round.
  if (hasBar ? !barAtEnd : away(points[0]!) > away(points.at(-1)!)) points.reverse()
  const relative = ({ x, y }: Point): Point => ({ x: x - junction.x, y: y - junction.y })
  return [
    {
      sourceIndex,
      start: relative(points[0]!),
      end: relative(points.at(-1)!),
      handles: interiorHandles(points, ROAD_MAX_HANDLES).map(relative),
      showNoGoLine: hasBar,
      typeId: strokeTypeId(element),
    },
  ]
}
