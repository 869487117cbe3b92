import { DEFAULT_MAP_SOURCE_ID } from './preferences'

/** Names that older versions stored. */
const LEGACY_MAP_SOURCE_IDS: Record<string, string> = {
  'google-satellite-roads': 'map-src-google-sat',
  'google-satellite': 'map-src-google-sat',
  'mapbox-satellite-roads': 'map-src-mapbox-sat',
  'mapbox-satellite': 'map-src-mapbox-sat',
  'mapbox-streets': 'map-src-mapbox-streets',
}
const LEGACY_USER_LAYER_PREFIX = 'map-src-user-'

/** The menu id of a stored map source, or the id of a custom tile layer. */
export function migrateMapSourceId(stored: string | null | undefined): string {
  if (!stored) return DEFAULT_MAP_SOURCE_ID
  if (Object.hasOwn(LEGACY_MAP_SOURCE_IDS, stored)) return LEGACY_MAP_SOURCE_IDS[stored]!
  return stored.startsWith(LEGACY_USER_LAYER_PREFIX) ? stored.slice(LEGACY_USER_LAYER_PREFIX.length) : stored
}
