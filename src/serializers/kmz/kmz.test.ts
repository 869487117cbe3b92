/*
 * Exports small fixture routes with stubbed artwork and checks the archive's entries, folders,
 * names and descriptions. Most of these checks go through `exported`, which serializes a route,
 * parses the document strictly, makes sure that the pictures and styles it names exist, and
 * indexes the placemarks by folder for `namesIn` and `textOf`. The colour cutting is tested
 * directly on `buildColoredSegments`, without an archive. The tests at the end feed the written
 * document to `deserialize` and compare what comes back with the route that went in.
 */
import { DOMParser, type Element } from '@xmldom/xmldom'
import { expect, test } from 'vitest'
import type { KmzEntry } from '@/api/platformAPI'
import { applySettings } from '@/configs/settings'
import type { EtMarker } from '@/model/elements'
import {
  createSafetyIcon,
  createSafetyLabel,
  createSafetyPolygon,
  createSafetyTapeLine,
} from '@/model/safety/items'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { Format, Route, Waypoint } from '@/model/types'
import { deserialize } from '@/serializers/kml/deserialize'
import { icons } from '../../../test/fixtures/icons'
import { routeNorth } from '../../../test/fixtures/routeNorth'
import { makeSafetyRoute } from '../../../test/fixtures/safetyRoute'
import { settle } from '../../../test/fixtures/settle'
import { twoLaps } from '../../../test/fixtures/twoLaps'
import type { KmzArtwork } from './images'
import { serialize } from './serialize'
import { buildColoredSegments } from './track'

// Links whose page is empty are left out of a safety item's balloon, so the check for "Open in
// Google Maps" further down needs these pages set before it serializes.
applySettings({ VL_GOOGLE_MAPS: 'https://google.example', VL_APPLE_MAPS: 'https://apple.example' })

const picture = new Uint8Array([1])
/**
 * The id "unknown" has no picture, which lets a test reach the path of a missing icon. Safety
 * icons answer only to names ending in ".png", so a name that kept its ".svg" would get nothing.
 */
const artwork: KmzArtwork = {
  icon: async (id) => (id === 'unknown' ? null : picture),
  safetyIcon: async (file) => (file.endsWith('.png') ? picture : null),
  sideBySide: async () => picture,
  etCard: async () => picture,
}

/**
 * Looks at direct children only, unlike `getElementsByTagName`, which searches all depths. An
 * outer folder is therefore not credited with the placemarks of the folders inside it.
 */
const childrenOf = (parent: Element, name: string) =>
  [...parent.childNodes].filter((node): node is Element => node.nodeName === name)

/**
 * Follows a path such as "Style/PolyStyle/color", taking the first child of that name at each
 * step. A missing step gives undefined instead of throwing.
 */
const textOf = (parent: Element, path: string) =>
  path.split('/').reduce<Element | undefined>((at, name) => at && childrenOf(at, name)[0], parent)
    ?.textContent

interface Exported {
  entries: KmzEntry[]
  document: Element
  /** Placemarks by the names of their folders. */
  placemarks: Map<string, Element[]>
}

/** Reads what was written as strictly as a viewer may, and finds every picture and style that it names. */
async function exported(route: Route): Promise<Exported> {
  const entries = await serialize(route, { artwork })
  // Throwing here turns whatever the parser reports, whatever its level, into a failed test, so
  // malformed XML cannot pass as a half-read document.
  const onError = (_: string, message: string) => {
    throw new Error(message)
  }
  const parser = new DOMParser({ onError })
  // `serialize` puts doc.kml after the pictures, so the last entry is the document, and its data
  // is text rather than bytes.
  const kml = parser.parseFromString(entries.at(-1)!.data as string, 'text/xml').documentElement!
  const files = entries.map(({ name }) => name)
  // Two entries of one name would collide when the archive is unpacked. The checks below then
  // follow the references: an href must name an entry, and a styleUrl must name a Style of this
  // document.
  expect(new Set(files).size).toBe(files.length)
  for (const href of kml.getElementsByTagName('href')) expect(files).toContain(href.textContent)
  const styles = [...kml.getElementsByTagName('Style')].map((style) => `#${style.getAttribute('id')}`)
  for (const url of kml.getElementsByTagName('styleUrl')) expect(styles).toContain(url.textContent)
  const placemarks = new Map<string, Element[]>()
  // Folders of all depths land in one map, so a folder that holds only other folders appears with
  // an empty list, and a later folder of the same name would replace an earlier one.
  for (const folder of kml.getElementsByTagName('Folder'))
    placemarks.set(textOf(folder, 'name')!, childrenOf(folder, 'Placemark'))
  return { entries, document: childrenOf(kml, 'Document')[0]!, placemarks }
}

const namesIn = ({ placemarks }: Exported, folder: string) =>
  placemarks.get(folder)?.map((placemark) => textOf(placemark, 'name'))

/**
 * Builds the elements of a notes or tulip column. The position becomes the `eId`, set after the
 * spread so that it wins over one the icon brings along.
 */
const drawn = (...found: (typeof icons.radio)[]) => ({
  elements: found.map((icon, index) => ({ ...icon, type: 'Icon' as const, eId: String(index) })),
})

test('a waypoint stands in every folder that it belongs in, under its own picture', async () => {
  const pin = (id: string) => ({ ...icons.radio, id, show_on_map: true })
  // The first waypoint has three pins, but "unknown" yields no picture, so two remain and are
  // drawn side by side. Its uuid "../1" must not act as a path: the three leading characters
  // become underscores, which gives "composite____1". The second waypoint has the single pin "a"
  // and uses that icon's own picture.
  const route = routeNorth('cross_country', [
    [
      0,
      {
        t_ordinal: 1,
        t_distance: 0,
        t_cap: 12.6,
        t_uuid: '../1',
        notes: drawn(pin('a'), pin('unknown'), pin('b')),
      },
    ],
    [1, { t_ordinal: 2, notes: drawn(pin('a')), t_has_any_danger: true }],
    [
      2,
      { t_ordinal: 3, t_cap: -1, waypointIcon: { ...icons.waypointMasked, eId: '1' }, t_controlOrdinal: 4 },
    ],
    [3, { t_ordinal: 4, notes: drawn({ ...icons.radio, id: 'own', gpx_tags: '<fn/>,<fz/>' }) }],
    [4, { t_ordinal: 5 }],
  ])
  route.name = 'A & <B>'
  const kmz = await exported(route)
  expect(textOf(kmz.document, 'name')).toBe('A & <B>')
  // The order is that of packing. Pin "b" has no entry of its own because it occurs only within
  // the composite, while "a" has one for the sake of the second waypoint.
  expect(kmz.entries.map(({ name }) => name)).toEqual([
    'images/composite____1.png',
    'images/a.png',
    'doc.kml',
  ])
  expect(namesIn(kmz, 'Dangers')).toEqual(['AB 002'])
  expect(namesIn(kmz, 'Masked WP')).toEqual([expect.stringMatching(/^AB 003/)])
  expect(namesIn(kmz, 'Neutralization-Transfer Zones')).toEqual(['AB 004'])
  expect(kmz.placemarks.has('Speed Zones')).toBe(false)
  expect(namesIn(kmz, 'Other Waypoints')).toEqual(['AB 001', 'AB 005'])
  const [first] = kmz.placemarks.get('Other Waypoints')!
  expect(textOf(first!, 'description')).toBe('Waypoint: 1\nDistance: 0.00 km\nHeading: 13deg')
  expect(textOf(first!, 'styleUrl')).toBe('#iconStyle_composite____1')
  const [control] = kmz.placemarks.get('Masked WP')!
  expect(textOf(control!, 'description')).toMatch(/^Waypoint: 3\nControl Point: 4/)
  expect(textOf(control!, 'styleUrl')).toBe('#controlPointStyle')
})

test('the track is cut where its colour changes, without gaps', () => {
  // One letter per kilometre: "b" is blue, "r" and "o" are red at the base, and "o" also lies in
  // an orange zone.
  const look = (colors: string) =>
    routeNorth(
      'cross_country',
      [...colors].map((color, km) => [
        km,
        { t_baseColor: color === 'b' ? 'blue' : 'red', t_orangeActive: color === 'o', ele: null },
      ]),
    ).waypoints
  const lengths = (colors: string, isRoadRally = false) => {
    const { base, orange } = buildColoredSegments(look(colors), isRoadRally)
    return [...base, ...orange].map(({ color, coordinates }) => `${color} ${coordinates.length}`)
  }
  // In "rrbbr" the third point ends red and starts blue, giving red three points. The last point
  // ends blue with three and opens a red piece of one point, which is dropped.
  expect(lengths('rrbbr')).toEqual(['red 3', 'blue 3'])
  // The base turns red at the first "o" and the orange piece opens there too. Both take in the
  // closing "b", hence three points each, while blue keeps the two points up to the change.
  expect(lengths('boob')).toEqual(['blue 2', 'red 3', 'orange 3'])
  expect(lengths('ro')).toEqual(['red 2'])
  expect(lengths('roo', true)).toEqual(['red 3'])
  expect(lengths('r')).toEqual([])
  // Longitude comes before latitude, and the null elevation is written as 0.
  expect(buildColoredSegments(look('rr'), true).base[0]!.coordinates).toEqual([
    '0.00000,0.00000,0',
    '0.00000,0.00899,0',
  ])
})

test('distance markers stand where they measure to', async () => {
  const marker = (index: number, fields: Partial<EtMarker>): EtMarker => ({
    index,
    trackPointId: 'b',
    ...fields,
  })
  // Marker 4 is tied to a track point that the route does not have, so no card is drawn for it.
  // Marker 3 has an `iconEId` that no element here bears; the icon below is linked by
  // `etDistanceIndex` 3 instead.
  const etDistanceMarkers = [
    marker(1, { type: 'distance', distance: '80m' }),
    marker(2, { type: 'capA', heading: 42.4 }),
    marker(3, { type: 'icon', iconEId: 'x' }),
    marker(4, { type: 'cap', trackPointId: 'deleted' }),
  ]
  const notes = drawn({ ...icons.danger2, etGroup: true, etDistanceIndex: 3 } as never)
  const cards: unknown[] = []
  const route = routeNorth('cross_country', [
    [0, { etDistanceMarkers, notes }],
    [1, { t_uuid: 'b', show: false }],
  ])
  // Records the label and the first two remaining fields of a card, so the expected values below
  // depend on the order in which the card's fields are set. The card reading "80" gets no picture,
  // to show that its entry is left out while the others are still packed.
  const etCard: KmzArtwork['etCard'] = async ({ labelText, ...card }) => {
    cards.push([labelText, ...Object.values(card).slice(0, 2)])
    return labelText.includes('80') ? null : picture
  }
  const entries = await serialize(route, { artwork: { ...artwork, etCard } })
  expect(cards).toEqual([
    ['@ 80m', 'distance', '0_1'],
    ['ET ---', 'cap', '42A'],
    ['@ ---', 'icon', icons.danger2.id],
  ])
  expect(entries.map(({ name }) => name)).toEqual([
    'images/etmarker_0_2.png',
    'images/etmarker_0_3.png',
    'doc.kml',
  ])
  // `exported` serializes again with the plain artwork, which draws all the cards. Three
  // placemarks remain of four markers, since the one at the deleted point has none.
  expect((await exported(route)).placemarks.get('ET Distance Icons')).toHaveLength(3)
})

test('the organiser’s notes are sorted by whom they concern', async () => {
  const text = { type: 'Text' as const, eId: 't', text: ' Gate <b> ' }
  const at = (...elements: object[]): Partial<Waypoint> => ({
    organizerNotes: { elements: elements as never },
  })
  // The name contains "photo", which puts the icon in the Media folder. Its id "unknown" has no
  // picture, so `exported` also proves that the placemark still names a style that exists.
  const [photo] = drawn({ ...icons.radio, name: 'Photographer' }).elements
  const route = routeNorth('cross_country', [
    [0, { ...at(text, { ...photo, id: 'unknown' }), t_ordinal: 1 }],
    [60, { ...at(text), t_ordinal: 2, t_distance: 60, t_partialDistance: 60 }],
  ])
  const kmz = await exported(route)
  expect(namesIn(kmz, 'Media')).toEqual(['1 - Photographer'])
  expect(namesIn(kmz, 'Course Organizer')).toEqual(['2 - Note'])
  const [note] = kmz.placemarks.get('Course Organizer')!
  // Parsing has already undone the XML escaping, so the entities still seen here are the HTML ones
  // that a viewer needs to show "<b>" as plain text.
  expect(textOf(note!, 'description')).toContain(
    'Distance: 60.00 km\nFirst due: 08:00\nNote: Gate &lt;b&gt;\n',
  )
  expect(kmz.placemarks.has('Safety')).toBe(false)
})

test('the safety plan lists every item under its post', async () => {
  // At the equator 0.001 degrees is about 111 m, the figure expected below for the offset, the
  // area's distance from the road and the tape's length.
  const here = { lat: 0, lng: 0.001 }
  const ring = [here, { lat: 0.001, lng: 0.001 }, { lat: 0.001, lng: 0.002 }]
  // The name would end a CDATA section early if written raw, the phone is blank and must leave no
  // line, and the call sign must lose its outer spaces.
  const contact = { name: 'Eve & "Bob" ]]>', phone: ' ', callSign: ' Ford 1 ' }
  const geoSafetyItems = [
    createSafetyLabel(0, 0.001, 'Gate'),
    createSafetyTapeLine(ring.slice(0, 2), 'green'),
    createSafetyPolygon(ring, 'safety', { name: 'Jump', fillColor: '#00FF0040' }),
    createSafetyIcon('post-chief', here, 'safety', { name: '<i>', contact }),
    createSafetyIcon('radio-car', here, 'safety', { contact }),
    createSafetyIcon('steward', { lat: NaN, lng: 0 }),
  ]
  const route = routeNorth('cross_country', [
    [0, { geoSafetyItems, safetyData: { postName: ' Ford ' } }],
    [1],
  ])
  route.stageGeoSafetyItems = [createSafetyIcon('drone', here)]
  const kmz = await exported(route)
  // Sorted by kind, although the label was created first. The steward is absent because its
  // latitude is NaN.
  expect(namesIn(kmz, 'Post 1 – Ford')).toEqual([
    'Post Chief – <i> · Post 1',
    'Radio Car · Post 1',
    'Spectator Area – Jump · Post 1',
    'Green Spectator Tape · Post 1',
    'Gate',
  ])
  expect(namesIn(kmz, 'Stage')).toEqual(['drone · Stage'])
  const [chief, car, area, tape] = kmz.placemarks.get('Post 1 – Ford')!
  const balloon = textOf(chief!, 'description')!
  expect(balloon).toContain('<br/>Name: Eve &amp; &quot;Bob&quot; ]]&gt;<br/>Call sign: Ford 1<br/><br/>')
  expect(balloon).toContain('<a href="https://google.example?q=0.000000,0.001000">Open in Google Maps</a>')
  expect(balloon).toContain('Offset: 111m RIGHT')
  expect(textOf(car!, 'description')).not.toContain('Eve')
  // The fill's own alpha of 40 gives way to 66, and green stands between blue and red.
  expect(textOf(area!, 'Style/PolyStyle/color')).toBe('6600ff00')
  expect(textOf(area!, 'description')).toContain('Marshals: 1<br/>From road: 111 m')
  // Three corners make four coordinates, because the ring ends where it began.
  expect(textOf(area!, 'Polygon')!.trim().split(' ')).toHaveLength(4)
  expect(textOf(tape!, 'description')).toContain('Length: 111 m')
})

test('a roadbook without notes and items has no folders for them', async () => {
  const { placemarks } = await exported(routeNorth('road_rally', []))
  // The track folder is written even when there are no segments, whereas the organizer and safety
  // folders vanish when empty.
  expect([...placemarks.keys()]).toEqual(['Waypoints', 'Red/Blue - Special Stage and Transit Sections'])
})

test('a map brings its track and its entries back, without what stands beside them', async () => {
  const route = makeSafetyRoute({ points: 300, waypoints: 25, format: 'road_rally' })
  const [first, , , fourth] = route.waypoints
  // This marker stands at the place of a waypoint, so it would disturb the entries if it were read
  // back as one.
  first!.etDistanceMarkers = [{ index: 1, type: 'distance', trackPointId: fourth!.t_uuid }]
  settle(route)
  const [{ data }] = (await serialize(route, { artwork })).slice(-1) as [KmzEntry]
  const { waypoints } = deserialize(data as string).route
  expect(waypoints.map(({ show }) => show)).toEqual(route.waypoints.map(({ show }) => show))
})

test('a map brings back a lap that is raced and then driven again', async () => {
  const control = (icon: IconRecord) => ({ waypointIcon: { ...icon, eId: icon.id } })
  // The route passes the same two places again and again, so points that share a position must
  // come back separately, five in all.
  const route = routeNorth('cross_country', [
    [0, control(icons.stageStart)],
    [1],
    [0, control(icons.stageFinish)],
    [1],
    [0],
  ])
  settle(route)
  const [{ data }] = (await serialize(route, { artwork })).slice(-1) as [KmzEntry]
  expect(deserialize(data as string).route.waypoints).toHaveLength(5)
})

test('a map brings back a road out and back through one speed zone', async () => {
  const [start, finish] = [icons.speedZoneStart, icons.speedZoneFinish].map((icon) => ({
    waypointIcon: { ...icon, eId: icon.id },
  }))
  // The way back meets the zone's finish before its start, at places already driven. All seven
  // points must survive.
  const route = routeNorth('cross_country', [[0], [1, start], [2, finish], [3], [2, start], [1, finish], [0]])
  settle(route)
  const [{ data }] = (await serialize(route, { artwork })).slice(-1) as [KmzEntry]
  expect(deserialize(data as string).route.waypoints).toHaveLength(7)
})

test.each<Format>(['cross_country', 'road_rally'])(
  'a map of a %s route that is driven twice brings each entry back on its own lap',
  async (format) => {
    const route = twoLaps(format)
    settle(route)
    const [{ data }] = (await serialize(route, { artwork })).slice(-1) as [KmzEntry]
    // Both laps share their coordinates, so the index is what tells on which lap an entry came
    // back.
    const entries = ({ waypoints }: Route) =>
      waypoints.flatMap(({ show, lat, lon }, index) => (show ? [[index, lat, lon]] : []))
    expect(entries(deserialize(data as string).route)).toEqual(entries(route))
  },
)
