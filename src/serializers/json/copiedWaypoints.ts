import { isFormat } from '@/model/formats'
import type { Format, Route, Units, Waypoint } from '@/model/types'
import { drawnAssets } from './drawnAssets'
import { dictionary, text, type Reading } from './forms'
import { placeWaypoints } from './placeWaypoints'
import { waypointsForm } from './routeForm'

export interface CopiedWaypoints {
  waypoints: Waypoint[]
  /** The format of the roadbook that they come from. */
  current_style?: Format
  /** The unit of its speeds. */
  units?: Units
  /** What that roadbook keeps once for several of their icons. */
  iconAssets: Record<string, string>
}

/** The first of the copied waypoints carries what all of them need of their roadbook. */
interface Carrier {
  waypointid?: unknown
  copiedFrom?: { format?: unknown; units?: unknown; iconAssets?: unknown }
}

const UNITS: readonly Units[] = ['metric', 'statute']

function withPlainMaps(_member: string, value: unknown): unknown {
  return value instanceof Map ? { dataType: 'Map', value: [...value] } : value
}

function usedAssets({ iconAssets = {} }: Route, waypoints: readonly Waypoint[]): Record<string, string> {
  const hashes = drawnAssets(waypoints)
  return Object.fromEntries(Object.entries(iconAssets).filter(([hash]) => hashes.has(hash)))
}

/** Waypoints as the clipboard takes them: a JSON list, with maps as a file has them. */
export function copiedText(waypoints: readonly Waypoint[], route: Route): string {
  const { current_style: format, settings } = route
  const copiedFrom = { format, units: settings.units, iconAssets: usedAssets(route, waypoints) }
  const [first, ...others] = waypoints
  return JSON.stringify([{ ...first, copiedFrom }, ...others], withPlainMaps)
}

/** The waypoints in a text from the clipboard, which may hold anything else. */
export function readCopied(copied: string): CopiedWaypoints {
  const nothing = { waypoints: [], iconAssets: {} }
  let list: unknown
  try {
    list = JSON.parse(copied)
  } catch {
    return nothing
  }
  // Copied drawings are lists too, but of elements.
  const first = Array.isArray(list) ? (list[0] as Carrier | null | undefined) : undefined
  if (first?.waypointid === undefined) return nothing
  const { copiedFrom } = first
  delete first.copiedFrom
  const reading: Reading = { skipped: 0 }
  const waypoints = waypointsForm(list, reading) as Waypoint[]
  placeWaypoints(waypoints, reading)
  return {
    waypoints,
    current_style: isFormat(copiedFrom?.format) ? copiedFrom.format : undefined,
    units: UNITS.find((units) => units === copiedFrom?.units),
    iconAssets: (dictionary(text)(copiedFrom?.iconAssets, reading) ?? {}) as Record<string, string>,
  }
}
