// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { isBrowserKey } from './guard'

/**
 * The last part is the key and those before it are modifiers, in whatever order:
 * "Ctrl+Shift+Delete" presses Delete with both held.
 */
const press = (text: string, code = '') => {
  const [key = '', ...modifiers] = text.split('+').reverse()
  const held = (name: string) => modifiers.includes(name)
  return new KeyboardEvent('keydown', {
    key,
    code,
    ctrlKey: held('Ctrl'),
    metaKey: held('Cmd'),
    altKey: held('Alt'),
    shiftKey: held('Shift'),
  })
}

test.each([
  ['reload', 'F5'],
  ['reload', 'Ctrl+r'],
  ['save the page', 'Ctrl+s'],
  ['go back', 'Alt+ArrowLeft'],
  ['clear the browser’s data', 'Ctrl+Shift+Delete'],
  ['open its task manager', 'Shift+Escape'],
  ['open developer tools', 'F12'],
])('the browser does not %s at %s', (_, keys) => expect(isBrowserKey(press(keys), false)).toBe(true))

// The key is a Cyrillic letter here, so only the code can tell that it sits where R does.
test('the reload key is kept away on a Russian keyboard too', () =>
  expect(isBrowserKey(press('Ctrl+к', 'KeyR'), false)).toBe(true))

test.each(['Ctrl+c', 'Ctrl+Shift+Z', 'Ctrl+ArrowLeft', 'Shift+Delete', 'r', 'Escape', 'F11'])(
  '%s stays with the text field or the window',
  (keys) => expect(isBrowserKey(press(keys), false)).toBe(false),
)

// The same Alt+ArrowLeft counts as the browser's in the table above, where the second argument
// says that this is no Mac.
test('on a Mac, words are still passed with Option and the program quit with Cmd', () => {
  for (const keys of ['Alt+ArrowLeft', 'Cmd+q']) expect(isBrowserKey(press(keys), true)).toBe(false)
})
