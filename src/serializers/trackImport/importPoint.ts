/** One point while a reader builds a route. */
export interface ImportPoint {
  lat: number
  lon: number
  /** Milliseconds since 1970, UTC. */
  timestamp?: number
  /** True for a point that becomes an entry of the roadbook. */
  show?: boolean
}

/** What a reader collects: the point, its identity in the file and its time as written. */
export interface FilePoint {
  point: ImportPoint
  /** Latitude and longitude as texts, by which the file's points are told apart. */
  key: string
  time?: string
  /** Waypoints are written as they are driven within one folder only. */
  folder?: number
  /** Which time the track comes to a waypoint's place, as `passNumbers` counts, where the file tells. */
  pass?: number
}

/** Milliseconds since 1970; a time without a zone is UTC on every machine. NaN when unreadable. */
export function parseUtcTimestamp(text: string | undefined): number {
  const time = text?.trim()
  if (!time) return NaN
  const hasZone = /(?:z|[+-]\d\d:?\d\d)$/i.test(time)
  const hasClock = /T|\d\d:\d\d/.test(time)
  return Date.parse(hasClock && !hasZone ? `${time}Z` : time)
}
