/*
 * Checks the event itinerary, partly through actions and mutations of a real store and partly on
 * the plain functions beneath them. The store tests load or sync rows first, change them, then
 * compare one field of the rows that result. Times and sequence numbers are written out, so they
 * also serve as worked examples of the rules.
 */
import { expect, test } from 'vitest'
import { createParticipantClass } from '@/utils/itinerary/eventInfo'
import {
  createEventItineraryRow,
  itineraryOnlyRows,
  rowsByDay,
  stageRowsOnly,
  totalDistance,
} from '@/utils/itinerary/eventProgramme'
import { createProgramStore } from './createProgramStore'

test('a changed allowance moves the next due time, as far as rows state one', async () => {
  const store = createProgramStore()
  const times: [string, number][] = [
    ['08:00', 30],
    ['', 0],
    ['09:00', 15],
  ]
  const rows = times.map(([timeDue, allotedTimeMinutes], index) =>
    createEventItineraryRow('event', 'liaison', 1, index + 1, {
      id: String(index),
      timeDue,
      allotedTimeMinutes,
    }),
  )
  await store.dispatch('eventItinerary/loadItinerary', { rows })
  const change = { rowId: '0', field: 'allotedTimeMinutes', value: 45 } as const
  await store.dispatch('eventItinerary/updateTimeAndRecalculate', change)
  // 08:00 and the new 45 minutes give the empty row 08:45. That row has an allowance of 0, so
  // 09:00 after it stays.
  expect(store.state.eventItinerary.rows.map(({ timeDue }) => timeDue)).toEqual(['08:00', '08:45', '09:00'])
  // Taking out the middle row must close the gap: 1 and 3 become 1 and 2.
  store.commit('eventItinerary/removeRow', '1')
  expect(store.state.eventItinerary.rows.map(({ sequenceNumber }) => sequenceNumber)).toEqual([1, 2])
})

test('the stages are renewed around the organiser’s own entries, rest days too', async () => {
  const store = createProgramStore()
  const road = { id: 'road', name: 'To the bivouac', type: 'Liaison' }
  const programme = { eventId: 'event', days: [{ isRestDay: true }, { stages: [road] }] }
  await store.dispatch('eventItinerary/syncFromTree', programme)
  const service = { eventId: 'event', rowType: 'service', dayNumber: 2, locationName: 'Service' }
  await store.dispatch('eventItinerary/addItineraryOnlyEntry', service)
  // The same programme again: rest day and stage must not be doubled, and the service entry has to
  // survive.
  await store.dispatch('eventItinerary/syncFromTree', programme)
  expect(store.state.eventItinerary.rows.map(({ locationName }) => locationName)).toEqual([
    'Rest Day 1',
    'To the bivouac',
    'Service',
  ])
})

test('the rows are told apart by day and by kind', () => {
  // Out of order on purpose: days and the rows within a day have to come out sorted.
  const rows = [
    createEventItineraryRow('event', 'special_stage', 2, 3, { distanceKm: 12.5 }),
    createEventItineraryRow('event', 'service', 1, 2),
    createEventItineraryRow('event', 'liaison', 1, 1, { distanceKm: 40 }),
  ]
  expect([...rowsByDay(rows)].map(([day, own]) => [day, own.map(({ rowType }) => rowType)])).toEqual([
    [1, ['liaison', 'service']],
    [2, ['special_stage']],
  ])
  // 12.5 and 40 km make 52.5; the service row states no distance and adds none.
  expect([stageRowsOnly(rows).length, itineraryOnlyRows(rows).length, totalDistance(rows)]).toEqual([
    2, 1, 52.5,
  ])
})

test('every starter gets a number and a time', async () => {
  const classes = ['Bikes', 'Cars'].map((name) => ({ ...createParticipantClass(name), participantCount: 2 }))
  const sequence = { firstStartTime: '07:00', classes, gapBetweenClassesMinutes: 5 }
  const starters = await createProgramStore().dispatch('eventItinerary/generateStartList', sequence)
  // Numbers run on from class to class. The gap comes on top of the usual minute: 07:01 + 1 + 5 =
  // 07:07.
  expect(starters.map(({ carNumber, startTime }) => `${carNumber} ${startTime}`)).toEqual([
    '1 07:00',
    '2 07:01',
    '3 07:07',
    '4 07:08',
  ])
})
