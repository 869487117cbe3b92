/*
 * Gathers from drawings, signs and control markers alike, so that a picture used in several places
 * counts once.
 */
import type { IconElement } from '@/model/elements'
import type { Waypoint } from '@/model/types'

/** Hashes of the shared pictures that these waypoints draw. */
export function drawnAssets(waypoints: readonly Waypoint[]): ReadonlySet<string | undefined> {
  const icons = waypoints.flatMap(({ tulip, notes, organizerNotes, waypointIcon }) => [
    ...tulip.elements,
    ...notes.elements,
    ...(organizerNotes?.elements ?? []),
    notes.sign?.icon,
    waypointIcon,
  ])
  // Icons without a hash, and absent ones, put undefined into the set beside the hashes.
  return new Set(icons.map((icon) => (icon as Partial<IconElement> | undefined)?.assetHash))
}
