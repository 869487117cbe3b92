import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { applicationMenu } from '@/menu'
import type { Editor } from '@/menu/editor'
import { menuStates } from '@/menu/states'
import type { ProgramStore } from '@/stores'
import { canUndoOrRedo } from './undo'

const FRAME_MS = 16

function editorOf(store: ProgramStore): Editor {
  const { roadbook, view } = store.state
  const { roadbook: route, selectedWptId, boundingBoxSelection } = roadbook
  return {
    route,
    view,
    selectedIndex: selectedWptId,
    selected: route.waypoints[selectedWptId],
    hasBoxSelection: boundingBoxSelection.length > 0,
    canUndo: canUndoOrRedo(store, 'undo'),
    canRedo: canUndoOrRedo(store, 'redo'),
  }
}

/** Tells the core the window's title and the state of every menu item that depends on the page. */
export class MenuReport {
  private timer: ReturnType<typeof setTimeout> | undefined
  private lastName: string | undefined
  private lastStates = ''

  constructor(private readonly store: ProgramStore) {
    const sendSoon = () => void (this.timer ??= setTimeout(() => this.sendChanges(), FRAME_MS))
    store.subscribe(sendSoon)
    // What can be undone may be a word in the field that has the focus, or a choice in a dialog.
    for (const use of ['input', 'click', 'focusin', 'focusout']) window.addEventListener(use, sendSoon, true)
    // A shortcut pressed in the same instant finds the menu as the edit has left it.
    const sendAtOnce = () => this.timer !== undefined && this.sendChanges()
    window.addEventListener('keydown', sendAtOnce, true)
  }

  /** Sends everything, also what the core has heard before. */
  updateMenu(): void {
    this.lastName = undefined
    this.lastStates = ''
    this.sendChanges()
  }

  private sendChanges(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    const { filepath } = this.store.state.roadbook
    const name = filepath && platform.fileSystem.basename(filepath)
    if (name !== this.lastName) platform.ipc.send('filename-changed', name)
    this.lastName = name

    const states = JSON.stringify(menuStates(this.entries(), editorOf(this.store)))
    if (states !== this.lastStates) platform.ipc.send('menu', states)
    this.lastStates = states
  }

  private entries() {
    return applicationMenu({
      t,
      version: '',
      isMac: false,
      isDevelopment: false,
      recentFiles: [],
      customTileLayers: this.store.state.view.customTileLayers,
      mapWaypointLabelDistance: false,
      hasRestrictedZones: true,
    })
  }
}
