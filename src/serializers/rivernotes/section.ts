/*
 * Reads the XML of one section into plain track points and waypoints. Track points are gathered
 * first, then each waypoint element either becomes a waypoint or leaves an entry among the errors.
 * A last pass over the waypoints that were read turns their official distances into distances from
 * the start. Only a document that cannot be read as a whole throws; a missing optional value
 * becomes null or an empty list.
 */
import { readPosition } from '@/serializers/trackImport/readPosition'
import {
  attributeOf,
  childNamed,
  childrenOf,
  isNamed,
  numberOf,
  parseDocument,
  textOf,
  type XmlParser,
} from './xml'

export interface RiverNotesTrackPoint {
  lat: number
  lon: number
  ele: number | null
}

/** The elements that a waypoint is drawn with, by the cell that they are in. */
export interface Canvases {
  tulip: Element[]
  notes: Element[]
  leftnotes: Element[]
}

export interface RiverNotesWaypoint {
  lat: number
  lon: number
  /** The track point that the waypoint stands on. */
  vectorIndex: number | null
  /** From the start of the section. */
  officialDistanceKm: number | null
  /** The odometer starts again behind this waypoint. */
  distanceReset: boolean
  metadata: ReadonlyMap<string, string>
  /** What the file says of the waypoint besides: controls, speeds, neutralisations. */
  extensionElements: readonly Element[]
  canvases: Canvases
}

export interface SkippedWaypoint {
  /**
   * Counts from 0 over all waypoint elements of the file, those that were read included.
   */
  index: number
  reason: string
}

export interface RiverNotesSection {
  name: string | null
  totalDistanceKm: number | null
  trackPoints: RiverNotesTrackPoint[]
  waypoints: RiverNotesWaypoint[]
  waypointParseErrors: SkippedWaypoint[]
}

const CANVAS_NAMES = { tulip: 'figure_tulip', notes: 'figure_notes', leftnotes: 'figure_leftnotes' }

export function parseSection(xml: string, parser: XmlParser): RiverNotesSection {
  const root = parseDocument(xml, 'gpx', parser)
  // A missing element passes through `childNamed` as undefined and through `textOf` as empty text,
  // so a file without metadata ends with null here instead of throwing.
  const metadata = childNamed(childNamed(root, 'gpx', 'metadata'), 'gpx', 'extensions')
  const section: RiverNotesSection = {
    name: textOf(childNamed(childNamed(root, 'gpx', 'trk'), 'gpx', 'name')).trim() || null,
    totalDistanceKm: numberOf(textOf(childNamed(metadata, 'extension', 'distance'))),
    trackPoints: Array.from(root.getElementsByTagNameNS('*', 'trkpt')).flatMap(parseTrackPoint),
    waypoints: [],
    waypointParseErrors: [],
  }
  const elements = childrenOf(root).filter((element) => isNamed(element, 'gpx', 'wpt'))
  elements.forEach((element, index) => {
    const waypoint = parseWaypointElement(element)
    if (waypoint) section.waypoints.push(waypoint)
    else section.waypointParseErrors.push({ index, reason: 'missing or non-numeric coordinates' })
  })
  // Works in place and needs the waypoints in file order. It must run just once, as a second pass
  // would add the stretches before each reset again.
  absolutizeResetDistances(section.waypoints)
  return section
}

const positionOf = (element: Element) =>
  readPosition(attributeOf(element, 'lat'), attributeOf(element, 'lon'))

function parseTrackPoint(element: Element): RiverNotesTrackPoint[] {
  // The search above takes the name from any namespace, so the vocabulary is checked here. An
  // empty array lets `flatMap` drop the point.
  const position = isNamed(element, 'gpx', 'trkpt') ? positionOf(element) : undefined
  return position ? [{ ...position, ele: numberOf(textOf(childNamed(element, 'gpx', 'ele'))) }] : []
}

function parseWaypointElement(element: Element): RiverNotesWaypoint | undefined {
  const position = positionOf(element)
  if (!position) return undefined
  const extensions = childNamed(element, 'gpx', 'extensions')
  const children = extensions ? childrenOf(extensions) : []
  const ofName = (name: string) => children.filter((child) => isNamed(child, 'extension', name))
  // Only the first figure of each kind counts, and its child elements are what is drawn.
  const canvas = (kind: keyof Canvases) => ofName(CANVAS_NAMES[kind]).slice(0, 1).flatMap(childrenOf)
  const metadata = ofName('metadata').map((entry) => [attributeOf(entry, 'name'), textOf(entry)] as const)
  // Whatever is read into a field of its own is listed here; all other children are handed on as
  // `extensionElements`. A newly read element belongs in this list too, or it would turn up twice.
  const known = ['vectorindex', 'metadata', 'distance', 'reset', ...Object.values(CANVAS_NAMES)]
  return {
    ...position,
    vectorIndex: numberOf(textOf(ofName('vectorindex')[0])),
    officialDistanceKm: numberOf(textOf(ofName('distance')[0])),
    distanceReset: ofName('reset').length > 0,
    metadata: new Map(metadata.filter(([name]) => name)),
    extensionElements: children.filter((child) => !known.some((name) => isNamed(child, 'extension', name))),
    canvases: { tulip: canvas('tulip'), notes: canvas('notes'), leftnotes: canvas('leftnotes') },
  }
}

/** The file counts each official distance from the last reset; from here on they count from the start. */
function absolutizeResetDistances(waypoints: RiverNotesWaypoint[]): void {
  let before = 0
  for (const waypoint of waypoints) {
    const sinceReset = waypoint.officialDistanceKm
    if (sinceReset === null) continue
    waypoint.officialDistanceKm = sinceReset + before
    // Added after the waypoint's own distance is set, so a reset counts only for those behind it:
    // 0, 1 with a reset, 2 become 0, 1, 3.
    if (waypoint.distanceReset) before += sinceReset
  }
}
