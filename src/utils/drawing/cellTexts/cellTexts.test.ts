/*
 * Checks what a text in the notes finally prints, mostly through `textBox`, which gets an element
 * and a context and gives back text, size, colour and place. `contextOf` builds that context from
 * an empty entry and empty route settings, so a case names only the fields that matter to it. Two
 * further cases call the makers of new control texts directly, with the same contexts.
 */
import { expect, it } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { TextElement } from '@/model/elements'
import { getEmptySectionHeader } from '@/model/sections'
import type { Format, RouteSettings, Waypoint } from '@/model/types'
import { addDistanceToNext, MISSING_DISTANCE, newControlText } from './controlTexts'
import type { NotesContext } from '../notesLayout/notesPlaces'
import { textBox } from '../textBox'

/**
 * Whatever is neither `format` nor `next` among the options lands in the route's settings, over
 * the defaults.
 */
function contextOf(
  fields: Partial<Waypoint>,
  {
    format = 'road_rally',
    next,
    ...settings
  }: Partial<RouteSettings> & {
    format?: Format
    next?: Partial<Waypoint>
  } = {},
): NotesContext {
  // `fields` comes last, so a case can bring its own map of overridden tags.
  const waypoint = { ...getEmptyWaypoint(), overridenSmartTags: new Map<string, boolean>(), ...fields }
  return {
    kind: 'notes',
    format,
    settings: { ...getEmptyRoute('metric', 1, format).settings, ...settings },
    waypoint,
    next: next && { ...getEmptyWaypoint(), ...next },
    elements: waypoint.notes.elements,
  }
}

const text = (fields: Partial<TextElement>): TextElement => ({
  type: 'Text',
  eId: 't',
  text: 'old',
  ...fields,
})
const stage = { ...getEmptySectionHeader(false), t_ss_ordinal: 3, sSName: 'Forest Loop', t_ss_distance: 12.4 }
const control = { ...getEmptySectionHeader(true), tcStartNumber: '4', tcStart: 'Bivouac' }

// A row holds the printed text, the element's fields, the entry's fields and the options.
// 287.99999999999994 seconds must read 00:04:48, where dropping the fraction would give 00:04:47,
// and 90000 seconds stay 25:00:00 because hours run on past a day. A tag in `overridenSmartTags`
// leaves the text at 'old'.
it.each<[string, Partial<TextElement>, Partial<Waypoint>, Parameters<typeof contextOf>[1]]>([
  ['7', { src: '${cap}' }, { t_cap: 7 }, {}],
  ['---', { src: '${cap}' }, { t_cap: -1 }, {}],
  ['0\nA', { src: '${cap}\nA', cap_type: 'cap_avg', recalculate: true }, { t_cap: 9 }, {}],
  ['90\nA', { src: '${cap}\nA', cap_type: 'cap_avg', recalculate: true }, {}, { next: { lon: 1 } }],
  ['01:02:05', { src: '${tsd}' }, { t_tsdSeconds: 3725 }, {}],
  ['00:04:48', { src: '${tsd}' }, { t_tsdSeconds: 287.99999999999994 }, {}],
  ['typed', { src: null!, text: 'typed' }, {}, {}],
  ['25:00:00', { src: '${tsd}' }, { t_tsdSeconds: 90000 }, {}],
  ['(12,50)', { src: '${distance_to_next}' }, {}, { next: { t_deltaDistance: 12.5 } }],
  [
    '(12,500)',
    { src: '${distance_to_next}' },
    {},
    { next: { t_deltaDistance: 12.5 }, hundredthsStyle: 'thousandths' },
  ],
  ['(0,00)', { src: '${distance_to_next}' }, {}, {}],
  [
    '350m',
    { src: '${et_distance}', etDistanceIndex: 2 },
    { etDistanceMarkers: [{ index: 2, distance: '350m' }] },
    {},
  ],
  ['---C', { src: '${et_distance_cap}C', etDistanceIndex: 1 }, {}, {}],
  ['START\nSS 3\nForest Loop\n12.40 km', { smartTag: 'dss' }, { sectionHeader: stage }, {}],
  [
    'FINISH\nSS 3\nForest Loop\n12.40 mi',
    { smartTag: 'ass' },
    { t_sectionHeader: stage },
    { units: 'statute' },
  ],
  ['TC 4\nBivouac', { smartTag: 'tc' }, { sectionHeader: control }, {}],
  ['TC ?\n', { smartTag: 'tc' }, {}, {}],
  ['old', { smartTag: 'tc' }, { overridenSmartTags: new Map([['tc', true]]) }, {}],
  ['old', { smartTag: 'distance_to_next' }, {}, {}],
  ['(0,00)', { smartTag: 'distance_to_next', color: MISSING_DISTANCE }, {}, {}],
  ['(1,50)', { smartTag: 'distance_to_next' }, {}, { next: { t_deltaDistance: 1.5 } }],
  [
    'old',
    { smartTag: 'distance_to_next' },
    { overridenSmartTags: new Map([['distance_to_next', true]]) },
    { next: { t_deltaDistance: 1.5 } },
  ],
])('reads %j', (read, fields, waypoint, options) => {
  expect(textBox(text(fields), contextOf(waypoint, options)).text).toBe(read)
})

// With 144 of width, four letters would allow size 54 and are held at 15; the long name has 31
// characters, which gives 7 and is raised to the minimum of 10.
it.each([
  ['TC 4', 15],
  ['A name of thirty letters, about', 10],
])('the label %j of a time control prints at %i', (name, size) => {
  const context = contextOf({ sectionHeader: { ...control, tcStart: name } })
  expect(newControlText('tc', context)).toMatchObject({ fontSize: size, width: 144, y: 5, originY: 'top' })
})

// Only a distance above 0 counts as known; 0 gives a red text that can be edited.
it('asks for the distance after the last control', () => {
  expect(addDistanceToNext(1.234, contextOf({}))).toMatchObject({ text: '(1,23)', editable: false })
  expect(addDistanceToNext(0, contextOf({}))).toMatchObject({
    text: '(0,00)',
    editable: true,
    color: '#FF0000',
  })
})

it('takes stored values of a wrong kind for absent', () => {
  // The cast gets values past the compiler that the element's type forbids.
  const damaged = text({
    width: '60',
    fontSize: NaN,
    color: 'url(http://a.example)',
    x: null,
  } as unknown as TextElement)
  // A number written as text still counts, so '60' is 60, while `NaN`, the odd colour and `null`
  // give way to defaults.
  expect(textBox(damaged, contextOf({}))).toMatchObject({ width: 60, fontSize: 18, color: 'black', x: 0 })
})

it("keeps the first line of a control's text in the row when the stage gets a longer name", () => {
  const finish = text({ smartTag: 'ass', x: 122, y: 36, width: 144, fontSize: 15, lineHeight: 1 })
  const placeWith = (sSName: string) =>
    textBox(finish, contextOf({ notes: { elements: [finish] }, t_sectionHeader: { ...stage, sSName } }))
  expect(placeWith('Loop').y).toBe(36)
  const { y, fontSize } = placeWith('Saint-Jean-de-Maurienne to La Bollène')
  // Five lines centred on `y` reach 2.5 sizes above it. At the old place and size that is 36 -
  // 37.5, above the row's top, so one of the two has to change.
  expect(y - 2.5 * fontSize).toBeGreaterThanOrEqual(0)
})
