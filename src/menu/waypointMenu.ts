/*
 * Declares the menu for the selected point of the route. Small rules sort the selection into
 * nothing, waypoint or track point, and the entries combine them to decide what is visible and
 * enabled. The display switches also look at the route's settings, because a setting for the whole
 * roadbook takes precedence over one for a single point. Clicks go out through `commit`,
 * `dispatch` or `send`.
 */
import type { EtMarkerType } from '@/model/elements'
import { isRoadRally } from './editor'
import { commit, dispatch, never, send, separator, type MenuEntry, type Rule } from './entry'

const isSelected: Rule = ({ selected }) => selected !== undefined
const isWaypoint: Rule = ({ selected }) => selected?.show === true
/**
 * The exact complement of `isWaypoint` among selected points, so one of the two delete entries
 * shows for a selection and neither without one.
 */
const isTrackPoint: Rule = ({ selected }) => selected !== undefined && selected.show !== true
const takesMarkers: Rule = (editor) => isSelected(editor) && !isRoadRally(editor)

/**
 * The first argument only completes the id; `type` is what the commit carries. With `capA` for
 * both, the id is `waypoint-add-et-distance-capA` and the payload `{ type: 'capA' }`.
 */
const marker = (id: string, label: string, type: EtMarkerType): MenuEntry => ({
  id: `waypoint-add-et-distance-${id}`,
  label,
  enabled: takesMarkers,
  click: commit('setETDistanceCapIcons', { type }),
})

export const waypointMenu: MenuEntry = {
  id: 'waypoint',
  label: 'Waypoint',
  submenu: [
    {
      id: 'waypoint-none-selected',
      label: 'No Waypoint Selected',
      visible: (editor) => !isSelected(editor),
      enabled: never,
    },
    {
      id: 'waypoint-delete',
      label: 'Delete Waypoint',
      visible: isWaypoint,
      // A roadbook keeps its start.
      enabled: ({ selectedIndex }) => selectedIndex > 0,
      click: dispatch('deleteSelectedWaypoint'),
    },
    {
      id: 'trackpoint-delete',
      label: 'Delete Trackpoint',
      visible: isTrackPoint,
      click: dispatch('deleteSelectedWaypoint'),
    },
    {
      id: 'waypoint-remove-icon',
      label: 'Remove Waypoint Icon',
      // `Boolean` turns the icon record, or its absence, into the plain true or false that a
      // visibility state needs.
      visible: ({ selected }) => Boolean(selected?.waypointIcon),
      click: commit('unsetWaypointIcon'),
    },
    {
      id: 'waypoint-show-cap',
      label: 'Show CAP Heading',
      visible: isSelected,
      // What the whole roadbook shows cannot be switched for one waypoint.
      enabled: (editor) => !isRoadRally(editor) && !editor.route.settings.showHeadings,
      // Shows the point's own flag, not the route's: the entry can be unticked and disabled while
      // `showHeadings` displays headings everywhere.
      checked: ({ selected }) => selected?.showHeading === true,
      click: commit('toggleWaypointShowCap'),
    },
    {
      id: 'waypoint-show-gps',
      label: 'Show GPS Coordinate',
      visible: isSelected,
      // Differs from the CAP entry for road rallies: there this one stays enabled whatever
      // `showCoordinates` says, whereas CAP is disabled. In other formats it is enabled only while
      // the route's setting is off.
      enabled: (editor) => isRoadRally(editor) || !editor.route.settings.showCoordinates,
      checked: ({ selected }) => selected?.showCoordinates === true,
      click: commit('toggleWaypointShowGps'),
    },
    {
      id: 'waypoint-show-tick',
      label: 'Show Distance Tick Mark',
      visible: isSelected,
      enabled: ({ route }) => !route.settings.showDistanceTickMark,
      checked: ({ selected }) => selected?.showDistanceTickMark === true,
      click: commit('toggleWaypointShowTick'),
    },
    {
      id: 'waypoint-et-distance-cap',
      label: 'Add Track Distance/CAP',
      enabled: takesMarkers,
      submenu: [
        marker('distance', '@ Distance', 'distance'),
        marker('icon', '@ Distance + ICON', 'icon'),
        marker('cap', 'ET DISTANCE CAP', 'cap'),
        marker('capA', 'ET DISTANCE CAPa', 'capA'),
        marker('capC', 'ET DISTANCE CAPc', 'capC'),
      ],
    },
    {
      id: 'map-street-view-image-to-textbox',
      label: 'Street View Image to Text Box',
      accelerator: 'CmdOrCtrl+Alt+S',
      enabled: isSelected,
      click: commit('toggleSreetViewToTextBox'),
    },
    separator,
    {
      id: 'waypoint-properties',
      label: 'Properties',
      // Both conditions count: a track point that holds an icon does not qualify, nor does a
      // waypoint without one. The entry has no visibility rule, so it is disabled rather than
      // hidden.
      enabled: (editor) => isWaypoint(editor) && Boolean(editor.selected?.waypointIcon),
      click: send('show-property-pane'),
    },
  ],
}
