import type { PreferenceChanges } from '@/configs/preferences'
import type { Format } from '@/model/types'
import type { AccountAnswer, AccountQuestion, AccountSignature } from '@/types/account'
import type { PublishAnswer, PublishRequest } from '@/types/safetyPlanPublication'
import type {
  FullItineraryPdfPayload,
  ItineraryCsvPayload,
  ItineraryPdfPayload,
  ItineraryPngPayload,
  ItineraryXlsxPayload,
} from '@/types/itineraryDocuments'
import type { CustomTileLayer } from '@/types/map'
import type { TsdSheetData } from '@/serializers/excelTSD/prepareTsdData'
import type { GpsFix } from '@/utils/gps/fix'
import type { GpsPort } from '@/utils/gps/portNames'
import type { GpsState } from '@/utils/gps/service'
import type {
  CropRequest,
  NoGoDetectRequest,
  NoGoDetectResult,
  ReviewContext,
  WaypointCropResult,
} from '@/utils/autoTulip/messages'
import type { Bytes } from './platformAPI'

/** The channels of a family of requests; the last word of each names its member. */
export type FamilyChannels<Family> = Record<string, `platform:${string}:${keyof Family & string}`>

export const memberOf = <Family>(channel: string): keyof Family =>
  channel.slice(channel.lastIndexOf(':') + 1) as keyof Family & string

/** File requests that block the page until they are answered. */
export const FS_SYNC_CHANNELS = {
  READ_FILE_SYNC: 'platform:fs:readFileSync',
  READ_FILE_BUFFER_SYNC: 'platform:fs:readFileBufferSync',
  WRITE_FILE_SYNC: 'platform:fs:writeFileSync',
  EXISTS_SYNC: 'platform:fs:existsSync',
  MKDIR_SYNC: 'platform:fs:mkdirSync',
  STAT_SYNC: 'platform:fs:statSync',
  UNLINK_SYNC: 'platform:fs:unlinkSync',
} as const

export const FS_CHANNELS = {
  READ_FILE: 'platform:fs:readFile',
  READ_FILE_BUFFER: 'platform:fs:readFileBuffer',
  WRITE_FILE: 'platform:fs:writeFile',
  APPEND_FILE: 'platform:fs:appendFile',
  READ_DIR: 'platform:fs:readDir',
  EXISTS: 'platform:fs:exists',
  MKDIR: 'platform:fs:mkdir',
  UNLINK: 'platform:fs:unlink',
  RENAME: 'platform:fs:rename',
  COPY_FILE: 'platform:fs:copyFile',
  STAT: 'platform:fs:stat',
  MKDTEMP: 'platform:fs:mkdtemp',
  SHOW_OPEN_DIALOG: 'platform:fs:showOpenDialog',
  SHOW_SAVE_DIALOG: 'platform:fs:showSaveDialog',
  GET_USER_DATA_PATH: 'platform:fs:getUserDataPath',
} as const

export const CLIPBOARD_CHANNELS = {
  READ_TEXT: 'platform:clipboard:readText',
  WRITE_TEXT: 'platform:clipboard:writeText',
  READ_RTF: 'platform:clipboard:readRTF',
  WRITE_RTF: 'platform:clipboard:writeRTF',
  READ_HTML: 'platform:clipboard:readHTML',
  WRITE_HTML: 'platform:clipboard:writeHTML',
  READ_IMAGE: 'platform:clipboard:readImage',
  WRITE_IMAGE: 'platform:clipboard:writeImage',
  AVAILABLE_FORMATS: 'platform:clipboard:availableFormats',
  WRITE: 'platform:clipboard:write',
  READ_CUSTOM: 'platform:clipboard:readCustom',
  WRITE_CUSTOM: 'platform:clipboard:writeCustom',
  CLEAR: 'platform:clipboard:clear',
} as const

export const DIALOG_CHANNELS = {
  SHOW_MESSAGE_BOX: 'platform:dialog:showMessageBox',
  SHOW_ERROR_BOX: 'platform:dialog:showErrorBox',
  SHOW_OPEN_DIALOG: 'platform:dialog:showOpenDialog',
  SHOW_SAVE_DIALOG: 'platform:dialog:showSaveDialog',
} as const

export const WINDOW_CHANNELS = {
  GET_TITLE: 'platform:window:getTitle',
  SET_TITLE: 'platform:window:setTitle',
  SET_PROGRESS_BAR: 'platform:window:setProgressBar',
  CLOSE: 'platform:window:close',
  DESTROY: 'platform:window:destroy',
  OPEN_EXTERNAL: 'platform:window:openExternal',
  GET_CURRENT_WINDOW_ID: 'platform:window:getCurrentWindowId',
  MINIMIZE: 'platform:window:minimize',
  MAXIMIZE: 'platform:window:maximize',
  IS_MAXIMIZED: 'platform:window:isMaximized',
  SET_FULL_SCREEN: 'platform:window:setFullScreen',
  FOCUS: 'platform:window:focus',
  CAPTURE_PAGE: 'platform:window:capturePage',
} as const

export const APP_CHANNELS = {
  GET_VERSION: 'platform:app:getVersion',
  GET_NAME: 'platform:app:getName',
  GET_USER_DATA_PATH: 'platform:app:getUserDataPath',
  GET_PATH: 'platform:app:getPath',
  GET_APP_PATH: 'platform:app:getAppPath',
  QUIT: 'platform:app:quit',
  ADD_RECENT_DOCUMENT: 'platform:app:addRecentDocument',
  CLEAR_RECENT_DOCUMENTS: 'platform:app:clearRecentDocuments',
  GET_LOCALE: 'platform:app:getLocale',
  RELAUNCH: 'platform:app:relaunch',
  EXIT: 'platform:app:exit',
  READ_RESOURCE: 'platform:app:readResource',
  READ_RESOURCE_BUFFER: 'platform:app:readResourceBuffer',
} as const

export const APP_SYNC_CHANNELS = {
  READ_RESOURCE_SYNC: 'platform:app:readResourceSync',
  /** Asked once by each page's bridge when it starts. */
  GET_SYNC_INFO: 'platform:app:getSyncInfo',
} as const

export const THEME_CHANNELS = {
  IS_DARK_MODE: 'platform:theme:isDarkMode',
  SHOULD_USE_DARK_COLORS: 'platform:theme:shouldUseDarkColors',
  GET_THEME_SOURCE: 'platform:theme:getThemeSource',
  SET_THEME_SOURCE: 'platform:theme:setThemeSource',
} as const
/** Sent by the core to every page. */
export const THEME_BROADCASTS = {
  CHANGED_EVENT: 'platform:theme:changed',
} as const

export const PDF_CHANNELS = {
  WRITE_PDF_TO_FILE: 'platform:pdf:writePDFToFile',
  GET_TEMP_PATH: 'platform:pdf:getTempPath',
  GET_TEMP_FILE_PATH: 'platform:pdf:getTempFilePath',
} as const

export const ZIP_CHANNELS = {
  CREATE_KMZ: 'platform:zip:createKmz',
  EXTRACT_KML: 'platform:zip:extractKml',
} as const

export const CREDENTIAL_CHANNELS = {
  GET: 'platform:credentials:get',
  SET: 'platform:credentials:set',
  DELETE: 'platform:credentials:delete',
} as const

export const ICON_CHANNELS = {
  LIST: 'platform:icons:list',
  ADD: 'platform:icons:add',
  APPEND: 'platform:icons:append',
  REMOVE: 'platform:icons:remove',
  REARRANGE: 'platform:icons:rearrange',
} as const
export const ICON_SYNC_CHANNELS = {
  PICTURE_SYNC: 'platform:icons:pictureSync',
} as const

/** One item's state in the page's "menu" message; an absent field leaves the item as it is. */
export interface MenuItemState {
  id: string
  visible?: boolean
  enabled?: boolean
  checked?: boolean
  /** Only on "waypoint-number-on-map": the item speaks of distances in place of numbers. */
  distanceMode?: boolean
  /** Only on "roadbook-show-cap": decides which Roadbook items the menu offers. */
  format?: Format
}

export interface ToastRequest {
  type: 'success' | 'error' | 'warning' | 'info'
  /** Already translated by the core. */
  message: string
}

export interface MapSourceRequest {
  menuId?: string
  source: 'google-satellite-roads' | 'mapbox-satellite-roads' | 'mapbox-streets' | 'custom-tile'
  name?: string
  /** An XYZ tile address with {z}, {x} and {y}. */
  url?: string
  /** Rows count from the south. */
  tms?: boolean
  maxzoom?: number
  saveAndRebuildMenu?: boolean
}

/** One use of the program, as it is counted. */
export interface UsageEvent {
  name: string
  parameters: Record<string, unknown>
  /** Tells installations apart, and nothing else. */
  clientId: string
  /** Comes from the program's own makers. */
  isInternal: boolean
}

/** One-way messages from a page to the core, with their arguments. */
export interface PageMessages {
  /** Has the core ask for another check of the sign-in, some seconds later. */
  'check-sign-in-later': []
  'fetch-account-roadbooks': []
  /** A further editor, with nothing in it. */
  'open-window': []
  /** Once, when the page has mounted its interface. */
  'page-ready': []
  /** What a window changed in the preferences. One way, since nothing may block a page that is closing. */
  'preferences-changed': [changes: PreferenceChanges]
  /** The page keeps its window open until its user has answered for the unsaved changes. */
  'unload-held': []
  'unload-answered': [leaves: boolean]
  /** The open file's base name, or an empty text. */
  'filename-changed': [name: string]
  /** JSON text of a `MenuItemState` list. */
  menu: [states: string]
  'rebuild-menu': [customTileLayers?: CustomTileLayer[]]
  'rerender-menu': [recentFiles: string[]]
  'language-loaded': [locale: string]
  'open-in-browser': [address: string]
  'show-notification': [notice: { title: string; body: string }]
  'force-map-style-reload': []
  'save-pdf': [request: { lastOpenDir?: string; filepath?: string }]
  /** With a path the workbook is written there, else where the user says. */
  'generate-tsd-sheet': [sheet: TsdSheetData & { dir: string; filename: string }, path?: string]
  'save-itinerary-pdf': [itinerary: ItineraryPdfPayload]
  'save-itinerary-full-pdf': [itinerary: FullItineraryPdfPayload]
  'save-itinerary-xlsx': [itinerary: ItineraryXlsxPayload]
  'save-itinerary-csv': [itinerary: ItineraryCsvPayload]
  'save-itinerary-png': [itinerary: ItineraryPngPayload]
  /** How an order has ended: the reason of its failure, or an empty text, and what the page has warned of. */
  'order-ended': [orderId: number, failure: string, warnings?: string[]]
  'usage-event': [event: UsageEvent]
  /** Lines for the log of drafted tulips. */
  'auto-tulip-log': [lines: string[]]
  'download-and-install': []
  'confirm-restart-for-update-ack': [requestId: string]
  'confirm-restart-for-update-reply': [requestId: string, agreed: boolean]
}

/** One-way messages from the core to a page, with their arguments. */
export interface CoreMessages {
  'check-sign-in': []
  /** Runs a store action; its failure is the action's own to report. */
  dispatch: [action: string, payload?: unknown]
  /** Runs a store mutation. */
  commit: [mutation: string, ...args: unknown[]]
  /** Another message of this table, whose end the core waits for. */
  order: [orderId: number, channel: string, ...args: unknown[]]
  /** The program is about to end without a question: what is unsaved must be in the page's auto-saved copy. */
  'keep-copy': []
  undo: []
  redo: []
  'select-all': []
  'delete-selection': []
  'toggle-bbox-mode': []
  /** A map command by the letter of its shortcut. */
  key: [letter: 'm' | 'n' | 'r' | 'z']
  'show-property-pane': []
  'show-toast': [toast: ToastRequest]
  'update-menu': []
  /** The user's icons are no longer the same; some window may have changed them. */
  'icons-changed': []
  'language-changed': [locale: string]
  'set-map-source': [request: MapSourceRequest]
  'remove-custom-tile-layer': [layerId: string]
  'toggle-digital-roads-fullzoom': []
  'force-map-style-reload': []
  'pdf-preview': [pageSize?: string]
  /** The path chosen for the roadbook's PDF, or nothing. */
  'pdf-complete': [path?: string]
  /** With a path the workbook is written there, without a question. */
  'prepare-tsd-sheet': [path?: string]
  'tsd-exported': []
  /** The workbook is written, to this path; an empty text where none is. */
  'tsd-complete': [path: string]
  'telemetry-track': [event: string, parameters?: Record<string, unknown>]
  'save-render-timing-report': []
  'reset-render-timing': []
  'confirm-restart-for-update': [requestId: string]
  'restart-for-update-abandoned': []
  'gps:evt:fix': [fix: GpsFix]
  'gps:evt:state': [state: GpsState, detail: string]
  'gps:evt:sentence': [line: string]
  'auto-tulip-review:context': [context: ReviewContext]
}

/** Requests of single features, sent through the `ipc` family and answered by the core. */
export interface FeatureRequests {
  'account:ask'(question: AccountQuestion, body: unknown, signature?: AccountSignature): AccountAnswer
  'safety-plan:publish'(request: PublishRequest, signature: AccountSignature): PublishAnswer
  'gps:listPorts'(): GpsPort[]
  'gps:connect'(path: string): { ok: true } | { ok: false; error: string }
  'gps:disconnect'(): { ok: true }
  'gps:diagnostics'(): string
  /** Where the receiver has been since this time, in milliseconds since 1970, and whether it is still there. */
  'gps:drivenSince'(time: number): { fixes: GpsFix[]; goesOn: boolean }
  /** A map tile from a server that answers programs but no pages. */
  'map:tile'(address: string): { status: number; data: Bytes }
  'auto-tulip:detect-nogo'(request: NoGoDetectRequest): NoGoDetectResult
  'auto-tulip-review:request-crops'(waypoint: CropRequest): WaypointCropResult
}
