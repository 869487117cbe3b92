/*
 * Finds the track point for a waypoint, by the index in the file if it is whole and within the
 * track, otherwise by position.
 */
import type { RiverNotesTrackPoint, RiverNotesWaypoint } from './section'

type Placed = Pick<RiverNotesWaypoint, 'lat' | 'lon' | 'vectorIndex'>

/** The track point that a waypoint stands on; -1 where there is no track. */
export function matchVertexIndex(waypoint: Placed, vertices: readonly RiverNotesTrackPoint[]): number {
  const { vectorIndex } = waypoint
  return vectorIndex !== null && Number.isInteger(vectorIndex) && vertices[vectorIndex]
    ? vectorIndex
    : nearestVertexIndex(waypoint, vertices)
}

function nearestVertexIndex({ lat, lon }: Placed, vertices: readonly RiverNotesTrackPoint[]): number {
  // Degrees of longitude narrow with latitude, to about 0.71 at 45°. Squared degrees suffice, as
  // distances are only compared.
  const shrink = Math.cos((lat * Math.PI) / 180)
  let nearest = -1
  let least = Infinity
  vertices.forEach((vertex, index) => {
    const distance = (vertex.lat - lat) ** 2 + ((vertex.lon - lon) * shrink) ** 2
    if (distance >= least) return
    least = distance
    nearest = index
  })
  return nearest
}
