import { resolve } from 'node:path'
import type { BrowserWindow } from '@/runtime/runtime'
import type { Core } from './core'
import { getCurrentWindow, revealWindow } from './currentWindow'
import { createWindow } from './editorWindow'

/**
 * The file that a launch names: any that the editor reads with `--open=`, else the first roadbook.
 * A relative path counts from the folder where the launch took place.
 */
export function fileFromArguments(argv: unknown[], folder: string): string | undefined {
  const texts = argv.filter((argument) => typeof argument === 'string')
  const opened = texts.find((argument) => argument.startsWith('--open='))?.slice('--open='.length)
  const file = opened || texts.find((argument) => !argument.startsWith('--') && /\.vl2$/i.test(argument))
  return file && resolve(folder, file)
}

/** Opens the file in the given window, or in a new one. */
function openFile(core: Core, file: string, window: BrowserWindow | null | undefined): void {
  if (window) core.inbox.deliver(window, 'dispatch', 'openFile', { file })
  else void createWindow(core, ['openFile', { file }])
}

/**
 * Files that come from outside the editor: named on the command line, handed over by a later launch,
 * or opened in the system's file manager. The result gives the first window what came before it.
 */
export function registerOpenedFiles(core: Core, argv: string[]): () => string | undefined {
  const { app, BrowserWindow } = core.runtime
  let launchFile = fileFromArguments(argv, process.cwd())
  let hasFirstWindow = false

  app.on('second-instance', (_, laterArguments, folder) => {
    const file = fileFromArguments(laterArguments, folder)
    if (file) openFile(core, file, getCurrentWindow(core.runtime))
    else void createWindow(core)
  })

  app.on('open-file', (event, path) => {
    event.preventDefault()
    if (!hasFirstWindow) {
      launchFile = path
      return
    }
    const windows = BrowserWindow.getAllWindows().filter((window) => !window.isDestroyed())
    const window = windows.find((candidate) => candidate.isVisible()) ?? windows[0]
    if (window) revealWindow(window)
    openFile(core, path, window)
  })

  return () => {
    hasFirstWindow = true
    return launchFile
  }
}
