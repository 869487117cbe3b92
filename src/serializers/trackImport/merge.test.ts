/*
 * Checks mergeWaypoints from end to end: tracks and waypoints are given as plain coordinates,
 * turned into file points by written, merged, and the entries then found by their show flag.
 * Tracks without times test placing by position and noted order; tracks with times also go through
 * the removal of halts. The last cases cover the reading of times, when waypoint times are
 * ignored, and one place written in different digits.
 */
import { describe, expect, it } from 'vitest'
import { type FilePoint, type ImportPoint, parseUtcTimestamp } from './importPoint'
import { mergeWaypoints, waypointTimestampsAreUnreliable } from './merge'

const at = (lat: number, lon: number, timestamp?: number): ImportPoint =>
  timestamp === undefined ? { lat, lon } : { lat, lon, timestamp }
/** Metres on the equator as degrees. */
const m = (metres: number) => metres / 111_195
/**
 * Points are copied because several cases share one track. No time text is set, so within merge
 * the waypoint times never count as unreliable; a numeric timestamp alone decides whether the
 * waypoints are sorted by time or stay as written.
 */
const written = (points: ImportPoint[]): FilePoint[] =>
  points.map((point) => ({ point: { ...point }, key: `${point.lat},${point.lon}` }))
const merge = (track: ImportPoint[], ...waypoints: ImportPoint[]) =>
  mergeWaypoints(written(track), written(waypoints))

describe('placing a waypoint on its track', () => {
  const placeOf = (track: ImportPoint[], waypoint: ImportPoint) =>
    merge(track, waypoint).findIndex(({ show }) => show)

  const east = [at(0, 0), at(0, 1), at(0, 2)]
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
  // The index in the result is one more than that of the track point in front: time 3.5 follows
  // the point of time 3 at index 3, which gives 4.
  it.each([
    ['by its time on the way back', at(0, 0.015, 3.5), 4],
    ['behind a point of the same time', at(0, 0.012, 1), 2],
    ['by its place when its time leads 600 m away', at(m(-600), 0.005, 4.5), 1],
  ])('%s', (_, waypoint, place) => expect(placeOf(outAndBack, waypoint)).toBe(place))

  it('takes the short way round at the date line', () =>
    expect(placeOf([at(0, 178), at(0, 179), at(0, -179)], at(0.1, 180))).toBe(2))
})

// Each row holds the track, the waypoints as noted and the entries expected, in metres east. On
// the road out and back each noted place is passed twice. 300 and 800 fit the way out, at 0.3 and
// 0.8 km; 600 and 200 then fit only the way back, at 1.4 and 1.8 km. Taking the first pass for
// each would give 200, 300, 600, 800.
it.each([
  ['a road out and back', [0, 500, 1000, 500, 0], [300, 800, 600, 200], [300, 800, 600, 200]],
  ['a road out and back, at its own points', [0, 300, 1000, 300, 0], [300, 900, 300], [300, 900, 300]],
  ['a lap driven twice', [0, 900, 0, 900], [100, 500, 100, 500], [100, 500, 100, 500]],
  ['several on one stretch', [0, 1000], [200, 400, 600], [200, 400, 600]],
  ['a lap with two entries at one place', [0, 0, 900, 0, 900], [0, 0, 900, 900], [0, 0, 900, 900]],
  ['one place noted twice', [0, 1000], [200, 200, 600], [200, 600]],
])('keeps the order of waypoints without times on %s', (_, track, noted, expected) => {
  const rows = merge(
    track.map((east) => at(0, m(east))),
    ...noted.map((east) => at(0, m(east))),
  ).filter(({ show }) => show)
  // Rounding to whole metres removes the error of turning metres into degrees and back.
  expect(rows.map(({ lon }) => Math.round(lon / m(1)))).toEqual(expected)
})

it('makes one entry of a waypoint noted at a halt, where the receiver drifts', () => {
  const drive = (from: number) => Array.from({ length: 10 }, (_, i) => [from + 12 * i, 0] as const)
  // The drift stays within 120 to 122 m east and 2 m north or south, and comes back to its first
  // place, for example at its fourth point. That place is the waypoint, yet one entry is expected.
  const drift = Array.from({ length: 40 }, (_, i) => [120 + (i % 3), Math.round(2 * Math.sin(i))] as const)
  // The index serves as a rising time, which makes the track count as recorded; without it
  // mergeWaypoints would return before it removes halts.
  const track = [...drive(0), ...drift, ...drive(130)].map(([east, north], i) => at(m(north), m(east), i))
  const rows = merge(track, track[10]!)
  const entry = rows.findIndex(({ show }) => show)
  expect(rows.filter(({ show }) => show)).toHaveLength(1)
  // The neighbours 84 and 154 are points of the two drives; the nearer ones, such as 108 and 130,
  // must be gone.
  expect(rows.slice(entry - 1, entry + 2).map(({ lon }) => Math.round(lon / m(1)))).toEqual([84, 120, 154])
})

it.each([
  ['2024-05-01T10:00:00', '2024-05-01T10:00:00Z'],
  ['2024-05-01T10:00:00+02:00', '2024-05-01T08:00:00Z'],
  ['2024-05-01', '2024-05-01T00:00:00Z'],
])('reads the time %s alike on every machine', (text, utc) =>
  expect(parseUtcTimestamp(text)).toBe(Date.parse(utc)),
)

it('does not trust waypoint times that tell when the file was written', () => {
  const times = (...texts: string[]) => texts.map((time) => ({ time }))
  const track = times('2024-05-01T10:00:00Z', '2024-05-01T12:00:00Z')
  expect(waypointTimestampsAreUnreliable(times('x', 'x'), track)).toBe(true)
  expect(waypointTimestampsAreUnreliable(times('2024-06-01', '2024-06-02'), track)).toBe(true)
  expect(waypointTimestampsAreUnreliable(times('2024-05-01T11:00:00Z', '2024-06-02'), track)).toBe(false)
  expect(waypointTimestampsAreUnreliable(times('2024-06-01'), track)).toBe(false)
})

// Rounded to five decimals both places are 45.10001, 7.20001. Between the two ends just the
// waypoint may remain, in its own digits.
it('leads through a waypoint that is a track point in other digits, so that the track has one heading there', () => {
  const led = merge([at(45, 7), at(45.10001, 7.20001), at(45.2, 7.3)], at(45.100012, 7.200008))
  expect(led.slice(1, -1)).toEqual([{ ...at(45.100012, 7.200008), show: true }])
})
