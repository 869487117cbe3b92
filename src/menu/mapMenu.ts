/*
 * Builds the Map menu: the source of the base map, switches for what the map shows, and commands
 * for the view. Check marks are worked out from the editor's view, and a click only sends a
 * message, so a mark changes once the view has. Switches that go through toggleViewProp are made
 * by viewToggle; those with a mutation or message of their own are written out.
 */
import type { MenuInputs } from '.'
import { commit, dispatch, send, separator, viewToggle, type MenuEntry } from './entry'
import { mapSourceMenu } from './mapSources'

/**
 * A pitch of 0 gets through because dispatch takes only undefined for a missing payload: Flat
 * sends 'dispatch', 'setMapPitch', 0.
 */
export const mapMenu = ({
  customTileLayers,
  mapWaypointLabelDistance,
  hasRestrictedZones,
}: MenuInputs): MenuEntry => ({
  label: 'Map',
  submenu: [
    mapSourceMenu(customTileLayers, hasRestrictedZones),
    separator,
    {
      id: 'map-fullscreen',
      label: 'Full Screen Map',
      accelerator: 'm',
      // Inverted: the item is ticked while the roadbook is hidden. The click sends the same key as
      // the accelerator.
      checked: ({ view }) => !view.roadbookVisible,
      click: send('key', 'm'),
    },
    separator,
    {
      id: 'map-google-street-view',
      label: 'Show Street View',
      checked: ({ view }) => view.googleStreetView,
      click: commit('toggleGoogleStreetView'),
    },
    {
      id: 'waypoint-number-on-map',
      label: mapWaypointLabelDistance ? 'Show Waypoint Distance on Map' : 'Show Waypoint Number on Map',
      checked: ({ view }) => view.mapWaypointNumber,
      // The label above is chosen when the menu is built, so no rule can change it later. This
      // gives the core the mode to build with: true for 'cross_country_dakar', false for any other
      // style.
      carries: ({ route }) => ({ distanceMode: route.current_style === 'cross_country_dakar' }),
      click: commit('toggleWaypointNumber'),
    },
    {
      id: 'waypoint-control-icons',
      label: 'Show Waypoint Control Icons on Map',
      checked: ({ view }) => view.mapShowControlIcons,
      click: commit('toggleWaypointControlIcons'),
    },
    viewToggle('map-animations', 'Show Animations', 'mapAnimations'),
    viewToggle('map-speed-limit', 'Show Speed Limit on Map', 'showSpeedLimit'),
    viewToggle('map-elevation', 'Show Elevation on Map', 'showElevation'),
    viewToggle('map-track-distance-hover', 'Show Track Distance on Hover', 'showTrackDistanceHover'),
    {
      id: 'map-track-color',
      label: 'Show Track Color On Map',
      checked: ({ view }) => view.showOnMapTrackColor,
      click: commit('toggleOnMapTrackColor'),
    },
    viewToggle('map-digital-roads-toggle', 'Show Digital Roads on Map', 'showDigitalRoads'),
    {
      id: 'map-digital-roads-fullzoom',
      label: 'Show Digital Roads on Full Zoom',
      checked: ({ view }) => view.showDigitalRoadsOnFullZoom,
      click: send('toggle-digital-roads-fullzoom'),
    },
    separator,
    {
      id: 'map-follow-roads',
      label: 'Follow Roads',
      // This flag isn't part of ViewConfig; Editor adds it to the view, and freshEditor starts it
      // as false.
      checked: ({ view }) => view.mapSnapToRoads,
      click: commit('toggleMapSnapToRoads'),
    },
    separator,
    { label: 'Zoom To Fit', accelerator: 'z', click: send('key', 'z') },
    { label: 'North Up', accelerator: 'n', click: send('key', 'n') },
    { label: 'Reset Map', accelerator: 'r', click: send('key', 'r') },
    separator,
    { label: 'Manage Map Overlays', click: commit('showOverlayManager') },
    separator,
    { label: 'Clear Directions Cache', click: dispatch('clearDirectionsCache') },
    separator,
    {
      label: 'Pitch',
      submenu: [
        { label: 'Flat', click: dispatch('setMapPitch', 0) },
        { label: 'Show Horizon', click: dispatch('setMapPitch', 73) },
        { label: 'Maximum', click: dispatch('setMapPitch', 85) },
      ],
    },
  ],
})
