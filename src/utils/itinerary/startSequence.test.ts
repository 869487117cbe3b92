import { expect, test } from 'vitest'
import type { EventInfo, ParticipantClass } from '@/types/itinerary'
import { createDefaultEventInfo, createParticipantClass } from './eventInfo'
import { calculateEventInfoTiming } from './startSequence'

const sequence = (...classes: Partial<ParticipantClass>[]): EventInfo => ({
  ...createDefaultEventInfo(),
  classes: classes.map((fields, index) => ({ ...createParticipantClass(`Class ${index}`), ...fields })),
})
const starts = (info: EventInfo, from: string) =>
  calculateEventInfoTiming(info, from).classes.map(({ startTime, endTime }) => `${startTime} ${endTime}`)

test('the classes start one after the other', () => {
  const info = sequence({}, { participantCount: 5, gapMinutes: 2 })
  expect(starts(info, '08:00')).toEqual(['08:00 08:09', '08:19 08:27'])
  expect(calculateEventInfoTiming(info, '08:00')).toMatchObject({
    totalSequenceMinutes: 27,
    firstStartTime: '08:00',
    lastStartTime: '08:27',
    lastEndTime: '08:27',
  })
  expect(calculateEventInfoTiming(info, '23:50').totalSequenceMinutes).toBe(27)
})

test('gaps change after the first starters, and a class may have a time of its own', () => {
  const groups = { useVariableGap: true }
  expect(starts(sequence(groups, { startTimeOverride: '10:00' }, { participantCount: 1 }), '07:00')).toEqual([
    '07:00 07:13',
    '10:00 10:09',
    '10:19 10:19',
  ])
  expect(starts(sequence({ participantCount: 120, gapMinutes: 0.5 }), '07:00')).toEqual(['07:00 08:00'])
})

test('without a start sequence everybody starts with the stage', () => {
  const nobody = { classes: [], totalSequenceMinutes: 0 }
  const at = (time: string) => ({ firstStartTime: time, lastStartTime: time, lastEndTime: time })
  expect(calculateEventInfoTiming(undefined, '09:30')).toEqual({ ...nobody, ...at('09:30') })
  expect(calculateEventInfoTiming(sequence(), undefined)).toEqual({ ...nobody, ...at('07:00') })
})
