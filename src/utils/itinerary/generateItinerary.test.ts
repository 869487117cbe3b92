import { expect, test } from 'vitest'
import { withIcons, type IconSpec } from '../../../test/fixtures/withIcons'
import type { Waypoint } from '@/model/types'
import { generateItinerary } from './generateItinerary'

type Leg = [km: number, icons: IconSpec[], fields?: Partial<Waypoint>]

const tc: IconSpec = { smartTag: 'tc' }
const held: IconSpec = { gpx_tags: '<neutralization/>', options: { time: 600 } }
const inStage = { t_ss: true }

test.each<[string, Leg[], string[]]>([
  [
    'a restart outside a stage opens the next one, whose buffer is not charged',
    [
      [0, ['<dss/>'], inStage],
      [20, ['<ass/>'], inStage],
      [10, [tc, '<stop_for_restart/>']],
      [30, ['<ass/>']],
    ],
    ['DSS1 08:00', 'ASS1 08:20', 'TC0 08:30', 'DSS2 08:30', 'ASS2 09:00'],
  ],
  [
    'a stage without a finish ends at the neutralisation',
    [
      [0, ['<dss/>'], inStage],
      [20, [held], inStage],
      [10, [], { ...inStage, t_fn: true }],
      [10, [tc]],
    ],
    ['DSS1 08:00', 'ASS1 08:20', 'NZ -', 'TC0 08:50'],
  ],
  [
    'the way to the end of a neutralisation is charged once',
    [
      [0, [tc]],
      [10, [held]],
      [10, [], { t_fn: true }],
      [10, [tc]],
    ],
    ['TC0 08:00', 'NZ -', 'TC1 08:40'],
  ],
  [
    'a typed due time holds for its own row',
    [
      [0, [tc]],
      [10, [tc], { safetyData: { customFirstBikeDue: '09:00' } }],
      [10, [tc]],
    ],
    ['TC0 08:00', 'TC1 09:00', 'TC2 08:20'],
  ],
])('%s', (_, legs, expected) => {
  const waypoints = legs.map(([t_partialDistance, icons, fields], index) =>
    withIcons(icons, { t_uuid: String(index), t_partialDistance, ...fields }),
  )
  const rows = generateItinerary(waypoints, { stageStartTime: '08:00' })
  expect(rows.map(({ controlId, firstBikeDue }) => `${controlId} ${firstBikeDue ?? '-'}`)).toEqual(expected)
})
