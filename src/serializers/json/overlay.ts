/*
 * Each waypoint goes into the track as `[lon, lat]`, but only shown ones get a marker.
 */
import type { Route } from '@/model/types'
import type { OverlayContent, OverlayPosition } from '@/types/map'

/** A roadbook's track, with its entries numbered, for the map. */
export function overlay({ waypoints }: Pick<Route, 'waypoints'>): OverlayContent {
  const track = waypoints.map(({ lon, lat }): OverlayPosition => [lon, lat])
  // Filtered before numbering, so hidden points leave no gap: shown, hidden, shown gives 1 and 2.
  const markers = track
    .filter((_, index) => waypoints[index]!.show)
    .map((position, index) => ({ position, label: index + 1 }))
  return { markers, tracks: track.length ? [{ name: '', segments: [track] }] : [] }
}
