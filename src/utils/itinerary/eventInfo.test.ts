/*
 * Checks that a class list is replaced, in the record itself, only while it still equals the other
 * discipline's defaults.
 */
import { expect, test } from 'vitest'
import { createDefaultEventInfo, migrateDefaultClassesToDiscipline } from './eventInfo'

test('the default classes of the other discipline are corrected', () => {
  const info = { ...createDefaultEventInfo('CrossCountry'), eventName: 'Rally' }
  expect(migrateDefaultClassesToDiscipline(info, 'StageRally')).toBe(true)
  expect(info.classes.map(({ name }) => name)).toEqual(['WRC', 'WRC2', 'WRC3', 'Junior WRC'])
  expect(info.eventName).toBe('Rally')
  // The list now holds the stage rally names, so it no longer matches the cross-country defaults.
  expect(migrateDefaultClassesToDiscipline(info, 'StageRally')).toBe(false)
  expect(migrateDefaultClassesToDiscipline(info, 'CrossCountry')).toBe(true)
})

test('a class that its author touched keeps the whole list', () => {
  const info = createDefaultEventInfo('CrossCountry')
  // One gap of 3 instead of 1 is enough to keep all five classes.
  info.classes[2] = { ...info.classes[2]!, gapMinutes: 3 }
  expect(migrateDefaultClassesToDiscipline(info, 'StageRally')).toBe(false)
  expect(info.classes[0]!.name).toBe('Bikes')
})
