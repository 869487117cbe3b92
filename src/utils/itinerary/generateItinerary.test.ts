/*
 * Turns short lists of legs into waypoints, generates an itinerary that starts at 08:00 and
 * compares each row as one line of text. A line holds the control and its due time, and for an
 * "ass" row also the stage distance. Each case runs twice, with the icons of every waypoint in the
 * given order and reversed, and both runs must give the same rows. In the expected times a
 * kilometre takes a minute unless a stated time or a buffer says otherwise.
 */
import { expect, test } from 'vitest'
import { withIcons, type IconSpec } from '../../../test/fixtures/withIcons'
import { getEmptySectionHeader } from '@/model/sections'
import type { Waypoint } from '@/model/types'
import { generateItinerary } from './generateItinerary'

/**
 * The distance is the way from the previous waypoint, so [20, ['<ass/>'], inStage] after a start
 * at 08:00 arrives at 08:20. The fields go straight onto the waypoint.
 */
type Leg = [km: number, icons: IconSpec[], fields?: Partial<Waypoint>]

const tc: IconSpec = { smartTag: 'tc' }
/**
 * 600 seconds, which come on top of the driving: in the third case 30 km and these ten minutes
 * bring TC1 to 08:40.
 */
const held: IconSpec = { gpx_tags: '<neutralization/>', options: { time: 600 } }
const inStage = { t_ss: true }

const neutralised = { ...inStage, t_fn: true }
/**
 * In minutes, and it replaces the pace: 12 and the ten of the hold give 08:22, though the stage is
 * 50 km long.
 */
const finish: IconSpec = { gpx_tags: '<ass/>', options: { stageTime: 12 } }
/**
 * Here the 600 seconds stand in for the driving: from ASS1A at 08:10, ten minutes and a buffer of
 * five give DSS1B at 08:25, whatever the 20 km between them.
 */
const transfer: IconSpec = { gpx_tags: '<dt/>', options: { time: 600 } }

test.each<[string, Leg[], string[]]>([
  [
    'a restart outside a stage opens the next one, whose buffer is not charged',
    [
      [0, ['<dss/>'], inStage],
      [20, ['<ass/>'], inStage],
      [10, [tc, '<stop_for_restart/>']],
      [30, ['<ass/>']],
    ],
    ['DSS1 08:00', 'ASS1 08:20 20 km', 'TC0 08:30', 'DSS2 08:30', 'ASS2 09:00 30 km'],
  ],
  [
    'a stage without a finish ends at the neutralisation',
    [
      [0, ['<dss/>'], inStage],
      [20, [held], inStage],
      [10, [], { ...inStage, t_fn: true }],
      [10, [tc]],
    ],
    ['DSS1 08:00', 'ASS1 08:20 20 km', 'NZ -', 'TC0 08:50'],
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
  [
    'a long way to a start takes its own time, with a control beside it and without',
    [
      [0, [tc]],
      [50, [tc, '<dss/>'], inStage],
      [30, [tc, '<ass/>'], inStage],
      [0.2, ['<dss/>'], inStage],
      [30, ['<ass/>'], inStage],
      [20, ['<dss/>'], inStage],
      [30, ['<ass/>'], inStage],
    ],
    [
      'TC0 08:00',
      'DSS1 08:50',
      'TC1 08:50',
      'ASS1 09:20 30 km',
      'TC2 09:20',
      'DSS2 09:25',
      'ASS2 09:55 30 km',
      'DSS3 10:15',
      'ASS3 10:45 30 km',
    ],
  ],
  [
    'a control where a neutralisation starts is due after the way to it',
    [
      [0, [tc]],
      [30, [tc, held]],
      [5, [], { t_fn: true }],
      [5, [tc]],
    ],
    ['TC0 08:00', 'TC1 08:30', 'NZ -', 'TC2 08:50'],
  ],
  [
    'a transfer parts a stage, and the way of its liaison is paid for with its time',
    [
      [0, ['<dss/>'], inStage],
      [10, [transfer], inStage],
      [20, ['<ft/>'], neutralised],
      [10, ['<ass/>'], inStage],
      [0, [transfer]],
      [40, ['<ft/>', '<dss/>'], inStage],
      [10, ['<ass/>', '<dss/>'], inStage],
      [10, ['<ass/>'], inStage],
    ],
    [
      'DSS1A 08:00',
      'ASS1A 08:10 10 km',
      'DT -',
      'DSS1B 08:25',
      'ASS1B 08:35 10 km',
      'DT -',
      'DSS2 08:50',
      'ASS2 09:00 10 km',
      'DSS3 09:05',
      'ASS3 09:15 10 km',
    ],
  ],
  [
    'the time allowed for a section takes in its stage',
    [
      [0, [tc]],
      [10, [tc, '<dss/>'], { ...inStage, sectionHeader: getEmptySectionHeader(false) }],
      [20, ['<ass/>'], inStage],
      [10, [tc], { t_sectionTimeAllowed: 45 }],
    ],
    ['TC0 08:00', 'DSS1 08:10', 'TC1 08:10', 'ASS1 08:30 20 km', 'TC2 08:55'],
  ],
  [
    'a stated stage time holds whatever lies in the stage',
    [
      [0, ['<dss/>'], inStage],
      [20, ['<fuel/>'], inStage],
      [5, [held], inStage],
      [5, ['<stop_for_restart/>'], neutralised],
      [20, [finish], inStage],
    ],
    ['DSS1 08:00', 'RZ -', 'NZ -', 'ASS1 08:22 50 km'],
  ],
])('%s', (_, legs, expected) => {
  const itinerary = (ordered: (icons: IconSpec[]) => IconSpec[]) => {
    // The index serves as a stable id, and the fields are spread last so that a case can override
    // what is set before them.
    const waypoints = legs.map(([t_partialDistance, icons, fields], index) =>
      withIcons(ordered(icons), { t_uuid: String(index), t_partialDistance, ...fields }),
    )
    // Refuel information rows are left out, so the expected lists hold only the other rows; a row
    // without a due time shows "-".
    return generateItinerary(waypoints, { stageStartTime: '08:00' })
      .filter(({ rowType }) => rowType !== 'refuel-info')
      .map(({ controlId, firstBikeDue, rowType, ssDistanceKm }) =>
        [controlId, firstBikeDue ?? '-', ...(rowType === 'ass' ? [`${ssDistanceKm} km`] : [])].join(' '),
      )
  }
  expect(itinerary((icons) => icons)).toEqual(expected)
  // Whichever icon was drawn first.
  expect(itinerary((icons) => icons.toReversed())).toEqual(expected)
})
