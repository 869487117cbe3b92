/*
 * Pins down what the reader accepts, mends, counts and refuses. A stored roadbook must survive the
 * round trip byte for byte, while small routes built by open show single repairs. Since these go
 * through the whole of deserialize, each repair is seen together with the steps that run before
 * and after it. The last cases edit the stored text itself.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, it } from 'vitest'
import { catalogue } from '@/model/icons/catalogue'
import { deserialize } from './deserialize'
import { serialize } from './serialize'

const file = new URL('../../../test/fixtures/roadbooks/version4.vl2', import.meta.url)
const saved = readFileSync(file, 'utf8')

/** A file with these waypoints, and whatever else differs from a new roadbook. */
function open(waypoints: object[], fields: object = {}) {
  // The extra fields come last, so a case can replace a default such as the style. Going through
  // text gives deserialize objects of its own to mend and leaves those of the case untouched.
  const route = { version: '4', current_style: 'cross_country', settings: {}, waypoints, ...fields }
  return deserialize(JSON.stringify({ route }), catalogue)
}

const at = { lat: 45, lon: 6 }

it('opens and saves a roadbook without changing a byte', () => {
  const { route, skipped } = deserialize(saved, catalogue)
  expect(skipped).toBe(0)
  expect([...route.waypoints[0]!.overridenSmartTags!.keys()]).toEqual(['tc', 'distance_to_next'])
  expect(serialize(route)).toBe(saved)
})

// The first two texts fail in JSON.parse, so only the word JSON is matched. The route of version 5
// has no settings either, yet its version is what gets reported.
it.each([
  ['%PDF-1.7', /JSON/],
  [saved.slice(0, -900), /JSON/],
  ['{"data": []}', 'The file holds no roadbook.'],
  ['{"route": {"version": 5, "waypoints": []}}', 'The roadbook was made by a newer version of the program.'],
  ['{"route": {"version": 4, "waypoints": []}}', 'The roadbook has no settings.'],
  ['{"route": {"version": 3, "settings": {}}}', 'The roadbook has no list of waypoints.'],
  ['{"route": {"data": "{}"}}', 'The roadbook has no list of waypoints.'],
])('says why %.60s does not open', (text, reason) => {
  expect(() => deserialize(text, catalogue)).toThrow(reason)
})

describe('identities', () => {
  it('stay with the first waypoint that has them', () => {
    // The first a and b stay; the second a, the empty one and the second b are renewed, hence 3.
    const uuids = ['a', 'b', 'a', '', 'b'].map((t_uuid) => ({ ...at, t_uuid }))
    const { route, renewedIds } = open(uuids)
    const { waypoints } = route
    expect(waypoints.map(({ t_uuid }) => t_uuid.slice(0, 9))).toEqual([
      'a',
      'b',
      ...Array(3).fill('wpt_uuid_'),
    ])
    expect(new Set(waypoints.map(({ t_uuid }) => t_uuid)).size).toBe(5)
    expect(renewedIds).toBe(3)
  })

  it('tell the elements of a drawing apart', () => {
    const text = { type: 'Text', text: 'x', eId: 'same' }
    const [first, second] = open([{ ...at, notes: { elements: [text, text] } }]).route.waypoints[0]!.notes
      .elements
    expect(first!.eId).toBe('same')
    expect(second!.eId).toHaveLength(36)
  })
})

describe('repairs', () => {
  it('reads positions that were kept as texts, and puts a missing one where the track goes on', () => {
    // parseFloat stops at the first character it can't use, so '6e0 E' reads as 6, while 'high'
    // and 'x' give NaN. The second waypoint takes 45, 6 from the third, not 45.25, 6 from the
    // first.
    const { route, skipped } = open([{ lat: '45.25', lon: '6e0 E', ele: 'high' }, { lat: 'x', lon: {} }, at])
    expect(route.waypoints.map(({ lat, lon, ele }) => [lat, lon, ele])).toEqual([
      [45.25, 6, null],
      [45, 6, null],
      [45, 6, null],
    ])
    // The second position and the first elevation.
    expect(skipped).toBe(2)
  })

  it('reads strokes whose path is a text', () => {
    // Covers what the pattern must match: a negative number, an exponent (1e1 is 10), a fraction
    // without a leading zero, and a Z that carries no numbers.
    const line = { type: 'Line', path: 'M 10 8.5 L 50 -8.5 Z M 1e1 .5 L 12 13' }
    const { route, skipped } = open([{ ...at, tulip: { elements: [line] } }])
    expect(skipped).toBe(0)
    expect(route.waypoints[0]!.tulip.elements[0]).toMatchObject({
      path: [['M', 10, 8.5], ['L', 50, -8.5], ['Z'], ['M', 10, 0.5], ['L', 12, 13]],
    })
  })

  it('takes what holds nothing for absent, unless that says something', () => {
    const contact = { type: 'icon', eId: 'm', iconId: 'marshal', contact: null }
    // The list form of zones turns null into an absent member without counting it; timeAllowed is
    // declared with orNull, so its null is a value and stays.
    const options = { zones: null, timeAllowed: null }
    const icon = { type: 'Icon', gpx_tags: null, options }
    const point = {
      ...at,
      ele: null,
      safetyData: null,
      geoSafetyItems: [contact],
      notes: { elements: [icon] },
    }
    const { route, skipped } = open([point], { stageGeoSafetyItems: null, eventInfo: null })
    expect(skipped).toBe(0)
    expect([route.stageGeoSafetyItems, route.eventInfo]).toEqual([undefined, undefined])
    const [waypoint] = route.waypoints
    expect([waypoint!.ele, waypoint!.safetyData]).toEqual([null, undefined])
    expect(waypoint!.geoSafetyItems![0]).toEqual({ type: 'icon', eId: 'm', iconId: 'marshal' })
    expect(waypoint!.notes.elements[0]).toMatchObject({ gpx_tags: undefined, options: { timeAllowed: null } })
  })

  it('cuts texts that would hold the page for minutes', () => {
    const endless = 'x'.repeat(1e6)
    const { route, skipped } = open([{ ...at, notes: { elements: [{ type: 'Text', text: endless }] } }], {
      name: endless,
    })
    expect(route.name).toHaveLength(20_000)
    expect(route.waypoints[0]!.notes.elements[0]).toMatchObject({ text: route.name })
    expect(skipped).toBe(2)
  })

  it('renews control markers from the catalogue, with their own options', () => {
    const id = '0a1d95e6-3bef-45ff-b605-4f2bcf7735d9'
    const icon = { id, name: 'Old name', folder: 'gone', options: { open: 300 }, eId: 'own' }
    const mine = { id: 'mine', name: 'Mine', src: 'data:image/png;base64,', position: 'wpm' }
    // In turn: a known icon with options of its own, a known one without, one that the catalogue
    // lacks, and one that brings its picture along.
    const markers = [icon, { id }, { id: 'unknown', name: 'Old' }, mine]
    const { waypoints } = open(markers.map((waypointIcon) => ({ ...at, waypointIcon }))).route
    const [own, bare, unknown, pictured] = waypoints.map(({ waypointIcon }) => waypointIcon!)
    const record = catalogue.findById(id)!
    expect(own).toEqual({ ...record, options: { open: 300 }, eId: 'own' })
    expect(bare!.options).toEqual(record.options)
    expect(unknown).toMatchObject({ id: 'unknown', src: catalogue.MISSING_ICON.src })
    expect(pictured).toMatchObject(mine)
  })

  it('completes the controls of road-rally roadbooks and asks for elevations again', () => {
    const notes = (postRender: string, fields = {}) => ({
      elements: [{ type: 'Icon', eId: postRender, postRender, ...fields }],
    })
    const points = [
      { ...at, show: true, ele: 0, notes: notes('timeControl()') },
      { ...at, show: false, ele: 0, notes: notes("finishSpecialStage('${ass}')") },
      { ...at, notes: notes('timeControl()', { smartTag: 'pc', control_point: true }) },
      { ...at, notes: notes('coordinatesBox()') },
    ]
    const { waypoints } = open(points, { current_style: 'road_rally' }).route
    // A shown elevation of 0 becomes null in a road rally and a hidden one stays. In cross
    // country, below, the shown one stays too.
    expect(waypoints.slice(0, 2).map(({ ele }) => ele)).toEqual([null, 0])
    expect(open(points).route.waypoints[0]!.ele).toBe(0)
    const controls = waypoints.map(({ notes: { elements } }) => elements[0])
    expect(controls[0]).toMatchObject({ smartTag: 'tc', section_header_type: 'transit', control_point: true })
    expect(controls[1]).toMatchObject({ smartTag: 'ass', control_point: true })
    expect(controls[2]).toMatchObject({ smartTag: 'pc' })
    expect(controls[3]).not.toHaveProperty('control_point')
  })

  it('takes older distance markers apart', () => {
    const group = (etType: string, etDistanceIndex: number) => ({
      type: 'Icon',
      src: '/icons/x.svg',
      eId: etType,
      etGroup: true,
      etType,
      etDistanceIndex, // prettier-ignore
    })
    // Two of these are caps. The one of type icon stays whole and moves to the front; the caps
    // follow with three parts each, placed by their row among the caps: 20 for the first, 51 for
    // the second.
    const elements = [group('capA', 1), group('icon', 2), group('capC', 3)]
    const etSecondDistanceCapIcon = { type: 'capC', trackPointUUID: 'p' }
    const [waypoint] = open([
      { ...at, notes: { elements }, etFirstDistanceCapIcon: {}, etSecondDistanceCapIcon },
    ]).route.waypoints
    // The empty first slot gives no marker, so the only one has index 2, and trackPointUUID is
    // read as trackPointId.
    expect(waypoint!.etDistanceMarkers).toEqual([{ index: 2, type: 'capC', trackPointId: 'p' }])
    expect(waypoint).not.toHaveProperty('etSecondDistanceCapIcon')
    expect(
      waypoint!.notes.elements.map(({ type, y, ...rest }) => [type, y, 'src' in rest && rest.src]),
    ).toEqual([
      ['Icon', undefined, '/icons/x.svg'],
      ['Icon', 20, '/icons/x.svg'],
      ['Text', 20, '${et_distance}'],
      ['Text', 20, '${et_distance_cap}A'],
      ['Icon', 51, '/icons/x.svg'],
      ['Text', 51, '${et_distance}'],
      ['Text', 51, '${et_distance_cap}C'],
    ])
  })
})

it('lets a file set neither a prototype nor what is worked out', () => {
  // Edited as text because __proto__ in an object literal would set the prototype, whereas
  // JSON.parse makes an ordinary member of it. The trailing x takes over the value that followed
  // showSignalStrength.
  const text = saved
    .replace('"name": "Étape 3"', '"__proto__": {"polluted": true}, "t_totalDistance": 99')
    .replace('"showSignalStrength"', '"t_distance": 1, "__proto__": {"show": true}, "x"')
  const { route } = deserialize(text, catalogue)
  const [waypoint] = route.waypoints
  // Object.assign sets member by member, so a __proto__ that still held an object would change the
  // prototype of the copy. One that is undefined has no effect.
  const copies = [Object.assign({}, route), Object.assign({}, waypoint)]
  for (const copy of copies) expect(Object.getPrototypeOf(copy)).toBe(Object.prototype)
  expect([route.t_totalDistance, waypoint!.t_distance]).toEqual([undefined, undefined])
})

/**
 * A hundred thousand levels, against the 64 that plain follows.
 */
const deep = '['.repeat(100_000) + ']'.repeat(100_000)

// Each case meets a guard of its own: the depth limit of plain, the check that a path step starts
// with a text, and the refusal of objects as map keys.
it.each([
  ['an unknown member', '"kept": [', `"kept": [${deep},`],
  ['a pencil stroke', '"M",', `${deep},`],
  ['the key of a map', '"value": [', `"value": [[${deep}, 1],`],
])('cuts off what is nested deeper than anybody could follow in %s', (_, place, deeper) => {
  const damaged = saved.replace(place, deeper)
  // replace returns the text unchanged when the place isn't found, so this proves that the damage
  // went in.
  expect(damaged.length).toBeGreaterThan(saved.length)
  expect(serialize(deserialize(damaged, catalogue).route).length).toBeLessThan(2 * saved.length)
})
