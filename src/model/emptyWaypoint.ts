import type { TrackElement } from './elements'
import type { Waypoint } from './types'

export function newWaypointUuid(): string {
  return `wpt_uuid_${crypto.randomUUID()}`
}

function emptyTrack(): TrackElement {
  return {
    type: 'Track',
    roadIn: { handles: [], z: 0 },
    roadOut: { handles: [], z: 0 },
    z: 0,
    eId: crypto.randomUUID(),
  }
}

export const NO_SMART_TAGS: ReadonlyMap<string, boolean> = new Map()

/**
 * A new track point. Fields without a value are named all the same, so that they keep their
 * place in the file when they get one, and every point of a track is a record of one shape.
 */
export function getEmptyWaypoint(): Waypoint {
  return {
    t_computedKey: 0,
    t_uuid: newWaypointUuid(),
    waypointid: -1,
    showCoordinates: undefined,
    showSignalStrength: false,
    showHeading: undefined,
    showNumber: undefined,
    showStickMarkOnTulip: false,
    lat: 0,
    lon: 0,
    ele: null,
    show: false,
    gravelLine: { top: 0, bottom: 0 },
    tulip: { elements: [emptyTrack()] },
    notes: { elements: [] },
    overridenSmartTags: NO_SMART_TAGS,
    t_cap: undefined,
    t_deltaDistance: undefined,
    t_baseColor: undefined,
    t_orangeActive: undefined,
    t_yellowActive: undefined,
  }
}
