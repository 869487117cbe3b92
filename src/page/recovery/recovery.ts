import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { ProgramStore } from '@/stores'
import { rememberVersionAt } from '@/stores/roadbook/files/fileVersions'
import { toast } from '@/toasts'
import type { AutoSave } from './autoSave'
import { removeCopy, sidecarOf, type AutosaveMeta } from './autosaveFiles'

const RECOVERY_FILE_PATTERN = /^recovery-\d+(-\d+)?\.json$/

const OPEN = 'open'
const DISCARD = 'discard'
type Answer = typeof OPEN | typeof DISCARD | undefined

const withEnding = (path: string, ending: string) => path.replace(/\.json$/, ending)

/** Asks with two buttons; a question that is dismissed has no answer. */
async function ask(
  question: { title: string; message: string; detail?: string },
  buttons: [Answer, Answer],
): Promise<Answer> {
  const labels = { [OPEN]: t('Open'), [DISCARD]: t('Discard') }
  const { response } = await platform.dialog.showMessageBox({
    ...question,
    type: 'question',
    buttons: buttons.map((button) => labels[button!]),
    defaultId: buttons.indexOf(OPEN),
    cancelId: buttons.length,
  })
  return buttons[response]
}

async function askWhatToDo(detail: string): Promise<Answer> {
  const first = await ask(
    {
      title: t('Unsaved Roadbook'),
      message: t('An unsaved roadbook was found. Would you like to open it?'),
      detail,
    },
    [OPEN, DISCARD],
  )
  if (first !== DISCARD) return first
  return ask(
    { title: t('Confirm'), message: t('The recovered roadbook will be deleted. Are you Sure?'), detail },
    [DISCARD, OPEN],
  )
}

async function readSidecar(recovery: string): Promise<AutosaveMeta> {
  const { fileSystem } = platform
  const sidecar = sidecarOf(recovery)
  try {
    if (await fileSystem.exists(sidecar)) {
      const { filepath, savedAt, recording } = JSON.parse(
        await fileSystem.readFile(sidecar, 'utf8'),
      ) as AutosaveMeta
      return { filepath: String(filepath ?? ''), savedAt: String(savedAt ?? ''), recording }
    }
  } catch (error) {
    console.warn('Unable to read the recovery sidecar', error)
  }
  return { filepath: '', savedAt: '' }
}

/** Tells one unsaved roadbook from another: its file's name, and when it was last worked on. */
function describe({ filepath, savedAt }: AutosaveMeta): string {
  const time = Date.parse(savedAt)
  const name = filepath && platform.fileSystem.basename(filepath)
  return [name, time && new Date(time).toLocaleString()].filter(Boolean).join(', ')
}

const discardRecovery = (recovery: string) => removeCopy(recovery, 'recovery')

/** Keeps a copy that did not open, under a name that is never offered and never taken again. */
async function setAside(recovery: string): Promise<void> {
  const { fileSystem } = platform
  let kept = withEnding(recovery, '.failed.json')
  try {
    if (await fileSystem.exists(kept)) kept = withEnding(recovery, `-${Date.now()}.failed.json`)
    await fileSystem.rename(recovery, kept)
  } catch (error) {
    console.warn('Unable to set aside the recovery copy', error)
    kept = recovery
  }
  toast.error(
    t('The recovered roadbook could not be opened. The copy was kept at {{path}}', { path: kept }),
    {
      stays: Infinity,
    },
  )
}

/** Whether the copy is now the open roadbook. */
async function openRecovery(store: ProgramStore, autoSave: AutoSave, recovery: string): Promise<boolean> {
  const { filepath, savedAt, recording } = await readSidecar(recovery)
  const isThere = filepath && (await platform.fileSystem.exists(filepath).catch(() => false))
  const ownPath = isThere ? filepath : ''
  const before = store.state.roadbook.roadbook
  try {
    await store.dispatch('openFile', recovery)
  } catch {
    await setAside(recovery)
    return false
  }
  const { roadbook } = store.state.roadbook
  // The user kept the roadbook that was open.
  if (roadbook === before) return false
  if (!roadbook.waypoints.length) {
    await setAside(recovery)
    return false
  }
  if (ownPath) await rememberVersionAt(roadbook, ownPath, Date.parse(savedAt))
  store.commit('restoreRecoveredFile', ownPath)
  if (recording)
    await store
      .dispatch('gpsContinueRecording', { recording, savedAt: Date.parse(savedAt) })
      .catch((error: unknown) => console.error('[gps] the recording does not go on', error))
  // A roadbook that brings the page down must be there after the next start too.
  if (await autoSave.write()) await discardRecovery(recovery)
  return true
}

/** Asks about one copy. Answers whether it has become the open roadbook. */
async function offer(store: ProgramStore, autoSave: AutoSave, path: string): Promise<boolean> {
  const isThere = () => platform.fileSystem.exists(path)
  if (!(await isThere())) return false
  const answer = await askWhatToDo(describe(await readSidecar(path)))
  if (!answer || !(await isThere())) return false
  if (answer === OPEN) return openRecovery(store, autoSave, path)
  await discardRecovery(path)
  return false
}

/** The copies that no window asks about. */
async function unasked(folder: string, names: string[]): Promise<string[]> {
  const { held = [] } = await navigator.locks.query()
  const present = await platform.fileSystem.readDir(folder)
  return names.filter((name) => present.includes(name) && held.every((lock) => lock.name !== name))
}

/**
 * Offers each roadbook that a window left behind, one question at a time. When the browser has ended, all
 * windows come back together: each begins with its own copy and leaves those of the others to them.
 */
export async function offerRecoveries(store: ProgramStore, autoSave: AutoSave): Promise<void> {
  const { fileSystem } = platform
  const folder = platform.app.getPathSync('userData')
  const own = `recovery-${platform.app.windowId}.json`
  let names: string[]
  try {
    names = (await fileSystem.readDir(folder)).filter((name) => RECOVERY_FILE_PATTERN.test(name)).sort()
  } catch (error) {
    return console.warn('Unable to list recovery files', error)
  }
  names.sort((one, other) => Number(other === own) - Number(one === own))
  for (const [index, name] of names.entries()) {
    const isOpen = await navigator.locks.request(name, { ifAvailable: true }, async (lock) =>
      lock ? offer(store, autoSave, fileSystem.joinPath(folder, name)) : false,
    )
    if (!isOpen) continue
    // One recovered roadbook must not cost the next: a window of its own offers what is left.
    const left = await unasked(folder, names.slice(index + 1))
    if (left.length) platform.ipc.send('open-window')
    return
  }
}
