import type { Component } from 'vue'
import GpsRecorderPanel from '@/components/gps/GpsRecorderPanel.vue'
import { baseMap } from './base/baseMap'
import { restrictedZones } from './base/restrictedZones'
import { streetCoverage } from '@/components/map/streetView/coverage'
import { terrain } from './base/terrain'
import { mapIdle } from './camera/idle'
import { fullScreenKeys } from './camera/fullScreenKeys'
import { overlayBounds } from './camera/overlayBounds'
import { cameraPosition } from './camera/position'
import { scrollRequests } from './camera/scrollRequests'
import { signals } from './camera/signals'
import { streetViewWheel } from '@/components/map/streetView/wheel'
import { streetView } from '@/components/map/streetView/streetView'
import { tulipReview } from './camera/tulipReview'
import { safetyPlanner } from '@/components/safety/map/planner'
import type { MapFeature } from './context'
import MapButtons from './controls/MapButtons.vue'
import MapSearch from './controls/MapSearch.vue'
import MapSourceButton from './controls/MapSourceButton.vue'
import { standardControls } from './controls/standardControls'
import { editRoute } from './editing/editRoute'
import { errors } from './errors'
import { livePosition } from './gps/livePosition'
import { overlays } from './overlays/overlays'
import BaseMapNote from './panels/BaseMapNote.vue'
import BoxToolbar from './panels/BoxToolbar.vue'
import ReadOuts from './panels/ReadOuts.vue'
import RestrictedZonesLegend from './panels/RestrictedZonesLegend.vue'
import TipLine from './panels/TipLine.vue'
import TrackWarnings from './panels/TrackWarnings.vue'
import { controlIcons } from './route/controlIcons'
import { etMarkers } from './route/etMarkers'
import { selection } from './route/selection'
import { symbols } from './route/symbols'
import { trackLine } from './route/trackLine'
import { trackPoints } from './route/trackPoints'
import { validationCircles } from './route/validationCircles'
import { waypointNumbers } from './route/waypointNumbers'
import { waypoints } from './route/waypoints'
import { boxSelection } from './tools/boxSelection'
import { ruler } from './tools/ruler'

/** Everything that the map can do. Each is a file that is listed here; none knows another. */
export const mapFeatures: MapFeature[] = [
  errors,
  symbols,
  trackLine,
  trackPoints,
  waypoints,
  selection,
  waypointNumbers,
  validationCircles,
  controlIcons,
  etMarkers,

  baseMap,
  terrain,
  streetCoverage,
  restrictedZones,
  overlays,

  cameraPosition,
  fullScreenKeys,
  signals,
  scrollRequests,
  mapIdle,
  overlayBounds,
  streetViewWheel,
  streetView,
  tulipReview,

  standardControls,
  ruler,
  boxSelection,
  editRoute,

  livePosition,
  safetyPlanner,
]

/** What lies above the map, each deciding for itself when it shows. `useMapContext` gives it the map. */
export const mapPanels: Component[] = [
  MapSearch,
  TrackWarnings,
  ReadOuts,
  BoxToolbar,
  MapButtons,
  // Before those that stand above it.
  GpsRecorderPanel,
  MapSourceButton,
  BaseMapNote,
  RestrictedZonesLegend,
  TipLine,
]
