/*
 * Gathers the symbols of one drawing, with the set of primitives they use up. Arrows are matched
 * first, and the set from that step passes through the three cluster detectors in turn, each
 * adding its own members.
 */
import { collectArrowStrokes, matchedStepArrowPrims, type Arrow, type ArrowStroke } from './arrows'
import {
  detectBoxedDangerClusters,
  detectCapHeadingClusters,
  detectMinusVisibleClusters,
  type BoxedDangerMarker,
  type CapHeadingMarker,
  type LessVisibleMarker,
} from './glyphClusters'
import type { DrawnPrimitive, Frame } from './primitives'

/** The symbols of a drawing that the program has an icon or a text for. */
export interface DrawnMarks {
  lessVisible: LessVisibleMarker[]
  boxedDanger: BoxedDangerMarker[]
  capHeadings: CapHeadingMarker[]
  arrowStrokes: ArrowStroke[]
}

interface Found {
  marks: DrawnMarks
  arrows: Arrow[]
  /** What the symbols are drawn with. */
  consumed: Set<DrawnPrimitive>
}

export function findMarks(primitives: readonly DrawnPrimitive[], frame: Frame): Found {
  const arrows = collectArrowStrokes(primitives, frame)
  const consumed = matchedStepArrowPrims(primitives, arrows, frame)
  // `consumed` is the same set that the detectors below go on filling, so the caller gets it
  // complete. Moving their calls changes which symbol claims a shared primitive.
  return {
    arrows,
    consumed,
    marks: {
      lessVisible: detectMinusVisibleClusters(primitives, frame, consumed),
      boxedDanger: detectBoxedDangerClusters(primitives, frame, consumed),
      capHeadings: detectCapHeadingClusters(primitives, frame, consumed),
      arrowStrokes: arrows.map(({ stroke }) => stroke),
    },
  }
}
