/*
 * Exercises the edits a user makes to the notes and tulip drawings of a waypoint: dropping,
 * deleting, moving, restacking, typing and pasting. Small builders make waypoints and elements
 * that hold just the fields a case needs, and the result of an edit is compared with the expected
 * fields. Where steps follow one another, the waypoint returned by one edit is passed into the
 * next, since edits hand back their result. Expectations mostly use `toMatchObject`, which ignores
 * extra fields of an object but does require arrays to have the same length, so the element lists
 * below also prove that nothing else was added or left behind.
 */
import { describe, expect, it } from 'vitest'
import type { IconElement, LayeredElement, TextElement } from '@/model/elements'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { catalogue } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import type { Format, Waypoint } from '@/model/types'
import type { CellKind } from '../tulip/frame'
import { besideLikes, readEntries, writeEntries } from './clipboard'
import { deleteElements } from './deleteElements'
import { dropIcon } from './dropIcon'
import { keepFromDrafting } from './elements'
import { isOutside, placeElement, snapAngle, type Placement } from './moveElement'
import { changeZ } from './changeZ'
import { writeText } from './writeText'

/**
 * The id must not be 0, because at waypoint 0 a dropped control never removes the section header.
 * The tag map is made anew for each waypoint, so no case sees tags of another; giving tags back
 * works on a real `Map` alone.
 */
const waypointWith = (fields: Partial<Waypoint> = {}): Waypoint => ({
  ...getEmptyWaypoint(),
  waypointid: 4,
  overridenSmartTags: new Map(),
  ...fields,
})
const iconElement = (eId: string, fields: Partial<IconElement> = {}): IconElement => ({
  type: 'Icon',
  eId,
  ...fields,
})
const textElement = (eId: string, fields: Partial<TextElement> = {}): TextElement => ({
  type: 'Text',
  eId,
  text: 'x',
  ...fields,
})

/** Drops an icon with the pointer at 60, 50, held by the middle of its tile. */
function drop(
  waypoint: Waypoint,
  record: Partial<IconRecord>,
  kind: CellKind = 'notes',
  format: Format = 'road_rally',
) {
  const { settings } = getEmptyRoute('metric', 1, format)
  // Spreading the partial record last lets a case override the id, name or source as well as add
  // fields.
  const whole: IconRecord = { id: 'own', name: 'Own', src: '/icons/own.svg', ...record }
  // The tile is 50 wide, so its centre lands at 60 - 25 + 50 / 2 = 60 across and 50 - 25 + 25 = 50
  // down, the pointer's own position. Cases can therefore expect 60, 50 without further sums.
  const at = { record: whole, pointer: { x: 60, y: 50 }, grab: { x: 25, y: 25 } }
  const context = { kind, format, settings, findIcon: catalogue.findById, isTerrainIcon: () => false }
  return dropIcon(waypoint, at, context)
}

/**
 * `section_header_type` is what lets a control replace one of its kind at this waypoint, and
 * `postRender` has to match a known key letter for letter for the texts to come along.
 */
const timeControl: Partial<IconRecord> = {
  smartTag: 'tc',
  postRender: 'timeControl()',
  control_point: true,
  section_header_type: 'transit',
}

describe('a dropped icon', () => {
  it('lies where its tile was let go', () => {
    expect(drop(waypointWith(), {}).waypoint.notes.elements).toMatchObject([
      { type: 'Icon', x: 60, y: 50, w: 50 },
    ])
  })

  // The tulip starts as Road, Track. Going right above the track means index 2, which is also the
  // end of this list, so depths 1 and 0 look alike here. Depth -1 goes below the first road as
  // well as the track, at index 0.
  it.each([
    [1, ['Road', 'Track', 'Icon']],
    [0, ['Road', 'Track', 'Icon']],
    [-1, ['Icon', 'Road', 'Track']],
  ])('of depth %i lies in a tulip as %j', (z, kinds) => {
    const waypoint = waypointWith()
    waypoint.tulip.elements.unshift({ type: 'Road', eId: 'r', end: { x: 9, y: 9 } })
    const { elements } = drop(waypoint, { template: { z } }, 'tulip').waypoint.tulip
    expect(elements.map(({ type }) => type)).toEqual(kinds)
  })

  it('switches a box of the row, becomes a text, an arrow or the waypoint’s own icon', () => {
    // Single quotes keep `${gps}` literal; the drop code compares this marker as plain text and
    // substitutes nothing.
    const gps = { convert_to: '${gps}' }
    const once = drop(waypointWith({ showCoordinates: false }), gps).waypoint
    // The second drop starts from the result of the first, which shows that the box is toggled
    // rather than just switched on.
    expect([once.showCoordinates, drop(once, gps).waypoint.showCoordinates]).toEqual([true, false])
    expect(drop(waypointWith(), { convert_to: '${cap}' }).waypoint.notes.elements).toMatchObject([
      { type: 'Text', src: '${cap}', cap: true, editable: false },
    ])
    // With two dots the arrow keeps its ends alone, 28 above and below the pointer: 50 + 28 = 78
    // and 50 - 28 = 22. Any other number adds a middle point at the pointer. Index 1 is used
    // because the track holds index 0.
    expect(
      drop(waypointWith(), { is_flexible: true, number_of_dots: 2 }, 'tulip').waypoint.tulip.elements[1],
    ).toMatchObject({
      type: 'ArrowDistance',
      points: [
        { x: 60, y: 78 },
        { x: 60, y: 22 },
      ],
    })
    expect(drop(waypointWith(), { position: 'wpm' }).waypoint).toMatchObject({
      waypointIcon: { id: 'own' },
      notes: { elements: [] },
    })
  })

  // The header vanishes on the first drop because nothing was typed in it and no stage start stood
  // in the notes. The tag `tc` was taken over by the author, yet the label appears, since dropping
  // the control gives the tag back before the texts are added.
  it('that opens or closes a section brings its text, replaces its like and sets the header', () => {
    const taken = waypointWith({
      overridenSmartTags: new Map([['tc', true]]),
      sectionHeader: getEmptySectionHeader(false),
    })
    const first = drop(taken, timeControl).waypoint
    expect(first.sectionHeader).toBeUndefined()
    expect(first.notes.elements).toMatchObject([{ smartTag: 'tc' }, { text: 'TC ?\n' }, { text: '(0,00)' }])
    // The second time control removes the first along with its label and distance, then brings its
    // own, so the count stays at 3. The differing ids prove that the sign was exchanged and not
    // kept.
    const again = drop(first, timeControl).waypoint
    expect(again.notes.elements).toHaveLength(3)
    expect(again.notes.elements[0]!.eId).not.toBe(first.notes.elements[0]!.eId)

    // A stage start always leaves a header with `transit` false; as `first` has none, a new one is
    // made.
    const start = drop(first, {
      smartTag: 'dss',
      control_point: true,
      section_header_type: 'special',
      postRender: "startSpecialStage('${dss}')",
    })
    expect(start.waypoint.sectionHeader).toMatchObject({ transit: false })
  })

  // `postRender` is looked up as a whole string among the known names. This one merely begins like
  // the stop control's, so it matches nothing and the icon arrives without a text.
  it('never runs what its record says', () => {
    const { elements } = drop(waypointWith(), { postRender: "stop('STOP');alert(1)" }).waypoint.notes
    expect(elements).toHaveLength(1)
  })

  it('fills the distance marker that waits for one', () => {
    // An icon counts as a waiting slot when it belongs to a marker group and its index equals that
    // of a marker of type icon without an `iconEId`.
    const slot = iconElement('slot', { etGroup: true, etDistanceIndex: 1, x: 6, y: 20, w: 40 })
    const etDistanceMarkers = [{ index: 1, type: 'icon' as const }]
    const { waypoint } = drop(waypointWith({ notes: { elements: [slot] }, etDistanceMarkers }), {
      name: 'Fence',
    })
    // The slot's id, group, place and width win over the record's, so the marker can refer to the
    // same element afterwards; the name comes from the dropped icon.
    expect(waypoint.notes.elements).toMatchObject([{ eId: 'slot', name: 'Fence', etGroup: true, w: 40 }])
    expect(waypoint.etDistanceMarkers).toMatchObject([{ iconEId: 'slot' }])
  })
})

describe('deleting', () => {
  const control = iconElement('c', { smartTag: 'tc' })
  const label = textElement('l', { smartTag: 'tc' })
  const distance = textElement('d', { smartTag: 'distance_to_next' })
  const notes = { elements: [control, label, distance] }

  // Taking over `tc` protects the distance text too, although that carries a tag of its own.
  it('a control takes its texts along, but not those of its author', () => {
    const gone = deleteElements(waypointWith({ notes, showCoordinates: true }), 'notes', ['c'])
    expect([gone.notes.elements, gone.showCoordinates]).toEqual([[], false])
    const owned = waypointWith({ notes, overridenSmartTags: new Map([['tc', true]]) })
    expect(deleteElements(owned, 'notes', ['c']).notes.elements).toEqual([label, distance])
  })

  // Recording the tag matters because companion texts are not added for a tag that is taken over,
  // so the deleted label would not come back by itself.
  it('a control’s text makes it its author’s', () => {
    const { overridenSmartTags } = deleteElements(waypointWith({ notes }), 'notes', ['l'])
    expect(overridenSmartTags).toEqual(new Map([['tc', true]]))
  })

  // The icon is deleted in the tulip, but its namesake in the notes goes as well. The track's id
  // is passed in on purpose to show that it is ignored.
  it('an address icon clears the address in the same step; the track stays', () => {
    const address = iconElement('a', { name: 'Custom URL' })
    const waypoint = waypointWith({ customURL: 'https://rally.example', notes: { elements: [address] } })
    waypoint.tulip.elements.push({ ...address, eId: 'b' })
    const [track] = waypoint.tulip.elements
    const edited = deleteElements(waypoint, 'tulip', ['b', track!.eId])
    expect([edited.customURL, edited.notes.elements, edited.tulip.elements]).toEqual(['', [], [track]])
  })
})

describe('moving', () => {
  const at = (fields: Partial<Placement>): Placement => ({
    x: 50,
    y: 50,
    angle: 0,
    scaleX: 1,
    scaleY: 1,
    width: 40,
    height: 30,
    ...fields,
  })

  // Across, the limit lies between 208 and 210, a little beyond the cell's width of 199. Downwards
  // it lies between 129 and 131, still within the height of 135.
  it.each([
    [{ x: 208 }, false],
    [{ x: 210 }, true],
    [{ y: 129 }, false],
    [{ y: 131 }, true],
    [{ x: -11 }, true],
  ])('an object to %j takes it out of the notes: %s', (place, gone) => {
    expect(isOutside(at(place), { width: 199, height: 135 }, true)).toBe(gone)
  })

  // The placement gives the centre, so a top-based text is stored at 50 - 30 / 2 = 35, while one
  // without `originY` keeps 50.
  it('a text that is stored by its upper edge keeps it there', () => {
    expect(placeElement(textElement('t', { originY: 'top' }), at({}))).toMatchObject({
      x: 50,
      y: 35,
      width: 40,
    })
    expect(placeElement(textElement('t'), at({}))).toMatchObject({ y: 50 })
  })

  it('a text keeps the size in which it was seen', () => {
    const text = textElement('t', { fontSize: 18 })
    expect(placeElement(text, at({ fontSize: 34 }))).toMatchObject({ fontSize: 34 })
  })

  // An angle 8 degrees from a multiple of 45 snaps to it, as 37, 53 and 82 do; 80 is 10 away from
  // 90 and stays. 355 becomes 0, not 360.
  it('an angle holds at every eighth of the way around', () => {
    expect([37, 53, 60, 80, 82, 355].map(snapAngle)).toEqual([45, 45, 60, 80, 90, 0])
  })
})

it('restacks within the list, and changes nothing at its ends', () => {
  const waypoint = waypointWith({ notes: { elements: ['a', 'b', 'c'].map((eId) => iconElement(eId)) } })
  // Each call starts from the same untouched waypoint, so the three results don't build on one
  // another. The last element of the list is the front one.
  const order = (eId: string, how: Parameters<typeof changeZ>[3]) =>
    changeZ(waypoint, 'notes', eId, how)
      .notes.elements.map((element) => element.eId)
      .join('')
  expect([order('a', 'bringToFront'), order('a', 'bringForward'), order('c', 'sendToBack')]).toEqual([
    'bca',
    'bac',
    'cab',
  ])
  // `toBe` asks for the very same object, so callers can tell by identity that nothing changed.
  expect(changeZ(waypoint, 'notes', 'c', 'bringForward')).toBe(waypoint)
})

// Dropping `src` is what makes the text a fixed one. A text of blanks alone counts as emptied.
it('a typed value is no longer worked out, and an emptied text goes', () => {
  const waypoint = waypointWith({ notes: { elements: [textElement('t', { src: '${distance_to_next}' })] } })
  const typed = { x: 1, y: 2, angle: 0, scaleX: 1, scaleY: 1, width: 9, height: 9, fontSize: 20 }
  const [written] = writeText(waypoint, 'notes', 't', { ...typed, text: '(2,50)' }).notes.elements
  expect(written).toMatchObject({ text: '(2,50)', fontSize: 20 })
  expect(written).not.toHaveProperty('src')
  expect(writeText(waypoint, 'notes', 't', { ...typed, text: ' ' }).notes.elements).toEqual([])
})

it('an edited draft is kept from the next drafting run', () => {
  const before = waypointWith({ tulip: { elements: [], t_reviewStatus: 'auto' } })
  const edited = { ...before, tulip: { ...before.tulip, elements: [iconElement('a')] } }
  expect(keepFromDrafting(edited, before).tulip.t_reviewStatus).toBe('edited')
  // Here the height changes and the tulip doesn't, so the draft keeps its status.
  expect(keepFromDrafting({ ...before, ele: 1 }, before).tulip.t_reviewStatus).toBe('auto')
})

describe('the clipboard', () => {
  const assets = { hash: 'data:image/png;base64,AA' }
  const shared = iconElement('i', { assetHash: 'hash', x: 30, y: 40 })
  const copied = (...elements: LayeredElement[]) =>
    writeEntries(
      elements.map((element) => ({ element, shownText: 'shown' })),
      assets,
    )

  // Without a position a single copy moves by 15 both ways, from 30, 40 to 45, 55; with one it
  // goes exactly there. The picture's data travels in the text, since the target may not have it.
  it('takes a shared picture to another roadbook, and sets a single copy beside the first', () => {
    const pasted = readEntries(copied(shared), undefined, 'cross_country')!
    expect(pasted.assets).toEqual([{ hash: 'hash', src: assets.hash }])
    expect(pasted.elements).toMatchObject([{ type: 'Icon', assetHash: 'hash', src: '', x: 45, y: 55 }])
    expect(readEntries(copied(shared), { x: 7, y: 8 }, 'cross_country')!.elements).toMatchObject([
      { x: 7, y: 8 },
    ])
  })

  const CELL = { width: 199, height: 135 }

  // Steps of 15 repeat until the place is free: 40, 50 and 55, 65 are taken, so the copy ends at
  // 70, 80. A stroke is shifted by `left` and `top` instead.
  it('sets a copy that is pasted again beside the one before', () => {
    const present = [iconElement('a', { x: 40, y: 50 }), iconElement('b', { x: 55, y: 65 })]
    expect(besideLikes(iconElement('c', { x: 40, y: 50 }), present, CELL)).toMatchObject({ x: 70, y: 80 })
    const stroke: LayeredElement = { type: 'Line', eId: 's', path: [['M', 0, 0]], left: 60, top: 70 }
    expect(besideLikes(stroke, [stroke], CELL)).toMatchObject({ left: 75, top: 85 })
    // In the corner there is room on one side only.
    const corner = iconElement('d', { x: 170, y: 106 })
    // A step onwards would lead to 185, 121, too near the edge of the cell, so the copy steps back
    // by 15.
    expect(besideLikes(corner, [corner], CELL)).toMatchObject({ x: 155, y: 91 })
  })

  it('carries a road, and lets a copy in the same tulip end elsewhere', () => {
    const road: LayeredElement = { type: 'Road', eId: 'r', end: { x: 5, y: 9 }, typeId: 2 }
    const [copy] = readEntries(copied(road), undefined, 'cross_country')!.elements
    expect(copy).toMatchObject({ type: 'Road', end: { x: 5, y: 9 }, typeId: 2 })
    // A road is told apart by its end, and just x moves, from 5 to 20.
    expect(besideLikes(copy!, [road], CELL)).toMatchObject({ end: { x: 20, y: 9 } })
  })

  // Several copies keep their places relative to each other, so the given position is ignored.
  // They do get new ids, as the originals may still be in the drawing.
  it('sets several copies over the first ones, and leaves the track out', () => {
    const text = copied(
      shared,
      textElement('t', { x: 1, y: 2, fontSize: 30 }),
      getEmptyWaypoint().tulip.elements[0]!,
    )
    const { elements } = readEntries(text, { x: 7, y: 8 }, 'cross_country')!
    expect(elements).toMatchObject([
      { x: 30, y: 40 },
      { type: 'Text', text: 'x', x: 1, y: 2, fontSize: 30 },
    ])
    expect(elements.some(({ eId }) => eId === 'i' || eId === 't')).toBe(false)
  })

  // Null means that the text isn't readable as JSON at all; readable data without usable elements
  // gives an empty list. In the last case the 5 is skipped, the nested JSON is read, and a path
  // that is no array becomes an empty one.
  it.each([
    ['{\\rtf1 Hello}', null],
    ['{"a":1}', []],
    [JSON.stringify([{ lat: 1, lon: 2, tulip: {} }]), []],
    [JSON.stringify([5, { rtf: '{"type":"Line","path":7}' }]), [{ type: 'Line', path: [] }]],
  ])('reads %s of another program as %j', (rtf, elements) => {
    const pasted = readEntries(rtf, undefined, 'cross_country')
    if (elements) expect(pasted?.elements).toMatchObject(elements)
    else expect(pasted).toBeNull()
  })
})
