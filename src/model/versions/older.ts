import type { IconElement, LineElement, NotesSign, Point, TextElement } from '@/model/elements'
import type { Route, RouteSettings, Waypoint, WaypointIcon } from '@/model/types'

/** Roads of versions 1 and 2: a start, two handles and an end (`x3`, `y3`). */
export interface OldRoad {
  startX?: number
  startY?: number
  x1?: number
  y1?: number
  x2?: number
  y2?: number
  x3?: number
  y3?: number
  typeId?: number
  /** On the track: road type of the way in. */
  typeEnd?: number
  z?: number
}

export interface OldHeader {
  routeRevised?: string
  section?: string
  day?: string
  sSName?: string
  time?: string
  tcStartNumber?: string
  tcEndNumber?: string
  tcStart?: string
  tcEnd?: string
}

export interface OldPlace {
  /** 1 takes the long address, 2 the custom one. */
  addressoption?: number
  addresslong?: string
  addresscustom?: string
}

export interface Waypoint1 {
  lat?: number
  lon?: number
  ele?: number
  show?: boolean
  /** -2 shows nothing, -1 the coordinates, more also so many signal bars. */
  cellPhoneStage?: number
  /** The tulip's track. */
  td?: OldRoad
  roads?: OldRoad[]
  icons?: { index?: number; scale?: number; x?: number; y?: number; angle?: number }[]
  freeLines?: { points?: Point[]; lineType?: string; lineColor?: string }[]
  /** The icons of the notes. */
  trayIcons?: { index?: number }[]
  streetSignIcons?: { index?: number; contentText?: string; typeSt?: boolean }[]
  waypointIcon?: number
  description?: string
  backgroundimage?: { url?: string }
  gravelLine?: { top?: boolean; bottom?: boolean }
}

export interface Route1 {
  version: 1
  name?: string
  description?: string
  current_style?: string
  units?: string
  data: {
    settings?: {
      showStickMarkOnTulips?: boolean
      showcoordinates?: boolean
      showheadings?: boolean
      showAlternateDistance?: boolean
    }
    fadeHundredthDigit?: boolean
    summary?: { startlocation?: OldPlace; endlocation?: OldPlace }
    descriptionCc?: string
    tcstartnumber?: string
    tcendnumber?: string
    tcend?: string
    section?: string
    day?: string
    timeallowed?: string
    /** `start` is the number of the roadbook entry that carries the header. */
    ssheaderinfo?: (OldHeader & { start?: number })[]
    waypoints: Waypoint1[]
  }
}

/** Elements had no identity yet, and a list for each kind. */
export type OldIcon = Omit<Partial<IconElement>, 'type' | 'eId'>
export type OldText = Omit<Partial<TextElement>, 'type' | 'eId'>
export type OldLine = Omit<Partial<LineElement>, 'type' | 'eId'>

interface OldDrawing {
  icons?: OldIcon[]
  lines?: OldLine[]
  texts?: OldText[]
}

export interface OldNotes extends OldDrawing {
  sign?: NotesSign
  backgroundImageUrl?: string
}

interface WaypointOf<Tulip> extends Partial<Omit<Waypoint, 'tulip' | 'notes' | 'waypointIcon'>> {
  tulip?: Tulip
  notes?: OldNotes
  waypointIcon?: Partial<WaypointIcon>
}

interface RouteOf<Version, W> extends Omit<Partial<Route>, 'version' | 'waypoints' | 'settings'> {
  version: Version
  settings: Partial<RouteSettings>
  waypoints: W[]
}

export interface Tulip2 extends OldDrawing {
  track?: OldRoad
  roads?: OldRoad[]
}
export type Waypoint2 = WaypointOf<Tulip2>
export type Route2 = RouteOf<2, Waypoint2>

export interface Road3 {
  start?: Point
  end?: Point
  handles: Point[]
  typeId?: number
  z?: number
}
export interface Tulip3 extends OldDrawing {
  track?: { roadIn?: { typeId?: number }; roadOut?: Road3; z?: number }
  roads?: Road3[]
}
export type Waypoint3 = WaypointOf<Tulip3>
export type Route3 = RouteOf<3, Waypoint3>

export type OlderRoute = Route1 | Route2 | Route3
