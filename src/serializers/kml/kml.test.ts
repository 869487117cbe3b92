/*
 * Feeds small KML snippets to `deserialize` and checks which track points come back, in what
 * order, and which are shown as waypoints. The helpers build the markup, and `places` cuts the
 * result down to latitude, longitude and `show`. One case goes through `serialize` first, which
 * holds writer and reader to each other.
 */
import { expect, it } from 'vitest'
import type { Format } from '@/model/types'
import { makeRoute } from '../../../test/fixtures/makeRoute'
import { settle } from '../../../test/fixtures/settle'
import { deserialize } from './deserialize'
import { serialize } from './serialize'

const kml = (body: string) => `<kml:kml xmlns:kml="x"><Document>${body}</Document></kml:kml>`
const line = (coordinates: string) =>
  `<Placemark><LineString><coordinates>${coordinates}</coordinates></LineString></Placemark>`
const pin = (coordinates: string, more = '') =>
  `<Placemark>${more}<Point><coordinates>${coordinates}</coordinates></Point></Placemark>`
const places = (source: string, prefs = {}) =>
  deserialize(kml(source), prefs).route.waypoints.map(({ lat, lon, show }) => [lat, lon, show])

it.each<Format>(['cross_country', 'road_rally'])(
  'reads back the points of a %s roadbook that it wrote',
  (format) => {
    const route = makeRoute({ points: 200, waypoints: 12, format })
    route.name = 'Fish & Chips <1>'
    const [, once, again] = route.waypoints.filter(({ show }) => show)
    // Two shown waypoints now share a spot, so the position alone no longer tells on which passage
    // of the track each one stands.
    Object.assign(again!, { lat: once!.lat, lon: once!.lon })
    settle(route)
    const position = ({ lat, lon, show }: (typeof route.waypoints)[number]) => [lat, lon, show]
    const { route: read } = deserialize(serialize(route))
    expect(read.waypoints.map(position)).toEqual(route.waypoints.map(position))
  },
)

it('joins lines, skips broken pairs and takes drawings for no waypoints', () => {
  const drawing =
    '<Placemark><MultiGeometry><Point><coordinates>1,1</coordinates></Point></MultiGeometry></Placemark>'
  // "8,x" is dropped without breaking its line, and 1,1 stays out because it is inside a
  // MultiGeometry. The ends of the track are shown even without a pin.
  expect(places(line('7,45,100 8,x 7.1,45') + line('7.2,45') + drawing + pin('7.1,45,0'))).toEqual([
    [45, 7, true],
    [45, 7.1, true],
    [45, 7.2, true],
  ])
})

// In the liaison row, 2,0 and the second 0,1 form one drive 2,0,1. The first 0,1 lies on that
// drive, but starts too far along it to count as a copy, so both stay: 0,1,2,0,1. In the zones
// row, 1,2,3 starts within the first line of the whole route and is left out.
it.each([
  ['a track that is a placemark too', line('0,0 1,0 2,0') + pin('1,0') + line('0,0 1,0 2,0'), [0, 1, 2]],
  ['a track with a place of it as a line', line('0,0 1,0 2,0') + line('1,0'), [0, 1, 2]],
  ['a lap that is drawn twice', line('0,0 1,0 0,0') + line('0,0 1,0 0,0'), [0, 1, 0]],
  [
    'zones and stages under the whole route',
    line('1,0 2,0') + line('2,0 3,0') + line('0,0 1,0 2,0') + line('2,0 3,0 4,0'),
    [0, 1, 2, 3, 4],
  ],
  ['a stage that is driven again', line('0,0 1,0') + line('2,0 3,0') + line('0,0 1,0'), [0, 1, 2, 3, 0, 1]],
  [
    'a stage to whose start its liaison leads',
    line('0,0 1,0') + line('2,0 0,0') + line('0,0 1,0'),
    [0, 1, 2, 0, 1],
  ],
  [
    'a stage that is driven again, each in a folder',
    [line('0,0 1,0'), line('2,0 0,0'), line('0,0 1,0')].map((one) => `<Folder>${one}</Folder>`).join(''),
    [0, 1, 2, 0, 1],
  ],
  [
    'a folder of zones beside the pieces of the route',
    `<Folder>${line('1,0 2,0') + line('3,0 4,0')}</Folder>` +
      `<Folder>${line('0,0 1,0') + line('1,0 2,0 3,0') + line('3,0 4,0 5,0')}</Folder>`,
    [0, 1, 2, 3, 4, 5],
  ],
  ['a road that is driven again', line('0,0 1,0') + line('1,0 2,0 0,0') + line('0,0 1,0'), [0, 1, 2, 0, 1]],
  [
    'a recording beside lines, one of them its own',
    '<gx:Track><gx:coord>0 0 9</gx:coord><gx:coord>1,5 0 9,1</gx:coord></gx:Track>' +
      line('0,0 1.5,0') +
      line('2, 0, 9\n3, 0, 9'),
    [0, 1.5, 2, 3],
  ],
])('takes every stretch of %s as often as it is driven', (_, source, longitudes) =>
  expect(places(source).map(([, lon]) => lon)).toEqual(longitudes),
)

it('reads a line and a place behind tags that a script left open', () => {
  // `$&` puts the matched tag back behind an unclosed `<tessellate>`, so the reader has to go by
  // the geometry opened last, not by the direct parent.
  const track = line('0,0 1,0 2,0').replace('<coordinates>', '<tessellate>1$&')
  expect(places(track + pin('1,0', '<description>Ford')).map(([, , show]) => show)).toEqual([
    true,
    true,
    true,
  ])
})

it.each([
  ['Day 1-', [true, true, false, true]],
  ['Gate ', [true, true, true, true]],
])('takes the points of a track for no waypoints where "%s0" and so on only lists them', (name, rows) => {
  const listed = [0, 1, 2, 3].map((lon) => pin(`${lon},0`, `<name>${name}${lon}</name>`)).join('')
  // The pins are in an inner folder and the lines in the outer one, yet both give 0,1,2,3. With
  // "Day 1-0" to "Day 1-3" the inner folder is dropped and Ford alone keeps longitude 1 shown.
  // "Gate 0" has no hyphen before its index, so its folder stays.
  const track = `<Folder><Folder>${listed}</Folder>${line('0,0 1,0') + line('2,0 3,0')}</Folder>`
  expect(places(pin('1,0', '<name>Ford</name>') + track).map(([, , show]) => show)).toEqual(rows)
})

it('puts a waypoint in whose point was simplified away', () => {
  const track = line('0,0 1,0 2,0 3,0')
  expect(places(track + pin('1,0'), { simplifyTrack: true })).toEqual([
    [0, 0, true],
    [0, 1, true],
    [0, 3, true],
  ])
})

it('joins a map of many lines from one place in a moment', () => {
  // Every line starts at 1,1 and none ends there, which makes 10,000 separate drives of two
  // points. Comparing each with its neighbour alone keeps this quick.
  const lines = Array.from({ length: 10_000 }, (_, index) => line(`1,1 ${index + 2}e-3,2`))
  expect(places(lines.join(''))).toHaveLength(20_000)
}, 20_000)

it('takes a waypoint that stands in several folders for one, also where the track passes twice', () => {
  const fuel = pin('1,1', '<name>7 Fuel</name>')
  const folders = `<Folder>${fuel}</Folder><Folder>${fuel}</Folder>`
  // The second pin repeats place and texts in another folder and is skipped, so one of the two
  // passes over 1,1 stays hidden.
  const found = places(line('0,0 1,1 2,2 1,1 3,3') + folders)
  expect(found.filter(([lat, lon]) => lat === 1 && lon === 1).map(([, , show]) => show)).toEqual([
    false,
    true,
  ])
})
