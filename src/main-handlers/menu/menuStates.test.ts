/*
 * Checks the two rules of the shared menu: which window's report is accepted, and how accepted
 * states reach the built items. The first is a table of window ids, the second runs on a real menu
 * model with a host that does nothing.
 */
import { expect, test } from 'vitest'
import { MenuModel } from '@/runtime/menu'
import { applyMenuUpdates, shouldAcceptMenuUpdate } from './menuStates'

test.each([
  [
    'the only window, behind another program',
    { senderId: 1, focusedId: null, lastFocusedId: null, windowCount: 1 },
    true,
  ],
  ['the focused one', { senderId: 1, focusedId: 1, lastFocusedId: 2, windowCount: 2 }, true],
  ['another than the focused one', { senderId: 2, focusedId: 1, lastFocusedId: 2, windowCount: 2 }, false],
  ['the last focused one', { senderId: 2, focusedId: null, lastFocusedId: 2, windowCount: 2 }, true],
  [
    'any, before one had the focus',
    { senderId: 2, focusedId: null, lastFocusedId: null, windowCount: 2 },
    true,
  ],
  ['one that is gone', { senderId: null, focusedId: null, lastFocusedId: null, windowCount: 1 }, false],
])('the menu shows the state of %s', (_, context, accepted) => {
  // In the third row window 2 had the focus last, yet window 1 has it now and wins. A null sender
  // is refused even when only one window is left.
  expect(shouldAcceptMenuUpdate(context)).toBe(accepted)
})

test('states reach items in submenus; an id that the menu lacks stops nothing', () => {
  const host = { changed() {}, runRole() {}, click() {} }
  const menu = new MenuModel([{ submenu: [{ id: 'a', type: 'checkbox' }] }], host)
  applyMenuUpdates(menu, [{ id: 'unknown' }, { id: 'a', checked: true }])
  // The update does not name `enabled`, so the item keeps the value that it had.
  expect(menu.getMenuItemById('a')).toMatchObject({ checked: true, enabled: true })
})
