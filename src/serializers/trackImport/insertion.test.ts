/*
 * Checks which index a waypoint gets in a track, first through insertWaypoint on bare points, then
 * through mergeWaypoints on points that carry keys. In between it checks how times are read and
 * when waypoint times are ignored. The placement cases lie near the equator, where a degree of
 * longitude is as long as one of latitude, and use small counters as times, because there just
 * their order counts.
 */
import { describe, expect, it } from 'vitest'
import { type ImportPoint, parseUtcTimestamp } from './importPoint'
import { insertWaypoint, lonDelta, proximityPick } from './insertion'
import { mergeWaypoints, trackHasTimestamps, waypointTimestampsAreUnreliable } from './merge'

const at = (lat: number, lon: number, timestamp?: number): ImportPoint =>
  timestamp === undefined ? { lat, lon } : { lat, lon, timestamp }
/** Metres north as degrees. */
const m = (metres: number) => metres / 111_195

function placeOf(track: ImportPoint[], waypoint: ImportPoint): number {
  // insertWaypoint splices into the array it gets, and the cases share their tracks. The copy is
  // shallow: a waypoint within SAME_PLACE of a track point would still change the shared point
  // itself.
  const points = [...track]
  insertWaypoint(points, waypoint, trackHasTimestamps(points))
  return points.findIndex((point) => point.show)
}

describe('placing a waypoint on its track', () => {
  const east = [at(0, 0), at(0, 1), at(0, 2)]
  // At 0.5, 1 both stretches are 0.5 degrees away; the earlier one wins with its end as nearest
  // place, so the index is 0 + 1.
  it.each([
    ['before the first point', at(0, -1), 0],
    ['beyond the last point', at(0, 3), 3],
    ['beside a stretch', at(0.1, 1.5), 2],
    ['as near to two stretches', at(0.5, 1), 1],
  ])('%s', (_, waypoint, place) => expect(placeOf(east, waypoint)).toBe(place))

  // Out at the times 0 to 2, back 40 m beside it at the times 3 to 5.
  const outAndBack = [
    at(0, 0, 0),
    at(0, 0.01, 1),
    at(0, 0.02, 2),
    at(m(40), 0.02, 3),
    at(m(40), 0.01, 4),
    at(m(40), 0, 5),
  ]
  // At time 3.5 the stretch by time is 40 m off, under the 50 m limit, so time wins with 4
  // although the way out runs through the waypoint and would give 2. In the last case that stretch
  // is 640 m off, over 500, so the nearest stretch decides.
  it.each([
    ['by its time on the way back', at(0, 0.015, 3.5), 4],
    ['behind a point of the same time', at(0, 0.012, 1), 2],
    ['by its place when its time leads 600 m away', at(m(-600), 0.005, 4.5), 1],
  ])('%s', (_, waypoint, place) => expect(placeOf(outAndBack, waypoint)).toBe(place))

  it('takes the short way round at the date line', () => {
    expect(lonDelta(-179, 179)).toBe(2)
    expect(proximityPick([at(0, 178), at(0, 179), at(0, -179)], at(0.1, 180)).bestIdx).toBe(1)
  })
})

it.each([
  ['2024-05-01T10:00:00', '2024-05-01T10:00:00Z'],
  ['2024-05-01T10:00:00+02:00', '2024-05-01T08:00:00Z'],
  ['2024-05-01', '2024-05-01T00:00:00Z'],
])('reads the time %s alike on every machine', (text, utc) =>
  expect(parseUtcTimestamp(text)).toBe(Date.parse(utc)),
)

// Equal texts are rejected before any parsing, so 'x' will do. One time inside the track's span is
// enough to keep them all, and a single waypoint time is never judged.
it('does not trust waypoint times that tell when the file was written', () => {
  const times = (...texts: string[]) => texts.map((time) => ({ time }))
  const track = times('2024-05-01T10:00:00Z', '2024-05-01T12:00:00Z')
  expect(waypointTimestampsAreUnreliable(times('x', 'x'), track)).toBe(true)
  expect(waypointTimestampsAreUnreliable(times('2024-06-01', '2024-06-02'), track)).toBe(true)
  expect(waypointTimestampsAreUnreliable(times('2024-05-01T11:00:00Z', '2024-06-02'), track)).toBe(false)
  expect(waypointTimestampsAreUnreliable(times('2024-06-01'), track)).toBe(false)
})

it('adds one point for two waypoints at one place', () => {
  const track = [at(0, 0), at(0, 1)].map((point) => ({ point, key: `${point.lat},${point.lon}` }))
  const twice = [at(0.1, 0.5), at(0.1, 0.5)].map((point) => ({ point, key: '0.1,0.5' }))
  expect(mergeWaypoints(track, twice, () => false)).toHaveLength(3)
})

// The two positions differ by 0.000002 degrees, about 0.2 m. Three points in the result mean that
// none was added, and the waypoint's digits replace those of the track.
it('moves the track point that is the same place in other digits, so that the track has one heading there', () => {
  const track = [at(45, 7), at(45.10001, 7.20001), at(45.2, 7.3)]
  const points = track.map((point) => ({ point, key: `${point.lat},${point.lon}` }))
  const waypoint = { point: at(45.100012, 7.200008), key: '45.100012,7.200008' }
  expect(mergeWaypoints(points, [waypoint], () => false)).toEqual([
    at(45, 7),
    { ...at(45.100012, 7.200008), show: true },
    at(45.2, 7.3),
  ])
})

// Track points stand at multiples of 10 m, so neighbours at -16 and 21 are not points of the
// original track.
it('leads the road straight on past a waypoint that lies a few metres beside it', () => {
  const track = Array.from({ length: 21 }, (_, index) => at(0, m(10 * index - 100)))
  const points = track.map((point) => ({ point, key: `${point.lat},${point.lon}` }))
  const led = mergeWaypoints(points, [{ point: at(m(4), m(2)), key: 'beside' }], () => false)
  const entry = led.findIndex(({ show }) => show)
  const east = [led[entry - 1], led[entry + 1]].map((point) => Math.round(point!.lon / m(1)))
  expect(east).toEqual([-16, 21])
})
