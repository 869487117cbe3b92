/*
 * Declares the entries of four menus as data: labels, rules that are asked about the editor's
 * state, and the action for a click. Rules for layout, theme and account read `view`, while the
 * login and usage-data rules also read `settings`. Most clicks are built by `commit`, `dispatch`
 * or `send`; a few call the core directly. Three of the menus are constants, but the help menu is
 * built by a call.
 */
import type { Layout, Theme } from '@/configs/preferences'
import { settings } from '@/configs/settings'
import { commit, dispatch, never, send, separator, webPage, type MenuEntry, type Rule } from './entry'

export const iconsMenu: MenuEntry = {
  label: 'Icons',
  submenu: [
    { id: 'icons-add-icon', label: 'Add Icon To Library...', click: dispatch('addCustomIcon') },
    { id: 'icons-import-icons', label: 'Import Icon Library...', click: dispatch('importIcons') },
    { id: 'icons-import-export', label: 'Export Icon Library...', click: dispatch('exportIcons') },
  ],
}

/**
 * The id and the stored value are separate: `layout('below', 'Dock Icons Below', 'laptop')` gets
 * the id `window-dock-icons-below` but commits `laptop`.
 */
const layout = (id: string, label: string, value: Layout): MenuEntry => ({
  id: `window-dock-icons-${id}`,
  label,
  checked: ({ view }) => view.layout === value,
  click: commit('setLayout', value),
})

/**
 * Here the id comes from the value itself, so `dark` gives `window-theme-dark`, and renaming a
 * theme value renames its menu id too.
 */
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

export const accountMenu: MenuEntry = {
  label: 'Account',
  submenu: [
    {
      id: 'download-roadbooks',
      label: 'Download My VelmoraWeb Roadbooks...',
      needs: 'account',
      // Comparing with `true` keeps the answer a boolean when nobody is signed in, as the optional
      // chain then yields undefined.
      visible: ({ view }) => view.user?.has_legacy_zip_file === true,
      click: commit('showDownloadRoadbooksPane'),
      counted: 'download_roadbooks',
    },
    {
      id: 'sign-in',
      label: 'Login / Register',
      needs: 'account',
      enabled: ({ view }) => settings.VL_API_SERVER !== '' && !view.user,
      click: { ...commit('showLogin'), to: 'open window' },
      counted: 'link_subscription',
    },
    {
      id: 'sign-out',
      label: 'Logout',
      // Looks at the user alone, without the server setting that the login entry also requires.
      enabled: ({ view }) => view.user !== undefined,
      click: (core) => core.logOut(),
      counted: 'unlink_subscription',
    },
  ],
}

/** Without an account to count for, nothing is sent. */
const countsUses: Rule = () => settings.VL_ANALYTICS_ID !== ''

/**
 * The page addresses and the visibility of the feedback entry are read from `settings` at the call
 * and stay fixed in the result. `countsUses` is a rule instead, so it reads its setting whenever
 * it is asked.
 */
export const helpMenu = (): MenuEntry => ({
  label: 'Help',
  role: 'help',
  submenu: [
    { label: 'Open Logs Folder', click: (core) => core.openLogs() },
    {
      label: 'Keyboard and Mouse Shortcuts',
      click: commit('showShortcuts'),
      counted: 'keyboard_and_mouse_shortcuts',
    },
    webPage('Video Tutorials', settings.VL_VIDEO_TUTORIALS, 'video_tutorials'),
    { label: 'Save Render Timing Report...', click: send('save-render-timing-report') },
    { label: 'Reset Render Timing', click: send('reset-render-timing') },
    webPage('Community Forum', settings.VL_FORUM, 'view_forums'),
    separator,
    {
      label: 'Privacy',
      submenu: [
        webPage('Privacy Policy', settings.VL_PRIVACY_POLICY, 'privacy_policy'),
        separator,
        { label: 'Send Anonymous Error and Usage Data', checked: countsUses, enabled: never },
        { label: 'Include Email Address in Error Reports', checked: countsUses, enabled: never },
        separator,
        {
          label: 'Provide Feedback...',
          visible: settings.VL_SUPPORT_EMAIL ? undefined : false,
          click: (core) => core.writeFeedback(),
        },
      ],
    },
  ],
})
