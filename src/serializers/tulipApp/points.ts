import { readPosition } from '@/serializers/trackImport/readPosition'
import { fieldsOf, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'

/** One point of a file, whichever variant it is; what the file leaves out is null. */
export interface NormalizedPoint {
  lat: number | null
  long: number | null
  instruction: boolean
  kmFromStart: number | null
  kmFromPrev: number | null
  heading: number | null
  showHeading: boolean | null
  showCoordinates: boolean | null
  entryTrackType: string | null
  exitTrackType: string | null
  notification: Fields | null
  notes: Fields | null
  /** A drawing canvas, or its JSON text. */
  noteJson: unknown
  tulipJson: Fields | null
}

/** A point that has its place on the track. */
export type PlacedPoint = NormalizedPoint & { lat: number; long: number }

/**
 * The generations of the format: "A" keeps its points as `waypoints`, the others as `instructions`, and "C"
 * writes its notes as a drawing.
 */
export type TulipVariant = 'A' | 'B' | 'C'

const flagOf = (value: unknown): boolean | null => (typeof value === 'boolean' ? value : null)

export function detectVariant(parsed: Fields): TulipVariant {
  if (Array.isArray(parsed.waypoints)) return 'A'
  const drawsNotes = listOf(parsed.instructions).some((point) => fieldsOf(point).noteJson != null)
  return drawsNotes || Number(parsed.schemaVersion) >= 2 ? 'C' : 'B'
}

export function normalize(parsed: Fields, variant: TulipVariant): NormalizedPoint[] {
  return listOf(variant === 'A' ? parsed.waypoints : parsed.instructions).map(toNormalizedPoint)
}

function toNormalizedPoint(value: unknown): NormalizedPoint {
  const point = fieldsOf(value)
  const group = (name: string) => (point[name] ? fieldsOf(point[name]) : null)
  const isPlaced = numberOf(point.lat) !== null && numberOf(point.long) !== null
  const position = isPlaced ? readPosition(String(point.lat), String(point.long)) : undefined
  return {
    lat: position?.lat ?? null,
    long: position?.lon ?? null,
    instruction: point.instruction === true,
    kmFromStart: numberOf(point.kmFromStart),
    kmFromPrev: numberOf(point.kmFromPrev),
    heading: numberOf(point.heading),
    showHeading: flagOf(point.showHeading),
    showCoordinates: flagOf(point.showCoordinates),
    entryTrackType: textOf(point.entryTrackType),
    exitTrackType: textOf(point.exitTrackType),
    notification: group('notification'),
    notes: group('notes'),
    noteJson: point.noteJson ?? null,
    tulipJson: group('tulipJson'),
  }
}
