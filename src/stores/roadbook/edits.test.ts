/*
 * Checks what edits do to the route, its selection and its section headers, and how undo and redo
 * treat them. A fresh store with four entries is opened before each test; a test that needs
 * another route calls open again, which replaces the shared store. Edits go in as commits and the
 * results are read back through small getters. Two kinds of writes meet here: steps of the
 * history, and writes such as recorded points, elevations or drafted tulips that make no step and
 * must outlast the undo and redo of the steps around them.
 */
import { beforeEach, describe, expect, it, test } from 'vitest'
import { toggleEntry } from '@/components/map/editing/toggleEntry'
import type { IconElement, LineElement, TrackElement } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { WaypointSafetyData } from '@/model/safety/types'
import { catalogue } from '@/model/icons/catalogue'
import type { IconOptions } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import { trackOf } from '@/model/trackTypes'
import type { Format, GravelLine, Route, SectionHeader, Waypoint } from '@/model/types'
import { deserialize } from '@/serializers/json/deserialize'
import { serialize } from '@/serializers/json/serialize'
import type { ProgramStore } from '..'
import { createProgramStore } from '../createProgramStore'
import { routeNorth } from '../../../test/fixtures/routeNorth'

let store: ProgramStore
/**
 * A function rather than a constant, because open puts another store in place. The getters below
 * build on it for the same reason.
 */
const state = () => store.state.roadbook
const waypoints = () => state().roadbook.waypoints
const undo = () => state().commandHistory.undo()
const redo = () => state().commandHistory.redo()

/**
 * Entries are given as kilometres along the route, with optional fields of the waypoint. The reset
 * comes before the new route is set.
 */
function open(entries: Parameters<typeof routeNorth>[1], format: Format = 'road_rally'): void {
  store = createProgramStore()
  store.commit('resetRoadbook', store.state.view)
  store.commit('setState', { roadbook: routeNorth(format, entries) })
}

beforeEach(() => open([[0], [1], [2], [3]]))

/** The values that a field of the second waypoint runs through. */
function steps<K extends keyof Waypoint>(field: K, count: number, edit: () => void): Waypoint[K][] {
  // The comma runs the edit first and reads the field after it, so the list begins with the value
  // after the first edit and not with the one at the start. The waypoint is fetched anew each
  // time, since an edit may put a copy in its place.
  return Array.from({ length: count }, () => (edit(), waypoints()[1]![field]))
}

test('the distance tick goes round without ever lying on the track that comes in', () => {
  const turn = () => store.commit('rotateWaypointTick', 1)
  // The tick moves by 45° and full circle reads 360, not 0. The one direction left out is 180,
  // where the track comes in.
  expect(steps('distanceTickMarkAngle', 7, turn)).toEqual([225, 270, 315, 360, 45, 90, 135])
})

test('a tulip that is reset by a double click comes back with one undo', () => {
  const line: LineElement = { type: 'Line', eId: 'line', path: [] }
  const gravel = getEmptyWaypoint().tulip
  // Gives the first point's outgoing road a type, which the points after it inherit. The second
  // tulip therefore differs from a plain empty one even after a reset, and the second click must
  // still be recognised as changing nothing.
  trackOf(gravel)!.roadOut.typeId = 3
  const tulip = { elements: [...getEmptyWaypoint().tulip.elements, line] }
  open([[0, { tulip: gravel }], [1, { tulip }], [2]])
  store.commit('waypointSelected', 1)
  const count = () => waypoints()[1]!.tulip.elements.length
  // Two resets, but the undo below brings the drawn line back at once: the second must not have
  // been recorded, or the count would still be 1 after one undo.
  for (let click = 0; click < 2; click++) store.commit('resetTulip')
  expect(count()).toBe(1)
  undo()
  expect(count()).toBe(2)
})

test('signal bars go down and start again from the top', () => {
  const shift = () => store.commit('shiftSignalStrength', waypoints()[1]!)
  // Below 0 there is one more value, -1, and only from there does the next click lead back to 3.
  expect(steps('signalStrength', 5, shift)).toEqual([2, 1, 0, -1, 3])
})

test('a gravel line goes on in the rows next to it, over hidden points', () => {
  open([[0], [1, { show: false }], [2], [3]])
  // The line at the top of row 2 must meet the bottom of the row above it in the roadbook. Point 1
  // is hidden, so that is row 0, which gets bottom 1, while the hidden point stays at 0 and 0. Row
  // 3 takes over the 2 at its top.
  store.commit('toggleGravel', { wpId: 2, gravel: { top: 1, bottom: 2 } })
  const line = (top: number, bottom: number) => ({ top, bottom }) as GravelLine
  const lines = [line(0, 1), line(0, 0), line(1, 2), line(2, 0)]
  expect(waypoints().map(({ gravelLine }) => gravelLine)).toEqual(lines)
})

test('a row that comes between two others goes on with their gravel line', async () => {
  open([[0], [1, { show: false }], [2]])
  store.commit('toggleGravel', { wpId: 0, gravel: { top: 0, bottom: 1 } as GravelLine })
  // Both ways of getting a row in between are tried: a hidden point that is shown, and then a new
  // waypoint inserted at position 1. Each takes the 1 from its neighbours at top and bottom, so
  // the line has no gap.
  await toggleEntry(store, 1)
  store.commit('insertWaypoint', { ...getEmptyWaypoint(), lat: 1, show: true, waypointid: 1 })
  expect(waypoints().map(({ gravelLine }) => gravelLine)).toEqual([
    { top: 0, bottom: 1 },
    { top: 1, bottom: 1 },
    { top: 1, bottom: 1 },
    { top: 1, bottom: 0 },
  ])
})

test("a row's own flag is measured against the roadbook's, which takes it over when it changes", () => {
  expect(state().roadbook.settings.showHeadings).toBe(true)
  store.commit('toggleWaypointShowCapWithId', 1)
  expect(waypoints()[1]!.showHeading).toBe(false)
  // Changing the roadbook's setting to false removes the row's own flag, which then follows the
  // roadbook. The view holds the setting as well, and the undo has to put back both the flag and
  // the view.
  store.commit('toggleRoadbookSetting', 'showHeadings')
  expect([waypoints()[1]!.showHeading, store.state.view.showHeadings]).toEqual([undefined, false])
  undo()
  expect([waypoints()[1]!.showHeading, store.state.view.showHeadings]).toEqual([false, true])
})

describe('points that are there already', () => {
  // A new identity at an existing place, so that a refusal can only come from the position.
  const at = (index: number) => ({ ...waypoints()[index]!, t_uuid: `new-${index}` })

  it('are refused one by one, and what was undone stays to be redone', () => {
    store.commit('rotateWaypointTick', 1)
    undo()
    store.commit('insertWaypoint', at(2))
    // A refused command is not recorded, and so must not clear what can be redone, as a recorded
    // edit would.
    expect([waypoints().length, state().commandHistory.canRedo()]).toEqual([4, true])
  })

  it('are left out at the end of the route, also by a redo', () => {
    const far = { ...at(3), t_uuid: 'far', lat: 1 }
    // Of the three points, the first lies on the end of the route and the third on the second, so
    // just one is added: 4 becomes 5.
    store.commit('appendWaypoints', [at(3), far, { ...far, t_uuid: 'again' }])
    // The counts expected in turn: 5 after the addition, 4 after an undo, 5 after a redo, 4 after
    // another undo. A redo that let the duplicates in would show more than 5.
    for (const count of [5, 4, 5, 4]) {
      expect(waypoints()).toHaveLength(count)
      if (count === 5) undo()
      else redo()
    }
  })
})

// In road_rally the typed 0:20 leaves the safety data when the control comes, while the post's
// name stays. In cross_country the control's 75 minutes arrive there as 1:15.
test.each<[Format, WaypointSafetyData | undefined, number | undefined, WaypointSafetyData]>([
  ['road_rally', { customAllotedTime: '0:20', postName: 'Ford' }, undefined, { postName: 'Ford' }],
  ['cross_country', undefined, 75, { customAllotedTime: '1:15' }],
])('the target time that a new control in %s moves comes back with undo', (format, typed, minutes, moved) => {
  open([[0], [1, { safetyData: typed }], [2]], format)
  const options = { zones: [], timeAllowed: minutes }
  const control: IconElement = { type: 'Icon', eId: 'tc', smartTag: 'tc', options }
  store.commit('updateWaypoint', { ...waypoints()[1]!, notes: { elements: [control] } })
  expect(waypoints()[1]!.safetyData).toEqual(moved)
  store.commit('undoEdit')
  expect(waypoints()[1]!.safetyData).toEqual(typed)
  store.commit('redoEdit')
  expect(waypoints()[1]!.safetyData).toEqual(moved)
})

test('a deletion selects the waypoint before, and nothing in an empty route', () => {
  const selection = () => [state().selectedWptId, state().selectedWptUuid, state().multiSelectEnd]
  const [first] = waypoints()
  // The range includes both ends and may run backwards: 2 and 1 go, and the point before them, 0,
  // is selected. The next deletion takes the remaining two, and -1 then stands for no selection.
  store.commit('deleteWaypoint', { index: 2, selection: 1 })
  expect(selection()).toEqual([0, first!.t_uuid, -1])
  store.commit('deleteWaypoint', { index: 0, selection: 1 })
  expect([selection(), waypoints()]).toEqual([[-1, '-1', -1], []])
  // Undo brings the points back but not the selection, which stays empty.
  undo()
  undo()
  expect([selection(), waypoints().length]).toEqual([[-1, '-1', -1], 4])
})

test('an edit that names no place in the route breaks nothing', () => {
  const [first, second] = waypoints()
  const far = { ...first!, t_uuid: 'far', lat: 50, waypointid: -1 }
  // A waypointid of -1 puts the point at the end, and the ids are numbered anew to match the
  // positions.
  store.commit('insertWaypoint', far)
  expect(waypoints().map(({ waypointid }) => waypointid)).toEqual([0, 1, 2, 3, 4])
  expect(waypoints()[4]!.t_uuid).toBe('far')
  undo()

  // Index -1 names no point, so nothing is deleted, although the other end of the range would be a
  // valid position.
  store.commit('deleteWaypoint', { index: -1, selection: 2 })
  // A distance marker belongs to the entry before the point, and the first has none.
  store.commit('setETDistanceCapIcons', { trackPointId: first!.t_uuid, type: 'distance' })
  expect([waypoints().length, state().commandHistory.canUndo()]).toEqual([4, false])

  // With an empty identity the waypoint is found by its waypointid, and the one in the route keeps
  // the identity it had.
  store.commit('updateWaypoint', { ...second!, t_uuid: '', lat: 50 })
  expect(waypoints()[1]).toMatchObject({ t_uuid: second!.t_uuid, lat: 50 })
  undo()
  expect(waypoints()[1]).toEqual(second)
})

test('what is selected stays selected while points come and go in front of it', () => {
  const far = (lat: number) => ({ ...waypoints()[0]!, t_uuid: `far ${lat}`, lat })
  const [, , third, fourth] = waypoints()
  const selected = () => [
    waypoints()[state().selectedWptId]?.t_uuid,
    ...state().boundingBoxSelection.map((index) => waypoints()[index]?.t_uuid),
  ]
  // The selected waypoint comes first, then the box selection in its own order: positions 2, 3 and
  // 2.
  const both = [third!.t_uuid, fourth!.t_uuid, third!.t_uuid]
  store.commit('waypointSelected', 2)
  store.commit('setBoundingBoxSelection', [3, 2])
  // Two points in front move the selection from 2 to 4, and the insertion after it to 5. The
  // positions change while the identities read through them must not.
  store.commit('prependWaypoints', [far(50), far(51)])
  expect(selected()).toEqual(both)
  store.commit('insertWaypoint', { ...far(52), waypointid: 1 })
  expect(selected()).toEqual(both)
  undo()
  undo()
  expect(selected()).toEqual(both)
  redo()
  // Position 1 is now one of the two prepended points. The undo removes it, and the selection
  // falls back to the first point that is left.
  store.commit('waypointSelected', 1)
  undo()
  expect([state().selectedWptId, state().selectedWptUuid]).toEqual([0, waypoints()[0]!.t_uuid])
})

describe('a track recorded while the roadbook is edited', () => {
  const at = (lat: number) => ({ lat, lon: 8, ele: null })
  // Edits that add, remove or reorder points, so that positions noted by a step no longer fit once
  // the recording has added more.
  const edits: [string, () => void][] = [
    ['an insertion', () => store.commit('insertWaypointsAt', { index: 1, waypoints: [waypoints()[0]!] })],
    ['an addition', () => store.commit('appendWaypoints', [{ ...waypoints()[0]!, t_uuid: '', lat: 3 }])],
    ['a deletion', () => store.commit('deleteWaypoint', { index: 3, selection: 2 })],
    ['a reversal', () => store.commit('reverseTrack')],
  ]
  it.each(edits)('keeps its points when %s is undone and redone', (_, edit) => {
    const before = waypoints().map(({ t_uuid }) => t_uuid)
    edit()
    const edited = waypoints().map(({ t_uuid }) => t_uuid)
    store.commit('appendTrackPoint', at(10))
    store.commit('markGpsWaypoint', at(11))
    const recorded = waypoints()
      .slice(-2)
      .map(({ t_uuid }) => t_uuid)
    // The recorded points made no step, so this takes back the edit before them. They must stay at
    // the end of the route, behind whatever the undo restores, and the redo must leave them there
    // too.
    store.commit('undoEdit')
    expect(waypoints().map(({ t_uuid }) => t_uuid)).toEqual([...before, ...recorded])
    store.commit('redoEdit')
    expect(waypoints().map(({ t_uuid }) => t_uuid)).toEqual([...edited, ...recorded])
    expect(waypoints().map(({ waypointid }) => waypointid)).toEqual([...waypoints().keys()])
  })
})

describe('what is written without a step of its own', () => {
  const options: IconOptions = { zones: [{ type: 'regroup', direction: 'out' }] }
  const regroup: IconElement = { type: 'Icon', eId: 'tc', smartTag: 'tc', options }
  const addRegroup = () =>
    store.commit('updateWaypoint', { ...waypoints()[1]!, notes: { elements: [regroup] } })
  // Turns metres into degrees of latitude, so that the points lie a known distance apart on one
  // meridian.
  const near = (metres: number) => ({ lat: 10 + metres / 111_195, lon: 8, ele: null })
  // Each case is a name, an edit that makes a step and a write that makes none. Redo must bring
  // back the result of both, not just the state that the step itself had left.
  const cases: [string, edit: () => void, write: () => void][] = [
    [
      'an address, after another edit of its waypoint',
      () => store.commit('updateWaypoint', { ...waypoints()[1]!, showHeading: false }),
      () => store.commit('setCustomURL', { id: 1, customURL: 'https://a.example' }),
    ],
    [
      'a text in the header that a control has brought',
      addRegroup,
      () => store.commit('updateWaypointHeader', { waypointId: 1, field: 'time', value: '20' }),
    ],
    [
      'a tulip drafted after a reversal',
      () => store.commit('reverseTrack'),
      () => {
        const { t_uuid, tulip } = waypoints()[1]!
        const road = { type: 'Road' as const, end: { x: 30, y: 0 }, eId: 'draft' }
        store.commit('putDraftedTulips', [{ t_uuid, tulip: { elements: [...tulip.elements, road] } }])
      },
    ],
    [
      'a distance marker, before its point was deleted at the end of a recording',
      () => {
        store.commit('setETDistanceCapIcons', { trackPointId: waypoints()[3]!.t_uuid, type: 'cap' })
        store.commit('deleteWaypoint', { index: 3, selection: -1 })
      },
      () => store.commit('appendTrackPoint', near(0)),
    ],
    [
      'a recording that begins the route',
      () => {
        open([])
        store.commit('appendWaypoints', [{ ...waypoints()[0]!, ...near(-900), t_uuid: 'a' }])
      },
      () => store.commit('appendTrackPoint', near(0)),
    ],
  ]
  it.each(cases)('is there again after undo and redo: %s', (_, edit, write) => {
    edit()
    write()
    const before = serialize(state().roadbook)
    store.commit('undoEdit')
    // Makes sure that the undo did change something, as the comparison after the redo would
    // otherwise prove nothing.
    expect(serialize(state().roadbook)).not.toBe(before)
    store.commit('redoEdit')
    expect(serialize(state().roadbook)).toBe(before)
  })

  it('a tulip that was drafted and approved stays when a text typed in it before is undone', () => {
    const { tulip, ...waypoint } = waypoints()[1]!
    const { t_uuid } = waypoint
    const text = { type: 'Text' as const, text: 'Gate', eId: 'text' }
    const road = { type: 'Road' as const, end: { x: 30, y: 0 }, eId: 'draft' }
    const drawn = () => waypoints()[1]!.tulip
    store.commit('updateWaypoint', { ...waypoint, tulip: { elements: [...tulip.elements, text] } })
    store.commit('putDraftedTulips', [{ t_uuid, tulip: { elements: [...drawn().elements, road] } }])
    store.commit('setTulipReviewStatus', { t_uuid, status: 'approved' })
    const approved = drawn()
    store.commit('undoEdit')
    // Only the text was a step. The undo takes that element out and leaves the road drafted after
    // it and the approval, instead of putting the whole former tulip back.
    expect(drawn()).toEqual({ elements: [...tulip.elements, road], t_reviewStatus: 'approved' })
    store.commit('redoEdit')
    // The order of the elements counts here: the text has to return in front of the road.
    expect(drawn()).toEqual(approved)
  })

  it('a deleted end of the track comes back before what was recorded since', () => {
    for (const metres of [0, 5, 100]) store.commit('appendTrackPoint', near(metres))
    const deleted = waypoints().at(-1)!.t_uuid
    const positions = () => waypoints().findIndex(({ t_uuid }) => t_uuid === deleted)
    // The three recorded points are at 4, 5 and 6, and the one at 100 m goes. The waypoint marked
    // at 10 m then replaces the two at 0 and 5 m, which leaves five points. Undo has to put the
    // deleted one at 4, before the marked waypoint, though it had been at 6.
    store.commit('deleteWaypoint', { index: 6, selection: -1 })
    store.commit('markGpsWaypoint', near(10))
    store.commit('undoEdit')
    expect([positions(), waypoints().length]).toEqual([4, 6])
    store.commit('redoEdit')
    expect([positions(), waypoints().length]).toEqual([-1, 5])
  })

  it('deleted points come back in their order, also when a recording has cleared some between them', () => {
    for (const metres of [0, 5, 10, 15]) store.commit('appendTrackPoint', near(metres))
    const order = waypoints().map(({ t_uuid }) => t_uuid)
    // Index 6 twice: after the point at 10 m has gone, the one at 15 m has moved up to its place.
    store.commit('deleteWaypoint', { index: 6, selection: -1 })
    store.commit('deleteWaypoint', { index: 6, selection: -1 })
    store.commit('markGpsWaypoint', near(20))
    store.commit('undoEdit')
    store.commit('undoEdit')
    const left = waypoints().map(({ t_uuid }) => order.indexOf(t_uuid))
    // 4 and 5 were cleared by the marked waypoint and stay away, while 6 and 7 return in their
    // order. The -1 is the marked waypoint itself, which the earlier order does not contain.
    expect(left).toEqual([0, 1, 2, 3, 6, 7, -1])
  })
})

test('a marked waypoint takes the place of track points, not of the selection among them', () => {
  const near = (metres: number) => ({ lat: 10 + metres / 111_195, lon: 8, ele: null })
  store.commit('appendTrackPoint', near(0))
  store.commit('appendTrackPoint', near(5))
  store.commit('waypointSelected', 4)
  store.commit('setBoundingBoxSelection', [3, 5])
  store.commit('markGpsWaypoint', near(10))
  expect(waypoints()).toHaveLength(5)
  // The marked waypoint has replaced the points at 4 and 5. The selection moves to 3, the point
  // before them, and does not jump to the new waypoint; the box keeps 3 and loses 5.
  const { selectedWptId, selectedWptUuid, boundingBoxSelection } = state()
  expect([selectedWptId, selectedWptUuid, boundingBoxSelection]).toEqual([3, waypoints()[3]!.t_uuid, [3]])
})

test('a deleted first point takes the road type along that it gave to the track', () => {
  const types = () => waypoints().map(({ tulip }) => trackOf(tulip)?.roadOut.t_inheritedTrackType)
  const { elements } = waypoints()[0]!.tulip
  const track = elements[0] as TrackElement
  const gravel = { elements: [{ ...track, roadOut: { ...track.roadOut, typeId: 8 } }] }
  store.commit('updateWaypoint', { ...waypoints()[0]!, tulip: gravel })
  // The first point states the type itself, so it inherits nothing; the others carry 8 on. Once it
  // is deleted, no one states the type any more and the inherited values have to go as well.
  expect(types()).toEqual([undefined, 8, 8, 8])
  store.commit('deleteWaypoint', { index: 0, selection: -1 })
  expect(types()).toEqual([undefined, undefined, undefined])
  store.commit('undoEdit')
  expect(types()).toEqual([undefined, 8, 8, 8])
})

test('a reversal shows the new first point and exchanges start and finish', () => {
  open([[0], [1], [2, { show: false, customURL: 'x' }]])
  Object.assign(state().roadbook, { startlocation: 'Port', endlocation: 'Dune' })
  store.commit('reverseTrack')
  expect(waypoints().map(({ show, customURL }) => [show, customURL])).toEqual([
    [true, undefined],
    [true, undefined],
    [true, undefined],
  ])
  expect(state().roadbook).toMatchObject({ startlocation: 'Dune', endlocation: 'Port' })
  // Makes no step, so the undo below takes back the reversal. The first point was the last before,
  // and its elevation must stay with it when it returns to position 2, where it is hidden and has
  // its address again.
  store.commit('updateWaypointElevation', { wpId: 0, ele: 300 })
  undo()
  expect(waypoints()[2]).toMatchObject({ show: false, customURL: 'x', ele: 300 })
})

test('what is typed in a section header is taken back before its control, and both come again', () => {
  open([[0], [1], [2]])
  const header = () => waypoints()[1]!.sectionHeader
  store.commit('updateWaypoint', { ...waypoints()[1]!, sectionHeader: getEmptySectionHeader(true) })
  store.commit('updateWaypointHeader', { waypointId: 1, field: 'tcEnd', value: 'Quay' })
  // Written after both steps, and no undo may touch it: the value is still 300 after two undos and
  // two redos.
  store.commit('updateWaypointElevation', { wpId: 1, ele: 300 })
  store.commit('undoEdit')
  expect(header()?.tcEnd).toBe('')
  store.commit('undoEdit')
  expect(header()).toBeUndefined()
  store.commit('redoEdit')
  store.commit('redoEdit')
  expect([header()?.tcEnd, waypoints()[1]!.ele]).toEqual(['Quay', 300])
})

describe('a control between two sections', () => {
  const header = (fields: Partial<SectionHeader>) => ({
    sectionHeader: { ...getEmptySectionHeader(true), ...fields },
  })
  // Start and end names of the rows that have a section header; rows without one are left out.
  const ends = () => waypoints().flatMap(({ sectionHeader: h }) => (h ? [[h.tcStart, h.tcEnd]] : []))
  const type = (waypointId: number, field: 'tcStart' | 'tcEnd', value: string) =>
    store.commit('updateWaypointHeader', { waypointId, field, value })

  it('is one for both, unless the author has named them apart', () => {
    open([[0, header({})], [1], [2, header({ tcStart: 'Quay' })], [3, header({ tcStart: 'Mill' })]])
    // The start of a section is the end of the one before it: Harbour goes back to row 0 over the
    // plain row 1, and Farm goes from row 3 to row 2.
    type(2, 'tcStart', 'Harbour')
    type(3, 'tcStart', 'Farm')
    expect(ends()).toEqual([
      [undefined, 'Harbour'],
      ['Harbour', 'Farm'],
      ['Farm', ''],
    ])
    type(0, 'tcEnd', 'Pier')
    type(2, 'tcStart', 'Beach')
    expect(ends()[0]).toEqual([undefined, 'Beach'])
    // A field listed in typed is the author's own. The end is therefore still Own when the next
    // start becomes Bay, whereas Pier, typed through the mutation, had given way to Beach.
    Object.assign(waypoints()[0]!.sectionHeader!, { tcEnd: 'Own', typed: ['tcEnd'] })
    type(2, 'tcStart', 'Bay')
    expect(ends()[0]).toEqual([undefined, 'Own'])
  })

  it('keeps its name when a section is put before it', () => {
    open([[0, header({})], [1], [2, header({})]])
    type(2, 'tcStart', 'Quay')
    expect(ends()).toEqual([
      [undefined, 'Quay'],
      ['Quay', ''],
    ])
    // The name belongs to the control at row 2. The new section now ends there and takes Quay as
    // its end, while the first section ends at the new, unnamed control and loses the name.
    store.commit('updateWaypoint', { ...waypoints()[1]!, ...header({}) })
    expect(ends()).toEqual([
      [undefined, ''],
      ['', 'Quay'],
      ['Quay', ''],
    ])
  })

  it('begins anew at a zone', () => {
    const options: IconOptions = { zones: [{ type: 'regroup', direction: 'out' }] }
    const regroup: IconElement = { type: 'Icon', eId: 'tc', smartTag: 'tc', options }
    open([
      [0, header({})],
      [1, { ...header({ tcStart: 'Park' }), notes: { elements: [regroup] } }],
    ])
    // The regroup parts the two sections, so Town does not reach the start of the next one, which
    // stays Park.
    type(0, 'tcEnd', 'Town')
    expect(ends()[1]).toEqual(['Park', ''])
  })
})

test('day and section typed letter by letter reach all later headers that have none of their own', () => {
  const header = (fields: Partial<SectionHeader> = {}) => ({
    sectionHeader: { ...getEmptySectionHeader(true), ...fields },
  })
  open([
    [0, header()],
    [1, header()],
    [2, header()],
    [3, header({ day: 'Sunday' })],
    [4, header()],
  ])
  const type = (waypointId: number, field: 'day' | 'section', text: string) => {
    // Starts with the empty text and adds a letter at a time, as an input field does. Later
    // headers must follow from S to Sat, so a value passed on to them may not count as their own.
    // An empty text is sent once.
    for (let end = 0; end <= text.length; end++) {
      store.commit('updateWaypointHeader', { waypointId, field, value: text.slice(0, end) })
    }
  }
  const all = (field: 'day' | 'section') => waypoints().map(({ sectionHeader }) => sectionHeader?.[field])
  type(0, 'day', 'Sat')
  expect(all('day')).toEqual(['Sat', 'Sat', 'Sat', 'Sunday', 'Sunday'])
  type(1, 'day', 'Fri')
  expect(all('day')).toEqual(['Sat', 'Fri', 'Fri', 'Sunday', 'Sunday'])
  type(0, 'section', '12')
  expect(all('section')).toEqual(['12', '12', '12', '12', '12'])
  // A cleared field follows the header before it again: Sat from row 0 returns to rows 1 and 2.
  // Row 3 keeps its Sunday, which also goes on to row 4.
  type(1, 'day', '')
  expect(all('day')).toEqual(['Sat', 'Sat', 'Sat', 'Sunday', 'Sunday'])
  store.commit('undoEdit')
  expect(all('day')).toEqual(['Sat', 'Fri', 'Fri', 'Sunday', 'Sunday'])
})

describe('what the program fills in a section header follows the sections before it', () => {
  const zones: IconOptions['zones'] = [{ type: 'regroup', direction: 'out' }]
  const control = (index: number, gpx_tags: string, options: IconOptions = {}) => {
    const icon: IconElement = { type: 'Icon', eId: `${index}`, smartTag: 'tc', gpx_tags, options }
    // A control with zones is put in without a header, even if the list of zones is empty; one
    // without zones brings an empty header.
    const sectionHeader = options.zones ? undefined : getEmptySectionHeader(false)
    store.commit('updateWaypoint', { ...waypoints()[index]!, notes: { elements: [icon] }, sectionHeader })
  }
  const type = (waypointId: number, field: keyof SectionHeader, value: string) =>
    store.commit('updateWaypointHeader', { waypointId, field, value })
  const edits = {
    start: () => control(0, '<timecontrol/>'),
    end: () => type(0, 'tcEndNumber', '3'),
    stage: () => control(1, '<dss/>'),
    day: () => type(1, 'day', '2'),
    regroup: () => control(2, '<timecontrol/>', { zones }),
    last: () => control(3, '<dss/>'),
    own: () => type(3, 'section', '2'),
  }
  // Start number, day and section of each header, parted by spaces; an empty field leaves its
  // space, so "0  1" has no day.
  const texts = () =>
    waypoints().flatMap(({ sectionHeader: h }) => (h ? `${h.tcStartNumber} ${h.day} ${h.section}` : []))

  it.each<(keyof typeof edits)[]>([
    ['start', 'end', 'stage', 'day', 'regroup', 'last', 'own'],
    ['last', 'own', 'stage', 'start', 'regroup', 'end', 'day'],
  ])('in the order %s, %s, %s, %s, %s, %s, %s', (...order) => {
    for (const edit of order) edits[edit]()
    // Both orders must give the same texts. The end number 3 becomes the next start number, the
    // day 2 goes on to the later headers, and the regroup begins section 2 without a start number.
    expect(texts()).toEqual(['0  1', '3 2 1', ' 2 2', ' 2 2'])
    // Saved and read again, so that what the author typed has to be told apart from what was
    // filled in after loading too.
    store.commit('setState', { roadbook: deserialize(serialize(state().roadbook), catalogue).route })
    control(2, '', { zones: [] })
    // The author's own number stays, though it was the one that stood there.
    expect(texts()).toEqual(['0  1', '3 2 1', ' 2 2'])
  })

  it('at the start of the route whatever zone its control leaves', () => {
    control(0, '<timecontrol/>')
    const options: IconOptions = { zones: [{ type: 'service', direction: 'out' }] }
    const notes = { elements: [{ ...waypoints()[0]!.notes.elements[0]!, options } as IconElement] }
    store.commit('updateWaypoint', { ...waypoints()[0]!, notes })
    control(1, '<dss/>')
    // A zone at the start does not raise the count, so the section after it is still 1.
    expect(texts()).toEqual(['0  1', '  1'])
  })

  it('but not over what an older version has written in the file', () => {
    for (const edit of ['start', 'stage', 'last'] as const) edits[edit]()
    const file = JSON.parse(serialize(state().roadbook)) as { route: Route }
    // Set in the file itself and not through a mutation. Typing the day 2 in the first header then
    // reaches the second one but must leave this 3 alone.
    file.route.waypoints[3]!.sectionHeader!.day = '3'
    store.commit('setState', { roadbook: deserialize(JSON.stringify(file), catalogue).route })
    type(0, 'day', '2')
    expect(texts()).toEqual(['0 2 1', ' 2 1', ' 3 1'])
  })

  it('also at the start of the route, once that is no regroup any more', () => {
    control(0, '<timecontrol/>', { zones })
    type(0, 'tcEnd', 'Quay')
    // The control goes, but the header with the typed name remains and is numbered like the start
    // of a route: 0, and section 1.
    store.commit('updateWaypoint', { ...waypoints()[0]!, notes: { elements: [] } })
    expect(texts()).toEqual(['0  1'])
  })
})

test('a safety item is found with its waypoint, with the stage, then anywhere', () => {
  const item = (eId: string) =>
    ({
      eId,
      type: 'label',
      category: 'safety',
      z: 0,
      createdAt: 0,
      updatedAt: 0,
      lat: 1,
      lng: 1,
      text: '',
    }) as const
  store.commit('addGeoSafetyItemToWaypoint', { waypointId: 2, item: item('a') })
  store.commit('addStageGeoSafetyItem', { item: item('a') })
  // The item of the post has the same id. Without a waypoint the stage's item is taken first, and
  // the next commit names the waypoint to reach the other.
  store.commit('updateGeoSafetyItem', { itemId: 'a', updates: { name: 'Stage' } })
  store.commit('updateGeoSafetyItem', { itemId: 'a', waypointId: 2, updates: { name: 'Post' } })
  expect(state().roadbook.stageGeoSafetyItems).toMatchObject([{ name: 'Stage' }])
  expect(waypoints()[2]!.geoSafetyItems).toMatchObject([{ name: 'Post', waypointId: waypoints()[2]!.t_uuid }])
  store.commit('saveSuccessful')
  store.commit('deleteStageGeoSafetyItem', { itemId: 'elsewhere' })
  // An id that is not found changes nothing, so the roadbook does not count as unsaved.
  expect(state().needsSave).toBe(false)

  store.commit('insertWaypointsAt', { index: 3, waypoints: [waypoints()[2]!] })
  // The copied waypoint's item has an id of its own. It is found without naming a waypoint, and
  // its new name does not reach the item it was copied from.
  const { eId: itemId } = waypoints()[3]!.geoSafetyItems![0]!
  store.commit('updateGeoSafetyItem', { itemId, updates: { name: 'Copy' } })
  expect([2, 3].map((index) => waypoints()[index]!.geoSafetyItems![0]!.name)).toEqual(['Post', 'Copy'])

  const { lastStep } = state().commandHistory
  store.commit('updateGeoSafetyItem', { itemId, updates: { name: 'Copy' } })
  // Writing the value that is already there must leave the last step of the history as it was.
  expect(state().commandHistory.isLast(lastStep)).toBe(true)
})

test('a speed that is cleared where none was set is no step', () => {
  const { t_uuid: waypointUuid } = waypoints()[1]!
  // Both kinds of speed are tried, because each could record a step of its own.
  for (const isDss of [true, false])
    store.commit('setWaypointStageSpeed', { waypointUuid, speed: null, isDss })
  expect(state().commandHistory.canUndo()).toBe(false)
})

test('to clear what was never stated is no step', () => {
  store.commit('setCrewArrivalTime', { waypointId: 1, time: '' })
  expect(state().commandHistory.canUndo()).toBe(false)
})

test('a copied post takes in what was copied with it, and leaves the rest to the post on the route', () => {
  const covers = (...indices: number[]) => indices.map((index) => waypoints()[index]!.t_uuid)
  store.commit('updateWaypointSafetyData', { waypointId: 0, safetyData: { covers: covers(1, 2) } })
  store.commit('insertWaypointsAt', { index: 4, waypoints: waypoints().slice(0, 2) })
  // Rows 0 and 1 were copied to 4 and 5. The copied post covers the copy at 5 in place of 1 and
  // drops 2, which was not copied along; the post at 0 still covers 1 and 2.
  expect([0, 4].map((index) => waypoints()[index]!.safetyData!.covers)).toEqual([covers(1, 2), covers(5)])
})
