import type { LatLng, Units, Waypoint } from '@/model/types'
import { longitudeNear } from '../track/greatCircle'
import { metresPerUnit } from './formatDistances'
import { getTrackCoordinates } from './trackCoordinates'

/** Stands on the track at a whole number of kilometres or miles. */
export interface DistanceMarker extends LatLng {
  /** From the start. */
  distanceMeters: number
  label: string
}

/** The markers along the route's track; none at its very end. */
export function generateDistanceMarkers(waypoints: readonly Waypoint[], units: Units): DistanceMarker[] {
  const { lats, lons, distances } = getTrackCoordinates(waypoints)
  const total = distances.at(-1) ?? 0
  const interval = metresPerUnit(units)
  const markers: DistanceMarker[] = []
  let end = 1
  for (let target = interval; target < total; target += interval) {
    while (distances[end]! < target) end++
    const start = end - 1
    const share = (target - distances[start]!) / (distances[end]! - distances[start]!)
    markers.push({
      lat: lats[start]! + share * (lats[end]! - lats[start]!),
      lng: longitudeNear(0, lons[start]! + share * (lons[end]! - lons[start]!)),
      distanceMeters: target,
      label: String(markers.length + 1),
    })
  }
  return markers
}
