/*
 * Checks that roadbooks of versions 1, 2 and 3 open as present ones with their content intact.
 * Whole fixture files go through `openVersion`, single waypoints written out in a test go through
 * `openVersion1`, and both end in `deserialize` with an icon catalogue that a test may swap for
 * its own. The assertions look at the resulting route; where saving matters, it also goes through
 * `serialize` and is read back.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, it, vi } from 'vitest'
import type { LayeredElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import type { Waypoint } from '@/model/types'
import type { Waypoint1 } from '@/model/versions/older'
import { deserialize } from './deserialize'
import { boxAround, covers } from '@/utils/drawing/measure/boxes'
import { serialize } from './serialize'

function openVersion(version: 1 | 2 | 3) {
  // Resolved against this module, so the fixture is found from whatever directory the tests are
  // started.
  const file = new URL(`../../../test/fixtures/roadbooks/version${version}.vl2`, import.meta.url)
  return deserialize(readFileSync(file, 'utf8'), catalogue)
}

/**
 * Wraps one waypoint in the `route.data.waypoints` nesting of version 1. The text carries no
 * `version`, which `readOlder` takes for the first one.
 */
function openVersion1(waypoint: Waypoint1, icons = catalogue) {
  const text = JSON.stringify({ route: { data: { waypoints: [waypoint] } } })
  return deserialize(text, icons).route.waypoints[0]!
}

const kinds = (elements: LayeredElement[]) => elements.map(({ type }) => type)

it.each([1, 2, 3] as const)('a version %i roadbook is a sound one once saved', (version) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { route, skipped } = openVersion(version)
  expect(skipped).toBe(0)
  expect(route.version).toBe(4)
  const text = serialize(route)
  // Compares two savings with each other, not with the fixture: reading a saved text and writing
  // it again must change nothing.
  expect(serialize(deserialize(text, catalogue).route)).toBe(text)
})

describe('version 1', () => {
  // Looked up in a plain object, `__proto__` finds the prototype instead of nothing, so it can
  // slip past a check that `other` would not.
  it.each(['__proto__', 'other'])('opens with the unknown format "%s"', (current_style) => {
    const data = { waypoints: [{ lat: 45, lon: 7, trayIcons: [{ index: 956396653 }] }] }
    const text = `{"route":{"current_style":"${current_style}","data":${JSON.stringify(data)}}}`
    const [danger] = deserialize(text, catalogue).route.waypoints[0]!.notes.elements
    // The tray icon comes without a position, so one has to be worked out; which number it is
    // stays open here.
    expect(danger).toMatchObject({ name: 'Danger Level 2', x: expect.any(Number) as number })
  })

  it('keeps the numbers of icons that it does not know, and tells how many there are', () => {
    const waypoint = {
      lat: 45,
      lon: 7,
      icons: [{ index: 99901 }],
      trayIcons: [{ index: 99902 }],
      waypointIcon: 99903,
      streetSignIcons: [{ index: 99904, contentText: 'D 940' }],
    }
    const first = deserialize(JSON.stringify({ route: { data: { waypoints: [waypoint] } } }), catalogue)
    const saved = deserialize(serialize(first.route), catalogue)
    // Four places hold one unknown icon each. The second count is taken from the saved text, so
    // icons must still be recognised as unknown after a round trip.
    expect([first.unknownIcons, saved.unknownIcons]).toEqual([4, 4])
    const [{ tulip, notes, waypointIcon }] = saved.route.waypoints as [Waypoint]
    // Index 1 in the tulip, because an ordinary icon comes after the track.
    const icons = [tulip.elements[1], notes.elements[0], waypointIcon, notes.sign!.icon]
    expect(icons).toMatchObject([99901, 99902, 99903, 99904].map((legacy_id) => ({ legacy_id })))
  })

  it('knows roadbooks without a format', () => {
    const text = JSON.stringify({ route: { data: { waypoints: [] } } })
    expect(deserialize(text, catalogue).route.current_style).toBe('cross_country')
  })

  it('takes over names, settings and section headers', () => {
    const { route } = openVersion(1)
    expect(route).toMatchObject({
      description: 'Leg 2',
      startlocation: 'Erfoud, Morocco',
      endlocation: 'Bivouac 2',
      settings: { units: 'statute', hundredthsStyle: 'outline', showDistanceTickMark: false, trackColor: 1 },
    })
    const headers = route.waypoints.map(({ sectionHeader }) => sectionHeader)
    // Sections open at the first and third of the five waypoints; the other three have none.
    expect(headers.map((header) => header?.section)).toEqual(['A', undefined, 'B', undefined, undefined])
    expect(headers[0]).toMatchObject({ tcStart: 'Oasis', tcEnd: 'Oasis', time: '45' })
  })

  it('takes over a drawn waypoint', () => {
    const { tulip, notes, ...waypoint } = openVersion(1).route.waypoints[0]!
    // `toMatchObject` compares only the members named, here and below, so ids and other fields are
    // free to differ.
    expect(waypoint).toMatchObject({ signalStrength: 2, showSignalStrength: true, showCoordinates: true })
    expect(kinds(tulip.elements)).toEqual(['Track', 'Road', 'Icon', 'Icon', 'Line', 'Text'])
    const [track, road, icon, , line, heading] = tulip.elements
    expect(track).toMatchObject({
      roadIn: { typeId: 8 },
      roadOut: { start: { x: 90, y: 60 }, end: { x: 0, y: 50 }, typeId: 4 },
    })
    expect(road).toMatchObject({ start: { x: 0, y: 40 }, end: { x: 40, y: 35 } })
    expect(icon).toMatchObject({ name: 'Radio', x: 30, y: 40, w: 32, angle: 15 })
    expect(line).toMatchObject({ path: [['M', 1, 2], ['L', 3, 4]], strokeWidth: 2, stroke: '#f00' }) // prettier-ignore
    expect(heading).toMatchObject({ src: '${cap}', cap: true, x: 70, y: 80 })
    expect(notes.sign).toMatchObject({ icon: { name: 'Written Sign' }, text: 'Rissani', strikethrough: true })
    expect(notes.elements[0]).toMatchObject({ name: 'Danger Level 2', w: 50 })
    expect(notes.elements[1]).toMatchObject({ text: 'Careful', fontSize: 17 })
    // Both are seen.
    const { x = 0, y = 0 } = notes.elements[0]!
    // Place and size of the sign are written out by hand; the icon's box takes the width of 50
    // that was checked above.
    const sign = boxAround({ x: 119, y: 30 }, 104, 52)
    expect(covers(sign, boxAround({ x, y }, 50))).toBe(false)
  })

  // With -2 the coordinates are hidden, with -1 they are shown but there is no strength. A
  // strength of 0 must arrive as the number 0 and not get lost as a falsy value.
  it.each([
    [-2, { showCoordinates: false }, undefined],
    [-1, { showCoordinates: true }, undefined],
    [0, { showCoordinates: true, showSignalStrength: true }, 0],
  ])('reads the signal %i', (cellPhoneStage, flags, signalStrength) => {
    const waypoint = openVersion1({ cellPhoneStage })
    expect(waypoint).toMatchObject(flags)
    expect(waypoint.signalStrength).toBe(signalStrength)
  })

  it('reads a number at the head of a description as time, radius or stop', () => {
    const neutralisation = catalogue.iconsByLegacyId.get(980683047)!
    const timed = { ...neutralisation, options: { time: 60 } }
    // The same icon answers for the legacy number 1 and for whatever `findById` is asked, so the
    // outcome does not hang on the real catalogue.
    const icons = { ...catalogue, iconsByLegacyId: new Map([[1, timed]]), findById: () => timed }
    const waypoint = openVersion1({ waypointIcon: 1, description: ':15 min' }, icons)
    // 15 minutes times 60 gives 900, which takes the place of the icon's own 60.
    expect(waypoint.waypointIcon!.options).toEqual({ time: 900 })
    // The description stays as a text in the notes as well, with its number.
    expect(waypoint.notes.elements[0]).toMatchObject({ text: ':15 min' })
    // The library's icon is shared by all waypoints that use it, so the time must go into a copy.
    expect(timed.options).toEqual({ time: 60 })

    const [, , opens, , stops] = openVersion(1).route.waypoints
    expect(opens!.waypointIcon!.options).toEqual({ time: 900 })
    // `${time}` is a literal placeholder in a plain string: it stays unfilled, and the 20 is kept
    // beside it in the options.
    expect(stops!.notes.elements[0]).toMatchObject({
      gpx_tags: '<stop>${time}</stop>',
      options: { time: 20 },
    })
  })

  it('keeps certain icons under the track', () => {
    const { MISSING_ICON } = catalogue
    // Two icons that differ only in their number, so that nothing but the number can decide their
    // order.
    const iconsByLegacyId = new Map([605, 7].map((id) => [id, { ...MISSING_ICON, legacy_id: id }]))
    const { tulip } = openVersion1(
      { td: { startY: 100 }, icons: [{ index: 7 }, { index: 605 }] },
      { ...catalogue, iconsByLegacyId },
    )
    // Names each element by its legacy number, or by its type if it has none. Icon 605 stands
    // second in the input but must come before the track, while 7 stays after it.
    expect(
      tulip.elements.map((element) => ('legacy_id' in element ? element.legacy_id : element.type)),
    ).toEqual([605, 'Track', 7])
  })
})

it('version 2 and 3 drawings become one list in drawing order', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { waypoints, settings } = openVersion(2).route
  expect(settings).toMatchObject({
    trackColor: 1,
    showHighlight: true,
    showControlPointOrdinals: false,
    defaultTrackType: 4,
  })
  // The position in the list is the drawing order, so the road lies under the track and the icon
  // on top.
  expect(kinds(waypoints[0]!.tulip.elements)).toEqual(['Road', 'Track', 'Icon'])
  expect(kinds(waypoints[0]!.notes.elements)).toEqual(['Text', 'Icon', 'Line'])
  // Drawn after a waypoint that was never drawn on.
  expect(kinds(waypoints[2]!.tulip.elements)).toEqual(['Track'])
  expect(waypoints.map(({ showHeading }) => showHeading)).toEqual([undefined, undefined, true])

  const { elements } = openVersion(3).route.waypoints[0]!.tulip
  expect(kinds(elements)).toEqual(['Road', 'Track', 'Icon', 'Road'])
  // A set of four from four elements means that no two share an `eId`, not even the two roads.
  expect(new Set(elements.map(({ eId }) => eId)).size).toBe(4)
})

// A stored false stays false only in the last case, where two of the three headings are on. With
// one or none on, it becomes `undefined`, the same as no choice.
it.each([
  ['never chosen', [false, false, false], [undefined, undefined, undefined]],
  ['chosen for one', [true, false, false], [true, undefined, undefined]],
  ['hidden at one', [true, true, false], [true, true, false]],
])('headings %s stay as they were printed', (_, flags, expected) => {
  // The index serves as `t_uuid`, which gives each waypoint a different one.
  const waypoints = flags.map((showHeading, t_uuid) => ({ t_uuid, lat: 45, lon: 6, show: true, showHeading }))
  const text = JSON.stringify({ route: { version: 3, settings: { showHeadings: true }, waypoints } })
  const { route } = deserialize(text, catalogue)
  expect(route.waypoints.map(({ showHeading }) => showHeading)).toEqual(expected)
})
