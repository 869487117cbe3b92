/*
 * Checks how texts are looked up, filled with values and counted, using small translation files
 * held in memory. The translator is built once and shared by the cases, so a table read for one
 * case serves the later ones.
 */
import { expect, it } from 'vitest'
import { createTranslator, formFor, readTextTable } from './i18n'

/**
 * The German file repeats "Save", and the later record wins; its null record is skipped. The
 * French one is an object instead of a list and the Italian one breaks off, so both give empty
 * tables.
 */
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

// "Leg" in German falls back to the English table. "de" shows the language's own name although the
// file words it otherwise, and "constructor" must not find an inherited property.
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
  ['de', 'Stop##recording', 'Stop'],
])('in %s "%s" reads "%s"', (language, text, shown) => {
  expect(translate(language, text)).toBe(shown)
})

it('fills in values', () => {
  expect(translate('de', 'Removed {{count}}', { count: 3 })).toBe('3 entfernt')
})

// In Russian 21 takes the form for one. A million in French asks for a third form that the text
// lacks, so the last one is used.
it.each([
  ['en', 'waypoint|waypoints', [1, 2, 0], 'waypoint waypoints waypoints'],
  ['ru', 'точка|точки|точек|точки', [1, 3, 5, 21], 'точка точки точек точка'],
  ['fr', 'point|points', [1, 2, 1_000_000], 'point points points'],
  ['ja', '地点', [1, 2], '地点 地点'],
  // A language that lacks the text shows the English one.
  ['pl', 'waypoint|waypoints', [1, 3, 5], 'waypoint waypoints waypoints'],
])('in %s "%s" is counted as its numbers ask', (language, forms, counts, shown) => {
  expect(counts.map((count) => formFor(count, forms, language)).join(' ')).toBe(shown)
})
