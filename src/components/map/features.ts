import type { Component } from 'vue'
import type { MapFeature } from './context'
import { signals } from './camera/signals'
import { symbols } from './route/symbols'
import { trackLine } from './route/trackLine'

/** Everything that the map can do. Each is a file that registers itself here; none knows another. */
export const mapFeatures: MapFeature[] = [symbols, trackLine, signals]

/** What lies above the map, each deciding for itself when it shows. `useMapContext` gives it the map. */
export const mapPanels: Component[] = []
