import type { Map as MapLibreMap } from 'maplibre-gl'
import {
  inject,
  markRaw,
  onScopeDispose,
  shallowReactive,
  watch,
  type InjectionKey,
  type ShallowRef,
} from 'vue'
import type { ProgramStore } from '@/stores'
import { TrackPlaces, type DrawnChange } from '@/utils/map/trackPlaces'
import { placeLayer, type PlacedLayer, type PlacedSource } from './layers'
import { Pointer } from './pointer'

/** What several features of the map know in common. What only one of them needs stays in its file. */
export interface MapFields {
  /** The tool that has the pointer, if any. One at a time. */
  tool: 'ruler' | 'box' | undefined
  /** A drag holds the cursor: hovering leaves it alone. */
  cursorStateCaptured: boolean
  /** What was drawn waits for its way along roads. */
  isAwaitingRoads: boolean
  /** The camera stays where it is meanwhile. */
  userPointerDown: boolean
  /** Which of the two leads, and the other follows. */
  currentActiveView: 'map' | 'streetView'
  /** Pictures of the map are being taken for print: nothing else may move it. */
  isCapturing: boolean
  /** Time of the last GPS mark, which keeps the camera where it is for a moment. */
  gpsLastMarkAt: number
  /** Says why the map shows another base than the chosen one, in the language of the moment. */
  baseNote: (() => string) | undefined
}

/**
 * What every feature of the map works with. A feature runs inside the map's effect scope: its
 * watchers and what it hands to `onScopeDispose` end with the map.
 */
export class MapContext {
  readonly fields: MapFields = shallowReactive({
    tool: undefined,
    cursorStateCaptured: false,
    isAwaitingRoads: false,
    userPointerDown: false,
    currentActiveView: 'map',
    isCapturing: false,
    gpsLastMarkAt: 0,
    baseNote: undefined,
  })
  /** The route's points on the map's plane, as they were drawn last. */
  readonly track = new TrackPlaces()
  readonly pointer: Pointer
  /** Between two base styles there is nothing to draw on; the next one brings everything back. */
  hasStyle = false
  /** Takes over where another view asks for a point of the route; false leaves it to the map. */
  showsPoint: (index: number) => boolean = () => false
  private readonly installers: (() => void)[] = []
  private readonly trackListeners: ((change: DrawnChange) => void)[] = []

  constructor(
    readonly map: MapLibreMap,
    readonly store: ProgramStore,
    /** The element "roadbook-map", which hears the events of the map's buttons. */
    readonly root: HTMLElement,
  ) {
    markRaw(this)
    this.pointer = new Pointer(map, this.track, this.fields)
    map.on('styledataloading', () => (this.hasStyle = false))
    map.on('style.load', () => {
      this.hasStyle = true
      this.installers.forEach((install) => install())
    })
    const { roadbook } = store.state
    watch(
      () => roadbook.revisions.route,
      () => {
        const change = this.track.follow(roadbook.roadbook.waypoints)
        if (change) this.trackListeners.forEach((listener) => listener(change))
      },
      { immediate: true },
    )
  }

  /** Hears an event at the map's element for as long as the present scope lasts. */
  onRootEvent(name: string, listener: () => void): void {
    this.root.addEventListener(name, listener)
    onScopeDispose(() => this.root.removeEventListener(name, listener))
  }

  /**
   * Puts sources and layers on the map, after every load of a base style: each takes them all away.
   * What they show must come from the feature's own state.
   */
  onStyle(install: () => void): void {
    this.installers.push(install)
    if (this.hasStyle) install()
  }

  addSource(id: string, source: PlacedSource): void {
    if (!this.map.getSource(id)) this.map.addSource(id, source)
  }

  /** Adds a layer at its place among all, whenever it comes. */
  addLayer(layer: PlacedLayer): void {
    placeLayer(this.map, layer)
  }

  /** Reports in which stretch the track lies or looks otherwise; at most once an edit. */
  onTrackChange(listener: (change: DrawnChange) => void): void {
    this.trackListeners.push(listener)
  }
}

/** A thing that the map can do: called once, when the map stands. */
export type MapFeature = (context: MapContext) => void

export const mapContextKey: InjectionKey<ShallowRef<MapContext | undefined>> = Symbol('map')

/** The map, for the panels above it. They are shown only while it stands. */
export function useMapContext(): MapContext {
  const context = inject(mapContextKey)?.value
  if (!context) throw new Error('A panel of the map stands without a map')
  return context
}
