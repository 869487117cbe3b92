/*
 * Builds itineraries from fixtures and compares the text of `itineraryCsv` line by line, once
 * without and once with a timing.
 */
import { expect, test } from 'vitest'
import { calculateEventInfoTiming } from '@/utils/itinerary/startSequence'
import { itineraryDocument, itineraryRow } from '../../../test/fixtures/itinerary'
import { itineraryCsv } from './csv'

test('every line keeps its eight fields, whatever has been typed', () => {
  const rows = [
    itineraryRow('control', 'TC1,"A"', 'Hotel "Sahara",\nErfoud', {
      firstBikeDue: '08:00',
      totalDistanceKm: 3,
    }),
    itineraryRow('service-location', '', 'Service A'),
    itineraryRow('ass', 'SS1', 'Finish', { ssDistanceKm: 12.5, totalDistanceKm: 15.5 }),
  ]
  const text = itineraryCsv(itineraryDocument(rows, 'StageRally', { stageDate: 'Date not set' }))
  // The slice drops the stage, the daylight and the headings. Splitting at line breaks also cuts
  // the first record in two, because its quoted location holds one. The shares follow from the
  // totals: 12.5 of 15.5 is 80.65%.
  expect(text.split('\n').slice(3)).toEqual([
    '"TC1,""A""","Hotel ""Sahara"",',
    'Erfoud",,,3.00,,08:00,"Section 1"',
    ',"Service A",,,,,,"Section 1"',
    'SS1,"Finish",12.50,,,expected time of arrival,,"Section 1"',
    '"TOTALS",,12.50,3.00,15.50,,,',
    '%,,80.65%,19.35%,100%,,,',
  ])
})

test('the start sequence stands before the itinerary', () => {
  const itinerary = itineraryDocument([])
  const [bikes, ...others] = itinerary.eventInfo.classes
  itinerary.eventInfo.classes = [{ ...bikes!, useVariableGap: true }, ...others]
  const lines = itineraryCsv(itinerary, calculateEventInfoTiming(itinerary.eventInfo, '07:00')).split('\n')
  // Without an event name the classes begin at index 5; five of them put the blank line at 10.
  expect(lines[5]).toBe('"Bikes",10,2/1,"07:00","07:13",13')
  expect(lines.slice(10, 12)).toEqual(['', '"Gap Between Classes","10 min"'])
})
