/*
 * Opens a review window on the `review-tulips` event and fills it with the waypoints of an editor.
 * They are read by a script that runs in the editor's page, and delivered through `core.inbox`.
 * All steps share `review`: while it is set, an event focuses that window and sends the route
 * anew, and once closing clears it, the next event opens another.
 */
import type { ReviewContext } from '@/utils/autoTulip/messages'
import type { BrowserWindow } from '@/runtime/runtime'
import type { Core } from '../core'
import { getCurrentWindow } from '../windows/currentWindow'
import { loadRendererIndex } from '../windows/editorWindow'

/** Runs in an editor's page. */
const READ_ENTRIES = `store.state.roadbook.roadbook.waypoints
  .filter(({ show }) => show)
  .map(({ t_uuid, lat, lon, t_cap, t_headingChange, tulip }) => ({ t_uuid, lat, lon, t_cap, t_headingChange, tulip }))`

async function readEntries(editor: BrowserWindow | null): Promise<ReviewContext> {
  try {
    const waypoints = (await editor?.webContents.executeJavaScript(
      READ_ENTRIES,
    )) as ReviewContext['waypoints']
    // The cast above checks nothing at run time. Without an editor the value is `undefined`, and
    // this too becomes an empty list.
    return { waypoints: Array.isArray(waypoints) ? waypoints : [] }
  } catch (error) {
    console.warn('[auto-tulip-review] could not read route from main window:', error)
    return { waypoints: [] }
  }
}

/** For developers: a window that shows drafted tulips beside the pictures that they were read from. */
export function registerReviewWindow(core: Core): void {
  let review: BrowserWindow | null = null

  async function push(editor: BrowserWindow | null): Promise<void> {
    const context = await readEntries(editor)
    // The window may have been closed while the editor was being read, so it is checked only now.
    if (review && !review.isDestroyed()) core.inbox.deliver(review, 'auto-tulip-review:context', context)
  }

  core.events.on('review-tulips', () => {
    const { BrowserWindow } = core.runtime
    // Asked before the review is opened or focused, since it could be the current window
    // afterwards.
    const current = getCurrentWindow(core.runtime)
    // Asked for from the review itself, it shows the editor beside it.
    const editor =
      current === review
        ? (BrowserWindow.getAllWindows().find((window) => window !== review) ?? null)
        : current
    if (review) {
      review.focus()
      return void push(editor)
    }
    const opened = new BrowserWindow({ title: 'Tulipwise Review (Dev)', width: 1280, height: 800 })
    review = opened
    core.inbox.follow(opened.webContents)
    opened.on('closed', () => (review = null))
    // This also fires after a reload, so the page gets its route again, from the editor chosen at
    // opening.
    opened.webContents.on('did-finish-load', () => void push(editor))
    void loadRendererIndex(opened, 'auto-tulip-review').catch((error: unknown) =>
      console.warn('[auto-tulip-review] the window did not load:', error),
    )
  })
}
