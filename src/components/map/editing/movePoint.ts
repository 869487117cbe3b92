import type { LngLat } from 'maplibre-gl'
import { hasTerrain } from '@/configs/terrainServer'
import type { Waypoint } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { lookUpElevation } from '@/stores/roadbook/groundElevation'

/** Puts a point of the route elsewhere, at the height of the ground there. */
export function movePoint(store: ProgramStore, waypoint: Waypoint, place: LngLat): void {
  const { lng: lon, lat } = place.wrap()
  // Where nothing can tell the height of the new place, that of the old one is the best there is.
  const ele = hasTerrain() ? null : waypoint.ele
  store.commit('updateWaypoint', { ...waypoint, lat, lon, ele })
  void lookUpElevation(store, waypoint.t_uuid)
}
