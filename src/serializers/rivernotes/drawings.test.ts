/*
 * Checks how drawings come out of the import. Most tests put a few drawn elements into a section
 * with one waypoint, run the whole deserializer on it and look at the elements of that waypoint; a
 * few call the hash and icon functions directly. Drawings are given in units of the drawing frame
 * and results come in units of the cell, so expected numbers are often scaled on the way.
 */
import { describe, expect, it, vi } from 'vitest'
import { drawn, route, sectionXml, xmlParser } from '../../../test/fixtures/rivernotes'
import type { LayeredElement } from '@/model/elements'
import { trackOf } from '@/model/trackTypes'
import { arrangeNotes } from '@/utils/drawing/edits/arrangeNotes'
import { deserializeWithSummary } from './deserialize'
import { fnv1aHex, hashFpictureElement } from './pictures/hash'
import { pictureIconSrc } from './pictures/pictureMap'

// Holds for the whole file; no test looks at what was warned about.
vi.spyOn(console, 'warn').mockReturnValue()

const text = (pos: string, words: string, attributes = {}) =>
  drawn('text', { pos, text: words, ...attributes })
const line = (pos: string, endpos: string, attributes = {}) => drawn('line', { pos, endpos, ...attributes })
/**
 * The digits run blue, green, red: this one is expected to come out as rgb(255,0,0).
 */
const RED = { color: '0000FF' }

/** The first waypoint of a section, with these drawings. */
function read(canvases: { tulip?: string; notes?: string; leftnotes?: string; type?: string }) {
  const file = sectionXml({ waypoints: [{ at: 0, ...canvases }] })
  const { route: roadbook, summary } = deserializeWithSummary(file, xmlParser)
  const waypoint = roadbook.waypoints[0]!
  const { elements } = waypoint.tulip
  return {
    waypoint,
    summary,
    roadbook,
    tulip: elements,
    track: trackOf(waypoint.tulip)!,
    notes: waypoint.notes.elements,
  }
}

/**
 * Names an icon by its symbol and a text by its words, so one list checks kind, content and order
 * together.
 */
const kinds = (elements: readonly LayeredElement[]) =>
  elements.map((element) =>
    'name' in element ? element.name : element.type === 'Text' ? element.text : element.type,
  )
/**
 * Gives undefined for anything but a line, which is how a text shows up in a list of paths.
 */
const pathOf = (element?: LayeredElement) =>
  element?.type === 'Line' ? element.path.map((step) => step.join(' ')).join(' ') : undefined

/** The frame that the files draw a tulip in is 269 by 159. */
const SCALE = { x: 239 / 269, y: 135 / 159 }

describe('the track of a tulip', () => {
  // The tick meets the route at (134.5, 100), which becomes the junction. From there the way in
  // runs 50 down to 150 and the way out 40 up to 60, hence the minus sign. The tick must not be
  // left over as an element of its own.
  it('is split where its distance tick touches it', () => {
    const { track, waypoint } = read({
      tulip:
        route(['134.5 150', '134.5 60']) + line('134.5 100', '154.5 100', { linewidth: 2, endsymbol: 1 }),
    })
    expect(waypoint.distanceTickMarkAngle).toBe(90)
    expect(track.roadOut.start!.x).toBeCloseTo(119.5)
    expect(track.roadOut.start!.y).toBeCloseTo(100 * SCALE.y)
    expect(track.roadIn.end!.y).toBeCloseTo(50 * SCALE.y)
    expect(track.roadOut.end!.y).toBeCloseTo(-40 * SCALE.y)
    expect(waypoint.tulip.elements).toHaveLength(1)
  })

  // Straight up would be 0 degrees, but it is expected as 360.
  it('points its tick straight up with an angle that counts', () => {
    const tick = line('134.5 100', '134.5 80', { linewidth: 2 })
    expect(read({ tulip: route(['134.5 150', '134.5 60']) + tick }).waypoint.distanceTickMarkAngle).toBe(360)
  })

  // The arrow is at the start of the first stroke, so that stroke has to be turned round. The
  // strokes also do not quite meet: (140, 92) and (134, 90) are about 6 apart, and the junction is
  // expected at 134.
  it('joins its strokes from the way in to the arrow, whichever way they are drawn', () => {
    const { track } = read({
      tulip:
        route(['240 90', '140 92'], { endsymbol: '', startsymbol: 2, linestyle: 15 }) +
        route(['134 90', '134 150'], { endsymbol: '', linestyle: 1 }),
    })
    expect(track.roadOut.start!.x).toBeCloseTo(134 * SCALE.x)
    expect(track.roadOut).toMatchObject({ typeId: 18 })
    expect(track.roadIn).toMatchObject({ typeId: 16, end: { x: 0 } })
    expect(track.roadOut.end!.x).toBeCloseTo((240 - 134) * SCALE.x)
  })

  it('leaves room for the arrow head at the edge', () => {
    const { track } = read({ tulip: route(['134.5 150', '134.5 0']) })
    // The end is relative to the start, so the sum is the place of the tip on the cell: 16 below
    // the upper edge, though the route is drawn up to 0.
    expect(track.roadOut.start!.y + track.roadOut.end!.y).toBeCloseTo(16)
    // One stroke without a tick is not split, so the way in has no end.
    expect(track.roadIn.end).toBeUndefined()
  })

  it('stays the default one where none is drawn, and a picture of the route is not put over it', () => {
    const picture = (width: number) =>
      `<t:fpicture type="png" pos="10 10" endpos="${10 + width} 130">iVBORw0KGgo=</t:fpicture>`
    // With no track drawn, the picture 200 wide is left out and the one 60 wide is kept. With a
    // track, the wide one stays as well.
    expect(kinds(read({ tulip: picture(200) }).tulip)).toEqual(['Track'])
    expect(kinds(read({ tulip: picture(60) }).tulip)).toEqual(['Track', 'RiverNotes symbol'])
    expect(kinds(read({ tulip: picture(200) + route(['134 150', '134 20']) }).tulip)).toHaveLength(2)
  })
})

describe('the roads of a tulip', () => {
  // The tick puts the junction at (134.5, 100), from which the roads below are measured.
  const track = route(['134.5 150', '134.5 40']) + line('134.5 100', '150 100', { linewidth: 1 })

  it('lead away from the junction, to their bar where they have one', () => {
    // The track comes first and is skipped. The first road is drawn towards the junction and has
    // to be turned; the second has its bar at the start, so it must end at (200, 20).
    const [, ...roads] = read({
      tulip:
        track +
        line('34.5 100', '124.5 100', { linewidth: 6 }) +
        line('200 20', '140 95', { linewidth: 7, startsymbol: 4, linestyle: 15 }),
    }).tulip
    expect(roads).toMatchObject([
      { type: 'Road', showNoGoLine: false, typeId: 17 },
      { type: 'Road', showNoGoLine: true, typeId: 18 },
    ])
    // Divided by the scale to get back to drawing units: 34.5 - 134.5 is -100, and 200 - 134.5 is
    // 65.5, rounded to 66.
    expect(roads.map((road) => Math.round((road as { end: { x: number } }).end.x / SCALE.x))).toEqual([
      -100, 66,
    ])
  })

  // The same stroke of width 4 changes its kind once one of width 6 is in the drawing.
  it('may all be thin; beside wide ones, thin strokes are decoration', () => {
    const thin = line('10 10', '90 10', { linewidth: 4 })
    const wide = line('10 100', '90 100', { linewidth: 6 })
    expect(kinds(read({ tulip: track + thin }).tulip)).toEqual(['Track', 'Road'])
    expect(kinds(read({ tulip: track + thin + wide }).tulip)).toEqual(['Track', 'Line', 'Road'])
  })

  it('run through a roundabout in the order of drawing', () => {
    const ring = drawn('circle', { pos: '134 80', radius: 20, linewidth: 5, filled: 'false' })
    expect(kinds(read({ tulip: ring + track }).tulip)).toEqual(['Roundabout', 'Track'])
  })
})

describe('decorations', () => {
  it('are lines of one look, cut off at the edge', () => {
    const { notes } = read({
      notes:
        line('10 10', '50 10', { ...RED, linewidth: 2 }) +
        line('150 10', '190 10', { ...RED, linewidth: 2 }) +
        text('10 60', 'x') +
        line('10 50', '50 50', { ...RED, linewidth: 2, linestyle: 1 }),
    })
    // The second line is cut at 159, the width of the cell, and 10 down becomes 8.5. The first two
    // strokes share one path. The text comes last although it was drawn before the dashed line.
    expect(notes.map(pathOf)).toEqual([
      'M 10 8.5 L 50 8.5 M 150 8.5 L 159 8.5',
      'M 10 42.5 L 50 42.5',
      undefined,
    ])
    expect(notes[0]).toMatchObject({ stroke: 'rgb(255,0,0)', strokeWidth: 1.8, fill: 'transparent' })
    expect(notes[1]).toMatchObject({ strokeDashArray: [8, 4] })
  })

  it('turn and grow with their groups, about their middle', () => {
    const rectangle = drawn('rectangle', {
      pos: '20 40',
      endpos: '60 60',
      filled: 'true',
      fillcolor: '0000FFFF',
    })
    // The middle (40, 50) moves 10 to the right, and the quarter turn makes 40 by 20 into 20 by
    // 40. That spans x 40 to 60 and y 30 to 70, which is 25.5 to 59.4 on the cell.
    const { notes } = read({ notes: drawn('group', { transform: `10 0 1 1 ${Math.PI / 2}` }, rectangle) })
    expect(pathOf(notes[0])).toBe('M 60 25.5 L 60 59.4 L 40 59.4 L 40 25.5 Z')
    expect(notes[0]).toMatchObject({ fill: 'rgb(255,255,0)' })
  })

  // Three strokes 6 apart give each of them two neighbours, and they come out as one line. One
  // alone leaves nothing but the default track.
  it('are red lines only where several stand side by side', () => {
    const comb = [0, 1, 2].map((i) => line(`${20 + 6 * i} 20`, `${20 + 6 * i} 40`, RED))
    expect(kinds(read({ tulip: comb.join('') }).tulip)).toEqual(['Track', 'Line'])
    expect(kinds(read({ tulip: comb[0] }).tulip)).toEqual(['Track'])
  })
})

describe('symbols drawn by hand', () => {
  const box = (pos: string, endpos: string) =>
    drawn('rectangle', { pos, endpos, filled: 'true', fillcolor: '0000FFFF' })
  // Each row holds a name, a drawing and the kinds expected. Near misses stand beside the hits:
  // half a "V" stays a line and a dash, and black marks stay text. Of the three red marks side by
  // side, two lie on the same spot and count once, hence level 2.
  it.each([
    [
      'a dash with a "V"',
      text('20 50', '-', RED) + line('35 60', '45 80', RED) + line('45 80', '55 60', RED),
      ['Less Visible (Red in Tulip)'],
    ],
    ['a dash with half a "V"', text('20 50', '-', RED) + line('35 60', '45 80', RED), ['Line', '-']],
    [
      'marks in a frame',
      drawn('rectangle', { ...RED, pos: '20 20', endpos: '60 90', filled: 'false' }) +
        text('25 30', '!!!', { ...RED, size: 40 }),
      ['Global Danger Level 3 In The Note'],
    ],
    [
      'red marks side by side',
      text('20 20', '!', RED) + text('32 20', '!', RED) + text('32 20', '!', RED),
      ['Danger Level 2'],
    ],
    ['black marks', text('20 20', '!!'), ['!!']],
    [
      'a heading',
      box('20 20', '80 70') + text('25 20', '45', { size: 50 }) + box('84 20', '104 60') + text('86 25', 'C'),
      ['Calculated CAP (HP only)'],
    ],
    ['no heading', box('20 20', '80 70') + text('25 20', '360', { size: 46 }), ['Line', '360']],
  ])('%s', (_, notes, expected) => {
    expect(kinds(read({ notes }).notes)).toEqual(expected)
  })

  it('keep their number', () => {
    const notes = box('20 20', '80 70') + text('25 20', '45', { size: 50 })
    // The box reaches from 20 to 80, so its number is centred at 50.
    expect(read({ notes }).notes).toMatchObject([{ text: '45', capStatic: true, x: 50 }])
  })
})

it('keeps the long caption of a tulip on one line', () => {
  // The default track is there even when none is drawn, so the caption is the second element.
  const [, caption] = read({ tulip: text('4 2', 'Keep right of the old fence', { size: 26 }) }).tulip
  expect(caption).toMatchObject({ fontSize: 15 })
  expect(caption!.y).toBeGreaterThan(10)
  // It begins where it was drawn.
  expect(caption!.x).toBeLessThan(106)
})

it('keeps the marks of a danger clear of the red frame that they give their row', () => {
  const at = (marks: string) => {
    const { tulip } = read({ tulip: text('100 130', marks, { size: 40, ...RED }) })
    return tulip.find(({ type }) => type === 'Icon')!
  }
  // Drawn at the same place, three marks stand 6 units higher on the cell than two. The 0 allows a
  // difference of less than half a unit.
  expect(at('!!').y! - at('!!!').y!).toBeCloseTo(6, 0)
})

describe('notes', () => {
  it('keep the place of their texts, with the icons of controls beside the number', () => {
    const { notes } = read({ type: 'STOP', notes: text('10 10', 'TC', { size: 20 }) })
    // Size 20 becomes 17 by the y scale. The icon is placed by its middle: with sides of 36 it
    // ends 2 units short of the right and lower edges.
    expect(notes).toMatchObject([
      { text: 'TC', fontSize: 17, width: 40 },
      { name: 'Stop', w: 36, x: 139, y: 115 },
    ])
    // One line of size 20 is 24 high, so its middle is at 10 + 12 = 22, or 18.7 on the cell.
    expect(notes[0]!.y).toBeCloseTo(18.7)
  })

  it('stand apart where both fields have one at the same place', () => {
    // The texts begin 2 units apart in their own fields and would lie over each other if left
    // there.
    const { notes } = read({ notes: text('4 10', 'DANGER', { size: 22 }), leftnotes: text('6 12', 'HOLE') })
    expect(notes[1]!.y! - notes[0]!.y!).toBeGreaterThan(18)
  })

  it('make way for the icons of controls', () => {
    // Drawn low in the cell, where the Stop icon goes; the two must end up side by side.
    const { notes } = read({ type: 'STOP', notes: text('80 125', 'DANGER', { size: 22 }) })
    expect(notes).toMatchObject([{ text: 'DANGER' }, { name: 'Stop' }])
    // Half of both widths.
    expect(notes[1]!.x! - notes[0]!.x!).toBeGreaterThan(60)
  })

  // The ring is left out and the rest becomes one text. "then" and "left" are 3 units apart in
  // height and share a line, even though one of them is in a group; the left field comes last.
  it('are set anew where the drawing holds what the row shows by itself', () => {
    const ring = drawn('circle', { color: '00A0FF', pos: '50 50', radius: 20 })
    const { notes } = read({
      notes: ring + text('45 45', '50') + drawn('group', {}, text('10 100', 'then')) + text('60 103', 'left'),
      leftnotes: text('0 0', 'Hole'),
    })
    expect(kinds(notes)).toEqual(['50\nthen left\nHole'])
  })

  it('stay as they are when one of them is edited', () => {
    const { waypoint, roadbook } = read({ type: 'STOP', notes: text('10 10', 'TC') })
    // `toBe` asks for the very same object, so an equal copy would fail.
    expect(
      arrangeNotes(waypoint, {
        format: roadbook.current_style,
        settings: roadbook.settings,
        next: undefined,
      }),
    ).toBe(waypoint)
  })

  // Sixteen wide letters are estimated at 16 × 0.62 × 20, about 198 units, in a cell of 159. The
  // text is centred at half of that, 79.5.
  it('that are too wide shrink into the cell', () => {
    const { notes } = read({ notes: text('0 10', 'W'.repeat(16), { size: 20 }) })
    expect(notes).toMatchObject([{ fontSize: 13, x: 79.5 }])
  })
})

describe('pictures', () => {
  // CDATA lets a payload hold markup without it being parsed as elements of the file. The picture
  // is 40 wide with its middle at x 30.
  const picture = (payload: string, type = 'svg') =>
    `<t:fpicture type="${type}" pos="10 10" endpos="50 30"><![CDATA[${payload}]]></t:fpicture>`
  const hashOf = (payload: string, type?: string) => {
    // The prefix is removed because the snippet is parsed by itself, without the declaration that
    // would bind it.
    const xml = picture(payload, type).replaceAll('t:', '')
    return hashFpictureElement(xmlParser.parseFromString(xml, 'application/xml').documentElement)
  }

  it('are known by what they hold', () => {
    expect(['', 'a', 'foobar'].map(fnv1aHex)).toEqual(['811c9dc5', 'e40c292c', 'bf9cf968'])
    // Neither the start of a data URL nor white space within or around the payload may change the
    // hash.
    expect(hashOf('data:image/png;base64,AB\n CD')).toBe(hashOf('ABCD', 'png'))
    expect(hashOf('ABCD')).toBe(hashOf(' ABCD\n'))
    expect(hashOf(' \n')).toBe('')
  })

  it('mean something else when they are mirrored', () => {
    const hill = [undefined, '1 0', '0 1'] as const
    // Three states of one picture give three icons, while the other picture keeps its icon when
    // mirrored.
    expect(new Set(hill.map((flip) => pictureIconSrc(flip, '0d7172b7'))).size).toBe(3)
    expect(pictureIconSrc('0 1', '99986f88')).toBe(pictureIconSrc(undefined, '99986f88'))
  })

  // The same picture is in both fields, so two uses are counted. The part after the comma is
  // decoded to check that the path is kept while the script and the `onload` are gone.
  it('that nobody knows come over as they are, each stored once and without scripts', () => {
    const svg =
      '<svg xmlns="http://www.w3.org/2000/svg" onload="x()"><script>y()</script><path d="M0 0h9"/></svg>'
    const { notes, roadbook, summary } = read({ notes: picture(svg), tulip: picture(svg) })
    const [[hash, art]] = Object.entries(roadbook.iconAssets!) as [[string, string]]
    expect(notes).toMatchObject([{ assetHash: hash, src: '', w: 40, x: 30, noReuse: true }])
    expect(atob(art.split(',')[1]!)).toMatch(/^<svg(?!.*(script|onload)).*<path/)
    expect(summary).toMatchObject({ iconsPassedThrough: 2, iconsMapped: 0 })
  })

  // No payload here may be stored as an asset; each is counted as unmapped instead. The type
  // follows the payload, so that the data URL is tried as a png and the others as svg.
  it.each(['data:text/html,<script>', 'https://example.com/x.png', '<svg', 'words'])(
    '%s is none',
    (payload) => {
      const { roadbook, summary } = read({
        notes: picture(payload, payload.startsWith('data') ? 'png' : 'svg'),
      })
      expect(roadbook.iconAssets).toBeUndefined()
      expect(summary).toMatchObject({ iconsUnmapped: 1, unmappedIcons: [{ index: 0 }] })
    },
  )
})
