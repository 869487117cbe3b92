import { EventEmitter } from 'node:events'
import type { BrowserWindow, Runtime } from '@/runtime/runtime'
import { createCoreTranslator, type CoreTranslator } from './translations'

/** Notices between the features of the core. */
export interface CoreEvents {
  /** An editor window's page has loaded, or failed to, and the window is set up. */
  'window-loaded': [window: BrowserWindow]
  /** Every switch of the interface's language. */
  'language-changed': [locale: string]
  /** Something worth counting; never a file's name or content. */
  usage: [event: string, parameters?: Record<string, unknown>]
}

/** What the features of the core share. */
export interface Core {
  readonly runtime: Runtime
  readonly events: EventEmitter<CoreEvents>
  readonly translator: CoreTranslator
  /** From the moment the program begins to quit: windows then close for good and ask nothing. */
  quitting: boolean
  /** A downloaded update is being installed on the way out; nothing may cut that short. */
  installingUpdate: boolean
}

export function createCore(runtime: Runtime): Core {
  const events = new EventEmitter<CoreEvents>()
  const translator = createCoreTranslator(runtime.app.resourcesPath, (locale) =>
    events.emit('language-changed', locale),
  )
  return { runtime, events, translator, quitting: false, installingUpdate: false }
}
