import type { PrintFrame, WaypointSafetyData } from '@/model/safety/types'
import { isFilled } from '@/utils/safetyPlan/posts'
import { isValidFrame } from '@/utils/safetyPlan/frames'

/** First line of a note that holds a post's record. */
export const POST_RECORD_MARKER = 'Velmora post record'

type FieldKind = 'text' | 'number' | 'frame' | readonly string[]

/** What travels of a post, with what each field may hold. The record's other fields are the itinerary's. */
const FIELD_KINDS = {
  postNumber: 'text',
  postName: 'text',
  approachSpeed: ['F', 'M', 'S'],
  spectatorsExpected: ['N', 'P', 'Y'],
  predictedMarshals: 'number',
  radioType: ['M', 'S', 'P', 'N'],
  signalStrength: 'number',
  dataType: ['2G', '3G', '4G', '5G'],
  notes: 'text',
  stageCustomText: 'text',
  printFrame: 'frame',
} as const satisfies Partial<Record<keyof WaypointSafetyData, FieldKind>>

export const POST_RECORD_FIELDS = Object.keys(FIELD_KINDS) as (keyof typeof FIELD_KINDS)[]

/** The note that carries a post's record: readable by people, and read back exactly. */
export function postRecordNote(record: WaypointSafetyData = {}): string | null {
  const filled = POST_RECORD_FIELDS.filter((field) => isFilled(record[field]))
  if (!filled.length) return null
  const fields = Object.fromEntries(filled.map((field) => [field, record[field]]))
  return `${POST_RECORD_MARKER}\n${JSON.stringify(fields)}`
}

function isOfKind(value: unknown, kind: FieldKind): boolean {
  if (kind === 'frame') return isValidFrame((value ?? undefined) as PrintFrame | undefined)
  return typeof kind === 'string'
    ? typeof value === (kind === 'text' ? 'string' : kind)
    : kind.includes(value as string)
}

/** A post's record out of its note; null for any other note. */
export function parsePostRecord(note: string): WaypointSafetyData | null {
  if (!note.startsWith(POST_RECORD_MARKER)) return null
  let record: unknown
  try {
    record = JSON.parse(note.slice(POST_RECORD_MARKER.length))
  } catch {
    return null
  }
  if (typeof record !== 'object' || record === null) return null
  const fields = record as Record<string, unknown>
  const own = POST_RECORD_FIELDS.filter((field) => isOfKind(fields[field], FIELD_KINDS[field]))
  return Object.fromEntries(own.map((field) => [field, fields[field]]))
}
