import type { Route2, Route3 } from './older'

/**
 * Versions 2 and 3 gave every waypoint a false `showHeading` and `showCoordinates`, which only meant that
 * it had no wish of its own. Today it would hide what the roadbook's settings show.
 */
export function forgetUnsetFlags({ waypoints }: Route2 | Route3): void {
  for (const waypoint of waypoints) {
    if (waypoint.showHeading === false) waypoint.showHeading = undefined
    if (waypoint.showCoordinates === false) waypoint.showCoordinates = undefined
  }
}
