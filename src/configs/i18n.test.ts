import { expect, it } from 'vitest'
import { createTranslator, readTextTable } from './i18n'

const files: Record<string, string> = {
  en: JSON.stringify([{ id: 'Leg', content: 'Sector' }]),
  de: JSON.stringify([
    { id: 'Save', content: 'Sichern' },
    null,
    { id: 'Save', content: 'Speichern' },
    { id: 'de', content: 'Allemand' },
    { id: 'Removed {{count}}', content: '{{count}} entfernt' },
  ]),
  fr: '{"id": "Save", "content": "Enregistrer"}',
  it: '[{"id": "Save", "cont',
}
const translate = createTranslator((locale) => readTextTable(files[locale]))

it.each([
  ['de', 'Save', 'Speichern'],
  ['de-AT', 'Save', 'Speichern'],
  ['de', 'Open', 'Open'],
  ['en', 'Leg', 'Sector'],
  ['de', 'Leg', 'Sector'],
  ['de', 'de', 'Deutsch (German)'],
  ['fr', 'Save', 'Save'],
  ['it', 'Save', 'Save'],
  ['es', 'Save', 'Save'],
  ['de', 'constructor', 'constructor'],
])('in %s "%s" reads "%s"', (language, text, shown) => {
  expect(translate(language, text)).toBe(shown)
})

it('fills in values', () => {
  expect(translate('de', 'Removed {{count}}', { count: 3 })).toBe('3 entfernt')
})
