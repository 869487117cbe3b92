/*
 * Describes the account menu as data: its conditions are functions of the state, so they follow
 * the signed-in user. Most entries commit to a store, while logging out calls the core directly.
 */
import { settings } from '@/configs/settings'
import { commit, type MenuEntry } from './entry'

export const accountMenu = (): MenuEntry => ({
  label: 'Account',
  visible: settings.VL_API_SERVER ? undefined : false,
  submenu: [
    {
      id: 'download-roadbooks',
      label: 'Download My VelmoraWeb Roadbooks...',
      // With nobody signed in the chain gives undefined, which is not `true`, so the entry stays
      // hidden.
      visible: ({ view }) => view.user?.has_legacy_zip_file === true,
      click: commit('showDownloadRoadbooksPane'),
      counted: 'download_roadbooks',
    },
    {
      id: 'pending-activation',
      label: 'Pending activation',
      visible: ({ view }) => view.user?.emailUnverified === true,
      click: commit('showLogin'),
    },
    {
      id: 'sign-in',
      label: 'Login / Register',
      enabled: ({ view }) => !view.user,
      click: { ...commit('showLogin'), to: 'open window' },
      counted: 'link_subscription',
    },
    {
      id: 'sign-out',
      label: 'Logout',
      enabled: ({ view }) => view.user !== undefined,
      click: (core) => core.logOut(),
      counted: 'unlink_subscription',
    },
  ],
})
