/*
 * Declares the layout and theme choices as menu entries that tick themselves by comparing their
 * value with `view` and commit that value on a click.
 */
import type { Layout, Theme } from '@/configs/preferences'
import { commit, type MenuEntry } from './entry'

const layout = (id: string, label: string, value: Layout): MenuEntry => ({
  id: `window-dock-icons-${id}`,
  label,
  // Strict equality with the current layout ticks at most one of the two entries, as their values
  // differ.
  checked: ({ view }) => view.layout === value,
  click: commit('setLayout', value),
})

const theme = (label: string, value: Theme): MenuEntry => ({
  id: `window-theme-${value}`,
  label,
  checked: ({ view }) => view.theme === value,
  click: commit('setTheme', value),
})

export const windowMenu: MenuEntry = {
  label: 'Window',
  submenu: [
    {
      label: 'Layout',
      submenu: [layout('below', 'Dock Icons Below', 'laptop'), layout('side', 'Dock Icons To Side', 'large')],
    },
    {
      label: 'Theme',
      submenu: [theme('System', 'system'), theme('Dark Mode', 'dark'), theme('Light Mode', 'light')],
    },
  ],
}
