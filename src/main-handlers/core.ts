import { EventEmitter } from 'node:events'
import type { Runtime } from '@/runtime/runtime'
import { createPathConfinement, type PathConfinement } from './files/pathConfinement'
import type { PreferencesFile } from './preferences/preferencesFile'
import { createCoreTranslator, type CoreTranslator } from './translations'
import { PageInbox } from './windows/pageMessages'

/** Notices between the features of the core. */
export interface CoreEvents {
  /** An editor window's page has loaded, or failed to. */
  'window-loaded': []
  /** An editor window is gone, loaded or not. */
  'window-closed': []
  /** Every switch of the interface's language. */
  'language-changed': [locale: string]
  /** The user asks whether there is an update. */
  'check-for-updates': []
  /** The user asks for the window in which drafted tulips are reviewed. */
  'review-tulips': []
  /** Something worth counting. */
  usage: [event: string]
}

/** What the features of the core share. */
export interface Core {
  readonly runtime: Runtime
  readonly events: EventEmitter<CoreEvents>
  readonly translator: CoreTranslator
  readonly inbox: PageInbox
  /** Which files pages may touch. */
  readonly confinement: PathConfinement
  /** Settled before the first window opens. */
  readonly preferences: Promise<PreferencesFile>
  /** Nobody sits before the program: it was started to write files. */
  unattended: boolean
  /** From the moment the program begins to quit: windows then close for good and ask nothing. */
  isQuitting: boolean
  /** How far the restart for a downloaded update has come. Nothing may cut the installing short. */
  update: 'none' | 'asking' | 'agreed' | 'installing'
}

export function createCore(
  runtime: Runtime,
  preferences: Promise<PreferencesFile>,
  unattended: boolean,
): Core {
  const events = new EventEmitter<CoreEvents>()
  return {
    runtime,
    events,
    translator: createCoreTranslator(runtime.app.resourcesPath, (locale) =>
      events.emit('language-changed', locale),
    ),
    inbox: new PageInbox(runtime.ipcMain),
    confinement: createPathConfinement((name) => runtime.app.getPath(name)),
    preferences,
    unattended,
    isQuitting: false,
    update: 'none',
  }
}
