/*
 * Finds which safety item lies under a place on the screen. Features are projected to screen
 * coordinates and tested by their geometry: a box for icons and labels, a distance for tape, the
 * inside or the edge for areas. Kinds are tried from the top down, and the first hit ends the
 * search.
 */
import type { Position } from 'geojson'
import { isInside, pointToSegmentM } from './geometry'
import type { FeatureKind, SafetyFeature } from './mapFeatures'

/** A place on the screen. */
export interface ScreenPoint {
  x: number
  y: number
}

/** From the top down, as they are drawn. */
const KINDS: readonly FeatureKind[] = ['label', 'icon', 'tapeline', 'polygon']

const ICON_SIDE = 32
const TAPE_WIDTH = 7
/**
 * Text isn't measured; its box is estimated from the number of letters.
 */
const LABEL = { letter: 7.5, line: 16, widest: 130 }

const isInBox = (at: ScreenPoint, middle: ScreenPoint, width: number, height: number, tolerance: number) =>
  Math.abs(at.x - middle.x) <= width / 2 + tolerance && Math.abs(at.y - middle.y) <= height / 2 + tolerance

function distanceToLine(at: ScreenPoint, line: readonly ScreenPoint[]): number {
  // Dropping the first point shifts the indexes, so `line[index]` is the start of the segment that
  // ends at `end`. Fewer than two points give Infinity, hence no hit.
  return Math.min(...line.slice(1).map((end, index) => pointToSegmentM(at, line[index]!, end)))
}

function isHit(
  { geometry, properties }: SafetyFeature,
  at: ScreenPoint,
  project: (position: Position) => ScreenPoint,
  tolerance: number,
): boolean {
  switch (geometry.type) {
    case 'Point': {
      const middle = project(geometry.coordinates)
      const { text, scale } = properties as { text?: string; scale?: number }
      if (text === undefined) return isInBox(at, middle, ICON_SIDE * scale!, ICON_SIDE * scale!, tolerance)
      const width = text.length * LABEL.letter
      // Twenty letters make 150, wider than 130, so the box is 130 wide and two lines, 32, high.
      const lines = Math.ceil(width / LABEL.widest)
      return isInBox(at, middle, Math.min(width, LABEL.widest), lines * LABEL.line, tolerance)
    }
    case 'LineString':
      return distanceToLine(at, geometry.coordinates.map(project)) <= TAPE_WIDTH / 2 + tolerance
    case 'Polygon': {
      // The first ring is the outline; a hole in the area still counts as a hit.
      const ring = geometry.coordinates[0]!.map(project)
      return isInside(at, ring) || distanceToLine(at, ring) <= tolerance
    }
    default:
      return false
  }
}

/** The uppermost item at a place on the screen, drawn or still on its way there. */
export function hitItem(
  features: readonly SafetyFeature[],
  at: ScreenPoint,
  project: (position: Position) => ScreenPoint,
  { kinds = KINDS, tolerance = 0 }: { kinds?: readonly FeatureKind[]; tolerance?: number } = {},
): string | undefined {
  // Walks KINDS rather than `kinds`, so a caller's list filters but can't change which kind lies
  // on top.
  for (const kind of KINDS) {
    if (!kinds.includes(kind)) continue
    // Among items of one kind the later feature wins, hence the search from the end.
    const hit = features.findLast(
      (feature) => feature.properties.itemType === kind && isHit(feature, at, project, tolerance),
    )
    if (hit) return hit.properties.eId
  }
  return undefined
}
