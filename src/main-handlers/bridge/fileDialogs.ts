/*
 * Opens the system's dialogs for a page and turns a cancelled one into a plain result: an empty
 * list of files, or null for a target.
 */
import type { FileDialogRequest } from '@/api/platformAPI'
import type { Runtime, WebContents } from '@/runtime/runtime'

/** Modal to the window that shows the asking page. */
export async function chooseFiles(
  { dialog, BrowserWindow }: Runtime,
  page: WebContents,
  request: FileDialogRequest,
): Promise<string[]> {
  const answer = await dialog.showOpenDialog(BrowserWindow.fromWebContents(page), request ?? {})
  return answer.canceled ? [] : answer.filePaths
}

export async function chooseTarget(
  { dialog, BrowserWindow }: Runtime,
  page: WebContents,
  request: FileDialogRequest,
): Promise<string | null> {
  const answer = await dialog.showSaveDialog(BrowserWindow.fromWebContents(page), request ?? {})
  // An empty path counts as no choice, like a cancelled dialog.
  return answer.canceled ? null : answer.filePath || null
}
