import { kindOf, type FileKind } from '@/model/fileKinds'
import type { Format, Route } from '@/model/types'
import { deviceLabel, isGpxDevice } from '@/serializers/openrally/deviceProfiles'
import { isNumber } from '@/utils/data/isNumber'
import { mapHostOf } from '@/utils/map/publicTileServices'
import { track } from './telemetry'

/*
 * What is counted about the program's use. A parameter is a word of a fixed list or the size class
 * of a count: never a path, a name, an address or any other text of the user's.
 */

const EVENTS = {
  ROADBOOK_OPENED: 'roadbook_opened',
  ROADBOOK_FORMAT_CHANGED: 'roadbook_format_changed',
  ROADBOOK_EXPORTED: 'roadbook_exported',
  ROADBOOK_IMPORTED: 'roadbook_imported',
  MAP_SOURCE_SELECTED: 'map_source_selected',
  MAP_LAYER_CHANGED: 'map_layer_changed',
  FEATURE_USED: 'feature_used',
} as const

/** The account that counts has a dimension registered under each of these names. */
const PARAMS = {
  FORMAT: 'roadbook_format',
  FROM_FORMAT: 'from_format',
  TO_FORMAT: 'to_format',
  EXPORT_FORMAT: 'export_format',
  IMPORT_FORMAT: 'import_format',
  DEVICE: 'export_device',
  EXPORT_TARGET: 'export_target',
  MAP_SOURCE: 'map_source',
  MAP_HOST: 'map_host',
  LAYER: 'map_layer',
  LAYER_STATE: 'layer_state',
  FEATURE: 'feature',
  SIZE_BUCKET: 'roadbook_size',
} as const

type ValueOf<T> = T[keyof T]

export type ExportFormat = 'pdf' | 'openrally_gpx' | 'plain_gpx' | 'kml' | 'kmz' | 'ertf_csv' | 'tsd_xlsx'
export type ImportOrigin = 'vl2' | 'gpx' | 'kml' | 'rivernotes' | 'tulip'
export type MapLayerName =
  | 'digital_roads'
  | 'digital_roads_full_zoom'
  | 'elevation_shading'
  | 'speed_limits'
  | 'restricted_zones'
  | 'track_colors'
  | 'overlay_file'
export type FeatureName =
  | 'auto_tulip'
  | 'custom_map_added'
  | 'elevation_profile'
  | 'follow_roads'
  | 'gps_recorder'
  | 'gps_validator'
  | 'remove_extra_track_points'

/** Trackers that take a table, by the word that the export menu sends. */
const TABLE_DEVICES: Record<string, string> = { unik4: 'ERTF Unik4', legacy: 'ERTF' }

const BUILTIN_MAP_SOURCES = [
  'google-sat',
  'mapbox-sat',
  'mapbox-streets',
  'google-terrain',
  'google-streets',
  'ign-topo',
  'ign-sat',
  'osm-france',
  'ign-spain',
  'maaamet-map',
  'maaamet-hybrid',
  'maaamet-grey',
  'maaamet-ortho',
  'opentopomap',
  'cyclosm',
  'openstreetmap',
  'esri-img',
  'esri-topo',
  'usgs-topo',
]

const FORMATS: unknown[] = ['road_rally', 'cross_country_dakar', 'cross_country'] satisfies Format[]
const formatOf = (format: unknown) => (FORMATS.includes(format) ? format : 'cross_country')

const SIZES: [atMost: number, bucket: string][] = [
  [0, '0'],
  [50, '1-50'],
  [200, '51-200'],
  [500, '201-500'],
  [2000, '501-2000'],
]

export function sizeBucket(count: unknown): string {
  if (!isNumber(count)) return '0'
  return SIZES.find(([atMost]) => count <= atMost)?.[1] ?? '2000+'
}

export function deviceOf(device: unknown): string {
  if (typeof device !== 'string' || !device) return 'none'
  if (isGpxDevice(device)) return deviceLabel(device)
  return Object.hasOwn(TABLE_DEVICES, device) ? TABLE_DEVICES[device]! : 'other'
}

export function mapSourceOf(menuId: unknown, custom?: { tms?: boolean }): string {
  if (custom) return custom.tms ? 'custom_tms' : 'custom_xyz'
  const source = typeof menuId === 'string' ? menuId.replace(/^map-src-/, '') : ''
  return BUILTIN_MAP_SOURCES.includes(source) ? source : 'other'
}

/** The shown waypoints: the size of a roadbook as its author sees it. */
export function visibleWaypointCount(roadbook: Pick<Route, 'waypoints'> | null | undefined): number {
  return roadbook?.waypoints?.filter?.((waypoint) => waypoint?.show === true).length ?? 0
}

/** A kind that is not named here is counted as a roadbook of this program. */
const ORIGINS: Partial<Record<FileKind, ImportOrigin>> = {
  gpx: 'gpx',
  kml: 'kml',
  kmz: 'kml',
  tulip: 'tulip',
  rivernotes: 'rivernotes',
}

export function importFormatOfPath(path: string): ImportOrigin {
  const kind = kindOf(path)
  return (kind && ORIGINS[kind]) ?? 'vl2'
}

function emit(event: ValueOf<typeof EVENTS>, parameters: { [K in ValueOf<typeof PARAMS>]?: unknown }): void {
  const known = Object.entries(parameters).filter(([, value]) => value !== undefined && value !== null)
  track(event, Object.fromEntries(known))
}

export function reportRoadbookOpened(opened: {
  format?: Format
  waypointCount?: number
  importedFrom: ImportOrigin
}): void {
  emit(EVENTS.ROADBOOK_OPENED, {
    [PARAMS.FORMAT]: formatOf(opened.format),
    [PARAMS.SIZE_BUCKET]: sizeBucket(opened.waypointCount),
    [PARAMS.IMPORT_FORMAT]: opened.importedFrom,
  })
}

export function reportFormatChanged(from: Format, to: Format): void {
  emit(EVENTS.ROADBOOK_FORMAT_CHANGED, {
    [PARAMS.FROM_FORMAT]: formatOf(from),
    [PARAMS.TO_FORMAT]: formatOf(to),
  })
}

export function reportExport(written: {
  format: ExportFormat
  device?: string
  roadbookFormat?: Format
  waypointCount?: number
}): void {
  const device = written.device === undefined ? undefined : deviceOf(written.device)
  const toFile = device === undefined || device === 'none' || device === 'Plain GPX'
  emit(EVENTS.ROADBOOK_EXPORTED, {
    [PARAMS.EXPORT_FORMAT]: written.format,
    [PARAMS.DEVICE]: device,
    [PARAMS.EXPORT_TARGET]: toFile ? 'file' : 'rally_device',
    [PARAMS.FORMAT]: written.roadbookFormat && formatOf(written.roadbookFormat),
    [PARAMS.SIZE_BUCKET]: written.waypointCount === undefined ? undefined : sizeBucket(written.waypointCount),
  })
}

export function reportImport(format: ImportOrigin): void {
  emit(EVENTS.ROADBOOK_IMPORTED, { [PARAMS.IMPORT_FORMAT]: format })
}

export function reportMapSource(chosen: { menuId?: string; customUrl?: string; tms?: boolean }): void {
  const custom = chosen.customUrl === undefined ? undefined : { tms: chosen.tms }
  emit(EVENTS.MAP_SOURCE_SELECTED, {
    [PARAMS.MAP_SOURCE]: mapSourceOf(chosen.menuId, custom),
    [PARAMS.MAP_HOST]: custom && mapHostOf(chosen.customUrl),
  })
}

export function reportMapLayer(layer: MapLayerName, state: 'on' | 'off'): void {
  emit(EVENTS.MAP_LAYER_CHANGED, { [PARAMS.LAYER]: layer, [PARAMS.LAYER_STATE]: state })
}

export function reportFeature(feature: FeatureName, roadbookFormat?: Format): void {
  emit(EVENTS.FEATURE_USED, {
    [PARAMS.FEATURE]: feature,
    [PARAMS.FORMAT]: roadbookFormat && formatOf(roadbookFormat),
  })
}
