import { expect, test } from 'vitest'
import { withIcons } from '../../../test/fixtures/withIcons'
import { createItineraryRow } from './itineraryRow'
import { calculateLongestRefuelDistance } from './refuelling'

const refuel = (totalDistanceKm: number) =>
  createItineraryRow('', 'RefuelZone', 'refuel', '', { totalDistanceKm })

test('the longest stretch without fuel counts from the start and to the finish', () => {
  expect(calculateLongestRefuelDistance([refuel(80), refuel(200)], 300)).toBe(120)
  expect(calculateLongestRefuelDistance([], 300)).toBe(300)
  expect(calculateLongestRefuelDistance([refuel(0)], 300)).toBe(300)
  // The printed distance restarts on the way, the route does not.
  const station = { smartTag: 'petrol_station' } as const
  const route = [
    withIcons([], { t_uuid: 'reset', t_partialDistance: 150, t_distance: 150 }),
    withIcons([station], { t_uuid: 'station', t_partialDistance: 10, t_distance: 10 }),
  ]
  expect(calculateLongestRefuelDistance([refuel(80)], 300, route)).toBe(140)
})
