/*
 * Supplies inert answers in the shape of the platform's API, so that code can call common members
 * without a core. `getPlatformAPI` falls back to one shared instance when a test runs without a
 * bridge. Families that are left empty have no members at all, so calling one of theirs throws a
 * TypeError.
 */
import type { PlatformAPI } from './platformAPI'

/** A platform that does nothing, for tests of parts that only mention it. */
export function createNoopPlatformAPI(): PlatformAPI {
  const nothing = async () => undefined
  const emptyText = async () => ''
  // Two functions deep: subscribing returns a remover, which callers may call as usual.
  const noListener = () => () => undefined
  const inert = {
    fileSystem: {},
    clipboard: {},
    dialog: {
      // Answers as if the first button, index 0, had been chosen.
      showMessageBox: async () => ({ response: 0, checkboxChecked: false }),
      showErrorBox: nothing,
      // An empty list here and null below are the answers of a cancelled dialog.
      showOpenDialog: async () => [],
      showSaveDialog: async () => null,
    },
    window: {},
    app: {
      getPathSync: () => '',
      readResourceSync: () => null,
      version: '',
      name: '',
      appPath: '',
      windowId: 0,
      unattended: false,
      isDevelopment: false,
      settings: {},
      preferences: null,
      rewordedTexts: [],
      getVersion: emptyText,
      getName: emptyText,
      getUserDataPath: emptyText,
      getPath: emptyText,
      getAppPath: emptyText,
      getLocale: emptyText,
      quit: nothing,
      addRecentDocument: nothing,
      clearRecentDocuments: nothing,
      relaunch: nothing,
      exit: nothing,
      readResource: async () => null,
      readResourceBuffer: async () => null,
    },
    theme: {
      isDarkMode: nothing,
      shouldUseDarkColors: async () => false,
      getThemeSource: async () => 'system',
      setThemeSource: nothing,
      onThemeChanged: noListener,
      removeThemeListener: () => undefined,
    },
    ipc: {
      send: () => undefined,
      invoke: nothing,
      on: noListener,
      once: () => undefined,
      removeListener: () => undefined,
      removeAllListeners: () => undefined,
    },
    pdf: {},
    telemetry: {},
    zip: {},
    icons: { list: async () => ({ icons: [], isDamaged: false }), pictureSync: () => null },
    credentials: { get: async () => null, set: async () => true, delete: nothing },
    osPlatform: typeof process === 'undefined' ? '' : process.platform,
  }
  // The cast goes through `unknown` because the empty families lack required members, so the type
  // checker does not report a member missing here.
  return inert as unknown as PlatformAPI
}
