import type { Waypoint } from '@/model/types'
import { placeWaypoints } from './placeWaypoints'
import { waypointsForm } from './routeForm'

function withPlainMaps(_member: string, value: unknown): unknown {
  return value instanceof Map ? { dataType: 'Map', value: [...value] } : value
}

/** Waypoints as the clipboard takes them: a JSON list, with maps as a file has them. */
export function copiedText(waypoints: readonly Waypoint[]): string {
  return JSON.stringify(waypoints, withPlainMaps)
}

/** The waypoints in a text from the clipboard, which may hold anything else. */
export function readCopied(text: string): Waypoint[] {
  let list: unknown
  try {
    list = JSON.parse(text)
  } catch {
    return []
  }
  // Copied drawings are lists too, but of elements.
  const first = Array.isArray(list) ? (list[0] as { waypointid?: unknown } | null | undefined) : undefined
  if (first?.waypointid === undefined) return []
  const reading = { skipped: 0 }
  const waypoints = waypointsForm(list, reading) as Waypoint[]
  placeWaypoints(waypoints, reading)
  return waypoints
}
