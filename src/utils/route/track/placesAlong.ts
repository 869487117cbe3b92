import { greatCircleDistance, longitudeNear, ROADBOOK_EARTH_RADIUS_KM, type Position } from './greatCircle'

/** How many kilometres along the track each of its points lies. */
export function placesAlong(track: readonly Position[]): Float64Array {
  const places = new Float64Array(track.length)
  for (let i = 1; i < track.length; i++) {
    const [from, to] = [track[i - 1]!, track[i]!]
    const length = greatCircleDistance(from.lat, from.lon, to.lat, to.lon, ROADBOOK_EARTH_RADIUS_KM)
    places[i] = places[i - 1]! + length
  }
  return places
}

/** The position on the straight line between two others, `share` of the way. */
export function positionBetween(from: Position, to: Position, share: number): Position {
  return {
    lat: from.lat + share * (to.lat - from.lat),
    lon: longitudeNear(0, from.lon + share * (longitudeNear(from.lon, to.lon) - from.lon)),
  }
}
