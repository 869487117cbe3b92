/*
 * Checks how a waypoint's typed notes, a post's record and its zones become dataset entries.
 * Waypoints come from the withIcons fixture, and a callback that returns a fixed id stands for the
 * roadbook note they belong to. Post records are also read back with parsePostRecord, so writer
 * and reader are held to the same text.
 */
import { expect, it } from 'vitest'
import type { LayeredElement } from '@/model/elements'
import type { WaypointSafetyData } from '@/model/safety/types'
import { withIcons } from '../../test/fixtures/withIcons'
import { VL_ACTOR } from './identity'
import { mapOrganiserNotes, mapPostRecords, mapZoneSupplementaryItems, zonePlacesOf } from './organiserNotes'
import { parsePostRecord } from './postRecord'

const context = { now: '2025-01-01T00:00:00.000Z', actor: VL_ACTOR }
const text = (words: string, y = 0): LayeredElement => ({ type: 'Text', eId: words, text: words, y })
const icon: LayeredElement = { type: 'Icon', eId: 'i' }

it('takes typed notes in the order of writing and counts what is drawn', () => {
  // Four elements give two lines, so two are dropped: the blank text and the icon. The second
  // waypoint counts as drawnOnly, and the empty one counts nowhere. The y of -20 must not move
  // "Closed" ahead of "Gate A".
  const waypoints = [[text('  Gate A '), text(' '), icon, text('Closed', -20)], [icon], []].map((elements) =>
    withIcons([], { organizerNotes: { elements } }),
  )
  const { notes, ...counts } = mapOrganiserNotes(waypoints, () => 'note', context)
  expect(notes.map(({ note }) => note)).toEqual(['Gate A\nClosed'])
  expect(counts).toEqual({ drawnOnly: 1, droppedElements: 2 })
})

it('carries the record of a post there and back, and nothing else', () => {
  // A strength of 0 must survive as a filled value, while the blank notes must not; covers is no
  // field that travels.
  const record: WaypointSafetyData = {
    postName: 'Ford',
    signalStrength: 0,
    notes: ' ',
    covers: ['x'],
    printFrame: { lat: 1, lon: 2, zoom: 15 },
  }
  const [note] = mapPostRecords(
    [{ index: 0, waypoint: withIcons([], { safetyData: record }) }],
    () => 'note',
    context,
  )
  expect(note!.note).toBe(
    'Velmora post record\n{"postName":"Ford","signalStrength":0,"printFrame":{"lat":1,"lon":2,"zoom":15}}',
  )
  const { notes: _, covers: __, ...own } = record
  expect(parsePostRecord(note!.note)).toEqual(own)
})

// The second row begins with the marker but fails as JSON, and the third is JSON but no object. In
// the last row each bad or foreign field is dropped by itself, so the name remains.
it.each([
  ['Gate closes at 10:00', null],
  ['Velmora post record is missing', null],
  ['Velmora post record\n5', null],
  [
    'Velmora post record\n{"postName":"A","covers":["wpt"],"customMaxTime":"1:00","radioType":"<b>","printFrame":{"lat":"x"}}',
    { postName: 'A' },
  ],
])('reads %j as the record %j', (note, record) => {
  expect(parsePostRecord(note)).toEqual(record)
})

it('puts tyre fitting zones on the map by the name of their stage', () => {
  // Only the first type has a category on the map. Having no label, it takes the stage name.
  const zones = [
    { type: 'tfz', direction: 'out' },
    { type: 'service', direction: 'in' },
  ] as const
  const waypoint = withIcons([{ smartTag: 'tc', options: { zones: [...zones] } }], { lat: 1, lon: 2 })
  expect(mapZoneSupplementaryItems(zonePlacesOf(waypoint, 'SS 3'), context)).toMatchObject([
    { category: 'tyreFittingZone', name: 'SS 3', location: { lat: 1, lon: 2 } },
  ])
})
