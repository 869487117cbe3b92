import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { Route } from '@/model/types'
import type { ProgramStore } from '@/stores'
import { derivedMutations } from '@/stores/roadbook/mutations/derived'
import { recordingMutations } from '@/stores/roadbook/mutations/recording'
import { toast } from '@/toasts'
import { Queue } from '@/utils/data/queue'
import { removeCopy, sidecarOf, type AutosaveMeta } from './autosaveFiles'

const AUTO_SAVE_DEBOUNCE_MS = 5000
const AUTO_SAVE_MAX_WAIT_MS = 30_000

/** Makes the text of a roadbook's file in parts, none of which holds up the typing. */
export type RouteWriter = (route: Route) => Iterable<string> | AsyncIterable<string>

/** Keeps a copy of the unsaved roadbook in the profile folder, for a window that does not end well. */
export class AutoSave {
  private autoSaveTimer: ReturnType<typeof setTimeout> | undefined
  /** When the pending write must happen at the latest; 0 when none is pending. */
  private autoSaveDeadline = 0
  /** The pending write holds something that the author has written. */
  private hasEdits = false
  /** Copies are written and removed one after the other, or a late removal would take a new copy. */
  private readonly queue = new Queue()
  private autoSaveWarned = false
  private autoSaveExists = false
  private stopped = false
  private seenRevision = -1
  private readonly copy: string

  constructor(
    private readonly store: ProgramStore,
    private readonly writeRoute: RouteWriter,
  ) {
    const folder = platform.app.getPathSync('userData')
    this.copy = platform.fileSystem.joinPath(folder, `autosave-${platform.app.windowId}.json`)
  }

  /**
   * Called after every mutation; only one that changed the roadbook moves the next write. A recording that goes on
   * does not hold back the copy of what its author writes meanwhile.
   */
  scheduleAutoSave(mutation: string): void {
    // What is worked out from an edit is told before the edit itself.
    if (this.stopped || Object.hasOwn(derivedMutations, mutation)) return
    const { needsSave, revisions } = this.store.state.roadbook
    if (!needsSave) {
      this.seenRevision = -1
      if (this.autoSaveTimer || this.autoSaveExists) void this.eraseAutoSave()
      return
    }
    if (revisions.route === this.seenRevision) return
    this.seenRevision = revisions.route
    const isRecorded = Object.hasOwn(recordingMutations, mutation)
    // The way since the last copy is known from the receiver, so there must be one to go on from.
    const hasCopy = this.autoSaveExists || this.queue.isBusy || this.autoSaveWarned
    if (isRecorded && !hasCopy) return void this.write()
    if (isRecorded && this.hasEdits) return
    this.hasEdits = !isRecorded

    // Not the time of day, which may be set back by hours.
    const now = performance.now()
    if (this.autoSaveDeadline && now >= this.autoSaveDeadline) return void this.write()
    this.autoSaveDeadline ||= now + AUTO_SAVE_MAX_WAIT_MS
    this.writeLater(Math.min(AUTO_SAVE_DEBOUNCE_MS, this.autoSaveDeadline - now))
  }

  /** Writes a copy that is due without waiting for a pause in the editing; over when it is there. */
  async hurry(): Promise<void> {
    if (this.autoSaveTimer) void this.write()
    await this.queue.settled()
  }

  /** Writes the copy now. False when no copy holds the present roadbook afterwards. */
  async write(): Promise<boolean> {
    this.cancel()
    const { roadbook, needsSave } = this.store.state.roadbook
    if (this.stopped || !needsSave || !roadbook.waypoints.length) return false
    return this.queue.add(() => this.writeCopy())
  }

  /** Ends the copies of this page and removes the last one. */
  async stop(): Promise<void> {
    this.stopped = true
    await this.eraseAutoSave()
  }

  private cancel(): void {
    clearTimeout(this.autoSaveTimer)
    this.autoSaveTimer = undefined
    this.autoSaveDeadline = 0
    this.hasEdits = false
  }

  private writeLater(delay: number): void {
    clearTimeout(this.autoSaveTimer)
    this.autoSaveTimer = setTimeout(
      () => (this.queue.isBusy ? this.writeLater(AUTO_SAVE_DEBOUNCE_MS) : void this.write()),
      delay,
    )
  }

  private async writeCopy(): Promise<boolean> {
    const { roadbook, filepath } = this.store.state.roadbook
    const { recording } = this.store.state.gps
    const { fileSystem } = platform
    const temporary = `${this.copy}.tmp`
    // What is driven while the copy is written comes after it.
    const meta: AutosaveMeta = {
      filepath,
      savedAt: new Date().toISOString(),
      recording: recording.status === 'recording' ? { ...recording } : undefined,
    }
    try {
      // Records are replaced, never changed: this list stays the roadbook of this moment.
      await fileSystem.writeFile(temporary, '')
      for await (const part of this.writeRoute({ ...roadbook, waypoints: roadbook.waypoints.slice() }))
        await fileSystem.appendFile(temporary, part)
      // Before the copy: one without it would not go on with its recording.
      await fileSystem.writeFile(sidecarOf(this.copy), JSON.stringify(meta))
      await fileSystem.rename(temporary, this.copy)
      this.autoSaveExists = true
      this.autoSaveWarned = false
      // Saved meanwhile: the roadbook's own file is the newer one.
      if (!this.store.state.roadbook.needsSave) await this.removeFiles()
      return true
    } catch (error) {
      console.warn('Unable to autosave', error)
      if (!this.autoSaveWarned) toast.warning(t('Auto-Save Failed. Please Save Manually.'))
      this.autoSaveWarned = true
      // On a full disk the roadbook's own file needs the room.
      await fileSystem.unlink(temporary).catch(() => undefined)
      return false
    }
  }

  private eraseAutoSave(): Promise<void> {
    this.cancel()
    this.autoSaveExists = false
    return this.queue.add(() => this.removeFiles())
  }

  private removeFiles(): Promise<void> {
    this.autoSaveExists = false
    return removeCopy(this.copy, 'autosave')
  }
}
