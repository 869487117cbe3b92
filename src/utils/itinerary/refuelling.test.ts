/*
 * Generates a whole itinerary and checks the rows that tell how far the next fuel is. The same
 * route runs for both disciplines, since a stage rally merges each stage into one row and the
 * stage distance is then counted from its start rather than its finish.
 */
import { expect, test } from 'vitest'
import { withIcons, type IconSpec } from '../../../test/fixtures/withIcons'
import { generateItinerary } from './generateItinerary'

const inStage = { t_ss: true }
const station: IconSpec = { smartTag: 'petrol_station' }

test.each(['CrossCountry', 'StageRally'] as const)(
  'the way to the next fuel is told apart into stages and liaisons (%s)',
  (eventType) => {
    const legs: [km: number, icons: IconSpec[], fields?: object][] = [
      [0, ['<fuel/>']],
      [10, ['<dss/>'], inStage],
      [20, ['<ass/>'], inStage],
      [5, [station]],
      [5, ['<fuel/>']],
      [10, ['<dss/>'], inStage],
      [8, [station], inStage],
      [12, ['<ass/>'], inStage],
    ]
    const waypoints = legs.map(([t_partialDistance, icons, fields], index) =>
      withIcons(icons, { t_uuid: String(index), t_partialDistance, ...fields }),
    )
    const rows = generateItinerary(waypoints, { eventType, totalRoadbookDistance: 70 })
    const ways = rows.filter(({ rowType }) => rowType === 'refuel-info')
    // The first refuel, at 0 km, looks to the station at 35, past a full 20 km stage. The second,
    // at 40, looks to the one at 58, which is 8 km into a stage.
    expect(ways.map(({ ssDistanceKm, liaisonDistanceKm }) => [ssDistanceKm, liaisonDistanceKm])).toEqual([
      [20, 15],
      [8, 10],
    ])
  },
)
