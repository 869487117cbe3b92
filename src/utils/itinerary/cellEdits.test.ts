/*
 * Checks that a text typed into an itinerary cell ends up where the row reads it from. In cross
 * country that is the waypoint's own safety record; in a road rally, numbers and names mostly
 * belong to a section header, and a speed stands by itself. The later tests go the other way too:
 * they merge stage rows or look up a name, and compare that with what the editor offers for
 * typing.
 */
import { expect, test } from 'vitest'
import type { Waypoint } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { itineraryRow } from '../../../test/fixtures/itinerary'
import { mergeStageRows } from './stageMerging'
import { getLocationName } from './locationNames'
import { cellEdit, editedText, type EditedColumn } from './cellEdits'

const header = { transit: false, tcStart: 'Harbour' }
const waypoint = { t_uuid: 'a', waypointid: 3 } as Waypoint
/**
 * The given fields come last, so a test can replace the waypoint or the allotted time.
 */
const row = (rowType: ItineraryRow['rowType'], fields: Partial<ItineraryRow> = {}) =>
  itineraryRow(rowType, 'TC1*', 'Bivouac', { waypointId: 'a', allotedTime: '1:00', ...fields })

// An empty text takes the author's value away, except for a stage's target, which is a buffer in
// minutes and becomes 0. The same column is stored by row type: "0:05" on a `dss` is 5 minutes of
// buffer, while "90" on a control is an allotted time of "1:30". `refuel-info` has no location
// field of its own and falls back to `customLocation`.
test.each<[EditedColumn, ItineraryRow['rowType'], typed: string, stored: object]>([
  ['control', 'control', ' TC9* ', { customControlId: 'TC9' }],
  ['control', 'dss', '', { dssCustomControlId: undefined }],
  ['location', 'refuel-info', 'Pumps', { customLocation: 'Pumps' }],
  ['location', 'ass', 'Finish', { postNameASS: 'Finish' }],
  ['target', 'control', '90', { customAllotedTime: '1:30' }],
  ['target', 'control', '', { customAllotedTime: undefined }],
  ['target', 'dss', '0:05', { dssBufferMinutes: 5 }],
  ['target', 'dss', '', { dssBufferMinutes: 0 }],
  ['max', 'dss', '6:00', { customMaxTime: '6:00' }],
])(
  'in cross country, the %s of a %s typed as "%s" is kept on its waypoint',
  (column, rowType, typed, stored) => {
    const edit = cellEdit(row(rowType), column, typed, waypoint, 'CrossCountry')
    expect(edit).toEqual({ waypoint, itinerary: stored })
  },
)

// `opens` tells whether the waypoint has the header itself or stands behind one. A control's name
// is `tcStart` in the first case and `tcEnd` in the second. A stage number is stored as a number,
// a control's as text; "A" has no leading digit and so clears the stage number.
test.each<[EditedColumn, ItineraryRow['rowType'], typed: string, opens: boolean, edit: object]>([
  ['control', 'control', 'tc 7', true, { header: 'tcStartNumber', value: '7' }],
  ['control', 'dss', 'DSS 4', false, { header: 'sSOrdinal', value: 4 }],
  ['control', 'dss', 'A', false, { header: 'sSOrdinal', value: undefined }],
  ['location', 'control', 'Quay', true, { header: 'tcStart', value: 'Quay' }],
  ['location', 'dss', 'Forest', true, { header: 'sSName', value: 'Forest' }],
  ['location', 'control', 'Quay', false, { header: 'tcEnd', value: 'Quay' }],
])(
  'in a road rally, the %s of a %s typed as "%s" goes to the section header',
  (column, type, typed, opens, edit) => {
    const place = opens ? { ...waypoint, sectionHeader: header } : { ...waypoint, t_sectionHeader: header }
    expect(cellEdit(row(type), column, typed, place, 'StageRally')).toEqual(edit)
  },
)

test('a speed can be typed with a decimal comma', () => {
  expect(cellEdit(row('dss'), 'speed', '37,5', waypoint, 'CrossCountry')).toEqual({ speed: 37.5 })
})

test('a control on the way to the one that closes the section is named by itself', () => {
  const place = {
    ...waypoint,
    t_onTheWay: true,
    t_sectionHeader: { ...header, tcEnd: 'Lake' },
  }
  // Display and edit have to agree on `t_onTheWay`: if only one heeded it, the typed name would be
  // stored where the row does not look.
  expect(getLocationName(place, 0, 'TC')).not.toBe('Lake')
  expect(getLocationName({ ...place, t_onTheWay: undefined }, 0, 'TC')).toBe('Lake')
  const edit = cellEdit(row('control'), 'location', 'Church', place, 'StageRally')
  expect(edit).toEqual({ waypoint: place, itinerary: { customLocation: 'Church' } })
})

test('a control within a section has no number of its own to type, and its zones are no part of its name', () => {
  const options = { zones: [{ type: 'regroup', direction: 'in' }] }
  const icon = { type: 'Icon', smartTag: 'tc', gpx_tags: '<tc/>', options }
  const place = { ...waypoint, t_sectionHeader: header, tulip: { elements: [icon] } } as unknown as Waypoint
  const control = row('control', { location: 'Quay REGROUP IN', locationFixed: true })
  // Only a waypoint that opens a section can have its control number typed in a road rally; this
  // one merely stands behind a header.
  expect(editedText(control, 'control', place, 'StageRally')).toBeUndefined()
  // The location is marked as fixed, yet it can be typed because the header names it. The zones
  // are cut off, or they would be stored as part of the name and then be added again.
  expect(editedText(control, 'location', place, 'StageRally')).toBe('Quay')
})

test('a stage is numbered as its organiser types, and from there on', () => {
  const starts = [4, undefined].map((sSOrdinal, index): Waypoint => ({
    ...waypoint,
    t_uuid: `start ${index}`,
    sectionHeader: { transit: false, sSOrdinal },
  }))
  const rows = starts.map(({ t_uuid }) => row('dss', { waypointId: t_uuid }))
  // The second stage has no number of its own and counts on from the 4 before it.
  expect(mergeStageRows(rows, 'StageRally', starts).map(({ controlId }) => controlId)).toEqual([
    'SS 4',
    'SS 5',
  ])

  const text = { type: 'Text', text: 'SS 3\nForest\n12 km' }
  const withText = (fields: object) =>
    ({ ...starts[0], notes: { elements: [{ ...text, ...fields }] } }) as unknown as Waypoint
  const drawn = withText({})
  expect(editedText(rows[0]!, 'control', starts[0], 'StageRally')).toBeDefined()
  // The drawing already says "SS 3" and "Forest", so both cells are closed to typing and the text
  // is changed on the drawing.
  expect(editedText(rows[0]!, 'control', drawn, 'StageRally')).toBeUndefined()
  expect(editedText(rows[0]!, 'location', drawn, 'StageRally')).toBeUndefined()

  // The program's own text was stored when the icon was dropped, before the stage had a number.
  const dropped = withText({ smartTag: 'dss', text: 'START\nSS 0\n\n0.00 km' })
  dropped.sectionHeader = { transit: false, sSOrdinal: 4, sSName: 'Forest' }
  // The header's number and name win over the "SS 0" and the blank name in the stored text.
  expect(mergeStageRows([rows[0]!], 'StageRally', [dropped])).toMatchObject([
    { controlId: 'SS 4', location: 'Forest' },
  ])
  // `editedText` takes the name from the row and not from the header, so this relies on the merge
  // above having written "Forest" into the same row object.
  expect(editedText(rows[0]!, 'location', dropped, 'StageRally')).toBe('Forest')

  const behindFinish = withText({ smartTag: 'ass', text: 'FINISH\nSS 3\nHarbour\n9.00 km' })
  // The text of a finish icon names the stage that ends there, so its "SS 3" must not replace the
  // number of the one that starts.
  expect(mergeStageRows([rows[0]!], 'StageRally', [behindFinish])).toMatchObject([{ controlId: 'SS 4' }])
})
