import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM, type Position } from './greatCircle'
import { placesAlong, positionBetween } from './placesAlong'

/** Kilometres of road on either side of an entry that give its headings ... */
const REACH = 0.025
/** ... and the least of them: a receiver errs too much for nearer points. */
const LEAST_REACH = 0.005
/** A neighbour that lies this much farther off may cut off one more metre of road. */
const WORTH_OF_ROAD = 5
/** So many kilometres less than the road make a way across a bend; any less, and the road runs straight on. */
const BEND = 0.0002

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
  const roads = [track.slice(0, 1)]
  let from = 0
  track.forEach((point, to) => {
    if (to === 0 || (to < track.length - 1 && !point.show)) return
    let road = track.slice(from, to + 1)
    if (entries.has(road[0]!)) road = withNeighbour(road, pointAt)
    if (entries.has(point)) road = withNeighbour(road.reverse(), pointAt).reverse()
    roads.push(road.slice(1))
    from = to
  })
  return roads.flat()
}

/** The road from one entry to the next, without the points before the one that gives the first one's heading. */
export function withNeighbour<P extends Position>(road: P[], pointAt: (position: Position) => P): P[] {
  const places = placesAlong(road)
  const length = places.at(-1)!
  const entry = road[0]!
  // Entries that lie so close together look at each other.
  if (length <= REACH) return [entry, road.at(-1)!]
  const reach = Math.min(REACH, length / 2)
  const next = places.findIndex((place) => place >= reach)
  if (next === 1) return road

  const before = places[next - 1]!
  const farthest = positionBetween(road[next - 1]!, road[next]!, (reach - before) / (places[next]! - before))
  const distanceTo = ({ lat, lon }: Position) =>
    greatCircleDistance(entry.lat, entry.lon, lat, lon, ROADBOOK_EARTH_RADIUS_KM)
  /** Behind another bend, the way to a point would cut that off. */
  const worth = (position: Position, place: number) => {
    const distance = distanceTo(position)
    return distance - WORTH_OF_ROAD * (place - distance)
  }
  let neighbour = next
  let most = worth(farthest, reach)
  for (let i = 1; i < next; i++) {
    const value = worth(road[i]!, places[i]!)
    if (distanceTo(road[i]!) < LEAST_REACH || value <= most) continue
    neighbour = i
    most = value
  }
  const isPoint = neighbour < next || places[next]! - distanceTo(road[next]!) <= BEND
  return [entry, ...(isPoint ? [] : [pointAt(farthest)]), ...road.slice(neighbour)]
}
