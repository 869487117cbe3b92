/*
 * Describes the buttons at the map's edge as plain data: what each is called, when it counts as on
 * and what a click does. The buttons keep hardly any state of their own. Clicks change the store
 * or the map's shared fields, and the on state is read back from there, so a button also follows
 * changes made elsewhere. The exception is the view button, which remembers its next step in a
 * closure.
 */
import { phrase } from '@/configs/i18n'
import { Eye, Layers, PanelRight, PersonStanding, Route, Ruler, SquareDashed } from '@lucide/vue'
import type { Component } from 'vue'
import { panToRoute } from './camera/frameRoute'
import type { MapContext } from './context'

/** A button at the map's edge. */
export interface MapButton {
  id: string
  /** Translated when it is shown. */
  label: string | ((context: MapContext) => string)
  icon: Component
  /** Presses it from elsewhere, at the element "roadbook-map". */
  event?: string
  /** Absent on a button that only does something. */
  isOn?(context: MapContext): boolean
  click(context: MapContext): void
}

/** Each click takes the next step: to the selected waypoint, north up, the whole route. */
function viewMapSteps(): (context: MapContext) => void {
  const steps: ((context: MapContext) => void)[] = [
    ({ store }) => store.commit('scrollMapToWithZoom', store.state.roadbook.selectedWptId),
    ({ map }) => map.easeTo({ bearing: 0, pitch: 0 }),
    panToRoute,
  ]
  // Counts clicks without end; the remainder picks the step, so with three steps the fourth click
  // (3 % 3 = 0) starts over. The count moves on even if a step finds nothing to show.
  let next = 0
  return (context) => steps[next++ % steps.length]!(context)
}

/**
 * Pressing the active tool's button puts the tool away; pressing another's replaces it, as the
 * single field can hold only one.
 */
const toggleTool =
  (tool: NonNullable<MapContext['fields']['tool']>) =>
  ({ fields }: MapContext) =>
    void (fields.tool = fields.tool === tool ? undefined : tool)

/**
 * True as soon as either pane is hidden, not only when both are.
 */
const isMapAlone = ({ store: { state } }: MapContext) =>
  !(state.view.roadbookVisible && state.view.toolsVisible)

/** New for each map, with the steps of their own. */
export const mapButtons = (): MapButton[] => [
  { id: 'map-view-map-control', label: phrase('View Map'), icon: Eye, click: viewMapSteps() },
  {
    id: 'map-roads-control',
    event: 'toggle-roads',
    // A function, unlike the fixed labels, so that the wording follows the setting.
    label: ({ store }) =>
      store.state.view.mapSnapToRoads ? phrase('Follow Roads: On') : phrase('Follow Roads: Off'),
    icon: Route,
    isOn: ({ store }) => store.state.view.mapSnapToRoads,
    click: ({ store }) => store.commit('setMapSnapToRoads', !store.state.view.mapSnapToRoads),
  },
  {
    id: 'map-street-view-control',
    event: 'toggle-street-view',
    label: phrase('Toggle Street View'),
    icon: PersonStanding,
    isOn: ({ store }) => store.state.view.googleStreetView,
    click: ({ store }) => store.commit('toggleGoogleStreetView'),
  },
  {
    id: 'map-road-book-editor',
    event: 'open-road-book-editor',
    label: phrase('Toggle Road Book Editor'),
    icon: PanelRight,
    isOn: isMapAlone,
    // The state before the click goes along as the payload: true while a pane is hidden, false
    // while both show.
    click: (context) => void context.store.dispatch('toggleFullScreenMap', isMapAlone(context)),
  },
  {
    id: 'map-overlay-control',
    event: 'toggle-overlay-manager',
    label: phrase('Manage Map Overlays'),
    icon: Layers,
    isOn: ({ store }) => store.state.view.showOverlayManager,
    click: ({ store }) => store.commit('showOverlayManager'),
  },
  {
    id: 'map-bbox-control',
    event: 'toggle-bbox-mode',
    label: phrase('Bounding Box Selection'),
    icon: SquareDashed,
    isOn: ({ fields }) => fields.tool === 'box',
    click: toggleTool('box'),
  },
  {
    id: 'map-ruler-control',
    event: 'toggle-ruler',
    label: phrase('Ruler'),
    icon: Ruler,
    isOn: ({ fields }) => fields.tool === 'ruler',
    click: toggleTool('ruler'),
  },
]
