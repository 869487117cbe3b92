import { CoordFormat, TrackColor, type Format, type HundredthsStyle, type Units } from '@/model/types'
import type { UserCredentials } from '@/types/account'
import type { BuiltinTileLayer, CustomTileLayer, MapPosition } from '@/types/map'

/** Bounds of a window in screen pixels; empty until it was moved for the first time. */
export interface WindowBounds {
  x: number
  y: number
  width: number
  height: number
}

export interface ReleaseNotes {
  version?: string
  /** Markdown. */
  releaseNotes?: string
}

export type Theme = 'system' | 'light' | 'dark'
/** Icon palette below the roadbook, or to its right. */
export type Layout = 'laptop' | 'large'

/** The preferences that last, in the order of the file that keeps them. */
export interface ViewConfig {
  seenMyRoadbooksHelp: boolean
  mapAnimations: boolean
  mapVisible: boolean
  /** False while the map fills the window. */
  roadbookVisible: boolean
  toolsVisible: boolean
  toolsStatus: string
  mapPosition: MapPosition
  mapSatellite: boolean
  mapSatelliteGoogle: boolean
  map3D: boolean
  mapStyle: 'satellite' | 'streets'
  layout: Layout
  /** Pixels, 25 to 75. */
  iconSize: number
  gpsFormat: string
  layoutAssistant: boolean
  confirmDelete: boolean
  pdfPageSize: string
  pdfRollWidth: number
  pdfAlignCenter: boolean
  pdfIncludeLexicon: boolean
  pdfOrganizerVariant: 'clean' | 'with-notes' | 'notes-only'
  pdfHideOrdinal: boolean
  /** Absent while nobody is signed in. */
  user?: UserCredentials
  lastOpenDir: string
  lastExportDir: string
  lastImportDir: string
  windowBounds: WindowBounds | Record<string, never>
  defaultUnits: Units
  defaultCoordFormat: CoordFormat
  theme: Theme
  iconToolbarVisibility: boolean
  releaseNotes: ReleaseNotes
  preferredFormat: Format
  backupOnOpen: boolean
  suppressBgColors: boolean
  showSpeedLimit: boolean
  showDigitalRoads: boolean
  showDigitalRoadsOnFullZoom: boolean
  showTrackDistanceHover: boolean
  showRestrictedZones: boolean
  showElevation: boolean
  showElevationProfile: boolean
  pdfIncludeElevationProfile: boolean
  showOnMapTrackColor: boolean
  mapShowControlIcons: boolean
  mapWaypointNumber: boolean
  language: string
  /** Of the map's labels and of the roadbook's printed texts. */
  mapAndRoadBookLanguage: string
  preferredTrackColor: TrackColor
  showHeadings: boolean
  showCoordinates: boolean
  showDistanceTickMark: boolean
  showAlternateDistance: boolean
  showControlPointDetails: boolean
  showControlPointOrdinals: boolean
  showNeuFrame: boolean
  showHighlight: boolean
  hundredthsStyle: HundredthsStyle
  autoTulipVectorOnly: boolean
  autoTulipWarningDismissed: boolean
  /** Raised to have the tulips of all shown waypoints drafted again. */
  autoTulipRegenerateTrigger: number
  /** Raised to start the review. */
  autoTulipReviewTrigger: number
  /** In the order opened, repeats included. */
  recentFiles: string[]
  /** Roadbooks for which the question about surplus track points is not asked again. */
  trackPointPromptDismissed: string[]
  /** The user's names of the icon folders, by folder id. */
  folderNames: Record<string, string>
  showLanguagePane: boolean
  streetViewToTextBox: boolean
  googleStreetView: boolean
  googleStreetViewStreets: boolean
  /** The one-time closing of Street View has been done. */
  streetViewAutoOpenCleared: boolean
  autoTulipReview: boolean
  autoTulipReviewFocusUuid: string | null
  /** Menu id of the chosen map source, or the id of a custom tile layer. */
  preferredMapSource: string
  customTileLayers: CustomTileLayer[]
  /** Empty for none. */
  activeCustomTileLayerId: string
  activeBuiltinTileLayer: BuiltinTileLayer | null
}

/** What a window changed; null takes a key away. */
export type PreferenceChanges = { [K in keyof ViewConfig]?: ViewConfig[K] | null }

export const DEFAULT_MAP_SOURCE_ID = 'map-src-google-sat'

/** Fresh preferences; file dialogs start in the given folder. */
export function defaultPreferences(home = ''): ViewConfig {
  return {
    seenMyRoadbooksHelp: false,
    mapAnimations: true,
    mapVisible: true,
    roadbookVisible: true,
    toolsVisible: true,
    toolsStatus: 'panel',
    mapPosition: { lat: 39.67218120049277, lon: -119.8069611134801, zoom: 10, pitch: 0, bearing: 0 },
    mapSatellite: true,
    mapSatelliteGoogle: true,
    map3D: true,
    mapStyle: 'satellite',
    layout: 'laptop',
    iconSize: 25,
    gpsFormat: 'DD.DDD',
    layoutAssistant: true,
    confirmDelete: true,
    pdfPageSize: 'A5',
    pdfRollWidth: 1,
    pdfAlignCenter: false,
    pdfIncludeLexicon: true,
    pdfOrganizerVariant: 'clean',
    pdfHideOrdinal: false,
    user: undefined,
    lastOpenDir: home,
    lastExportDir: '',
    lastImportDir: '',
    windowBounds: {},
    defaultUnits: 'metric',
    defaultCoordFormat: CoordFormat.degrees_decimal_minutes,
    theme: 'system',
    iconToolbarVisibility: true,
    releaseNotes: {},
    preferredFormat: 'cross_country',
    backupOnOpen: true,
    suppressBgColors: false,
    showSpeedLimit: true,
    showDigitalRoads: true,
    showDigitalRoadsOnFullZoom: false,
    showTrackDistanceHover: true,
    showRestrictedZones: false,
    showElevation: true,
    showElevationProfile: true,
    pdfIncludeElevationProfile: true,
    showOnMapTrackColor: true,
    mapShowControlIcons: true,
    mapWaypointNumber: true,
    language: 'en',
    mapAndRoadBookLanguage: 'en',
    preferredTrackColor: TrackColor.fia,
    showHeadings: true,
    showCoordinates: true,
    showDistanceTickMark: true,
    showAlternateDistance: false,
    showControlPointDetails: false,
    showControlPointOrdinals: true,
    showNeuFrame: true,
    showHighlight: true,
    hundredthsStyle: 'on',
    autoTulipVectorOnly: false,
    autoTulipWarningDismissed: false,
    autoTulipRegenerateTrigger: 0,
    autoTulipReviewTrigger: 0,
    recentFiles: [],
    trackPointPromptDismissed: [],
    folderNames: {},
    showLanguagePane: true,
    streetViewToTextBox: false,
    googleStreetView: false,
    googleStreetViewStreets: false,
    streetViewAutoOpenCleared: true,
    autoTulipReview: false,
    autoTulipReviewFocusUuid: null,
    preferredMapSource: DEFAULT_MAP_SOURCE_ID,
    customTileLayers: [],
    activeCustomTileLayerId: '',
    activeBuiltinTileLayer: null,
  }
}

export const PREFERENCE_KEYS = Object.keys(defaultPreferences()) as (keyof ViewConfig)[]
