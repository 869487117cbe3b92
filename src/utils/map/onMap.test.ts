/*
 * Checks the small functions that decide what is written, drawn and selected on the map. Each is
 * called directly with hand-made waypoints or plain values, without a map. Most cases are about
 * what must be left out: unusable radii, markers with nothing to point at, doubled positions,
 * tiles that a server lacks.
 */
import { expect, test } from 'vitest'
import type { EtMarker } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Format, HundredthsStyle, Waypoint } from '@/model/types'
import { etMarkersOnMap, etMarkerTexts } from './etMarkersOnMap'
import { selectedPoints } from './selectedPoints'
import { tileAt, tileScheme } from './tileAddress'
import { validationCircles } from './validationCircles'
import { waypointLabel } from './waypointLabels'

const waypoint = (fields: Partial<Waypoint>): Waypoint => ({ ...getEmptyWaypoint(), ...fields })

// Cross-country shows the ordinal, the Dakar format the distance with a comma and without its
// thousands: 1234.567 reads 234,57, or 234,6 without hundredths. A reset reads 0,00 whatever
// distance was driven up to it.
test.each<[Format, HundredthsStyle, Partial<Waypoint>, string]>([
  ['cross_country', 'on', { t_ordinal: 7, t_distance: 12 }, '7'],
  ['cross_country_dakar', 'on', { t_distance: 1234.567 }, '234,57'],
  ['cross_country_dakar', 'off', { t_distance: 1234.567 }, '234,6'],
  ['cross_country_dakar', 'on', { t_distance: 5, t_reset: true }, '0,00'],
  ['cross_country_dakar', 'on', {}, ''],
])(
  'a waypoint of %s with hundredths %s reads as its drivers count',
  (current_style, hundredthsStyle, fields, label) => {
    const { settings } = getEmptyRoute()
    const route = { current_style, settings: { ...settings, hundredthsStyle } }
    expect(waypointLabel(waypoint(fields), route)).toBe(label)
  },
)

test('circles lie at their radius; the outer one carries the outline', () => {
  const icon = (options: object) =>
    ({ lon: 6, lat: 60, waypointIcon: { options, map_color: 'red' } }) as Waypoint
  const { outer, inner } = validationCircles(icon({ open: 1000, clear: 200 }))
  expect([outer!.color, inner!.color]).toEqual(['red', 'transparent'])
  // With no outer circle, the inner one takes over the colour.
  expect(validationCircles(icon({ clear: 90 }))).toMatchObject({ inner: { color: 'red' } })
  expect(validationCircles(icon({}))).toEqual({})
  // Radii that are texts or negative give no circle, just like missing ones.
  expect(validationCircles(icon({ open: 'wide', clear: -5 }))).toEqual({})
  // The ring's first point lies due north of the centre, so its latitude alone gives the radius,
  // at 111,195 metres to a degree.
  const [north] = outer!.circle.coordinates[0]!
  expect((north![1]! - 60) * 111_195).toBeCloseTo(1000, 0)
})

test('one distance marker shows at a track point, and none whose place in the notes is gone', () => {
  const marker = (index: number, trackPointId: string): EtMarker => ({
    index,
    trackPointId,
    type: 'distance',
  })
  // The notes hold a place for index 1 only, which rules out the marker for q. The third marker
  // names a track point that is not in the route, and b's marker comes second at p, so a's marker
  // at p alone is left.
  const notes = { elements: [{ type: 'Icon', etDistanceIndex: 1 }] } as never
  const route = [
    waypoint({ t_uuid: 'a', notes, etDistanceMarkers: [marker(1, 'p'), marker(2, 'q'), marker(1, 'gone')] }),
    waypoint({ t_uuid: 'p' }),
    waypoint({ t_uuid: 'q' }),
    waypoint({ t_uuid: 'b', notes, etDistanceMarkers: [marker(1, 'p')] }),
  ]
  const indexOf = (uuid: string) => route.findIndex(({ t_uuid }) => t_uuid === uuid)
  const drawn = etMarkersOnMap(route, [0, 3], indexOf)
  expect(drawn.map(({ owner, point }) => owner.t_uuid + point.t_uuid)).toEqual(['ap'])
})

test.each<[Partial<EtMarker>, object]>([
  [
    { type: 'capA', distance: '350m', heading: 89.6 },
    { label: 'ET 350m', cap: '90A' },
  ],
  [{ type: 'cap' }, { label: 'ET ---', cap: '---' }],
  [{ type: 'icon', distance: '20m' }, { label: '@ 20m' }],
])('a marker %o reads %o', (marker, texts) => {
  expect(etMarkerTexts({ index: 1, ...marker } as EtMarker)).toEqual(texts)
})

test('a range is selected whole; a box beside the selected point', () => {
  const box = { boundingBoxSelection: [8, 9] }
  // From 5 back to 3 the range comes out ascending, and the box is ignored.
  expect(selectedPoints({ selectedWptId: 5, multiSelectEnd: 3, ...box })).toEqual([3, 4, 5])
  // Point 8 is both selected and in the box, but is listed once.
  expect(selectedPoints({ selectedWptId: 8, multiSelectEnd: -1, ...box })).toEqual([8, 9])
  expect(selectedPoints({ selectedWptId: -1, multiSelectEnd: -1, ...box })).toEqual([8, 9])
})

test('a tile server tells by its tiles how it counts their rows', async () => {
  const template = 'https://t/{z}/{x}/{y}'
  const scheme = (...tiles: string[]) =>
    tileScheme(template, (address) => Promise.resolve(tiles.includes(address.slice(10))))
  expect(await scheme('5/16/11')).toBe('xyz')
  expect(await scheme('0/0/0')).toBe('xyz')
  expect(await scheme('5/16/20')).toBe('tms')
  expect(await scheme()).toBeUndefined()
  expect(tileAt(template, { lng: 2.35, lat: 48.85 }, 5)).toBe('https://t/5/16/11')
  // At zoom 5 there are 32 rows, so row 11 from the north is 31 - 11 = 20 from the south.
  expect(tileAt(template, { lng: 2.35, lat: 48.85 }, 5, true)).toBe('https://t/5/16/20')
})
