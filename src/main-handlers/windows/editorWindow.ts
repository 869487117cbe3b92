import type { CoreMessages } from '@/api/channels'
import type { BrowserWindow } from '@/runtime/runtime'
import { reasonOf } from '@/utils/data/reasonOf'
import type { Core } from '../core'
import { discardWindowAutosave } from './autosaves'
import { getCurrentWindow, revealWindow } from './currentWindow'
import { askAboutHangs, recoverFromCrashes } from './pageRecovery'

const BOUNDS_REPORT_DELAY_MS = 500

const PAGE_ADDRESS = 'app://bundle/index.html'

/** Loads the page of the program's windows; a hash such as "auto-tulip-review" names another view. */
export async function loadRendererIndex(window: BrowserWindow, hash = ''): Promise<void> {
  await window.loadURL(hash ? `${PAGE_ADDRESS}#${hash.replace(/^#/, '')}` : PAGE_ADDRESS)
}

/** Reports where the user has put the window, once it has come to rest. */
function reportBounds(core: Core, window: BrowserWindow): void {
  let boundsTimeout: NodeJS.Timeout | undefined
  const moved = () => {
    clearTimeout(boundsTimeout)
    boundsTimeout = setTimeout(() => {
      if (window.isDestroyed() || window.isMaximized() || window.isMinimized()) return
      core.inbox.deliver(window, 'commit', 'setWindowBounds', window.getBounds())
    }, BOUNDS_REPORT_DELAY_MS)
  }
  window.on('move', moved)
  window.on('resize', moved)
  window.on('closed', () => clearTimeout(boundsTimeout))
}

function closeWithCare(core: Core, window: BrowserWindow, wasUnresponsive: () => boolean): void {
  const autosaveWindowId = window.webContents.id
  window.on('close', (event) => {
    // On macOS a program lives on without windows, and its windows come back as they were.
    if (process.platform !== 'darwin' || core.isQuitting) return
    event.preventDefault()
    window.hide()
  })
  window.on('closed', () => {
    // Whoever closes a window that hangs has lost work: the next start offers it.
    if (!wasUnresponsive()) discardWindowAutosave(core.runtime.app.getPath('userData'), autosaveWindowId)
    core.events.emit('window-closed')
  })
}

/** Opens an editor window; its page runs the given store action first, such as `['openFile', { file }]`. */
export async function createWindow(
  core: Core,
  firstAction?: CoreMessages['dispatch'],
): Promise<BrowserWindow> {
  const { BrowserWindow } = core.runtime
  const window = new BrowserWindow({
    title: core.translator.t('Velmora 2'),
    show: false,
    ...(await core.preferences).windowBounds,
  })
  core.inbox.follow(window.webContents)
  recoverFromCrashes(core, window)
  closeWithCare(core, window, askAboutHangs(core, window).wasUnresponsive)
  reportBounds(core, window)
  // The saved bounds are those that the window takes when it is no longer maximised.
  window.maximize()
  window.show()
  if (firstAction) core.inbox.deliver(window, 'dispatch', ...firstAction)

  try {
    await loadRendererIndex(window)
  } catch (error) {
    const reason = reasonOf(error)
    console.warn(`[createWindow] renderer load rejected (${reason}) — continuing with window setup`)
  }
  core.events.emit('window-loaded')
  return window
}

/** The current window, brought to the front; a new one when there is none. */
export async function getCurrentWindowOrCreateNew(core: Core): Promise<BrowserWindow> {
  if (!getCurrentWindow(core.runtime)) await createWindow(core)
  const window = getCurrentWindow(core.runtime)
  if (!window) throw new Error('getCurrentWindowOrCreateNew: no usable window after createWindow()')
  revealWindow(window)
  return window
}
