/** The map's camera; angles in degrees. */
export interface MapPosition {
  lat: number
  lon: number
  zoom: number
  pitch: number
  bearing: number
}

/** A tile source that the user added. */
export interface CustomTileLayer {
  /** "custom-tile-" and the time of its creation in milliseconds. */
  id: string
  name: string
  /** Address with {z}, {x} and {y}. */
  url: string
  /** Rows count from the south. */
  tms: boolean
}

/** A raster source that comes with the program. */
export interface BuiltinTileLayer {
  name: string
  url: string
  tms: boolean
  /** The deepest zoom that the service has. */
  maxzoom?: number
}

export type OverlayPosition = [lon: number, lat: number]

export interface OverlayMarker {
  position: OverlayPosition
  label?: string | number
}

/** What the readers of the formats find in such a file. */
export interface OverlayContent {
  markers: OverlayMarker[]
  tracks: { name: string; segments: OverlayPosition[][] }[]
  /** The file breaks off before its end. */
  isCut?: boolean
}

/** A file shown on the map beside the roadbook, for as long as the page lives. */
export interface OverlayFile {
  id: string
  filename: string
  filepath: string
  visible: boolean
  markerCount: number
  trackCount: number
  /** Kilometres. */
  trackDistance: number
  markers: OverlayMarker[][]
  /** As drawn: simplified. */
  tracks: OverlayPosition[][]
  color: string
  /** As read. */
  originalTracks: OverlayPosition[][]
}
