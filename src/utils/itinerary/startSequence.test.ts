/*
 * Checks the start order of vehicle classes: when each begins and ends, what is printed, and
 * whether the cars' start clashes with the time they are due. Classes are built from defaults with
 * a few fields replaced, and most expectations follow from chaining one class after another.
 */
import { expect, test } from 'vitest'
import type { EventInfo, ParticipantClass } from '@/types/itinerary'
import { createDefaultEventInfo, createParticipantClass } from './eventInfo'
import { carStartConflict } from './carStart'
import { calculateEventInfoTiming, printedStartSequence } from './startSequence'

const sequence = (...classes: Partial<ParticipantClass>[]): EventInfo => ({
  ...createDefaultEventInfo(),
  classes: classes.map((fields, index) => ({ ...createParticipantClass(`Class ${index}`), ...fields })),
})
const starts = (info: EventInfo, from: string) =>
  calculateEventInfoTiming(info, from).classes.map(({ startTime, endTime }) => `${startTime} ${endTime}`)

test('the classes start one after the other', () => {
  const info = sequence({}, { participantCount: 5, gapMinutes: 2 })
  // A class ends when its last starter leaves: five starters two minutes apart take 8 minutes, not
  // 10. The next class follows ten minutes after that.
  expect(starts(info, '08:00')).toEqual(['08:00 08:09', '08:19 08:27'])
  expect(calculateEventInfoTiming(info, '08:00')).toMatchObject({
    totalSequenceMinutes: 27,
    firstStartTime: '08:00',
    lastStartTime: '08:27',
    lastEndTime: '08:27',
  })
  // The sequence runs past midnight here, and its length must not change.
  expect(calculateEventInfoTiming(info, '23:50').totalSequenceMinutes).toBe(27)
})

test('gaps change after the first starters, and a class may have a time of its own', () => {
  const groups = { useVariableGap: true }
  // The second class ignores the 07:23 that the chain would give it, and the third counts on from
  // its end at 10:09. A single starter begins and ends at the same time.
  expect(starts(sequence(groups, { startTimeOverride: '10:00' }, { participantCount: 1 }), '07:00')).toEqual([
    '07:00 07:13',
    '10:00 10:09',
    '10:19 10:19',
  ])
  // 119 gaps of half a minute make 59.5 minutes, shown as a full hour.
  expect(starts(sequence({ participantCount: 120, gapMinutes: 0.5 }), '07:00')).toEqual(['07:00 08:00'])
})

test('without a start sequence everybody starts with the stage', () => {
  const nobody = { classes: [], totalSequenceMinutes: 0 }
  const at = (time: string) => ({ firstStartTime: time, lastStartTime: time, lastEndTime: time })
  expect(calculateEventInfoTiming(undefined, '09:30')).toEqual({ ...nobody, ...at('09:30') })
  expect(calculateEventInfoTiming(sequence(), undefined)).toEqual({ ...nobody, ...at('07:00') })
})

test('a class that is kept out of the itinerary is timed, but not printed', () => {
  const info = sequence({ showInItinerary: false }, {}, { participantCount: 2 })
  const { eventInfo, calculatedTiming } = printedStartSequence(info, '08:00')
  expect(eventInfo.classes.map(({ name }) => name)).toEqual(['Class 1', 'Class 2'])
  // The hidden class still takes up 08:00 to 08:09, so the first printed start is 08:19.
  expect(calculatedTiming).toMatchObject({ firstStartTime: '08:19', lastStartTime: '08:39' })
})

test.each([
  ['when the first of them is due', [{ name: 'Motos' }, { name: 'Autos' }], 19, null],
  [
    'after they are due',
    [{ name: 'Motos' }, { name: 'Autos' }],
    10,
    { cars: 'Autos', start: '00:09', due: '00:00', minutes: 19 },
  ],
  [
    'before the bikes',
    [{ name: 'Cars' }, { name: 'Bikes' }],
    0,
    { cars: 'Cars', start: '23:50', bikes: 'Bikes', last: '00:18' },
  ],
  ['as anything else', [{ name: 'Quads' }, { name: 'Trucks' }], 5, null],
  ['when nobody has said', createDefaultEventInfo().classes, 30, null],
  [
    'where another class was added',
    [...createDefaultEventInfo().classes, { name: 'Buggies' }],
    30,
    { cars: 'Cars', start: '00:47', due: '00:20', minutes: 57 },
  ],
])('cars start %s', (_, classes, offset, conflict) => {
  // Starting at 23:50 takes the cases across midnight. With Motos first, Autos start at 00:09, so
  // an offset of 19 minutes fits and one of 10 makes them due at 00:00, too early.
  expect(carStartConflict(sequence(...classes), '23:50', offset)).toEqual(conflict)
})
