/*
 * Checks what the itinerary header and its date say when the organiser's entry is missing,
 * unreadable or not meant for the discipline.
 */
import { expect, test } from 'vitest'
import { getEmptyRoute } from '@/model/emptyRoute'
import { itineraryHeader, longStageDate } from './itineraryDocument'

test.each([
  ['2026-03-07', 'Saturday 7 March 2026'],
  [undefined, 'Date not set'],
  ['next week', 'next week'],
])('the date %s is written as "%s"', (stored, text) => expect(longStageDate(stored)).toBe(text))

test('a road rally states the lateness it permits, be it only that of the regulations', () => {
  const stated = (format: 'road_rally' | 'cross_country', maxLatenessMinutes?: number) =>
    itineraryHeader({ ...getEmptyRoute('metric', 1, format), maxLatenessMinutes }).maxLatenessMinutes
  // A stated 0 survives, since only a missing value falls back to 30.
  expect([stated('road_rally'), stated('road_rally', 0), stated('cross_country', 15)]).toEqual([
    30,
    0,
    undefined,
  ])
})
