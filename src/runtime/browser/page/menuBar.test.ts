// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import type { MenuEntry } from '../wire/desktop'
import { MenuBar } from './menuBar'

/**
 * Every entry gets a fresh key, so two menus built alike differ in nothing but their keys.
 */
let key = 0
const item = (label: string, more: Partial<MenuEntry> = {}): MenuEntry => ({
  key: ++key,
  id: label,
  label,
  type: 'normal',
  enabled: true,
  checked: false,
  ...more,
})
const separator = () => item('', { type: 'separator' })

const menu = (undo = true): MenuEntry[] => [
  item('File', {
    submenu: [
      item('Reverse Track...', { enabled: false }),
      separator(),
      item('Export', { submenu: [item('GPX...'), item('KML...', { accelerator: 'CmdOrCtrl+K' })] }),
    ],
  }),
  item('Edit', { submenu: [item('Undo', { enabled: undo }), item('Draw', { accelerator: 'd' })] }),
]

let clicked: number[] = []
// It listens to the whole window, so there is one for all tests.
const bar = new MenuBar(false, (clickedKey) => clicked.push(clickedKey))
/**
 * Events start at the body and bubble up to the window, where the bar listens.
 */
const press = (...keys: string[]) =>
  keys.forEach((name) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true, cancelable: true })),
  )
/**
 * Searches submenus too, and yields undefined for a key of another menu, which shows up clicks on
 * outdated items.
 */
const labelOf = (entries: MenuEntry[], wanted?: number): string | undefined => {
  for (const entry of entries) {
    const found = entry.key === wanted ? entry.label : labelOf(entry.submenu ?? [], wanted)
    if (found) return found
  }
}

beforeEach(() => {
  bar.close()
  clicked = []
  document.body.replaceChildren(bar.node)
})

test('the arrows pass over what cannot be chosen, and lead into submenus', () => {
  const entries = menu()
  bar.show(entries)
  // ArrowDown opens File and passes the disabled item and the separator to reach Export;
  // ArrowRight enters it at "GPX...", and the next ArrowDown marks "KML...".
  press('F10', 'ArrowDown', 'ArrowRight', 'ArrowDown', 'Enter')
  expect(clicked.map((one) => labelOf(entries, one))).toEqual(['KML...'])
  expect(document.querySelector('.menu')).toBeNull()
})

test('in Arabic the left arrow leads into submenus, and the right one out of them', () => {
  const entries = menu()
  document.documentElement.dir = 'rtl'
  bar.show(entries)
  press('F10', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'ArrowLeft', 'Enter')
  // Reset before the check, so that a failure here does not leave the later tests reading from
  // right to left.
  document.documentElement.dir = ''
  expect(clicked.map((one) => labelOf(entries, one))).toEqual(['GPX...'])
})

test('a menu that changes while it is open stays open, and clicks reach its newest items', () => {
  bar.show(menu())
  press('F10', 'ArrowDown', 'ArrowRight')
  // The first menu looks the same and only brings new keys; the second disables Undo, so the bar
  // has to rebuild and reopen its panels.
  for (const newest of [menu(), menu(false)]) {
    bar.show(newest)
    expect(document.querySelectorAll('.menu')).toHaveLength(2)
    clicked = []
    document.querySelector<HTMLElement>('[data-menu-id="GPX..."]')?.click()
    expect(clicked.map((one) => labelOf(newest, one))).toEqual(['GPX...'])
    // The click has closed the menu, so it is opened again for the next round.
    press('F10', 'ArrowDown', 'ArrowRight')
  }
})

test('single letters are shortcuts, except where the user types', () => {
  bar.show(menu())
  press('d')
  const field = document.body.appendChild(document.createElement('input'))
  // Only the press on the body may count; this one comes from a text field.
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'd', bubbles: true, composed: true }))
  expect(clicked).toHaveLength(1)
})
