import type { BrowserWindow } from '@/runtime/runtime'
import type { Core } from '../core'
import { getCurrentWindow, revealWindow } from '../windows/currentWindow'
import { createWindow } from '../windows/editorWindow'
import { isUnattended, readLaunch } from './commandLine'

/** Opens the file in the given window, or in a new one. */
function openFile(core: Core, file: string, window: BrowserWindow | null | undefined): void {
  if (window) core.inbox.deliver(window, 'dispatch', 'openFile', { file })
  else void createWindow(core, ['openFile', { file }])
}

/** Gives the first editor the file that was opened before it was there; later ones open by themselves. */
export type TakeFileToOpen = () => string | undefined

/**
 * Files that come from outside the editor: named by a later launch, or opened in the system's file
 * manager.
 */
export function registerOpenedFiles(core: Core): TakeFileToOpen {
  const { app, BrowserWindow } = core.runtime
  let fileToOpen: string | undefined
  let hasEditor = false

  app.on('second-instance', (_, laterArguments, folder) => {
    const launch = readLaunch(laterArguments, folder)
    // Whoever wants files written has been told to wait; so must a user while that goes on here.
    if (core.unattended || isUnattended(launch)) return
    if (launch.file) openFile(core, launch.file, getCurrentWindow(core.runtime))
    else void createWindow(core)
  })

  app.on('open-file', (event, path) => {
    event.preventDefault()
    if (!hasEditor) {
      fileToOpen = path
      return
    }
    const windows = BrowserWindow.getAllWindows()
    const window = windows.find((candidate) => candidate.isVisible()) ?? windows[0]
    if (window) revealWindow(window)
    openFile(core, path, window)
  })

  return () => {
    hasEditor = true
    return fileToOpen
  }
}
