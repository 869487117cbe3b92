/*
 * Follows section headers and companion texts through chains of edits on a waypoint with controls
 * in its notes. Edits are curried into functions from waypoint to waypoint, so a case can list
 * them and apply them in order. Dropping goes through `dropIcon`, which calls on the control
 * rules, while pasting adds the elements first and then restores texts and header with
 * `withPastedControls`. The sign, its text and the header have to stay in step, and that is what
 * the cases compare.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { IconRecord } from '@/model/icons/iconRecord'
import { getEmptySectionHeader } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import { readEntries, writeEntries } from './clipboard'
import { deleteElements } from './deleteElements'
import { withPastedControls, withWayToNext } from './dropControl'
import { dropIcon } from './dropIcon'
import { addElements } from './elements'

const { settings } = getEmptyRoute('metric', 1, 'road_rally')
const context = { kind: 'notes', format: 'road_rally', settings } as const
/**
 * The smart tag doubles as id, which is how `signOf` finds a sign again after a drop.
 */
const control = (
  section_header_type: IconRecord['section_header_type'],
  smartTag: NonNullable<IconRecord['smartTag']>,
  postRender: string,
): IconRecord => ({
  id: smartTag,
  name: smartTag,
  src: `/icons/${smartTag}.svg`,
  control_point: true,
  section_header_type,
  smartTag,
  postRender,
})
const stageStart = control('special', 'dss', "startSpecialStage('${dss}')")
const timeControl = control('transit', 'tc', 'timeControl()')
/**
 * Without a section type this control replaces nothing, and it touches the header at waypoint 0
 * alone.
 */
const stop = control(undefined, 'stop', "stop('STOP')")

const drop = (record: IconRecord) => (waypoint: Waypoint) => {
  const at = { record, pointer: { x: 60, y: 50 }, grab: { x: 25, y: 25 } }
  return dropIcon(waypoint, at, { ...context, findIcon: () => undefined, isTerrainIcon: () => false })
    .waypoint
}
/**
 * The sign must be present: the `!` hides a missing one from the type checker, and `remove` would
 * then fail on `eId`.
 */
const signOf = ({ notes }: Waypoint, { id }: IconRecord) =>
  notes.elements.find((element) => element.type === 'Icon' && element.id === id)!
const remove = (record: IconRecord) => (waypoint: Waypoint) =>
  deleteElements(waypoint, 'notes', [signOf(waypoint, record).eId])

/**
 * The header travels with the copied sign. Removing the sign also clears the header from the
 * waypoint, so a name found after pasting can only come from the clipboard.
 */
function cutAndPaste(waypoint: Waypoint): Waypoint {
  const copied = writeEntries([{ element: signOf(waypoint, stageStart) }], {}, waypoint.sectionHeader)
  const { elements, sectionHeader } = readEntries(copied, undefined, 'road_rally')!
  const without = remove(stageStart)(waypoint)
  // The stage text must be gone too, or the count after pasting would not prove that the paste
  // brought it back.
  expect(without.notes.elements).toEqual([])
  return withPastedControls(addElements(without, 'notes', ...elements), elements, sectionHeader, context)
}

/** A stage start, with the name of its stage typed. */
function withStage(waypointid: number): Waypoint {
  const empty = { ...getEmptyWaypoint(), waypointid, overridenSmartTags: new Map<string, boolean>() }
  const started = drop(stageStart)(empty)
  return { ...started, sectionHeader: { ...started.sectionHeader!, sSName: 'Turini' } }
}

// A time control keeps the header because a stage start still stands in the notes; at waypoint 0
// an existing header is kept anyway. A second start replaces the first sign and its text and gets
// a fresh header, so the typed name is lost but one text remains.
test.each<[string, number, ((waypoint: Waypoint) => Waypoint)[], string | undefined]>([
  ['stays beside a time control', 4, [drop(timeControl)], 'Turini'],
  ['stays when that goes again', 4, [drop(timeControl), remove(timeControl)], 'Turini'],
  ['stays at the first waypoint, whatever is dropped there', 0, [drop(stop), drop(timeControl)], 'Turini'],
  ['moves along with its sign', 4, [cutAndPaste], 'Turini'],
  ['goes with its sign', 4, [remove(stageStart)], undefined],
  ['begins anew with a second start', 4, [drop(stageStart)], ''],
])("a stage's typed name %s", (_, waypointid, edits, name) => {
  const edited = edits.reduce((waypoint, edit) => edit(waypoint), withStage(waypointid))
  expect(edited.sectionHeader?.sSName).toBe(name)
  const texts = edited.notes.elements.filter(
    (element) => element.type === 'Text' && element.smartTag === 'dss',
  )
  expect(texts).toHaveLength(name === undefined ? 0 : 1)
})

// No stage start stands here yet, so the existing header is reused with just `transit` turned to
// false.
test('a stage start takes over what was typed for the section before it stood there', () => {
  const header = { ...getEmptySectionHeader(true), day: '2', tcEnd: 'Bivouac' }
  const waypoint = { ...getEmptyWaypoint(), waypointid: 0, sectionHeader: header }
  expect(drop(stageStart)(waypoint).sectionHeader).toMatchObject({
    day: '2',
    tcEnd: 'Bivouac',
    transit: false,
  })
})

test('two controls of a row stand beside each other, though the palette has one place for both', () => {
  const template = { x: 25, y: 50 }
  // The shared template is spread first, so the stop's own place at 180 wins over it.
  const row = [stageStart, timeControl, { ...stop, template: { x: 180, y: 50 } }]
    .map((record): IconRecord => ({ template, ...record, system: true }))
    .reduce((waypoint, record) => drop(record)(waypoint), getEmptyWaypoint())
  // The first sign takes 25. The second finds that place covered and falls back to where it was
  // dropped, 60. The third finds 180 free.
  expect(row.notes.elements.filter(({ type }) => type === 'Icon').map(({ x }) => x)).toEqual([25, 60, 180])
})

test('only a time control that brings its texts tells the way to the next section', () => {
  const tells = (record: IconRecord) => {
    // Dropping with no next row in the context already adds the distance for a full time control,
    // and `withWayToNext` then leaves it as it is. Without `postRender` there is no `tc` text,
    // which stops both steps.
    const dropped = { ...drop(record)(getEmptyWaypoint()), t_next_has_header: true }
    const next = getEmptyWaypoint()
    return withWayToNext(dropped, { ...context, next }).notes.elements.some(
      (element) => element.type === 'Text' && element.smartTag === 'distance_to_next',
    )
  }
  expect([tells(timeControl), tells({ ...timeControl, postRender: undefined })]).toEqual([true, false])
})
