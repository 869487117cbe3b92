import type { MenuItem } from '@/components/shell/HTMLMenu'
import type { EtMarkerType, ReviewStatus, TulipDrawing } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { GeoSafetyItem, WaypointSafetyData } from '@/model/safety/types'
import type {
  CoordFormat,
  FiaEventDetails,
  Format,
  GravelLine,
  HundredthsStyle,
  Route,
  RouteFlag,
  SectionHeader,
  TrackColor,
  Units,
  Waypoint,
} from '@/model/types'
import type { GpxDevice } from '@/serializers/openrally/deviceProfiles'
import type { ImportPrefs } from '@/types/importPrefs'
import type { EventInfo, ParticipantClass } from '@/types/itinerary'
import type { PublishRequest } from '@/types/safetyPlanPublication'
import type { Command } from '@/utils/route/commands/command'
import type { CommandHistory } from '@/utils/route/commands/commandHistory'
import type { RecordedPoint } from '@/utils/route/recording/recordedPoints'
import type { RouteRevisions } from '../revisions'
import type { ViewState } from '../view/types'

/** The open roadbook of a page. */
export interface RoadbookState {
  /** Plain data, never reactive: views depend on `revisions`. */
  roadbook: Route
  /** The same object for the life of the page. */
  revisions: RouteRevisions
  commandHistory: CommandHistory
  /** A save or an export is writing. */
  saving: boolean
  /** There are changes that no save has written. */
  needsSave: boolean
  /** The route's revision when the running save began. */
  revisionInSave?: number
  isUndoing: boolean
  /** Longest stretch between refuelling points, in the route's unit. */
  fuelrange: number
  /** The native file that the roadbook was opened from or saved to; empty for none. */
  filepath: string
  /** Position of the selected waypoint, -1 for none. */
  selectedWptId: number
  /** The other end of a range selection, -1 for none. */
  multiSelectEnd: number
  selectedWptUuid: string
  boundingBoxSelection: number[]
  contextMenuData: MenuItem[]
  contextMenuPosition: { x: number; y: number }
  importPrefs: ImportPrefs
}

export interface ElevationUpdate {
  /** Position of the waypoint. */
  wpId: number
  ele: number | null
}

/** Undoable edits of waypoints. */
export interface WaypointMutations {
  insertWaypoint(waypoint: Waypoint): void
  insertWaypointsAt(payload: { index: number; waypoints: Waypoint[] }): void
  appendWaypoints(waypoints: Waypoint[]): void
  prependWaypoints(waypoints: Waypoint[]): void
  deleteWaypoint(payload: { index: number; selection: number }): void
  deleteBoundingBoxSelection(): void
  /** `itinerary`: what the itinerary keeps in the waypoint's safety record and this edit changes. */
  updateWaypoint(waypoint: Waypoint, itinerary?: WaypointSafetyData): void
  reverseTrack(): void

  unsetWaypointIcon(): void
  toggleWaypointShowCap(): void
  toggleWaypointShowGps(): void
  toggleWaypointShowCapWithId(index: number): void
  toggleWaypointShowGpsWithId(index: number): void
  toggleWaypointShowTick(index?: number): void
  setWaypointShowNumber(show: boolean): void
  rotateWaypointTick(index: number): void
  toggleGravel(payload: { wpId: number; gravel: GravelLine }): void
  shiftSignalStrength(waypoint: Waypoint): void
  resetTulip(): void
}

/** Undoable edits of the distance markers that measure to a later point of the track. */
export interface EtMarkerMutations {
  setETDistanceCapIcons(payload: { trackPointId?: string; type: EtMarkerType }): void
  removeETDistanceCapIcons(payload: { waypoint: Waypoint; index: number }): void
}

/** Undoable edits of the roadbook's header and settings. */
export interface SettingMutations {
  editRoadbookHeader(payload: { property: 'name' | 'description'; text: string }): void
  setTrackColor(color?: TrackColor): void
  setHundredthsStyle(style: HundredthsStyle): void
  toggleRoadbookUnits(units: Units): void
  toggleCoordFormat(format?: CoordFormat): void
  toggleRoadbookSetting(setting: RouteFlag): void
  setHeaderImage(image: string | null): void
  setQRCodeImage(image: string | null): void
}

/** Writes in waypoints. Only those of `updateWaypointHeader` are steps of the history. */
export interface WaypointFieldMutations {
  updateWaypointLight(waypoint: Partial<Waypoint>): void
  updateWaypointHeader<F extends keyof SectionHeader>(payload: {
    waypointId: number
    field: F
    value: SectionHeader[F]
  }): void
  setTulipReviewStatus(payload: { t_uuid: string; status: ReviewStatus }): void
  /** Tulips drafted from road data. No steps: they come while their author does something else. */
  putDraftedTulips(drafts: { t_uuid: string; tulip: TulipDrawing }[]): void
}

/** Writes in the route's own fields. Only those of `updateField` are steps of the history. */
export interface RouteFieldMutations {
  addIconAsset(payload: { hash: string; src: string }): void
  updateRoadbookMetadata(fields: Partial<Route>): void
  updateField(payload: { path: string; value: unknown }): void
}

export interface ElevationMutations {
  updateWaypointElevation(update: ElevationUpdate): void
  updateWaypointElevations(updates: ElevationUpdate[]): void
}

/** Steps through the history, and edits of the whole route after which it begins anew. */
export interface HistoryMutations {
  undoEdit(): void
  /** Undoes a step that came to nothing, and can't be redone. One that is no longer the last stays. */
  takeBackEdit(step: Command | undefined): void
  redoEdit(): void
  /** Only through `rewriteRoute` of `stores/roadbook/rewriteRoute`, which sees to a failure. */
  rewriteRoute(rewrite: (route: Route) => void): void
}

export interface SelectionMutations {
  waypointSelected(index: number): void
  setBoundingBoxSelection(indices: number[]): void
  clearBoundingBoxSelection(): void
}

/** Saving, and the life of the whole state. */
export interface StateMutations {
  saveBegan(): void
  /** What was edited since `saveBegan` stays unsaved. */
  saveSuccessful(): void
  saveFailed(): void
  /** Nothing is being written any more, and the roadbook is as saved or unsaved as it was. */
  saveEnded(): void
  restoreRecoveredFile(path?: string): void
  setState(fields: Partial<RoadbookState>): void
  resetRoadbook(view: Partial<ViewState>): void
  initCommandHistory(view: Partial<ViewState>): void
  updateImportPrefs(prefs: ImportPrefs): void
}

export interface DerivedMutations {
  recalculateDistances(): void
  recalculateTrackTypes(): void
}

/** The stage, its day and its start sequence. */
export interface StageMutations {
  setStageStartTime(time?: string): void
  setStageDate(date?: string): void
  setStageSpeed(speed?: number): void
  setCarDueOffsetMinutes(minutes: number): void
  setCrewArrivalTime(payload: { waypointId: number; time?: string }): void
  setWaypointStageSpeed(payload: { waypointUuid: string; speed: number | null; isDss: boolean }): void
  toggleEventInfoExpanded(): void
  updateEventInfoField<F extends keyof EventInfo>(payload: { field: F; value: EventInfo[F] }): void
  addParticipantClass(participants: ParticipantClass): void
  updateParticipantClass(payload: { classId: string; updates: Partial<ParticipantClass> }): void
  deleteParticipantClass(id: string): void
  reorderParticipantClasses(payload: { fromIndex: number; toIndex: number }): void
}

export interface SafetyMutations {
  updateWaypointSafetyData(payload: { waypointId: number | string; safetyData: WaypointSafetyData }): void
  addGeoSafetyItemToWaypoint(payload: { waypointId: number | string; item: GeoSafetyItem }): void
  updateGeoSafetyItem(payload: {
    itemId: string
    waypointId?: number | string
    updates: Partial<GeoSafetyItem>
  }): void
  moveGeoSafetyItem(payload: { itemId: string; waypointId?: number | string; lat: number; lng: number }): void
  deleteGeoSafetyItemFromWaypoint(payload: { waypointId: number | string; itemId: string }): void
  addStageGeoSafetyItem(payload: { item: GeoSafetyItem }): void
  deleteStageGeoSafetyItem(payload: { itemId: string }): void
}

/** Points that the GPS receiver adds while a track is recorded. */
export interface RecordingMutations {
  appendTrackPoint(point: RecordedPoint): void
  markGpsWaypoint(point: RecordedPoint): void
}

/** What only callers outside the program use, and what edits nothing. */
export interface KeptPageMutations {
  addWaypointLatLonQRCode(index?: number): void
  addWaypointCustomURL(index?: number): void
  setShowCustomUrlInputModal(show: boolean): void
  setActiveDraggingIcon(icon: Partial<IconRecord>): void
  markAsRendered(payload: {
    waypointId: number
    type: 'tulip' | 'notes' | 'organizerNotes'
    elementIdx: number
  }): void
  markSignAsRendered(payload: { waypointId: number }): void
  /** Has every row drawn anew, and calls back when that is done. */
  updateWaypointsComputedKey(callback?: () => void): void
  refreshDayFieldWarnings(): void
}

/** Edits that only callers outside the program make. */
export interface KeptRoadbookMutations {
  deleteWaypointCustomURL(index?: number): void
  overrideSmartTag(waypoint: Pick<Waypoint, 'waypointid' | 'overridenSmartTags'>): void
  setCustomURL(payload: { id?: number; customURL: string }): void
  resetNotes(): void
  updateWaypointSettings(setting: RouteFlag): void
  updateWaypointHeadingSettings(): void
  updateStageGeoSafetyItem(payload: { itemId: string; updates: Partial<GeoSafetyItem> }): void
}

/** Every change of the open roadbook, by the name under which core, menus and tests call it. */
export interface RoadbookMutations
  extends
    WaypointMutations,
    EtMarkerMutations,
    SettingMutations,
    WaypointFieldMutations,
    RouteFieldMutations,
    ElevationMutations,
    HistoryMutations,
    SelectionMutations,
    StateMutations,
    DerivedMutations,
    StageMutations,
    SafetyMutations,
    RecordingMutations,
    KeptPageMutations,
    KeptRoadbookMutations {}

/** Edits that take time or ask first. */
export interface EditingActions {
  reverseTrack(): Promise<void>
  toggleRoadbookUnits(units: Units): Promise<void>
  toggleCoordFormat(): Promise<void>
  deleteSelectedWaypoint(): Promise<void>
  deleteBoundingBoxSelection(): Promise<void>
  updateWaypoint(waypoint: Waypoint): Promise<void>
  selectPreviousWaypoint(): Promise<void>
  selectNextWaypoint(): Promise<void>
  addWaypoint(fields: Partial<Waypoint>): Promise<void>
  chooseHeaderImage(): Promise<void>
  chooseQRImage(): Promise<void>
  removeQRImage(): Promise<void>
  clearRecentFiles(): Promise<void>
  clearDirectionsCache(): Promise<void>
  toggleWaypointShowNumber(): Promise<void>
  changeFormat(format: Format): Promise<void>
}

/** Which file to open; without `file` the user is asked. */
export interface OpenRequest {
  file?: string
  /** Extensions without the dot, offered first, and the name of that choice. */
  specificType?: string[]
  specificFilterName?: string
  /** The answers of the import options dialog. */
  prefs?: ImportPrefs
}

/** Where an export goes; without a path the user is asked. */
export interface ExportRequest {
  filePath?: string
}

export interface GpxExportRequest extends ExportRequest {
  /** The plain OpenRally file without one. */
  device?: GpxDevice
  /** The device to count where no profile is named. */
  reportDevice?: string
}

/**
 * Opening, importing, saving and exporting, and the files that the program keeps for itself. Each
 * ends when its file is read or written, or its user has been told why not: the command line waits.
 */
export interface FileActions {
  /** Asks about unsaved changes; rejects when the open roadbook must stay. */
  showSaveMessage(): Promise<void>
  setStyle(format: Format): Promise<void>
  newFile(format?: Format): Promise<void>
  appendTrack(path?: string): Promise<void>
  removeExtraTrackPoints(options?: { skipConfirm?: boolean }): Promise<void>
  prependTrack(path?: string): Promise<void>
  importFileDialog(request?: OpenRequest): Promise<void>
  openFile(request?: string | OpenRequest): Promise<void>
  saveFile(): Promise<void>
  saveFileAs(): Promise<void>
  exportErtfAs(layout?: 'legacy' | 'unik4'): Promise<void>
  exportGpxAs(request?: GpxExportRequest): Promise<void>
  exportKmlAs(request?: ExportRequest): Promise<void>
  exportPdfAs(request: ExportRequest): Promise<void>
  exportKmzAs(request?: ExportRequest): Promise<void>
}

/** Without a path the user is asked where the plan goes. */
export interface PlanPdfRequest {
  filePath?: string
  pageSize?: 'A4' | 'Letter'
}

/** The event's ID seals the plan, as its password. */
export interface PlanWebRequest extends PlanPdfRequest {
  /** What the crew types to open the plan; the event's ID where none is given. */
  password?: string
  eventCode?: string
  includeTrack?: boolean
  /** The plan goes to the service, in place of a file. */
  upload?: { eventCode: string }
}

export interface SafetyPlanActions {
  safetyViewFrame(payload: { index: number }): Promise<void>
  exportSafetyPlanPdf(request?: PlanPdfRequest): Promise<void>
  publishSafetyPlan(): Promise<void>
  exportSafetyPlanWeb(request: PlanWebRequest): Promise<void>
  uploadSafetyPlanBundle(plan: Omit<PublishRequest, 'title'>): Promise<boolean>
}

export interface FiaActions {
  exportFiaDatasetAs(): Promise<void>
  writeFiaDataset(details: FiaEventDetails): Promise<void>
}

/** What takes time: questions, files, exports and heavy edits of the open roadbook. */
export interface RoadbookActions extends EditingActions, FileActions, SafetyPlanActions, FiaActions {}
