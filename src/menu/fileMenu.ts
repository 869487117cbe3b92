/*
 * Builds the File menu, from opening and importing roadbooks to exporting, printing and work on
 * the track. Clicks are messages made by dispatch, commit or send, except that closing the window
 * and opening a web page call the core. The import, export and device lists are made once at load,
 * while the recent files are made on each call of fileMenu. An item is hidden in two ways: false
 * is fixed for the installation and lets tidy drop it, while a rule is worked out for the editor
 * in front.
 */
import type { FileFilter } from '@/api/platformAPI'
import { organizerSuite } from '@/configs/organizerSuite'
import { settings } from '@/configs/settings'
import { FILE_KINDS, VL_READABLE_TRACK_TYPES, VL_READABLE_VL2_TYPES } from '@/model/fileKinds'
import { deviceLabel, type GpxDevice } from '@/serializers/openrally/deviceProfiles'
import type { MenuInputs } from '.'
import { isRoadRally, type Editor } from './editor'
import { commit, dispatch, never, send, separator, viewToggle, webPage, type MenuEntry } from './entry'

/**
 * Undefined sets no condition, so the item stays; false makes tidy drop it from the menu
 * altogether.
 */
const ofSuite = organizerSuite ? undefined : false
/**
 * Greys out the items that thin or reverse the track while the route has no waypoints; a single
 * one is enough.
 */
const hasPoints = ({ route }: Editor) => route.waypoints.length > 0

/**
 * Splits at slash and backslash, so paths of either style work: '/a/1.vl2' gives '', 'a' and
 * '1.vl2', and the last part is shown.
 */
const baseName = (path: string) => path.split(/[\\/]/).at(-1)

/** Newest first: a file stands where it was opened for the first time. */
function recentFilesMenu(paths: string[]): MenuEntry[] {
  // A Set keeps the first place of a repeated path, and the reversal comes after that: 1, 2, 1
  // becomes 1, 2 and is shown as 2, 1. Opening a file again therefore doesn't move it up. The
  // spread makes a new array, so reverse leaves the caller's list alone.
  const files = [...new Set(paths)].reverse()
  return [
    ...files.map((path) => ({ name: baseName(path), click: dispatch('openFile', path) })),
    ...(files.length ? [] : [{ label: 'No Recent Files', enabled: never }]),
    separator,
    { label: 'Clear Recent', enabled: () => files.length > 0, click: dispatch('clearRecentFiles') },
  ]
}

/**
 * Sets no id; an entry that needs one adds it beside the spread of this result.
 */
const importFile = (label: string, kind: FileFilter): MenuEntry => ({
  label,
  click: dispatch('importFileDialog', { specificType: kind.extensions, specificFilterName: kind.name }),
})

const importMenu: MenuEntry[] = [
  importFile('Import GPX/KML/KMZ File', { name: 'GPX/KML/KMZ', extensions: VL_READABLE_TRACK_TYPES }),
  {
    id: 'file-import-tulip',
    ...importFile('Import Tulip Roadbook (.tlp)', FILE_KINDS.tulip),
  },
  {
    id: 'file-import-rivernotes',
    ...importFile('Import RiverNotes 2 Roadbook (.tvrx/.tprj)', FILE_KINDS.rivernotes),
  },
  {
    id: 'file-import-fia',
    ...importFile('Import FIA Rally Dataset (.json)', FILE_KINDS.fia),
    visible: ofSuite,
  },
]

/**
 * One action, exportGpxAs, serves both GPX items: without a payload for OpenRally, with a device
 * for plain GPX. The three suite items come and go together.
 */
const exportMenu: MenuEntry[] = [
  { id: 'file-export-openrally', label: 'OpenRally GPX...', click: dispatch('exportGpxAs') },
  {
    id: 'file-export-plain-gpx',
    label: 'Plain GPX...',
    click: dispatch('exportGpxAs', { device: 'Plain GPX' }),
  },
  {
    id: 'file-export-kmz',
    label: 'KMZ with Route Details...',
    click: dispatch('exportKmzAs'),
  },
  {
    id: 'file-export-safety-plan',
    label: 'Safety Plan PDF...',
    visible: ofSuite,
    click: dispatch('exportSafetyPlanPdf'),
  },
  {
    id: 'file-publish-safety-plan',
    label: 'Publish Safety Plan to Web...',
    visible: ofSuite,
    click: dispatch('publishSafetyPlan'),
  },
  {
    id: 'file-export-fia',
    label: 'FIA Rally Dataset (.json)...',
    visible: ofSuite,
    click: dispatch('exportFiaDatasetAs'),
  },
  { id: 'file-export-kml', label: 'KML...', click: dispatch('exportKmlAs') },
  {
    id: 'file-export-tsd',
    label: 'TSD and Control Waypoint - Excel Worksheet',
    click: send('prepare-tsd-sheet'),
  },
]

/** Rally computers guide cross-country crews; a road rally is driven without them. */
const guidesCrews = (editor: Editor) => !isRoadRally(editor)

/**
 * The same rule hides and disables, so a road rally offers none of the entries that keep both.
 */
const forCrews = { visible: guidesCrews, enabled: guidesCrews }

/**
 * The text is a name and not a label, so it is shown untranslated. An entry that differs from the
 * rest has to put its own fields after the spread of this result, or they would be overwritten.
 */
const toDevice = (id: string, device: GpxDevice): MenuEntry => ({
  id: `file-export-device-${id}`,
  name: `${deviceLabel(device)}...`,
  click: dispatch('exportGpxAs', { device }),
  ...forCrews,
})

/**
 * Exceptions spread toDevice first and override afterwards. Atalaya's message goes only to a
 * window that is already open, TeamTrack loses the dots after its name, and TerraPirata sets both
 * rules to undefined, which takes away the condition on the format. The ERTF items are written out
 * because they pass reportDevice in place of device, or use another action.
 */
const deviceMenu: MenuEntry[] = [
  {
    ...toDevice('atalaya-experiences', 'Atalaya'),
    click: { ...dispatch('exportGpxAs', { device: 'Atalaya' }), to: 'open window' },
  },
  toDevice('digi-comp', 'Digi Comp'),
  toDevice('enduro-comp', 'Enduro Comp'),
  {
    label: 'ERTF',
    submenu: [
      {
        id: 'file-export-device-ertf-unik4',
        label: 'Unik4 only...',
        click: dispatch('exportGpxAs', { reportDevice: 'unik4' }),
        ...forCrews,
      },
      {
        id: 'file-export-device-ertf-unik4-old',
        label: 'Unik4 (old CSV) only...',
        click: dispatch('exportErtfAs', 'unik4'),
        ...forCrews,
      },
      {
        id: 'file-export-device-ertf',
        label: 'All others...',
        click: dispatch('exportErtfAs'),
        ...forCrews,
      },
    ],
  },
  toDevice('f2ry1000', 'F2RY1000'),
  toDevice('garmin', 'Garmin'),
  toDevice('iris', 'IRIS'),
  toDevice('racingtrax', 'RacingTrax'),
  toDevice('rally-comp', 'Rally Comp'),
  toDevice('rally-blitz', 'Rally Blitz'),
  toDevice('rallysafe', 'RallySafe'),
  toDevice('roadbook-project', 'RBP'),
  toDevice('sporttrax', 'Sporttrax'),
  {
    label: 'Stella',
    submenu: [toDevice('stella', 'Stella'), toDevice('stella-anube', 'StellaAnube')],
  },
  { ...toDevice('teamtrack', 'TeamTrack'), name: deviceLabel('TeamTrack') },
  // Reads road rallies too.
  { ...toDevice('terrapirata', 'TerraPirata'), visible: undefined, enabled: undefined },
  toDevice('towerone', 'TowerOne'),
  toDevice('vds-racing', 'VDS Racing'),
  toDevice('yb-tracking', 'YB Tracking'),
]

/**
 * One message for both items that open a file; the second adds only a window of its own. The
 * payload is a filter of file types here, where a recent file passes its path to the same action.
 */
const chooseRoadbook = dispatch('openFile', { specificType: VL_READABLE_VL2_TYPES })

/**
 * The items for a new roadbook send setStyle to a new window, so the roadbook in front keeps its
 * format. Without the organizer suite two separators meet before the GPS items, and tidy keeps one
 * of them.
 */
export const fileMenu = ({ recentFiles }: MenuInputs): MenuEntry => ({
  label: 'File',
  submenu: [
    {
      label: 'New Cross Country',
      accelerator: 'CmdOrCtrl+N',
      click: { ...dispatch('setStyle', 'cross_country'), to: 'new window' },
    },
    {
      label: 'New Cross Country FIA Dakar',
      accelerator: 'CmdOrCtrl+D',
      click: { ...dispatch('setStyle', 'cross_country_dakar'), to: 'new window' },
    },
    {
      label: 'New Road/Stage Rally',
      accelerator: 'CmdOrCtrl+Shift+N',
      click: { ...dispatch('setStyle', 'road_rally'), to: 'new window' },
    },
    separator,
    { label: 'Open VL File...', accelerator: 'CmdOrCtrl+O', click: chooseRoadbook },
    {
      label: 'Open VL File In New Window...',
      accelerator: 'CmdOrCtrl+Shift+O',
      click: { ...chooseRoadbook, to: 'new window' },
    },
    { id: 'recent-files', label: 'Open Recent', submenu: recentFilesMenu(recentFiles) },
    { label: 'Import', submenu: importMenu },
    separator,
    { label: 'Save', accelerator: 'CmdOrCtrl+S', click: dispatch('saveFile') },
    { label: 'Save As...', accelerator: 'CmdOrCtrl+Shift+S', click: dispatch('saveFileAs') },
    separator,
    {
      id: 'file-stage-itinerary',
      label: 'Itinerary and Start Sequence',
      visible: ofSuite,
      click: commit('toggleItineraryPane'),
    },
    {
      id: 'file-organizer-notes',
      label: 'Organizer Notes',
      visible: ofSuite,
      click: commit('toggleOrganizerNotes'),
    },
    {
      id: 'file-safety-plan',
      label: 'Safety Plan',
      visible: ofSuite,
      click: commit('toggleGeoSafetyMode'),
    },
    separator,
    {
      id: 'file-gps-recorder',
      label: 'GPS Roadbook Recorder',
      click: commit('toggleGpsRecorder'),
    },
    {
      id: 'file-gps-validator',
      label: 'GPS Roadbook Validator',
      click: commit('toggleGpsValidator'),
    },
    {
      id: 'file-gps-recorder-info-link',
      ...webPage('GPS Recorder Info ↗', settings.VL_GPS_RECORDER_INFO),
    },
    separator,
    { id: 'file-export', label: 'Export', submenu: exportMenu },
    { id: 'file-export-to-rally-device', label: 'Export To Rally Device', submenu: deviceMenu },
    separator,
    {
      id: 'remove-extra-track-points',
      label: 'Remove Extra Track Points',
      enabled: hasPoints,
      click: { ...dispatch('removeExtraTrackPoints'), to: 'open window' },
    },
    separator,
    {
      label: 'Insert Track',
      submenu: [
        {
          id: 'file-prepend',
          label: 'at Start...',
          click: dispatch('prependTrack'),
          counted: 'prepend_track',
        },
        { id: 'file-append', label: 'at End...', click: dispatch('appendTrack'), counted: 'append_track' },
      ],
    },
    {
      id: 'file-reverse',
      label: 'Reverse Track...',
      enabled: hasPoints,
      click: dispatch('reverseTrack'),
      counted: 'reverse_track',
    },
    separator,
    {
      id: 'file-print-pdf',
      label: 'Print to PDF...',
      accelerator: 'CmdOrCtrl+P',
      click: send('pdf-preview'),
    },
    separator,
    viewToggle('file-prefs-backup-on-open', 'Create Backups on Open', 'backupOnOpen'),
    separator,
    {
      id: 'close-window',
      label: 'Close',
      accelerator: 'CmdOrCtrl+W',
      click: (core) => core.closeWindow(),
    },
  ],
})
