import type {
  Layout,
  PreferenceChanges,
  ReleaseNotes,
  Theme,
  ViewConfig,
  WindowBounds,
} from '@/configs/preferences'
import type { LayeredElement } from '@/model/elements'
import type { IconRecord, IconTab } from '@/model/icons/iconRecord'
import type { SafetyCategory } from '@/model/safety/types'
import type { FiaEventDetails, Format, LatLng, SafetyPlanPublication } from '@/model/types'
import type { UserCredentials } from '@/types/account'
import type { BuiltinTileLayer, MapPosition, OverlayFile, OverlayMarker, OverlayPosition } from '@/types/map'
import type { Command } from '@/utils/route/commands/command'
import type { WaypointReference } from '../roadbook/changeWaypoint'

/** A notice after an import from another roadbook program. */
export interface ImportWarning {
  software?: string
  /** Lines joined by "; ". */
  summary?: string
}

export interface BrushSettings {
  outlineThickness: number
  outlineColor: string
  fill: boolean
  fillColor: string
  smoothness: number
}

/** The pencil's settings, edited in place by its pane. */
export interface BrushOptions {
  options: BrushSettings
}

/** What the properties pane edits, and where it opens. */
export interface PropertyPaneData {
  /** The waypoint that it belongs to. */
  t_uuid?: string
  obj?: (LayeredElement | IconRecord | BrushOptions) & { options?: object }
  /** Pixels as a number or with "px", or a share of the window with "%". */
  css?: { left: number | string; top: number | string }
  /** Draws the cell that the icon stands in. */
  renderAll?: (force: boolean) => void
  /** The step that has just put the icon there. */
  drop?: Command
}

export interface DrawingTool {
  name: 'select' | 'text' | 'pencil' | 'brush'
  opt: Record<string, unknown>
}

/** A road type on its way from the toolbar to a tulip. */
export interface DragTool {
  name?: string
  opt?: unknown
}

export interface SafetyPublishSeed {
  /** The plan that the roadbook has published last. */
  published?: SafetyPlanPublication
  pageSize: 'A4' | 'Letter'
  includeTrack: boolean
  eventCode: string
  name: string
  canUpload: boolean
}

/** The safety planner's tool; with "none" and "select" the pointer selects and moves. */
export type GeoSafetyDrawingMode = 'none' | 'select' | 'icon' | 'label' | 'polygon' | 'tapeline'

/** What is open, chosen and preferred in a page; the preferences among it last. */
export interface ViewState extends ViewConfig {
  shouldUseDarkColors: boolean
  loaderVisible: boolean
  loaderText: string

  showPdfPreview: boolean
  showLogin: boolean
  showCustomQR: boolean
  showShortcuts: boolean
  showImportFile: boolean
  /** The track whose import options are asked for. */
  importFilePath: string
  showCustomTileUrlPane: boolean
  showResetPassword: boolean
  showCreateAccount: boolean
  showReleaseNotes: boolean
  showImportWarning: boolean
  showPropertiesPane: boolean
  showRenameFolderPane: boolean
  showDownloadRoadbooksPane: boolean
  showAutoTulipWarning: boolean
  showOverlayManager: boolean

  importWarning: ImportWarning | null
  propertyPaneData: PropertyPaneData
  /** Id of the icon folder that gets a new name. */
  renameFolderId: string | number
  overlayManagerPosition: { x: number; y: number }
  /** Empty while the change-format dialog is closed. */
  changeFormatTarget: Format | ''
  /** Version whose release notes were closed in this run. */
  skippedUpdateVersion: string | null
  gpsRecorderOpen: boolean
  gpsRecorderMode: 'record' | 'validate'

  showItineraryPane: boolean
  showOrganizerNotes: boolean
  showOrganizerPlanOnly: boolean
  showCrewArrivalModal: boolean
  crewArrivalModalData: { t_uuid: string; currentTime: string }
  showOrgNotesSpeedModal: boolean
  orgNotesSpeedModalData: { waypointUuid: string; isDss: boolean; currentSpeed: number }
  showStageStartTimeModal: boolean
  stageStartTimeModalData: { currentTime: string }
  showFiaExportModal: boolean
  fiaExportModalData: FiaEventDetails | null
  showSafetyPublishModal: boolean
  safetyPublishModalData: SafetyPublishSeed | null
  showSafetyPublishedModal: boolean
  safetyPublishedModalData: { url?: string; eventCode?: string } | null

  activeTool: DrawingTool
  /** The empty text after a drop. */
  activeDragTool: DragTool | ''
  brushOptions: BrushOptions

  /** Requests that a view serves and clears: waypoint positions, -1 for none. */
  scrollMapTo: number
  scrollMapToZoom: number | null
  scrollRoadbookTo: number

  iconTabs: IconTab[]
  mapLocked: boolean
  mapSnapToRoads: boolean
  overlayMarkers: { markers: OverlayMarker[]; color: string }[]
  overlayTracks: { coordinates: OverlayPosition[]; color: string }[]
  overlayFiles: OverlayFile[]
  /** Where the palette returns after the full-screen map. */
  toolsPosition?: 'down' | 'side'

  /** Waypoints whose tulips are being drafted now. */
  autoTulipGeneratingUuids: string[]
  /** Every waypoint of the current drafting run. */
  autoTulipGenerateSeen: string[]
  autoTulipGenerateTotal: number
  autoTulipPrepareDone: number
  autoTulipPrepareTotal: number
  /** Raised with every loaded route; a run that began before drops its results. */
  autoTulipGenerationEpoch: number
  backgroundElevationActive: boolean

  geoSafetyModeActive: boolean
  geoSafetyLayerVisible: boolean
  /** The panel that chooses which items are shown. */
  geoSafetyLayerPanelOpen: boolean
  geoSafetyDrawingMode: GeoSafetyDrawingMode
  geoSafetySelectedItemId: string | null
  geoSafetyCurrentIconId: string | null
  geoSafetyCurrentTapeVariant: string
  geoSafetyCurrentZoneKind: string
  /** Of the area or tape that is being drawn. */
  geoSafetyDrawingVertices: LatLng[]
  geoSafetyVisibleCategories: SafetyCategory[]
  geoSafetySearchQuery: string
}

/** The fields that are on or off. */
export type ViewFlag = {
  [K in keyof ViewState]-?: ViewState[K] extends boolean ? K : never
}[keyof ViewState]

export interface PaneMutations {
  showLoader(): void
  hideLoader(): void
  setLoaderText(text: string): void

  showPdfPreview(): void
  hidePdfPreview(): void
  showCustomQR(): void
  hideCustomQR(): void
  showShortcuts(): void
  hideShortcuts(): void
  /** Asks for the options of a track's import. */
  showImportFile(path: string): void
  hideImportFile(): void
  hideImportWarning(): void
  showPropertiesPane(data: PropertyPaneData & WaypointReference): void
  hidePropertiesPane(): void
  openChangeFormatModal(target?: Format): void
  closeChangeFormatModal(): void
  hideLanguagePane(): void
  showReleaseNotes(): void
  updateReleaseNotes(notes?: ReleaseNotes): void
  hideReleaseNotes(): void
  showRenameFolderPane(folderId: string | number): void
  hideRenameFolderPane(): void

  toggleGpsRecorder(): void
  toggleGpsValidator(): void
}

/** The organiser suite's panes; without the suite they stay closed. */
export interface OrganizerMutations {
  toggleItineraryPane(): void
  setShowItineraryPane(show: boolean): void
  toggleOrganizerNotes(): void
  toggleOrganizerNotesOnly(): void
  openOrgNotesSpeedModal(data: ViewState['orgNotesSpeedModalData']): void
  closeOrgNotesSpeedModal(): void
  openStageStartTimeModal(data?: ViewState['stageStartTimeModalData']): void
  closeStageStartTimeModal(): void
  openFiaExportModal(details: FiaEventDetails): void
  closeFiaExportModal(): void
  openSafetyPublishModal(seed: SafetyPublishSeed): void
  closeSafetyPublishModal(): void
  openSafetyPublishedModal(data?: { url?: string; eventCode?: string }): void
  closeSafetyPublishedModal(): void
}

export interface PreferenceMutations {
  loadState(): void
  saveState(): void
  disableStatePersistence(): void
  /** Takes over what another window changed in the preferences that all windows share. */
  adoptPreferences(news: PreferenceChanges): void

  setLayout(layout: Layout): void
  shrinkIcons(): void
  growIcons(): void
  setWindowBounds(bounds: WindowBounds): void
  toggleViewProp(name: ViewFlag): void
  setTheme(theme: Theme): void
  setShouldUseDarkColors(dark: unknown): void
  setLanguage(language: string): void
  setMapAndRoadBookLanguage(language: string): void
  toggleLayoutAssistant(): void
  setLayoutAssistant(on: boolean): void
  setBackgroundElevationActive(active: boolean): void
  toggleWaypointControlIcons(): void
  toggleWaypointNumber(): void
  toggleOnMapTrackColor(): void
  toggleSreetViewToTextBox(): void
  toggleMapSnapToRoads(): void
  setMapSnapToRoads(on: boolean): void
  setMapLock(locked: boolean): void
  setFolderName(folder: { id: string | number; name: string }): void
}

export interface AccountMutations {
  showLogin(): void
  hideLogin(): void
  toggleShowResetPassword(): void
  toggleShowCreateAccount(): void
  showDownloadRoadbooksPane(): void
  hideDownloadPane(): void
  updateCredentials(payload: { user: UserCredentials }): void
  logout(): void
  rerenderMenu(recentFiles: string[]): void
}

export interface MapMutations {
  toggleMapSatellite(): void
  toggleMapSatelliteGoogle(): void
  addCustomTileLayer(layer: { name: string; url: string; tms?: boolean }): void
  removeCustomTileLayer(id: string): void
  setActiveCustomTileLayer(id: string): void
  setActiveBuiltinTileLayer(layer: BuiltinTileLayer | null): void
  setPreferredMapSource(id: string): void
  showCustomTileUrlPane(): void
  hideCustomTileUrlPane(): void
  updateMapPosition(position: MapPosition): void

  toggleGoogleStreetView(open?: boolean): void
  scrollRoadbookTo(index: number): void
  clearRoadbookScrollTo(): void
  scrollMapTo(index: number): void
  scrollMapToWithZoom(index: number): void
  clearMapScrollTo(): void
  clearScrollMapToZoom(): void
}

export interface OverlayMutations {
  showOverlayManager(): void
  hideOverlayManager(): void
  setOverlayManagerPosition(position: { x: number; y: number }): void
  toggleOverlayFileVisibility(id: string): void
  removeOverlayFile(id: string): void
  setOverlayFileColor(payload: { fileId: string; color: string }): void
}

export interface DraftingMutations {
  /** Opens the review on a waypoint, sets it open or closed, or toggles it. */
  toggleAutoTulipReview(target?: string | boolean): void
  toggleAutoTulipVectorOnly(): void
  requestAutoTulipRegeneration(): void
  markAutoTulipGenerating(uuids: string[]): void
  unmarkAutoTulipGenerating(uuids: string[]): void
  setAutoTulipPrepareProgress(progress?: { done?: number; total?: number }): void
  resetAutoTulipGenerating(): void
  showAutoTulipWarning(): void
  hideAutoTulipWarning(): void
  setAutoTulipWarningDismissed(dismissed: boolean): void
}

export interface ToolMutations {
  setActiveTool(tool: DrawingTool): void
  setActiveDragTool(tool: DragTool | ''): void
  applyPreset(payload?: { preset?: string }): void
}

/** What only callers outside the program use. */
export interface KeptViewMutations {
  hideGpsRecorder(): void
  openCrewArrivalModal(data: WaypointReference & { currentTime: string }): void
  closeCrewArrivalModal(): void
  /** The streets of which there are pictures. */
  toggleGoogleStreetViewStreets(): void
  /** Draws all overlays with fewer points, or with 0 as they were read; the tolerance is in degrees. */
  setOverlaySimplification(tolerance: number): void
  /** Of all items on the map. */
  setGeoSafetyLayerVisible(visible: boolean): void
  toggleGeoSafetyLayerVisible(): void
}

export interface GeoSafetyMutations {
  toggleGeoSafetyMode(): void
  setGeoSafetyModeActive(active: boolean): void
  setGeoSafetyDrawingMode(mode: GeoSafetyDrawingMode): void
  setGeoSafetyCurrentIconId(id: string | null): void
  setGeoSafetyCurrentTapeVariant(variant: string): void
  setGeoSafetyCurrentZoneKind(kind: string): void
  setGeoSafetySelectedItemId(id: string | null): void
  addGeoSafetyDrawingVertex(vertex: LatLng): void
  removeLastGeoSafetyDrawingVertex(): void
  clearGeoSafetyDrawingVertices(): void
  setGeoSafetyVisibleCategories(categories: SafetyCategory[]): void
  toggleGeoSafetyCategory(category: SafetyCategory): void
  setGeoSafetyLayerPanelOpen(open: boolean): void
  setGeoSafetySearchQuery(query: string): void
  resetGeoSafetyState(): void
}

export interface ViewMutations
  extends
    PaneMutations,
    OrganizerMutations,
    PreferenceMutations,
    AccountMutations,
    MapMutations,
    OverlayMutations,
    DraftingMutations,
    ToolMutations,
    GeoSafetyMutations,
    KeptViewMutations {}

/** The user's own icons. */
export interface IconActions {
  refreshIconLibrary(): Promise<void>
  addCustomIcon(folderId?: string): Promise<IconRecord[]>
  /** Asks for the file where none is given. */
  importIcons(path?: string): Promise<void>
  exportIcons(): Promise<void>
}

export interface ViewActions extends IconActions {
  /** Full map, roadbook and map, or the other of the two. */
  toggleFullScreenMap(showRoadbook?: boolean): Promise<void>

  /** Signals that the map answers after the action has run. */
  panToRoute(): Promise<void>
  northUp(): Promise<void>
  resetMap(): Promise<void>
  setMapPitch(degrees: number): Promise<void>

  clearOverlay(): Promise<void>
  /** Without a path, asks for files. */
  overlayFile(path?: string): Promise<void>
}
