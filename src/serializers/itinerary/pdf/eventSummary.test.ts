/*
 * Takes six legs over three days through the store, sums them up by day and prints the result as a
 * PDF. The figures are checked before printing; of the PDF itself only the number of pages is.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { createProgramStore } from '@/stores/createProgramStore'
import { createEventItineraryRow } from '@/utils/itinerary/eventProgramme'
import { eventSummaryDays } from '@/utils/itinerary/eventSummary'
import { generateEventSummaryPage } from './eventSummary'

/**
 * The path is relative to the working directory, so the test has to run from the root of the
 * project.
 */
const file = (name: string) => readFileSync(`resources/fonts/${name}`)
const fonts = { regular: file('Arimo-Regular.ttf'), bold: file('Arimo-Bold.ttf') }

test('the programme of an event is summed up on one page', async () => {
  const store = createProgramStore()
  const entry = (rowType: string, dayNumber: number, locationName: string, distanceKm: number) =>
    createEventItineraryRow('event', rowType, dayNumber, 0, { locationName, distanceKm })
  // Sequence numbers run from 1 across all days, in the order of this list.
  const rows = [
    entry('liaison', 1, 'Erfoud', 30),
    entry('special_stage', 1, 'Merzouga', 180),
    entry('special_stage', 1, 'Rissani', 60),
    entry('rest_day', 2, 'Rest Day 2', 0),
    entry('special_stage', 3, 'Zagora', 210),
    entry('service', 3, 'Service', 20),
  ].map((row, index) => ({ ...row, sequenceNumber: index + 1 }))
  await store.dispatch('eventItinerary/loadItinerary', { rows })

  // Day 1 falls on the last day of February, so day 2 has to cross into March. On day 3 the 20 km
  // of service count as liaison: 210 + 20 = 230.
  const days = eventSummaryDays(store.state.eventItinerary.rows, '2026-02-28')
  expect(days).toMatchObject([
    { date: 'Saturday 28 February 2026', stageCount: 2, sectionRange: 'Merzouga – Rissani' },
    { date: 'Sunday 1 March 2026', stageCount: 0, sectionRange: 'Rest Day 2' },
    { dayNumber: 3, ssDistanceKm: 210, liaisonDistanceKm: 20, totalDistanceKm: 230 },
  ])
  const pdf = await generateEventSummaryPage('Desert Rally', '28 February 2026', days, { fonts })
  // Latin-1 maps each byte to one character, so binary data survives the search. The `\b` keeps
  // `/Type /Pages`, the page tree, from being counted.
  expect(
    Buffer.from(pdf)
      .toString('latin1')
      .match(/\/Type \/Page\b/g),
  ).toHaveLength(1)
})
