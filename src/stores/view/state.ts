/*
 * Builds the view state that a page starts with. Each call writes out its nested objects and
 * arrays anew, so that two stores do not share them through this function. The default preferences
 * complete the object, and loadState in preferences.ts later lays the stored values over them.
 */
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { defaultPreferences } from '@/configs/preferences'
import type { ViewState } from './types'

/** The view as a new page shows it. */
export function newViewState(): ViewState {
  // The spread of the defaults stands last, so a preference wins over a field of the same name
  // above it. The scroll requests start at -1 because 0 is a valid waypoint position. loaderText
  // is translated when this runs and does not follow a later change of language. The dialogs' data
  // is a placeholder until an opener replaces it. The brush's smoothness of 5 outlasts a change of
  // preset, since the presets in tools.ts do not set it.
  return {
    shouldUseDarkColors: false,
    loaderVisible: false,
    loaderText: t('Loading...'),

    showPdfPreview: false,
    showLogin: false,
    showCustomQR: false,
    showShortcuts: false,
    showImportFile: false,
    importFilePath: '',
    showCustomTileUrlPane: false,
    showResetPassword: false,
    showCreateAccount: false,
    showReleaseNotes: false,
    showImportWarning: false,
    showPropertiesPane: false,
    showRenameFolderPane: false,
    showDownloadRoadbooksPane: false,
    showAutoTulipWarning: false,
    showOverlayManager: false,

    importWarning: null,
    propertyPaneData: {},
    renameFolderId: 0,
    overlayManagerPosition: { x: 0, y: 0 },
    changeFormatTarget: '',
    skippedUpdateVersion: null,
    gpsRecorderOpen: false,
    gpsRecorderMode: 'record',

    showItineraryPane: false,
    showOrganizerNotes: false,
    showOrganizerPlanOnly: false,
    showCrewArrivalModal: false,
    crewArrivalModalData: { t_uuid: '', currentTime: '' },
    showOrgNotesSpeedModal: false,
    orgNotesSpeedModalData: { waypointUuid: '', isDss: false, currentSpeed: 0 },
    showStageStartTimeModal: false,
    stageStartTimeModalData: { currentTime: '' },
    showFiaExportModal: false,
    fiaExportModalData: null,
    showSafetyPublishModal: false,
    safetyPublishModalData: null,
    showSafetyPublishedModal: false,
    safetyPublishedModalData: null,

    activeTool: { name: 'select', opt: {} },
    activeDragTool: {},
    brushOptions: {
      options: {
        outlineThickness: 3,
        outlineColor: '#000000',
        fill: false,
        fillColor: '#F7E09A',
        smoothness: 5,
      },
    },

    scrollMapTo: -1,
    scrollMapToZoom: null,
    scrollRoadbookTo: -1,

    iconTabs: [],
    mapLocked: false,
    mapSnapToRoads: false,
    overlayMarkers: [],
    overlayTracks: [],
    overlayFiles: [],

    autoTulipGeneratingUuids: [],
    autoTulipGenerateSeen: [],
    autoTulipGenerateTotal: 0,
    autoTulipPrepareDone: 0,
    autoTulipPrepareTotal: 0,
    autoTulipGenerationEpoch: 0,
    backgroundElevationActive: false,

    geoSafetyModeActive: false,
    geoSafetyLayerVisible: true,
    geoSafetyLayerPanelOpen: false,
    geoSafetyDrawingMode: 'none',
    geoSafetySelectedItemId: null,
    geoSafetyCurrentIconId: null,
    geoSafetyCurrentTapeVariant: 'red-white',
    geoSafetyCurrentZoneKind: 'spectator',
    geoSafetyDrawingVertices: [],
    geoSafetyVisibleCategories: ['safety', 'media'],
    geoSafetySearchQuery: '',

    ...defaultPreferences(platform.app.getPathSync('home')),
  }
}
