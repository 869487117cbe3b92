/*
 * Tests the import from section XML to finished roadbook, and the joining of several sections into
 * one. Most cases describe a section as a small object, which the fixture `sectionXml` turns into
 * a file, and then look at the route and the summary that come out together. The workspace cases
 * also call the parsing and merging steps directly, to see indices and distances before a route is
 * built. The default track has three points 0.01 degrees of latitude apart, about 2.224 km in all,
 * and many expected numbers rest on it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { drawn, sectionXml, xmlParser } from '../../../test/fixtures/rivernotes'
import { deserializeWithSummary } from './deserialize'
import { summaryToastMessage } from './importSummary'
import { parseSection } from './section'
import { deserializeWorkspaceWithSummary, mergeSections, parseWorkspace } from './workspace'

type Section = Parameters<typeof sectionXml>[0]

const read = (section: Section) => deserializeWithSummary(sectionXml(section), xmlParser)
const shownOf = (section: Section) => read(section).route.waypoints.filter(({ show }) => show)
/**
 * Fills the placeholders as a translation would. A value that is not given shows up as the word
 * undefined, so a wrong name fails the comparison.
 */
const translate = (text: string, values: Record<string, unknown> = {}) =>
  text.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]))

const warn = vi.spyOn(console, 'warn')
// Resetting clears the calls of earlier tests, so `calls[0]` belongs to the running one. The
// `void` matters: Vitest runs a function returned from `beforeEach` as cleanup, and the mock is
// itself a function.
beforeEach(() => void warn.mockReset().mockReturnValue())

describe('a section', () => {
  it.each(['', 'no XML', '<gpx', '<gpx><trk></gpx>', '<kml/>', '{"a":1}'])('is not %j', (text) => {
    expect(() => deserializeWithSummary(text, xmlParser)).toThrow('Not a valid RiverNotes file')
  })

  it('becomes a metric roadbook in the Dakar format, its track points hidden', () => {
    const { route } = read({ name: 'Leg', waypoints: [{ at: 0 }, { at: 2 }] })
    expect(route).toMatchObject({ name: 'Leg', current_style: 'cross_country_dakar' })
    expect(route.waypoints.map(({ show, ele, waypointid }) => [show, ele, waypointid])).toEqual([
      [true, 12, 0],
      [false, 12, 1],
      [true, 12, 2],
    ])
    expect(route.iconAssets).toBeUndefined()
  })

  it('places a waypoint without a track point of its own on the nearest', () => {
    // None of these names a track point: 2.5 is not whole, -1 and 9 lie outside the track. All
    // three therefore go to the nearest, at 45.01, yet keep their own latitude; the ends of the
    // track, 45 and 45.02, are shown around them.
    const waypoints = [2.5, -1, 9].map((at) => ({ at, lat: 45.0101 }))
    expect(shownOf({ waypoints }).map(({ lat }) => lat)).toEqual([45, 45.0101, 45.0101, 45.0101, 45.02])
  })

  it('keeps both of two waypoints at one track point, each with what it holds', () => {
    const waypoints = [
      { at: 1, type: 'ASS' },
      { at: 1, type: 'DSS' },
    ]
    expect(shownOf({ waypoints }).map(({ waypointIcon }) => waypointIcon?.type)).toEqual([
      undefined,
      'ass',
      'dss',
      undefined,
    ])
  })

  it('drops the track before the first waypoint and behind the last only where it is a few metres', () => {
    // The 0.00004 degrees before the first waypoint are about 4 m and go; the 0.0001 degrees
    // behind the last are about 11 m and stay.
    const track = [45, 45, 45.00004, 45.01, 45.0101]
    expect(read({ track, waypoints: [{ at: 2 }, { at: 3 }] }).route.waypoints.map(({ lat }) => lat)).toEqual([
      45.00004, 45.01, 45.0101,
    ])
  })

  it('tells of waypoints that find no place', () => {
    const file = sectionXml({ track: [], waypoints: [{ lat: 45 }, {}] })
    const { route, summary } = deserializeWithSummary(file, xmlParser)
    expect(route.waypoints).toEqual([])
    // Errors found while parsing are listed ahead of those found while placing waypoints on the
    // track.
    expect(summary.skippedWaypoints.map(({ reason }) => reason)).toEqual([
      'missing or non-numeric coordinates',
      'no track vertex to attach to',
    ])
    expect(summaryToastMessage(summary, translate)).toBe(
      'Imported 0 waypoints; Total distance 0.00 km; 2 waypoints skipped',
    )
  })
})

describe('official distances', () => {
  it.each<[string, Section, number | undefined]>([
    [
      'count from the start across resets',
      {
        waypoints: [
          { at: 0, km: 0 },
          { at: 1, km: 1, reset: true },
          { at: 2, km: 2 },
        ],
      },
      3,
    ],
    ['may be those of the whole section', { km: 2.3 }, 2.3],
    ['are not needed', {}, undefined],
  ])('%s', (_, section, km) => {
    const { route, summary } = read(section)
    const measured = summary.totalDistanceBeforeCalibrationKm
    expect(measured).toBeCloseTo(2.224, 3)
    expect(summary.totalDistanceAfterCalibrationKm).toBeCloseTo(km ?? measured)
    // The factor is the official length over the measured one: 3 / 2.224 is about 1.35. Without an
    // official length it is 1, which the settings may leave out.
    expect(route.settings.distanceCalibration ?? 1).toBeCloseTo((km ?? measured) / measured)
  })
})

describe('controls', () => {
  it.each([
    ['CH3', '<o:ch3 open="700" clear="no"/>', { type: 'cp', options: { open: 700, clear: 90 } }, 'CH'],
    ['NOTE RB', '<o:wpm clear="150"/>', { type: 'wpm', options: { open: 800, clear: 150 } }, 'WPM'],
    ['', '<o:neu_in/>', { type: 'sn', options: { time: 900 } }, 'DN'],
  ])('%s %s', (type, more, icon, category) => {
    const notes = drawn('text', { pos: '0 0', text: 'T: 15 MIN' })
    const { route, summary } = read({ waypoints: [{ at: 0, type, more, notes }] })
    expect(route.waypoints[0]!.waypointIcon).toMatchObject(icon)
    expect([...summary.controlsRecognized]).toEqual([[category, 1]])
  })

  it('that the program does not know stay notes, and are told', () => {
    // Every plain object inherits a property named `constructor`, so a careless lookup in a table
    // of types would find something here.
    const { route, summary } = read({ waypoints: [{ at: 0, type: 'constructor' }] })
    expect(route.waypoints[0]!.waypointIcon).toBeUndefined()
    expect(summary.unknownTypes).toEqual([{ index: 0, type: 'constructor' }])
    // The message counts waypoints from 1, the summary from 0.
    expect(warn.mock.calls[0]?.[0]).toContain('wpt 1: "constructor"')
  })

  it('set a speed for their zone, which a second start without a finish does not have', () => {
    const start = {
      type: 'DZ',
      more: '<t:metadata name="VMAX2">80</t:metadata><t:metadata name="VMAX">52</t:metadata>',
    }
    const waypoints = [start, { type: 'CH1' }, { type: 'FZ' }, start, { type: 'CH2' }].map((one, at) => ({
      ...one,
      at,
    }))
    const signs = shownOf({ waypoints, track: [45, 45.01, 45.02, 45.03, 45.04] }).map(({ notes }) =>
      notes.elements.map((element) => (element.type === 'Icon' ? [element.name, element.gpx_tags] : [])),
    )
    // Only the sign at a start carries the speed tag; up to and including the finish the same sign
    // is repeated without it. The second start has its sign, but as no finish follows, the control
    // behind it has none.
    const [sign, reminder] = ['<speed>50</speed>', ''].map((tags) => [['Speed Limit 50', tags]])
    expect(signs).toEqual([sign, reminder, reminder, sign, []])
  })

  it('begin a neutralisation at the arrival before its finish', () => {
    const waypoints = [{ type: 'ASS' }, {}, { type: 'STOP', more: '<o:neu_out/><o:stop>5</o:stop>' }].map(
      (one, at) => ({ ...one, at }),
    )
    // The file marks only the end of the neutralisation, at the third waypoint; its start is put
    // on the ASS before it, past the plain waypoint between them.
    const [arrival, , finish] = shownOf({ waypoints })
    expect(arrival!.notes.elements).toMatchObject([{ name: 'Start Neutralisation' }])
    expect(finish!.notes.elements).toMatchObject([{ name: 'Stop', options: { time: 5 } }])
    expect(finish!.waypointIcon?.name).toBe('Finish Neutralisation')
  })
})

describe('a workspace', () => {
  const workspace = (...names: string[]) =>
    `<workspace><property name="maintitle"> </property>${names.map((name) => `<file name="${name}"/>`).join('')}</workspace>`

  it('names its sections in their order', () => {
    expect(parseWorkspace(workspace('B.TVRX', 'map.pdf', 'a.tvrx'), xmlParser)).toEqual({
      title: null,
      sectionFileNames: ['B.TVRX', 'a.tvrx'],
    })
    // A workspace without any section fails, and so does one that repeats a section 5000 times,
    // far above the limit of laps.
    for (const names of [['map.pdf'], Array<string>(5000).fill('a.tvrx')])
      expect(() => parseWorkspace(workspace(...names), xmlParser)).toThrow('Not a valid RiverNotes file')
  })

  const first = { name: 'One', waypoints: [{ at: 0, km: 0 }, { lat: NaN }, { at: 2, km: 52 }] }
  // This track begins 0.01 degrees behind the end of the first, a gap of about 1.112 km.
  const second = { track: [45.03, 45.04], waypoints: [{ at: 0, km: 0 }, { lat: NaN }, { at: 1, km: 120 }] }

  it('joins them: distances go on, gaps included, and the odometer starts anew', () => {
    const merged = mergeSections(
      [first, second].map((section) => parseSection(sectionXml(section), xmlParser)),
    )
    // The sum is 52 + 1.112 + 120. The first track has three points, so the second section's
    // points 0 and 1 become 3 and 4.
    expect(merged.totalDistanceKm).toBeCloseTo(173.112, 3)
    expect(merged.waypoints.map(({ vectorIndex, distanceReset }) => [vectorIndex, distanceReset])).toEqual([
      [0, false],
      [2, false],
      [3, true],
      [4, false],
    ])
    expect(merged.waypoints[3]!.officialDistanceKm).toBeCloseTo(173.112, 3)
    // The unreadable waypoint of the second section has index 1 there; the three elements of the
    // first section, its own unreadable one included, move it to 4.
    expect(merged.waypointParseErrors.map(({ index }) => index)).toEqual([1, 4])
  })

  it('is one roadbook, or none', () => {
    const sections = [first, second].map((section, i) => ({ name: `${i}.tvrx`, xml: sectionXml(section) }))
    const { route, summary } = deserializeWorkspaceWithSummary(sections, null, xmlParser)
    expect(route.name).toBe('One')
    // Index 3 is the opening of the second section, since the route also holds the first track's
    // middle point as a hidden waypoint.
    expect(route.waypoints[3]!.notes.elements).toMatchObject([{ name: 'Reset to Distance to Zero' }])
    expect(summaryToastMessage(summary, translate)).toMatch(/^Imported 4 waypoints; 2 sections merged; /)
    const broken = [...sections, { name: 'last.tvrx', xml: '<gpx' }]
    expect(() => deserializeWorkspaceWithSummary(broken, null, xmlParser)).toThrow(
      'Not a valid RiverNotes file: "last.tvrx"',
    )
  })
})
