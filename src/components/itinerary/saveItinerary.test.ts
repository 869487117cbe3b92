/*
 * Checks the file names that `suggested` puts together from content, ending and the roadbook's
 * name, including an empty name and one with a slash and a double space.
 */
import { expect, test } from 'vitest'
import { createProgramStore } from '@/stores/createProgramStore'
import { itineraryHeader } from '@/utils/itinerary/itineraryDocument'
import { suggested } from './saveItinerary'

test.each([
  ['', 'full', 'pdf', 'Itinerary_full_Itinerary.pdf'],
  ['', 'itinerary-only', 'csv', 'Itinerary_Stage_1.csv'],
  ['Leg 1/2  North', 'itinerary-only', 'xlsx', 'Itinerary_Leg_1_2_North.xlsx'],
  ['Leg 1/2  North', 'itinerary-only', 'png', 'Itinerary_table_Leg_1_2_North.png'],
] as const)(
  'a roadbook named "%s" is handed out (%s) as %s under the name %s',
  (name, content, ending, file) => {
    const store = createProgramStore()
    const route = store.state.roadbook.roadbook
    route.name = name
    // Only the csv case passes a stage name, as `saveCsv` does. Undefined brings in the default:
    // the roadbook's name, or "Itinerary" when that is empty.
    const stage = ending === 'csv' ? itineraryHeader(route).stageName : undefined
    expect(suggested(store, content, ending, stage).filepath).toBe(file)
  },
)
