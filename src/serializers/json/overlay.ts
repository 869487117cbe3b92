import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { OverlayContent, OverlayPosition } from '@/types/map'
import { deserialize } from './deserialize'

/** A roadbook's track, with its entries numbered, for the map. */
export function overlay(text: string, icons: IconLibrary): OverlayContent {
  const { waypoints } = deserialize(text, icons).route
  const track = waypoints.map(({ lon, lat }): OverlayPosition => [lon, lat])
  const markers = track
    .filter((_, index) => waypoints[index]!.show)
    .map((position, index) => ({ position, label: index + 1 }))
  return { markers, tracks: track.length ? [{ name: '', segments: [track] }] : [] }
}
