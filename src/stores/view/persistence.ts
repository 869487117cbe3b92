import { platform } from '@/api/platformAPI'
import { PREFERENCE_KEYS, type PreferenceChanges, type ViewConfig } from '@/configs/preferences'
import type { ViewState } from './types'

const DEBOUNCE_MS = 2000

let enabled = true
let timer: ReturnType<typeof setTimeout> | undefined
/** Each preference as the core knows it, as JSON. */
let known = new Map<keyof ViewConfig, string | undefined>()

/** The sign-in token stays out of the preferences. */
function storedText(state: ViewState, key: keyof ViewConfig): string | undefined {
  if (key !== 'user' || !state.user) return JSON.stringify(state[key])
  const { authentication_token: _, ...account } = state.user
  return JSON.stringify(account)
}

/** Takes the present preferences for those that the core holds. */
export function noteStoredPreferences(
  state: ViewState,
  keys: readonly (keyof ViewConfig)[] = PREFERENCE_KEYS,
): void {
  for (const key of keys) known.set(key, storedText(state, key))
}

/** Hands the core what this window changed; the core writes the file. */
export function writeStateFile(state: ViewState): void {
  clearTimeout(timer)
  timer = undefined
  if (!enabled) return
  const now = new Map(PREFERENCE_KEYS.map((key) => [key, storedText(state, key)]))
  const changed = PREFERENCE_KEYS.filter((key) => now.get(key) !== known.get(key))
  const changes = Object.fromEntries(changed.map((key) => [key, JSON.parse(now.get(key) ?? 'null')]))
  platform.ipc.send('preferences-changed', changes as PreferenceChanges)
  known = now
}

/** Writes two seconds after the last call. */
export function debouncedWriteState(state: ViewState): void {
  clearTimeout(timer)
  timer = setTimeout(() => writeStateFile(state), DEBOUNCE_MS)
}

/** For the rest of the page's life nothing is written. */
export function stopWritingPreferences(): void {
  enabled = false
  clearTimeout(timer)
}
