/*
 * Adds up leg distances into a running position for each waypoint with an id, then pairs
 * neutralisation starts with their ends to get length and holding time. Both functions rely on the
 * waypoints being in route order. The second reads the first one's map, unless its caller passes
 * distances in.
 */
import type { Waypoint } from '@/model/types'
import { legDistanceOf } from './legs'
import { getWaypointActions } from '../controls/waypointActions'
import { getIconWithTimeOption } from '../controls/waypointIcons'

/** Where every waypoint stands on the route, in the roadbook's unit. */
export interface RouteDistances {
  /** By `t_uuid`. */
  km: ReadonlyMap<string, number>
  /** `t_uuid`s in route order. */
  order: readonly string[]
}

export function cumulativeDistances(waypoints: readonly Waypoint[]): RouteDistances {
  const km = new Map<string, number>()
  let total = 0
  for (const waypoint of waypoints) {
    // Hidden waypoints are not skipped here, unlike in the zones below, so their legs still count
    // towards every later position.
    total += legDistanceOf(waypoint)
    if (waypoint.t_uuid) km.set(waypoint.t_uuid, total)
  }
  return { km, order: [...km.keys()] }
}

/** A neutralisation that holds the crews for a stated time. */
export interface NeutralisationZone {
  startKm: number
  endKm: number
  span: number
  minutes: number
  /** `t_uuid` of the waypoint that ends it. */
  endsAt: string
}

export function neutralisationZones(
  waypoints: readonly Waypoint[],
  { km } = cumulativeDistances(waypoints),
): NeutralisationZone[] {
  const zones: NeutralisationZone[] = []
  let open: { startKm: number; minutes: number } | null = null
  for (const waypoint of waypoints) {
    const at = km.get(waypoint.t_uuid)
    if (at === undefined || waypoint.show === false) continue
    const actions = getWaypointActions(waypoint)
    if (actions.includes('OpenNeutralization')) {
      const icon = getIconWithTimeOption(waypoint, 'OpenNeutralization')
      const seconds = icon?.options.time ?? waypoint.waypointIcon?.options?.time ?? 0
      // An opening without a positive time drops whatever was open, so the next closing adds no
      // zone. With 2700 seconds, the zone holds for 45 minutes.
      open = seconds > 0 ? { startKm: at, minutes: seconds / 60 } : null
    } else if (open && actions.includes('CloseNeutralization')) {
      zones.push({ ...open, endKm: at, span: at - open.startKm, endsAt: waypoint.t_uuid })
      open = null
    }
  }
  return zones
}
