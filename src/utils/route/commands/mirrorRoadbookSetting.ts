import type { ViewConfig } from '@/configs/preferences'
import type { RouteSettings } from '@/model/types'

/** The preferences, as far as they are known. */
export type RoadbookPreferences = Partial<ViewConfig>

/** The view state, or a whole store state that carries it. */
export type PreferenceHolder = RoadbookPreferences & { view?: RoadbookPreferences }

/** What the author chooses for a roadbook becomes the default of the next one. */
export const ROADBOOK_SETTING_TO_PREFERENCE = {
  units: 'defaultUnits',
  coordFormat: 'defaultCoordFormat',
  trackColor: 'preferredTrackColor',
  hundredthsStyle: 'hundredthsStyle',
  showHeadings: 'showHeadings',
  showCoordinates: 'showCoordinates',
  showDistanceTickMark: 'showDistanceTickMark',
  showAlternateDistance: 'showAlternateDistance',
  showControlPointDetails: 'showControlPointDetails',
  showControlPointOrdinals: 'showControlPointOrdinals',
  showNeuFrame: 'showNeuFrame',
  showHighlight: 'showHighlight',
} as const satisfies Partial<Record<keyof RouteSettings, keyof RoadbookPreferences>>

/** What a new roadbook takes over from the preferences that there are. */
export function preferredSettings(preferences: RoadbookPreferences): Partial<RouteSettings> {
  const wishes = Object.entries(ROADBOOK_SETTING_TO_PREFERENCE).map(([setting, name]) => [
    setting,
    preferences[name],
  ])
  return Object.fromEntries(wishes.filter(([, value]) => value != null))
}

type Persister = (view: RoadbookPreferences) => void
let persist: Persister | undefined

/** The view store hands over what writes its preferences to disk. */
export function registerViewPersister(persister: Persister): void {
  persist = persister
}

export function resolveViewState(holder: PreferenceHolder | undefined): RoadbookPreferences | undefined {
  if (typeof holder !== 'object' || holder === null) return undefined
  return holder.view ?? holder
}

export function mirrorRoadbookSetting<K extends keyof RouteSettings>(
  holder: PreferenceHolder | undefined,
  key: K,
  value: RouteSettings[K],
): void {
  if (!Object.hasOwn(ROADBOOK_SETTING_TO_PREFERENCE, key)) return
  const preference = ROADBOOK_SETTING_TO_PREFERENCE[key as keyof typeof ROADBOOK_SETTING_TO_PREFERENCE]
  const view = resolveViewState(holder)
  if (!view) return
  Object.assign(view, { [preference]: value })
  persist?.(view)
}
