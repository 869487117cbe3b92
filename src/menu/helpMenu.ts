/*
 * Builds the Help menu out of web pages, page messages and core calls. The two entries on data
 * sending only display: their check marks follow one setting, and they are disabled. Web pages
 * without an address are marked invisible and left for tidy to remove.
 */
import { settings } from '@/configs/settings'
import { commit, never, send, separator, webPage, type MenuEntry, type Rule } from './entry'

/** Without an account to count for, nothing is sent. */
const countsUses: Rule = () => settings.VL_ANALYTICS_ID !== ''

/**
 * With no privacy policy address the first separator under Privacy would lead its list, and with
 * no support address the last would end it; tidy drops both.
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
