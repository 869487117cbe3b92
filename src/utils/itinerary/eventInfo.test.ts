import { expect, test } from 'vitest'
import { createDefaultEventInfo, migrateDefaultClassesToDiscipline } from './eventInfo'

const names = (info: { classes: { name: string }[] }) => info.classes.map(({ name }) => name)

test('the default classes of the other discipline are corrected', () => {
  const info = { ...createDefaultEventInfo('CrossCountry'), eventName: 'Rally' }
  const corrected = migrateDefaultClassesToDiscipline(info, 'StageRally')
  expect(names(corrected)).toEqual(['WRC', 'WRC2', 'WRC3', 'Junior WRC'])
  expect(corrected.eventName).toBe('Rally')
  expect(names(migrateDefaultClassesToDiscipline(corrected, 'CrossCountry'))[0]).toBe('Bikes')
  expect(migrateDefaultClassesToDiscipline(corrected, 'StageRally')).toBe(corrected)
})

test('a class that its author touched keeps the whole list', () => {
  const info = createDefaultEventInfo('CrossCountry')
  info.classes[2] = { ...info.classes[2]!, gapMinutes: 3 }
  expect(migrateDefaultClassesToDiscipline(info, 'StageRally')).toBe(info)
})
