import { statSync } from 'node:fs'
import type { BrowserWindow, Dialog, Runtime } from '@/runtime/runtime'
import { writeFailureText } from '@/utils/files/openFailure'
import type { Core } from '../core'
import { createWindow } from '../windows/editorWindow'
import { order } from '../windows/pageOrders'
import { needsNoEditor, type Launch, type Output, type Step } from './commandLine'
import type { TakeFileToOpen } from './openedFiles'
import { tell } from './tell'

/** A desktop on which nobody answers: boxes go to standard error, and every question is dismissed. */
export function withoutQuestions(runtime: Runtime, isUnattended: () => boolean): Runtime {
  const { dialog } = runtime
  const quiet: Dialog = {
    async showMessageBox(window, options) {
      if (!isUnattended()) return dialog.showMessageBox(window, options)
      tell(options.message)
      return { response: options.cancelId ?? 0, checkboxChecked: false }
    },
    async showErrorBox(window, title, content) {
      if (!isUnattended()) return dialog.showErrorBox(window, title, content)
      tell(`${title.replace(/\.$/, '')}: ${content}`)
    },
    showOpenDialog: async (window, options) =>
      isUnattended() ? { canceled: true, filePaths: [] } : dialog.showOpenDialog(window, options),
    showSaveDialog: async (window, options) =>
      isUnattended() ? { canceled: true, filePath: '' } : dialog.showSaveDialog(window, options),
  }
  return { ...runtime, dialog: quiet }
}

type CarryOut = (step: Step) => Promise<unknown>

/** What tells a written file from the one that lay there before. */
function trace(path: string): string {
  const found = statSync(path, { throwIfNoEntry: false })
  return found?.size ? [found.ino, found.size, found.mtimeMs, found.ctimeMs].join() : ''
}

async function write({ path, steps }: Output, carryOut: CarryOut): Promise<void> {
  const before = trace(path)
  for (const step of steps) await carryOut(step)
  const after = trace(path)
  if (!after || after === before) throw new Error('nothing was written')
}

/** Rejects when the editor is lost: another page in its place would hold an empty roadbook. */
const lossOf = (window: BrowserWindow) =>
  new Promise<never>((_, reject) => {
    window.webContents.once('render-process-gone', (_, { reason }) =>
      reject(new Error(`the editor ended: ${reason}`)),
    )
    window.once('closed', () => reject(new Error('the editor was closed')))
  })

async function open({ file, format }: Launch, carryOut: CarryOut): Promise<void> {
  if (file) await carryOut(['dispatch', 'openFile', { file }])
  if (format) await carryOut(['dispatch', 'changeFormat', format])
}

/**
 * Opens the launch's roadbook and writes its files, one after the other. Gives the number of failures,
 * each of which has been told.
 */
async function writeOutputs(core: Core, window: BrowserWindow, launch: Launch): Promise<number> {
  const loss = lossOf(window)
  const carryOut = async (step: Step) => (await Promise.race([order(core, window, step), loss])).forEach(tell)
  let failures = 0
  const attempt = (what: string | undefined, work: Promise<void>) =>
    work.catch((error: unknown) => {
      failures++
      tell(`${what}: ${writeFailureText(error, core.translator.t)}`)
    })

  await attempt(launch.file, open(launch, carryOut))
  if (!failures) for (const output of launch.outputs) await attempt(output.path, write(output, carryOut))
  return failures
}

/**
 * Writes a launch's outputs without an editor, which takes longer to start than they do. False for all that
 * needs one; also where anything goes wrong, since the editor has the words to tell it.
 */
async function writeWithoutEditor(core: Core, launch: Launch): Promise<boolean> {
  if (!needsNoEditor(launch)) return false
  const { writeTexts } = await import('./writeTexts')
  return writeTexts(core, launch.file, launch.outputs).catch(() => false)
}

/**
 * Does what the program was started for: writes the files that the launch names, and opens an editor
 * unless it is to end then. Whatever waits for the user, such as recovered roadbooks, waits for that editor.
 */
export async function handleCommandLineArgs(
  core: Core,
  launch: Launch,
  takeFileToOpen: TakeFileToOpen,
): Promise<void> {
  let writer: BrowserWindow | undefined
  if (core.unattended) {
    if (await writeWithoutEditor(core, launch)) return core.runtime.app.exit()
    writer = await createWindow(core)
    const failures = await writeOutputs(core, writer, launch)
    if (launch.quits) return core.runtime.app.exit(failures ? 1 : 0)
    core.unattended = false
  }
  const window = await createWindow(core)
  writer?.destroy()
  const file = takeFileToOpen() ?? launch.file
  // The editor tells its user what goes wrong.
  await open({ ...launch, file }, (step) => order(core, window, step)).catch(() => undefined)
}
