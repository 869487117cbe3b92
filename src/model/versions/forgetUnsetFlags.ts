import type { Route2, Route3 } from './older'

/**
 * Versions 2 and 3 gave every waypoint a false `showHeading` and `showCoordinates`, which only meant that
 * it had no wish of its own. Today it would hide what the roadbook's settings show. Only where most
 * entries say true has the author hidden the others.
 */
export function forgetUnsetFlags({ waypoints }: Route2 | Route3): void {
  const entries = waypoints.filter(({ show }) => show)
  for (const flag of ['showHeading', 'showCoordinates'] as const) {
    const isChosen = entries.filter((entry) => entry[flag]).length > entries.length / 2
    for (const waypoint of isChosen ? waypoints.filter(({ show }) => !show) : waypoints)
      if (waypoint[flag] === false) waypoint[flag] = undefined
  }
}
