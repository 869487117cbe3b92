/*
 * Pins down when an accelerator matches a key event and how its label reads. Modifiers have to
 * agree exactly, so an extra Shift or Ctrl makes a match fail.
 */
import { expect, test } from 'vitest'
import { acceleratorLabel, matches } from './accelerator'

const press = (keys: Partial<KeyboardEvent>) =>
  ({ ctrlKey: false, metaKey: false, altKey: false, shiftKey: false, code: '', ...keys }) as KeyboardEvent

// The second row has a Cyrillic letter on the S key, which must still match. In the fourth,
// CmdOrCtrl means Meta on a Mac, so Ctrl fails.
test.each([
  ['CmdOrCtrl+S', { ctrlKey: true, key: 's', code: 'KeyS' }, false, true],
  ['CmdOrCtrl+S', { ctrlKey: true, key: 'ы', code: 'KeyS' }, false, true],
  ['CmdOrCtrl+S', { ctrlKey: true, shiftKey: true, key: 'S', code: 'KeyS' }, false, false],
  ['CmdOrCtrl+S', { ctrlKey: true, key: 's', code: 'KeyS' }, true, false],
  ['Shift+Cmd+Z', { metaKey: true, shiftKey: true, key: 'Z', code: 'KeyZ' }, true, true],
  ['m', { key: 'm', code: 'KeyM' }, false, true],
  ['m', { ctrlKey: true, key: 'm', code: 'KeyM' }, false, false],
])('%s and %j, on a Mac: %s, match: %s', (accelerator, keys, isMac, expected) => {
  expect(matches(accelerator, press(keys), isMac)).toBe(expected)
})

// The translated names must have no effect on a Mac, where symbols stand for the modifiers.
test('labels follow the system and the keyboard', () => {
  const names = { Ctrl: 'Strg', Shift: 'Umschalt' }
  expect(acceleratorLabel('CmdOrCtrl+Shift+S', false, names)).toBe('Strg+Umschalt+S')
  expect(acceleratorLabel('CmdOrCtrl+Shift+S', true, names)).toBe('⇧⌘S')
})
