/*
 * Loads the preferences into the view state and applies the user's changes to them. loadState and
 * adoptPreferences note what the core already holds, so that a later write sends only what
 * differs. The setters change the state first and then plan a delayed write, which several quick
 * changes share. Theme and language also act outside the state, through the platform and
 * spokenLanguage.
 */
import { platform } from '@/api/platformAPI'
import { spokenLanguage } from '@/configs/i18nPage'
import { defaultPreferences, PREFERENCE_KEYS, type Theme, type ViewConfig } from '@/configs/preferences'
import { reportFeature } from '@/services/usage/analytics'
import type { MutationTree } from '../store'
import { restoreToken } from './account'
import { loadIconTabs } from './icons/iconTabs'
import {
  noteStoredPreferences,
  stopWritingPreferences,
  writeStateFile,
  debouncedWriteState,
} from './persistence'
import type { PreferenceMutations, ViewFlag, ViewState } from './types'

const ICON_SIZE = { smallest: 25, largest: 75, step: 5 }

/**
 * Does not wait for the platform; if it refuses, the error is logged and the state keeps the
 * chosen theme.
 */
function applyTheme(theme: Theme): void {
  platform.theme
    .setThemeSource(theme)
    .catch((error: unknown) => console.error('[theme] setThemeSource failed', error))
}

/**
 * Makes a mutation that flips one flag and plans a write. The type admits only names that are both
 * an on-or-off field and a preference.
 */
const toggle =
  (name: ViewFlag & keyof ViewConfig) =>
  (state: ViewState): void => {
    state[name] = !state[name]
    debouncedWriteState(state)
  }

export const preferenceMutations: MutationTree<ViewState, PreferenceMutations> = {
  loadState(state) {
    const stored = platform.app.preferences
    // Later sources win: a stored value replaces the default, and a preference that was not stored
    // keeps it. With nothing stored, the defaults stand alone.
    Object.assign(state, defaultPreferences(platform.app.getPathSync('home')), stored?.preferences)
    // Must come before the changes below. Noted after them, the new values would count as known to
    // the core and writeStateFile would not send them.
    noteStoredPreferences(state)

    // After a recovery the program starts plain; the next start reads the file written by then.
    if (stored && !stored.recovered) {
      // Turns Street View off until the stored flag says that this has been done; after that, the
      // user's own choice survives a start.
      if (stored.preferences.streetViewAutoOpenCleared !== true) {
        state.googleStreetView = false
        state.googleStreetViewStreets = false
        state.streetViewAutoOpenCleared = true
        writeStateFile(state)
      }
      platform.ipc.send('language-loaded', state.language)
    }
    applyTheme(state.theme)
    // The token is left out when preferences are written, so it has to be fetched separately.
    // Nothing waits for it here.
    void restoreToken(state)

    if (state.autoTulipVectorOnly) state.showDigitalRoads = true
    void loadIconTabs(state)
  },
  saveState: writeStateFile,
  disableStatePersistence: stopWritingPreferences,
  adoptPreferences(state, news) {
    // A key that is present but null or undefined goes back to its default below; a key that is
    // absent leaves its preference alone.
    const keys = PREFERENCE_KEYS.filter((key) => key in news)
    const usual = defaultPreferences()
    // Read before the assignment replaces the user, and kept only if the email is the same, so
    // that one account's token does not pass to another.
    const token = news.user?.email === state.user?.email ? state.user?.authentication_token : undefined
    Object.assign(state, Object.fromEntries(keys.map((key) => [key, news[key] ?? usual[key]])))
    // Counts the adopted values as known, so that this window does not send them back.
    noteStoredPreferences(state, keys)
    if (state.user && token) state.user.authentication_token = token
    void restoreToken(state)
    if (keys.includes('folderNames')) void loadIconTabs(state)
  },

  setLayout(state, layout) {
    // The tools become visible again even if they were hidden, below for 'laptop' and at the side
    // for any other layout.
    state.layout = layout
    state.toolsVisible = true
    state.toolsPosition = layout === 'laptop' ? 'down' : 'side'
    debouncedWriteState(state)
  },
  shrinkIcons(state) {
    // Stops at 25: a size of 30 shrinks to 25 and then stays there. growIcons stops at 75 in the
    // same way.
    state.iconSize = Math.max(ICON_SIZE.smallest, state.iconSize - ICON_SIZE.step)
    debouncedWriteState(state)
  },
  growIcons(state) {
    state.iconSize = Math.min(ICON_SIZE.largest, state.iconSize + ICON_SIZE.step)
    debouncedWriteState(state)
  },
  setWindowBounds(state, bounds) {
    state.windowBounds = bounds
    debouncedWriteState(state)
  },

  toggleViewProp(state, name) {
    // The name comes from the core's menu as text.
    if (typeof state[name] !== 'boolean') return
    state[name] = !state[name]
    // Flags that are no preference change for this page only, so they need no write.
    if ((PREFERENCE_KEYS as string[]).includes(name)) debouncedWriteState(state)
  },
  setTheme(state, theme) {
    state.theme = theme
    applyTheme(theme)
    debouncedWriteState(state)
  },
  setShouldUseDarkColors: (state, dark) => void (state.shouldUseDarkColors = Boolean(dark)),
  setLanguage(state, language) {
    spokenLanguage.value = language
    state.language = language
    void loadIconTabs(state)
    debouncedWriteState(state)
  },
  setMapAndRoadBookLanguage(state, language) {
    state.mapAndRoadBookLanguage = language
    debouncedWriteState(state)
  },
  setFolderName(state, { id, name }) {
    // A new object keeps the names of the other folders and replaces an earlier name for this id.
    state.folderNames = { ...state.folderNames, [id]: name }
    state.showRenameFolderPane = false
    debouncedWriteState(state)
  },

  toggleLayoutAssistant: toggle('layoutAssistant'),
  setLayoutAssistant(state, on) {
    state.layoutAssistant = on
    debouncedWriteState(state)
  },
  toggleWaypointControlIcons: toggle('mapShowControlIcons'),
  toggleWaypointNumber: toggle('mapWaypointNumber'),
  toggleOnMapTrackColor: toggle('showOnMapTrackColor'),
  toggleSreetViewToTextBox: toggle('streetViewToTextBox'),

  setBackgroundElevationActive: (state, active) => void (state.backgroundElevationActive = active),
  toggleMapSnapToRoads: (state) => followRoads(state, !state.mapSnapToRoads),
  setMapSnapToRoads: followRoads,
  setMapLock: (state, locked) => void (state.mapLocked = locked),
}

function followRoads(state: ViewState, on: boolean): void {
  // Compares before the assignment, so that only a change from off to on is reported; switching on
  // twice counts once.
  if (on && !state.mapSnapToRoads) reportFeature('follow_roads')
  state.mapSnapToRoads = on
}
