/*
 * Checks the import from a file's text to the finished waypoints, with the real icon catalogue and
 * only the console silenced. Most cases build a small file around one instruction, run the whole
 * import on it and look at that waypoint's tulip, notes and control. Name lookup, note reading and
 * telling the variants apart are also called directly. Expected places are in the program's tulip,
 * where the junction is at 99.5, 84 and 81 units of the app make 55.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { catalogue } from '@/model/icons/catalogue'
import { trackOf } from '@/model/trackTypes'
import { type Fields } from '@/utils/data/unknownFields'
import { deserializeWithSummary } from './deserialize'
import { GLYPH_ICON_NAME_MAP } from './glyphNames'
import { mapGlyph } from './mapGlyph'
import { extractNotes, stripHtml } from './notes'
import { detectVariant } from './points'

/**
 * The folder and the ending matter, as `glyphNameFromSrc` takes the name from between them.
 */
const glyph = (name: string, more: Fields = {}) => ({ src: `./assets/svg/glyphs/${name}.svg`, ...more })
/**
 * A command and two numbers are the least that `tulipRoadAnchors` takes for a point. Black at
 * width 6 makes a side road of type 17.
 */
const drawn = (...points: number[][]): Fields => ({
  paths: [{ path: points.map(([x, y]) => ['L', x, y]), stroke: '#000', strokeWidth: 6 }],
})

/** A file with one instruction between two track points. */
function read(point: Fields) {
  // Three points due north of each other: without a drawn exit the heading change is 0. The tested
  // point is the middle one, so it has both neighbours and isn't shown merely for being first.
  const places = [45, 45.01, 45.02].map((lat) => ({ lat, long: 7 }))
  const waypoints = [places[0], { ...places[1], instruction: true, ...point }, places[2]]
  const { route, summary } = deserializeWithSummary(JSON.stringify({ waypoints }))
  const waypoint = route.waypoints[1]!
  return {
    waypoint,
    summary,
    track: trackOf(waypoint.tulip)!,
    tulip: waypoint.tulip.elements,
    notes: waypoint.notes.elements,
  }
}

// `logImportWarnings` writes to the console for the unknown names used below.
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue())

describe('glyphs', () => {
  it('all have an icon of the catalogue that is in use', () => {
    // The fixed size keeps the next check from passing on an empty map; it has to change with the
    // map.
    expect(GLYPH_ICON_NAME_MAP.size).toBe(174)
    const missing = [...GLYPH_ICON_NAME_MAP.values()].filter((name) => !catalogue.findByName(name))
    expect(missing).toEqual([])
  })

  // `undefined` stands for a glyph without an icon, which keeps its name. "constructor" makes sure
  // that no lookup finds an inherited property.
  it.each([
    ['Distance050', '50m'],
    ['distance', undefined],
    ['speed-50-end', 'End Speed Limit 50'],
    ['wash', 'Wadi'],
    ['off-track', 'Off Track'],
    ['Under-Bridge', 'Under Bridge'],
    ['constructor', undefined],
  ])('%s becomes %s', (name, expected) => {
    const mapped = mapGlyph(name)
    const result = mapped.kind === 'icon' ? mapped.icon.name : mapped.text
    expect(result).toBe(expected ?? name)
    expect(mapped.kind === 'unmapped').toBe(expected === undefined)
  })

  it('stand where the app drew them, the ground under the roads', () => {
    const { tulip, notes, summary } = read({
      tulipJson: {
        glyphs: [
          glyph('tree2', { left: 171, top: 90 }),
          glyph('wash', { left: 90, top: 9, width: 60, height: 20, angle: 100 }),
          glyph('start-of-selective-section'),
          glyph('foo'),
          glyph('cliff', { left: 90, top: 90, angle: 350 }),
        ],
      },
      notes: { text: 'Keep left' },
    })
    // The ground comes before the track and the rest after it, each in file order. The section's
    // start is missing here because it is a control's marker, and "foo" because it has no icon.
    expect(tulip.map((element) => ('name' in element ? element.name : element.type))).toEqual([
      'Wadi',
      'Track',
      'Tree',
      'Drop',
    ])
    const [wadi, , tree, drop] = tulip
    // 171 is 81 right of the junction at 90, so x is 99.5 + 55.
    expect(tree).toMatchObject({ x: 154.5, y: 84, angle: 0 })
    expect(tree!.w).toBeCloseTo((50 * 55) / 81)
    // The sides of 60 by 20 are swapped, which gives the ratio of 3, and 100 + 270 is 10 after a
    // full turn.
    expect(wadi).toMatchObject({ x: 99.5, y: 29, angle: 10 })
    expect(wadi!.h! / wadi!.w!).toBeCloseTo(3)
    // 350 + 45 = 395, a full turn more than 35.
    expect(drop!.angle).toBe(35)
    expect(notes).toMatchObject([{ type: 'Text', text: 'Keep left foo' }])
    expect(summary).toMatchObject({ unmappedGlyphs: ['foo'], mappedGlyphs: { length: 4 } })
  })

  it('without a place stay side by side in the tulip', () => {
    const { tulip } = read({ tulipJson: { glyphs: ['house', 'tree2', 'gate'].map((name) => glyph(name)) } })
    // The track comes first and is cut off. The places fill a column of two before the next one
    // starts.
    expect(tulip.slice(1).map(({ x, y }) => [x, y])).toEqual([
      [20, 20],
      [20, 78],
      [78, 20],
    ])
  })
})

describe('notes', () => {
  it('are read from texts and drawings, in their order', () => {
    // Tags go before names are decoded, so the written `<wall>` survives. Decoding runs once, so
    // `&amp;lt;` ends as `&lt;` and not as `<`.
    const html = '<p>Follow&nbsp;<img src="glyphs/tree2.svg">the &lt;wall&gt; &amp;lt; 5&#176;</p>'
    const noteJson = JSON.stringify({ objects: [{ text: ' 200m ' }, { src: 'glyphs/house.svg' }] })
    // Listed glyphs come first, then pictures in the HTML, then those of the drawing.
    expect(extractNotes({ notes: { text: html, glyphs: [glyph('gate')] }, noteJson })).toEqual({
      text: 'Follow the <wall> &lt; 5° 200m',
      glyphNames: ['gate', 'tree2', 'house'],
    })
    // A drawing that cannot be parsed counts as empty and doesn't stop the import.
    expect(extractNotes({ notes: null, noteJson: '{broken' })).toEqual({ text: '', glyphNames: [] })
    // Seven digits are more than the pattern takes, so no code point out of range is ever asked
    // for.
    expect(stripHtml('&#x; &unknown; &#9999999; &constructor;')).toBe(
      '&#x; &unknown; &#9999999; &constructor;',
    )
    // The hard space becomes a plain one, since `\s` matches it.
    expect(stripHtml('C&ocirc;te &Eacute;lev&eacute;e &#xe0; 5&nbsp;km &rarr; Stra&szlig;e')).toBe(
      'Côte Élevée à 5 km → Straße',
    )
  })

  it('put the icons in a row over the text', () => {
    const { notes } = read({ notes: { text: 'House', glyphs: [glyph('house'), glyph('house')] } })
    // A repeated glyph keeps both icons. Their centres, 55 apart, lie evenly around the text's
    // 99.5.
    expect(notes).toMatchObject([
      { x: 72, y: 28, w: 50, h: 50 },
      { x: 127, y: 28, w: 50, h: 50 },
      { text: 'House', x: 99.5, y: 69, width: 160, fontSize: 24 },
    ])
  })
})

describe('tulips', () => {
  // A half turn stays at 180, because `wrap180` gives angles above -180 and up to 180.
  it.each([
    [90, 9, 0],
    [171, 90, 90],
    [9, 90, -90],
    [90, 170, 180],
  ])('an exit towards %i, %i turns by %i degrees', (left, top, degrees) => {
    expect(read({ tulipJson: { exit: { point: { left, top } } } }).waypoint.t_headingChange).toBe(degrees)
  })

  it('get the roads of the drawing, the side roads under the track', () => {
    // Ten points from 90 to 171, so eight lie between the ends, more than the six handles that a
    // road takes.
    const line = Array.from({ length: 10 }, (_, i) => [90 + 9 * i, 90])
    const { track, tulip } = read({
      entryTrackType: 'sandy',
      exitTrackType: 'mainRoad',
      tulipJson: {
        entry: drawn([90, 190], [90, 140], [90, 90]),
        exit: drawn(...line),
        tracks: [drawn([90, 90], [9, 90]), drawn([90, 90])],
      },
    })
    // The entry is drawn towards the junction and gets reversed. It is about 68 long after scaling
    // and is cut to 40, which brings its middle point to 20.
    expect(track.roadIn).toMatchObject({ end: { x: 0, y: 40 }, handles: [{ x: 0, y: 20 }], typeId: 17 })
    expect(track.roadOut.end!.x).toBeCloseTo(55)
    // Of the eight inner points, those at the rounded steps of 1.4 are taken: 0, 1, 3, 4, 6 and 7,
    // counted from zero.
    expect(track.roadOut.handles!.map((handle) => Math.round((handle!.x * 9) / 55))).toEqual([
      1, 2, 4, 5, 7, 8,
    ])
    // Comes from `exitTrackType`; a side road with the same stroke would be 17.
    expect(track.roadOut.typeId).toBe(18)
    // The second side road has a single point and is left out.
    expect(tulip).toMatchObject([{ type: 'Road', typeId: 17, start: { x: 0, y: 0 } }, { type: 'Track' }])
  })

  it('have one way in, where the file draws it as a side road', () => {
    // The first road leads almost straight down from the junction. As there is no entry, it is
    // taken for the way in and dropped, which leaves one road and the track.
    const tracks = [drawn([90, 90], [92, 170]), drawn([90, 90], [170, 90])]
    expect(read({ tulipJson: { tracks } }).tulip).toHaveLength(2)
  })

  // Grey goes before white and white before black, whatever their order. A stroke without a width
  // counts as 6, hence 17 in the last row.
  it.each<[number | undefined, Fields[]]>([
    [undefined, []],
    [4, [{ stroke: 'black', strokeWidth: 4 }]],
    [18, [{ stroke: '#000' }, { stroke: '#FFF' }]],
    [12, [{ stroke: '#fff' }, { stroke: 'grey' }]],
    [16, [{ stroke: 'black', strokeDashArray: [2, 4] }]],
    [17, [{ stroke: 'black' }]],
  ])('a side road is of type %s', (typeId, strokes) => {
    const path = drawn([90, 90], [9, 90]).paths as Fields[]
    // Only the first stroke has a path, which is enough: the anchors come from the first path that
    // isn't empty.
    const paths = strokes.map((stroke, i) => ({ ...stroke, ...(i ? {} : { path: path[0]!.path }) }))
    const [road] = read({ tulipJson: { tracks: [{ paths }] } }).tulip
    // Without strokes there is no road, so the first element is the track.
    expect(road).toMatchObject(typeId ? { type: 'Road', typeId } : { type: 'Track' })
  })
})

describe('controls', () => {
  // `openrallytype` goes before `type`, even where it is unknown: the last row gets no icon
  // although "wps" alone would. The second row shows the radii used when the file gives none.
  it.each([
    [{ openrallytype: 'ass', type: 'fss', modMin: 70, modMax: 800, openRadius: 300 }, 'ass', 300, 70],
    [{ type: 'wps' }, 'wps', 1000, 30],
    [{ openrallytype: 'nonsense', type: 'wps' }, undefined, undefined, undefined],
  ])('%j', (notification, type, open, clear) => {
    const { waypoint, summary } = read({ notification })
    expect(waypoint.waypointIcon?.type).toBe(type)
    expect(waypoint.waypointIcon?.options?.open).toBe(open)
    expect(waypoint.waypointIcon?.options?.clear).toBe(clear)
    expect(summary.unmappedControlPointTypes).toEqual(type ? [] : ['nonsense'])
  })
})

describe('files', () => {
  // A `waypoints` array decides for A even when empty. A `noteJson` of null is no drawing and
  // "two" no number, while "2" as text counts as a version.
  it.each<[string, Fields]>([
    ['A', { waypoints: [], instructions: [{ noteJson: {} }] }],
    ['B', { instructions: [{ noteJson: null }], schemaVersion: 'two' }],
    ['C', { instructions: [], schemaVersion: '2' }],
    ['C', { instructions: [null, { noteJson: {} }] }],
  ])('are told apart: %s', (variant, file) => {
    expect(detectVariant(file)).toBe(variant)
    expect(deserializeWithSummary(JSON.stringify(file)).summary.variant).toBe(variant)
  })

  // The first two fail as JSON; the others parse but have no array of points.
  it.each(['', '{"a":', '[]', '{"instructions":{}}', 'null'])('%j is none', (text) => {
    expect(() => deserializeWithSummary(text)).toThrow('Not a valid Tulip .tlp file')
  })

  it('give up points without a position, and open with an entry', () => {
    // Dropped are a latitude written as text, one beyond 90 degrees and an entry that is null. The
    // text "true" does not make an instruction.
    const instructions = [
      { lat: '45', long: 7, instruction: true },
      { lat: 45, long: 7 },
      { lat: 99, long: 7 },
      null,
      { lat: 45.01, long: 7, instruction: 'true', showHeading: false },
    ]
    const { route, summary } = deserializeWithSummary(JSON.stringify({ instructions, name: 'Leg', desc: 5 }))
    expect(route).toMatchObject({ name: 'Leg', description: '', current_style: 'cross_country' })
    expect(route.settings.distanceCalibration).toBeCloseTo(1.0011188, 7)
    // Ids count the points that are left, so the file's second point has id 0. It is shown because
    // it comes first, not by its own flag.
    expect(route.waypoints.map(({ waypointid, show }) => [waypointid, show])).toEqual([
      [0, true],
      [1, false],
    ])
    // These indices count the file's points from zero, dropped ones included.
    expect(summary.skippedPoints.map(({ index }) => index)).toEqual([0, 2, 3])
    expect(summary).toMatchObject({ totalPoints: 5, waypointCount: 1, trackpointCount: 1 })
  })
})
