import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { trackOf } from '@/model/trackTypes'
import type { Route, Waypoint } from '@/model/types'
import type { Command, OpenRoadbook } from './command'
import { selectBefore, selectionOf, type Selection } from './selection'
import { renumber } from './waypointList'

/** The same points without anything that was drawn or set for the other direction. */
function barePoints(waypoints: readonly Waypoint[]): Waypoint[] {
  const empty = getEmptyWaypoint()
  const emptyTrack = trackOf(empty.tulip)!
  return waypoints.map(({ t_uuid, lat, lon, ele, show, tulip }) => {
    const track = { ...emptyTrack, eId: trackOf(tulip)?.eId ?? crypto.randomUUID() }
    const drawings = { tulip: { elements: [track] }, notes: { elements: [] } }
    return { ...empty, ...drawings, t_uuid, lat, lon, ele, show }
  })
}

function swapLocations(route: Route): void {
  const { startlocation, endlocation } = route
  route.startlocation = endlocation
  route.endlocation = startlocation
}

/**
 * Turns the route round. Only the bare points stay; undo brings the drawings back, and a redo what was made of
 * the points since. What is recorded after the reversal stays at the end, also when it is undone and done again.
 */
export function reverseTrackCommand(): Command {
  let own: ReadonlySet<string> | undefined
  /** The points as they lie in the other direction. */
  let turned: readonly Waypoint[] = []
  let selection: Selection

  function turn({ roadbook }: OpenRoadbook): void {
    const [now, recorded] = parted(roadbook.waypoints, own!)
    roadbook.waypoints = withElevationsOf(now, turned).concat(recorded)
    renumber(roadbook.waypoints)
    swapLocations(roadbook)
    turned = now
  }

  return {
    execute(state) {
      const { waypoints } = state.roadbook
      if (!own) {
        own = new Set(waypoints.map(({ t_uuid }) => t_uuid))
        turned = barePoints(waypoints).reverse()
      }
      if (own.size < 2) return false
      selection = selectionOf(state)
      turn(state)
      state.boundingBoxSelection = []
      selectBefore(state, 0)
    },
    undo(state) {
      turn(state)
      Object.assign(state, selection)
    },
  }
}

/** Elevations are looked up while the author goes on working: those found since are no part of the step. */
function withElevationsOf(now: readonly Waypoint[], points: readonly Waypoint[]): Waypoint[] {
  const found = new Map(now.map(({ t_uuid, ele }) => [t_uuid, ele]))
  return points.map((point) => {
    const ele = found.get(point.t_uuid)
    return ele === undefined || ele === point.ele ? point : { ...point, ele }
  })
}

/** The points that a reversal turns round, and the others. */
function parted(points: readonly Waypoint[], turned: ReadonlySet<string>): [Waypoint[], Waypoint[]] {
  const isTurned = ({ t_uuid }: Waypoint) => turned.has(t_uuid)
  return [points.filter(isTurned), points.filter((point) => !isTurned(point))]
}
