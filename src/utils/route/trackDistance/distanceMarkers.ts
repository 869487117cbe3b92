import type { LatLng, Units, Waypoint } from '@/model/types'
import { longitudeNear } from '../track/greatCircle'
import { metresPerUnit } from './formatDistances'
import { getCachedTrackData } from './trackData'

/** Stands on the track at a whole number of kilometres or miles. */
export interface DistanceMarker extends LatLng {
  /** From the start. */
  distanceMeters: number
  label: string
}

/** The markers along the route's track; none at its very end. */
export function generateDistanceMarkers(waypoints: readonly Waypoint[], units: Units): DistanceMarker[] {
  const { lats, lons, cumulativeDistances, totalDistance } = getCachedTrackData(waypoints)
  const interval = metresPerUnit(units)
  const markers: DistanceMarker[] = []
  let end = 1
  for (let target = interval; target < totalDistance; target += interval) {
    while (cumulativeDistances[end]! < target) end++
    const start = end - 1
    const before = cumulativeDistances[start]!
    const share = (target - before) / (cumulativeDistances[end]! - before)
    markers.push({
      lat: lats[start]! + share * (lats[end]! - lats[start]!),
      lng: longitudeNear(0, lons[start]! + share * (lons[end]! - lons[start]!)),
      distanceMeters: target,
      label: String(markers.length + 1),
    })
  }
  return markers
}
