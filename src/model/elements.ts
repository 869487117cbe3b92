import type { IconRecord } from './icons/iconRecord'

/** A point in canvas units: x to the right, y down. */
export interface Point {
  x: number
  y: number
}

export type ElementKind = 'Track' | 'Road' | 'Icon' | 'Line' | 'Text' | 'ArrowDistance'

/** Where an element stands when nothing is in its way, and how large it is then. */
export interface OwnPlace extends Partial<Point> {
  width?: number
  fontSize?: number
  lineHeight?: number
  w?: number
  h?: number
  scaleX?: number
  scaleY?: number
  /** `eId` of the note that an icon was dropped beside. */
  beside?: string
  /** Where the layout has put it instead: its author has moved it since when it stands elsewhere. */
  shown?: Partial<Point> & { fontSize?: number; scaleX?: number }
}

/** What every drawn element stores. `x` and `y` are its centre. */
export interface BaseElement {
  /** Identity within its drawing (version 4 UUID). */
  eId: string
  x?: number
  y?: number
  /** A layering hint only: the order of the list is what is drawn. */
  z?: number
  /** Degrees. */
  angle?: number
  scaleX?: number
  scaleY?: number
  w?: number
  h?: number
  /** Of a part of the notes that had to make way, until there is room again. */
  own?: OwnPlace
  /** Stored by older roadbooks. The cells see for themselves which records are other ones. */
  rerender?: boolean
}

/** One half of the track. `start` is absolute, `end` and `handles` are relative to the junction. */
export interface RoadSegment {
  start?: Point
  end?: Point
  /** Absent or empty lets the curve find its own. */
  handles?: (Point | null)[]
  /** Road type; 0 and absent mean that the half has none of its own. */
  typeId?: number
  z?: number
  t_inheritedTrackType?: number
}

/** The rally's own way through the junction: every tulip has exactly one. */
export interface TrackElement extends BaseElement {
  type: 'Track'
  roadIn: RoadSegment
  roadOut: RoadSegment
  /** The half that was edited last. */
  selection?: 'track-in' | 'track-out' | ''
}

/** A side road. All its points are relative to the junction; a road without `start` leaves the junction. */
export interface RoadElement extends BaseElement {
  type: 'Road'
  start?: Point
  end?: Point
  handles?: (Point | null)[]
  typeId?: number
  /** False hides the bar at the road's end. */
  showNoGoLine?: boolean
  /** True on a road drafted from road data. */
  t_auto?: boolean
}

/** A copy of a catalogue icon as it was when it was dropped, with its place in the drawing. */
export interface IconElement extends BaseElement, Omit<IconRecord, 'type' | 'id' | 'name' | 'src'> {
  type: 'Icon'
  id?: string
  name?: string
  src?: string
  /** Key of the picture in the route's `iconAssets`. */
  assetHash?: string
  /** The picture's own size, to which a scale given by hand applies. */
  width?: number
  height?: number
  /** The distance marker that this element belongs to. */
  etDistanceIndex?: number
  /** True on the one element that draws a whole distance marker. */
  etGroup?: boolean
  etType?: EtMarkerType
  etCapSuffix?: string
  /** What a position code holds: "geo:<lat>,<lon>?q=<lat>,<lon>". */
  qrUrl?: string
  /** The drawing that a position code or an elevation was dropped on. */
  targetType?: 'tulip' | 'notes' | 'organizerNotes'
  /** The elevation as it was at the drop; what is shown follows the waypoint. */
  elevationText?: string
  /** The address in an address code. */
  url?: string
  /** A picture from the street-level view, which the notes layout leaves alone. */
  isStreetView?: boolean
}

export type PathStep =
  | ['M' | 'L', number, number]
  | ['Q', number, number, number, number]
  | ['C', number, number, number, number, number, number]
  | ['Z']

/** A pencil stroke. */
export interface LineElement extends BaseElement {
  type: 'Line'
  path: PathStep[]
  /** Centre of the path's own box, which comes to lie on `left` and `top`. */
  pathOffset?: Point
  left?: number
  top?: number
  strokeWidth?: number
  strokeDashArray?: number[] | null
  stroke?: string
  strokeLineCap?: string
  fill?: string | null
}

export interface TextElement extends BaseElement {
  type: 'Text'
  text: string
  /** Stored as a text by some inserts. */
  width?: number | string
  height?: number
  /** A typed text shrinks to stay within these. */
  maxWidth?: number
  maxHeight?: number
  fontSize?: number
  /** True keeps the automatic size of note texts away. */
  fontSizeLocked?: boolean
  fontFamily?: string
  fontWeight?: string | number
  fontStyle?: string
  underline?: boolean
  textAlign?: string
  lineHeight?: number
  charSpacing?: number
  /** Colour of the letters; `fill` is the older name. */
  color?: string
  fill?: string
  backgroundColor?: string
  textBackgroundColor?: string
  selectable?: boolean
  editable?: boolean
  originX?: string
  /** "top" makes `y` the text's upper edge. */
  originY?: string
  /** A text just placed by hand, which opens for typing. */
  new?: boolean
  /** The text to convert from, for texts that follow the waypoint ("${cap}", "${tsd}"). */
  src?: string
  /** The control text that the program keeps up to date: "tc", "dss", "ass", "stop" or "distance_to_next". */
  smartTag?: string
  /** A heading on its yellow box. */
  cap?: boolean
  /** A heading whose number is stored instead of computed. */
  capStatic?: boolean
  cap_type?: string
  recalculate?: boolean
  etDistanceIndex?: number
  etCapSuffix?: string
}

/** A double-headed dotted arrow; its points are absolute. */
export interface ArrowDistanceElement extends BaseElement {
  type: 'ArrowDistance'
  points: Point[]
}

export type LayeredElement =
  TrackElement | RoadElement | IconElement | LineElement | TextElement | ArrowDistanceElement

export const isIcon = (element: LayeredElement): element is IconElement => element.type === 'Icon'

/** Review of a tulip drafted from road data; the last two lock it against another draft. */
export type ReviewStatus = 'auto' | 'approved' | 'edited'

/** A drawing cell's content; the first element lies at the bottom. */
export interface WaypointDrawing {
  elements: LayeredElement[]
}

export interface TulipDrawing extends WaypointDrawing {
  t_reviewStatus?: ReviewStatus
}

/** A road sign in the notes: the picture of its icon with a short bold text over it. */
export interface NotesSign {
  icon?: Partial<IconRecord>
  text?: string
  strikethrough?: boolean
  fontSize?: number
  rerender?: boolean
}

export interface NotesDrawing extends WaypointDrawing {
  sign?: NotesSign
  backgroundImageUrl?: string
}

export type EtMarkerType = 'distance' | 'icon' | 'cap' | 'capA' | 'capC'

/** A distance, and for the CAP types a heading, from a waypoint to a later point of the track. */
export interface EtMarker {
  /** Stable number within the waypoint, from 1. */
  index: number
  type?: EtMarkerType
  /** `t_uuid` of the track point it measures to. */
  trackPointId?: string
  etCapSuffix?: string
  /** On an icon marker: the element that shows the dropped icon; empty until one is dropped. */
  iconEId?: string
  /** As printed: "350m", "380yd" or "---". */
  distance?: string
  heading?: number
}
