/*
 * Checks the export to rally devices and the reading of GPX files, mostly from small inputs built
 * in place. For the export, `icon`, `shown` and `routeOf` build a route, and `written` serializes
 * it and parses the result again, so that a test can count elements or compare the raw text. For
 * the reading, `gpx`, `trkpt` and `segment` compose a source for `deserialize`, often broken on
 * purpose. One test sends a route through both directions.
 */
import { DOMParser } from '@xmldom/xmldom'
import { describe, expect, it } from 'vitest'
import type { IconElement, LayeredElement } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { IconOptions } from '@/model/icons/iconRecord'
import type { Format, Route, Waypoint } from '@/model/types'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { settle } from '../../../test/fixtures/settle'
import { twoLaps } from '../../../test/fixtures/twoLaps'
import { deserialize } from './deserialize'
import type { GpxDevice } from './deviceProfiles'
import { OR } from './names'
import { type GpxOptions, serialize } from './serialize'

/**
 * The icon carries no `etGroup`, without which its tags would be passed over in the notes. The
 * cast stands in for the fields that these tests do not need.
 */
const icon = (gpx_tags: string, options?: IconOptions) =>
  ({ type: 'Icon', eId: gpx_tags, gpx_tags, options }) as IconElement

/**
 * `fields` is spread last, so a `notes` among them would replace the elements given as further
 * arguments.
 */
const shown = (fields: Partial<Waypoint> = {}, ...notes: LayeredElement[]): Waypoint => ({
  ...getEmptyWaypoint(),
  show: true,
  notes: { elements: notes },
  ...fields,
})

/**
 * Ids and ordinals are set anew by position. Overlaps are looked up by `waypointid`, and the
 * ordinals appear in names such as 003, so both have to differ within a route.
 */
function routeOf(format: Format, ...waypoints: Waypoint[]): Route {
  const route = getEmptyRoute('metric', 1, format)
  route.name = 'Day 1: Dunes'
  route.waypoints = waypoints.map((waypoint, index) => ({
    ...waypoint,
    waypointid: index,
    t_ordinal: index + 1,
  }))
  return route
}

async function written(route: Route, device?: GpxDevice, options: Partial<GpxOptions> = {}) {
  const capturePicture: GpxOptions['capturePicture'] = async (_, cell, size) => `data:${cell}@${size}`
  const text = await serialize(route, { device, capturePicture, ...options })
  const document = new DOMParser().parseFromString(text, 'text/xml')
  const texts = (name: string) =>
    Array.from(document.getElementsByTagNameNS(OR, name), (element) => element.textContent)
  const count = (name: string) => document.getElementsByTagName(name).length
  const names = Array.from(
    document.getElementsByTagName('wpt'),
    (wpt) => wpt.getElementsByTagName('name')[0]!.textContent,
  )
  return { text, texts, count, names }
}

// The second waypoint is hidden: it is missing among the names but still counts as a track point,
// hence three of them beside two names. Its ordinal is not given away either, so the next one
// stays 003.
describe('the GPX of a rally device', () => {
  const waypoints = [
    shown({ ele: 123.9, t_distance: 0 }),
    { ...getEmptyWaypoint(), lat: 0.01 },
    shown({ lat: 0.02, t_distance: 12.5, t_cap: 90.4, ele: -3.2 }, icon('<dss/>'), {
      type: 'Text',
      eId: 't',
      text: 'see "WELL"',
    }),
  ]
  // Each row holds the device, the expected names, the number of track points and the pictures.
  // Only the third waypoint has a `dss` icon, which makes it a control for Rally Blitz but not a
  // marker for StellaAnube. Enduro Comp takes WELL from the quoted note and falls back to the
  // number where nothing is quoted.
  it.each<[GpxDevice | undefined, string[], number, string[]]>([
    [undefined, ['Day_1__Dunes_001', 'Day_1__Dunes_003'], 3, ['data:tulip@1', 'data:notes@0.5']],
    ['Plain GPX', ['D1D 001', 'D1D 003'], 3, []],
    ['Rally Blitz', ['003'], 0, []],
    ['Enduro Comp', ['001', 'WELL'], 0, []],
    ['IRIS', ['001', '003'], 3, ['data:tulip@0.5', 'data:notes@1']],
    ['StellaAnube', [], 3, []],
  ])('%s', async (device, names, trackPoints, pictures) => {
    const file = await written(routeOf('cross_country', ...waypoints), device)
    expect(file.names).toEqual(names)
    expect(file.count('trkpt')).toBe(trackPoints)
    // The tulips come first in the joined list, so the entry compared is the tulip of the first
    // exported waypoint. Without pictures both sides are empty.
    expect([...file.texts('tulip'), ...file.texts('notes')].slice(0, 1)).toEqual(pictures.slice(0, 1))
  })

  // The option name with a quotation mark does occur in the `dz` tag and is therefore handed on as
  // an attribute. The element has to survive without it, and the sound `fz` next to it must not be
  // lost.
  it('leaves out elements of a stranger that would make it unreadable', async () => {
    const marked = shown(
      { modType: 'new note/><evil' as 'modif' },
      icon('<1st/>,<dz a"b=""/>,<fz/>', { ['a"b' as 'url']: 'x' }),
    )
    const { text, count } = await written(routeOf('cross_country', marked))
    expect(text).not.toMatch(/evil|1st|a"b/)
    expect([count('openrally:dz'), count('openrally:fz')]).toEqual([1, 1])
  })

  // Both inputs would punish a parser that goes back over the same text again and again: a tag
  // name of 300,000 letters that never ends, and 150,000 CDATA openings without a close. The limit
  // of five seconds covers both together.
  it('is soon written and read, whatever a stranger has put in', async () => {
    const start = performance.now()
    const marked = shown({}, icon(`<${'a'.repeat(300_000)}`))
    expect((await written(routeOf('cross_country', marked))).count('wpt')).toBe(1)
    const { route } = deserialize(`<gpx><wpt lat="1" lon="1"/>&${'<![CDATA['.repeat(150_000)}`)
    expect(route.waypoints).toHaveLength(1)
    expect(performance.now() - start).toBeLessThan(5000)
  })

  it('tells distances, headings and elevations as devices read them', async () => {
    const { text, texts } = await written(routeOf('cross_country', ...waypoints))
    // The first distance is the total in the head of the document, 0.00 because the route has
    // none. The other two belong to the waypoints.
    expect(texts('distance')).toEqual(['0.00', '0', '12.50'])
    expect(texts('cap')).toEqual(['90'])
    // Elevations are rounded down, not towards zero, so 123.9 gives 123 and -3.2 gives -4. Each
    // stands twice, first in the waypoint and then in the track. The hidden point has no elevation
    // and adds nothing.
    expect(text.match(/<ele>.*?<\/ele>/g)).toEqual([
      '<ele>123</ele>',
      '<ele>-4</ele>',
      '<ele>123</ele>',
      '<ele>-4</ele>',
    ])
  })

  // A section starts at the control where the former one ended, except between 1A and 1B. The
  // blank after the number stays even where no name follows it.
  it('heads the sections of a road rally as the roadbook prints them', async () => {
    const { text } = await written(twoLaps('road_rally'))
    const headers = text.matchAll(/ssNum="(.*?)".* tcFrom="(.*?)" tcTo="(.*?)"/g)
    expect(Array.from(headers, ([, ...told]) => told)).toEqual([
      ['', '0 Harbour', '1 Mill'],
      ['7B', '1 Mill', '1A '],
      ['', '1B ', '2 '],
      ['2', '2 ', '3 '],
    ])
  })

  // An option becomes an attribute only if the tag names it: `open` does so in the neutralization,
  // whereas `time` just fills the text with 600. Of the dangers 1 and 3 the higher is left, a stop
  // of 0 is dropped, the empty `dss` is written once, and the template that is no element is
  // ignored.
  it('writes what the icons stand for', async () => {
    const { text, texts } = await written(
      routeOf(
        'cross_country',
        shown(
          {},
          icon("<dz open='${open}' clear='${clear}'/>", { open: 1000, clear: 90 }),
          icon("<openrally:neutralization open='${open}'>${time}</openrally:neutralization>", {
            time: 600,
            open: 800,
          }),
          icon('<danger>1</danger>'),
          icon('<danger>3</danger>'),
          icon('<stop>${time}</stop>', { time: 0 }),
          icon('<dss/>'),
          icon('<dss/>'),
          icon('not <xml'),
        ),
      ),
    )
    expect(text).toContain('<openrally:dz open="1000" clear="90"/>')
    expect(text).toContain('<openrally:neutralization open="800">600</openrally:neutralization>')
    expect([texts('danger'), texts('stop'), texts('dss')]).toEqual([['3'], [], ['']])
  })

  // The first waypoint has a heading of its own and an icon that repeats it, yet one `cap` is
  // expected. At the last one -1 means no heading, so the icon's text stays empty and the element
  // is left out.
  it('gives a heading once, and none where there is none', async () => {
    const sign = icon('<cap>${cap}</cap>')
    const last = shown({ t_cap: -1 }, sign)
    const { texts } = await written(routeOf('cross_country', shown({ t_cap: 90 }, sign), last))
    expect(texts('cap')).toEqual(['90'])
  })

  // XML 1.0 has no way to write U+0000 or U+000B, not even as a character reference, so they must
  // vanish. The ampersand and the angle brackets are escaped instead. The name is looked for in
  // the `desc` of the track.
  it('leaves out characters that would make the file unreadable', async () => {
    const route = routeOf('cross_country', shown())
    route.name = 'A\u0000\u000bB & <C>'
    const { text } = await written(route)
    expect(text).toContain('<desc>AB &amp; &lt;C&gt;</desc>')
  })

  // The first and third control lie 0.001 degrees apart, about 111 m, which is less than their
  // radii of 90 m and 90 m together. The second is a whole degree away from the first. Each of the
  // two names the other's place, and the summary lists both.
  it('marks controls that can be reached out of turn', async () => {
    const control = (lat: number) => shown({ lat }, icon('<wpm/>', { open: 800, clear: 90 }))
    const route = routeOf('cross_country', control(0), control(1), control(0.001))
    const { texts } = await written(route, 'IRIS')
    expect([texts('outofsequence'), texts('outofsequence_summary')]).toEqual([['3', '1'], ['1,3']])
  })
})

const gpx = (body: string) => `<?xml version="1.0"?><gpx version="1.1">${body}</gpx>`
/**
 * Coordinates may be strings too, so that a test can write values that are not numbers.
 */
const trkpt = (lat: string | number, lon: string | number, inside = '') =>
  `<trkpt lat="${lat}" lon="${lon}">${inside}</trkpt>`
const segment = (...points: string[]) => `<trk><trkseg>${points.join('\n')}</trkseg></trk>`
const places = (route: Route) => route.waypoints.map(({ lat, lon, show }) => [lat, lon, show])

describe('reading a GPX file', () => {
  // The waypoint at 45.1 falls on a track point and merely shows it. The one at 45.15 lies beside
  // the line and is inserted between its neighbours. Both ends are shown without a waypoint, 45.2
  // stays hidden, and the ids run through the merged list.
  it('shows the track points that waypoints lie on and bends the track through the others', () => {
    const { route } = deserialize(
      gpx(
        '<wpt lat="45.1" lon="7.1"/><wpt lat="45.15" lon="7.2"/>' +
          segment(trkpt(45.0, 7.1), trkpt('45.1', '7.1'), trkpt(45.2, 7.1), trkpt(45.3, 7.1)),
      ),
    )
    expect(places(route)).toEqual([
      [45, 7.1, true],
      [45.1, 7.1, true],
      [45.15, 7.2, true],
      [45.2, 7.1, false],
      [45.3, 7.1, true],
    ])
    expect(route.waypoints.map(({ waypointid }) => waypointid)).toEqual([0, 1, 2, 3, 4])
  })

  // The entries alternate between two places, so a position alone cannot tell which pass a
  // waypoint belongs to. Only the distance written with it can bring back the same pattern of
  // shown and hidden entries.
  it('puts a waypoint on the lap that its distance tells', async () => {
    const isShown = [true, false, false, true, true]
    const laps = routeNorth(
      'cross_country',
      isShown.map((show, index) => [index % 2, { show }]),
    )
    settle(laps)
    const { text } = await written(laps)
    expect(places(deserialize(text).route).map(([, , show]) => show)).toEqual(isShown)
  })

  // Without a complete track the two points of the first segment are read and the third is
  // reported as unread. With it all three come from that track, and the pieces it repeats no
  // longer count as unread.
  it('takes the first segment, unless the whole track follows', () => {
    const pieces = segment(trkpt(1, 1), trkpt(2, 2)) + segment(trkpt(3, 3))
    expect(deserialize(gpx(pieces))).toMatchObject({ route: { waypoints: { length: 2 } }, unreadPoints: 1 })
    const whole = `<trk><name>Complete Track</name><trkseg>${trkpt(1, 1)}${trkpt(2, 2)}${trkpt(3, 3)}</trkseg></trk>`
    expect(deserialize(gpx(pieces + whole))).toMatchObject({
      route: { waypoints: { length: 3 } },
      unreadPoints: 0,
    })
  })

  // The second track called Planned is neither named nor counted, so the two unread points are
  // those of Driven.
  it('names the tracks beside the one that it reads', () => {
    const track = (name: string) =>
      segment(trkpt(1, 1), trkpt(2, 2)).replace('<trk>', `<trk><name>${name}</name>`)
    const tracks = track('Planned') + track('Driven') + track('Planned')
    expect(deserialize(gpx(tracks))).toMatchObject({ unreadTracks: ['Driven'], unreadPoints: 2 })
  })

  // Four points are refused: the waypoint at x, the empty latitude, which `Number` would turn into
  // 0, the text NaN, and 95, which lies beyond the pole.
  it('skips and counts points without a position', () => {
    const { route, skippedPoints } = deserialize(
      gpx(
        `<wpt lat="x" lon="7"/>${segment(trkpt(1, 1), trkpt('', 2), trkpt('NaN', 2), trkpt(95, 2), trkpt(2, 2))}`,
      ),
    )
    expect([route.waypoints.length, skippedPoints]).toEqual([2, 4])
  })

  // Rows give a name, the body and the longitudes expected in order. A lone point is passed over
  // if a longer segment follows, but kept if it is all there is. Repeated points shrink to one. A
  // waypoint 0.00005 degrees from the start, some five metres, takes the start's place instead of
  // adding an entry. Longitudes are brought into range by a full turn: 180.5 becomes -179.5 and
  // -190 becomes 170.
  it.each([
    ['a lone point first', segment(trkpt(9, 9)) + segment(trkpt(1, 1), trkpt(2, 1)), [1, 1]],
    ['one point in all', segment(trkpt(9, 9)), [9]],
    ['points left open', segment('<trkpt lat="1" lon="1">', '<trkpt lat="2" lon="2">'), [1, 2]],
    ['misspelt closing tags', segment('<trkpt lat="1" lon="1"><ele>9</elev></trkpt>', trkpt(2, 2)), [1, 2]],
    ['an empty segment first', '<trk><trkseg></trkseg></trk>' + segment(trkpt(1, 1), trkpt(2, 1)), [1, 1]],
    [
      'an ampersand as it stands',
      '<wpt lat="1.5" lon="2"><name>Tom & Jerry</name></wpt>' + segment(trkpt(1, 1), trkpt(2, 1)),
      [1, 2, 1],
    ],
    [
      'a standstill at a waypoint',
      '<wpt lat="1" lon="2"/>' + segment(trkpt(1, 1), ...Array<string>(9).fill(trkpt(1, 2)), trkpt(1, 3)),
      [1, 2, 3],
    ],
    ['a standstill elsewhere', segment(trkpt(1, 1), trkpt(1, 2), trkpt(1, 2), trkpt(1, 3)), [1, 2, 3]],
    [
      'a waypoint a few metres from the start',
      '<wpt lat="1" lon="1.00005"/>' + segment(trkpt(1, 1), trkpt(1, 1.1)),
      [1.00005, 1.1],
    ],
    [
      'longitudes beyond the date line',
      segment(trkpt(1, 179.5), trkpt(1, 180.5), trkpt(1, '-190')),
      [179.5, -179.5, 170],
    ],
  ])('bears %s', (_, body, longitudes) =>
    expect(deserialize(gpx(body)).route.waypoints.map(({ lon }) => lon)).toEqual(longitudes),
  )

  it('keeps what stands in a file that was cut off', () => {
    // Fourteen characters take away the closing tags of `gpx` and `trk` and the last two
    // characters of that of `trkseg`, so the text ends inside a tag.
    const cut = gpx(segment(trkpt(1, 1), trkpt(2, 2))).slice(0, -14)
    expect(deserialize(cut).route.waypoints).toHaveLength(2)
    expect(() => deserialize('%PDF-1.7 no track')).toThrow('No XML found.')
  })

  // Taken literally, each unclosed waypoint would contain all that follow, and the track as well.
  // The lone waypoint before the track shares its first point, so three entries remain.
  it('reads all waypoints whose tags a script never closes, and the track behind them', () => {
    const open = Array.from({ length: 500 }, (_, index) => `<wpt lat="1" lon="${index / 10}"><name>${index}`)
    expect(deserialize(gpx(open.join(''))).route.waypoints).toHaveLength(500)
    const track = segment(trkpt(1, 1), trkpt(2, 2), trkpt(3, 3)).replace('<trk>', '<trk><name>Day 1')
    expect(deserialize(gpx(`<wpt lat="1" lon="1">${track}`)).route.waypoints).toHaveLength(3)
    // The same way as a route, whose end is missing.
    const route = track
      .replace(/<trk>.*<trkseg>/, '<rte>')
      .replaceAll('trkpt', 'rtept')
      .replace(/<.trkseg>.*/, '')
    // The route is still open when the track begins, and both hold the same three points. Three
    // entries are expected, not six.
    expect(deserialize(gpx(route + track)).route.waypoints).toHaveLength(3)
  })

  // The nesting comes after the track and is 400,000 elements deep, so neither time nor memory may
  // grow steeply with depth.
  it('reads endless nesting in bearable time and memory', () => {
    const nested = gpx(segment(trkpt(1, 1), trkpt(2, 2)) + '<extensions><a>'.repeat(200_000))
    expect(deserialize(nested).route.waypoints).toHaveLength(2)
  })

  // The entity in the name is decoded. An unknown unit such as furlong falls back to metric.
  it('reads name and units, and only units that there are', () => {
    const head = (units: string) =>
      `<metadata><name>Baja &amp; Sol</name><extensions><openrally:units>${units}</openrally:units></extensions></metadata>`
    const { route } = deserialize(gpx(head('statute') + segment(trkpt(1, 1))))
    expect([route.name, route.settings.units]).toEqual(['Baja & Sol', 'statute'])
    expect(deserialize(gpx(head('furlong'))).route.settings.units).toBe('metric')
  })

  // With no track to bend, the middle waypoint is an entry of its own as well, and shown.
  it('makes an entry of every waypoint where there is no track, and of none when they are not wanted', () => {
    const file = gpx('<wpt lat="1" lon="1"/><wpt lat="2" lon="2"/><wpt lat="3" lon="3"/>')
    expect(deserialize(file).route.waypoints.every(({ show }) => show)).toBe(true)
    expect(deserialize(file, { removeWaypoints: true }).route.waypoints).toEqual([])
  })
})
