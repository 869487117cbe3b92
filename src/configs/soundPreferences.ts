/*
 * Turns a stored record of unknown content into preferences that can be used. Each known key goes
 * through its own check or, where there is none, through a comparison with the type of its
 * default. A check returns the value, a repaired copy or undefined, and undefined leaves the key
 * out of the result. The result is therefore partial, and the caller has to lay it over the
 * defaults.
 */
import { isFields, type Fields } from '@/utils/data/unknownFields'
import { isWebAddress } from '@/utils/pictures/gate'
import { migrateMapSourceId } from './mapSourceIds'
import { defaultPreferences, PREFERENCE_KEYS, type ViewConfig } from './preferences'

/**
 * Supplies the expected type of keys without a check, and the parts that a stored map position
 * lacks.
 */
const usual = defaultPreferences()

/**
 * Undefined means rejected; null is a valid result and is kept.
 */
type Check = (value: unknown) => unknown

const fields = (value: unknown): Fields | undefined => (isFields(value) ? value : undefined)

const oneOf =
  (...choices: unknown[]): Check =>
  (value) =>
    choices.includes(value) ? value : undefined

/**
 * NaN and the infinities have the type number too, but are rejected.
 */
const sameKind =
  (kind: string): Check =>
  (value) =>
    typeof value === kind && (kind !== 'number' || Number.isFinite(value)) ? value : undefined

/**
 * Both ends are allowed: for the icon size 25 and 75 pass, 76 doesn't. NaN fails both comparisons.
 */
const between =
  (least: number, most: number): Check =>
  (value) =>
    typeof value === 'number' && value >= least && value <= most ? value : undefined

/**
 * Drops the items that aren't strings and keeps the rest of the list.
 */
const texts: Check = (value) =>
  Array.isArray(value) ? value.filter((item) => typeof item === 'string') : undefined

/**
 * Called without names, it lets every field with a text through, as the folder names need, whose
 * keys are ids.
 */
const textFields =
  (...names: string[]): Check =>
  (value) => {
    const entries = Object.entries(fields(value) ?? {}).filter(
      ([name, text]) => typeof text === 'string' && (!names.length || names.includes(name)),
    )
    // Something other than a record gives undefined and not an empty record, so that the default
    // stays.
    return fields(value) && Object.fromEntries(entries)
  }

/**
 * Needs a name and a web address. tms becomes a real boolean: only a stored true counts, and a
 * missing one turns false.
 */
const tileLayer = (value: unknown): Fields | undefined => {
  const layer = fields(value)
  return typeof layer?.name === 'string' && typeof layer.url === 'string' && isWebAddress(layer.url)
    ? { ...layer, tms: layer.tms === true }
    : undefined
}

const checks: { [K in keyof ViewConfig]?: Check } = {
  // Mends each part by itself: a position with a good lat and lon but a text as zoom keeps both
  // and gets the default zoom of 10. Unknown parts are dropped.
  mapPosition: (value) => {
    const stored = fields(value)
    if (!stored) return undefined
    const sound = Object.entries(usual.mapPosition).map(([name, value]) => [
      name,
      Number.isFinite(stored[name]) ? stored[name] : value,
    ])
    return Object.fromEntries(sound)
  },
  iconSize: between(25, 75),
  // All four sides or none: a record with only x, y and width is rejected, since a part of the
  // bounds can't place a window.
  windowBounds: (value) => {
    const bounds = fields(value)
    const known = ['x', 'y', 'width', 'height'].filter((side) => Number.isFinite(bounds?.[side]))
    return known.length === 4 ? Object.fromEntries(known.map((side) => [side, bounds![side]])) : undefined
  },
  user: (value) => (typeof fields(value)?.email === 'string' ? value : undefined),
  // Custom layers also need an id, by which the active one is chosen. Unusable layers drop out
  // singly.
  customTileLayers: (value) =>
    Array.isArray(value) ? value.map(tileLayer).filter((layer) => typeof layer?.id === 'string') : undefined,
  // An unusable layer becomes null, the value for no layer.
  activeBuiltinTileLayer: (value) => tileLayer(value) ?? null,
  recentFiles: texts,
  trackPointPromptDismissed: texts,
  folderNames: textFields(),
  releaseNotes: textFields('version', 'releaseNotes'),
  autoTulipReviewFocusUuid: (value) => (typeof value === 'string' ? value : null),
  // Old names are replaced by the present ids here; what isn't a string ends as the default
  // source.
  preferredMapSource: (value) => migrateMapSourceId(typeof value === 'string' ? value : ''),
  mapStyle: oneOf('satellite', 'streets'),
  layout: oneOf('laptop', 'large'),
  theme: oneOf('system', 'light', 'dark'),
  defaultUnits: oneOf('metric', 'statute'),
  defaultCoordFormat: oneOf(0, 1),
  preferredFormat: oneOf('cross_country', 'road_rally', 'cross_country_dakar'),
  preferredTrackColor: oneOf(0, 1, 2),
  hundredthsStyle: oneOf('off', 'on', 'thousandths', 'outline'),
  // Earlier versions stored the text of the choice.
  pdfRollWidth: (value) => oneOf(1, 2, 3, 4, 5, 6, 7, 8)(Number(value)),
  pdfOrganizerVariant: oneOf('clean', 'with-notes', 'notes-only'),
}

/** The known preferences of a stored record whose values can be used; the others keep their defaults. */
export function soundPreferences(stored: unknown): Partial<ViewConfig> {
  const given = fields(stored) ?? {}
  const sound: Fields = {}
  for (const key of PREFERENCE_KEYS) {
    // Absent keys must be skipped before the check, because some checks turn undefined into null
    // or a default, which would then look like a stored choice.
    if (!Object.hasOwn(given, key)) continue
    const value = (checks[key] ?? sameKind(typeof usual[key]))(given[key])
    if (value !== undefined) sound[key] = value
  }
  return sound as Partial<ViewConfig>
}
