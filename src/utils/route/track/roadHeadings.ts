import { greatCircleDistance, longitudeNear, ROADBOOK_EARTH_RADIUS_KM } from './greatCircle'

interface Position {
  lat: number
  lon: number
}

/** Kilometres of road on either side of an entry that give its headings. */
const REACH = 0.02
/** Kilometres within which two points of a track are one place. */
const SAME_PLACE = 0.002

/**
 * Leaves entries the neighbours that give the road's headings, some way along the track on both sides: a recorder's
 * next point lies in the middle of the turn, and the one beside a waypoint across the road. `pointAt` makes a point
 * where the track has none; shown points always stay.
 */
export function withRoadHeadings<P extends Position & { show?: boolean }>(
  track: readonly P[],
  entries: ReadonlySet<P>,
  pointAt: (position: Position) => P,
): P[] {
  const places = placesAlong(track)
  const left = track.slice(0, 1)
  let from = 0
  track.forEach((point, to) => {
    if (to === 0 || (to < track.length - 1 && !point.show)) return
    const length = places[to]! - places[from]!
    // Entries that lie close together look at each other, or share a neighbour.
    const reach = length <= REACH ? length : Math.min(REACH, length / 2)
    const start = entries.has(track[from]!) ? places[from]! + reach : places[from]!
    const end = entries.has(point) ? places[to]! - reach : places[to]!
    const kept = new Map<number, P>()
    for (let i = from + 1; i < to; i++)
      if (places[i]! >= start && places[i]! <= end) kept.set(places[i]!, track[i]!)
    const add = (place: number) => {
      if ([places[from]!, ...kept.keys(), places[to]!].every((other) => Math.abs(other - place) > SAME_PLACE))
        kept.set(place, pointAt(positionAt(track, places, place, from)))
    }
    if (places[from + 1]! < start) add(start)
    if (places[to - 1]! > end) add(end)
    left.push(...[...kept].sort(([a], [b]) => a - b).map(([, inner]) => inner), point)
    from = to
  })
  return left
}

/** How many kilometres along the track each of its points lies. */
function placesAlong(track: readonly Position[]): number[] {
  let length = 0
  return track.map((point, index) => {
    const before = track[index - 1] ?? point
    length += greatCircleDistance(before.lat, before.lon, point.lat, point.lon, ROADBOOK_EARTH_RADIUS_KM)
    return length
  })
}

/** The position at a place along the track, behind the point with this index. */
function positionAt(
  track: readonly Position[],
  places: readonly number[],
  place: number,
  from: number,
): Position {
  let to = from + 1
  while (places[to]! < place) to++
  const [a, b] = [track[to - 1]!, track[to]!]
  const share = (place - places[to - 1]!) / (places[to]! - places[to - 1]!)
  return {
    lat: a.lat + share * (b.lat - a.lat),
    lon: a.lon + share * (longitudeNear(a.lon, b.lon) - a.lon),
  }
}
