/*
 * Turns a click on a menu entry into its effect. The acts are built once per core; a click that is
 * a function gets them and does its work at once, while a click that is a message finds its window
 * first and goes there through the core's inbox. Usage is reported before either, so a click that
 * fails afterwards has still been counted.
 */
import type { CoreMessages } from '@/api/channels'
import { settings } from '@/configs/settings'
import type { CoreActs, MenuEntry, PageClick } from '@/menu/entry'
import type { Core } from '../core'
import { openExternalAddress, openInBrowser } from '../externalAddresses'
import { logsDir } from '../windows/crashLog'
import { getCurrentWindow, sendToEveryPage, sendToRenderer } from '../windows/currentWindow'
import { createWindow, getCurrentWindowOrCreateNew } from '../windows/editorWindow'

/** Delivers a click's message to the window that it is meant for. */
async function sendClick(core: Core, { message, to }: PageClick): Promise<void> {
  // Only 'open window' can end without a window: the message is then dropped in silence. The other
  // two ways wait until a window exists.
  const window =
    to === 'new window'
      ? await createWindow(core)
      : to === 'open window'
        ? getCurrentWindow(core.runtime)
        : await getCurrentWindowOrCreateNew(core)
  const [channel, ...args] = message
  if (window) core.inbox.deliver(window, channel, ...(args as CoreMessages[typeof channel]))
}

function actsOf(core: Core): CoreActs {
  const { app, shell } = core.runtime
  return {
    changeLanguage(locale) {
      core.translator.changeLanguage(locale)
      sendToEveryPage(core.runtime, 'commit', 'setLanguage', locale)
    },
    checkForUpdates: () => core.events.emit('check-for-updates'),
    closeWindow: () => getCurrentWindow(core.runtime)?.close(),
    logOut() {
      sendToRenderer(core.runtime, 'commit', 'logout')
      sendToRenderer(core.runtime, 'dispatch', 'refreshIconLibrary')
    },
    openLogs: () => void shell.openPath(logsDir(app)),
    openWebPage: (address) => void openInBrowser(shell, address),
    reviewTulips: () => core.events.emit('review-tulips'),
    writeFeedback() {
      // The subject must be encoded to stand in an address: for version 2.1.0 it reads
      // "VL2.0%20Feedback%20(2.1.0)".
      const subject = encodeURIComponent(`VL2.0 Feedback (${app.getVersion()})`)
      void openExternalAddress(shell, `mailto:${settings.VL_SUPPORT_EMAIL}?subject=${subject}`, ['mailto:'])
    },
  }
}

/** What a click on an item of the menu does. */
export function menuClicks(core: Core): (entry: MenuEntry) => void {
  const acts = actsOf(core)
  return ({ click, counted }) => {
    if (counted) core.events.emit('usage', counted)
    // Nobody awaits a delivery, so its rejection has to end here, in the log. An error thrown by a
    // function passes to the caller.
    if (typeof click === 'function') click(acts)
    else if (click)
      sendClick(core, click).catch((error: unknown) => console.error('[menu] the click led nowhere:', error))
  }
}
