/** Facilities whose ends a time control can stand at, in the order in which they are offered and printed. */
export const ZONE_TYPES = [
  'regroup',
  'service',
  'flexi_service',
  'remote_service',
  'tfz',
  'technical',
  'parc_ferme',
  'custom',
] as const

export type ZoneType = (typeof ZONE_TYPES)[number]

/** One end of a zone that a time control stands at. */
export interface ControlZone {
  type: ZoneType
  direction: 'in' | 'out'
  /** The venue's name; printed for a custom zone only. */
  label?: string
}

/** Settings that a dropped icon takes along as a copy of its own. */
export interface IconOptions {
  /** Metres at which the waypoint opens on the crew's device. */
  open?: number
  /** Metres within which the waypoint counts as passed. */
  clear?: number
  /** Seconds that the control holds the crew. */
  time?: number
  /** The value that a distance reset sets. */
  reset?: number
  zones?: ControlZone[]
  /** Minutes to the next control; null is a figure left empty. */
  timeAllowed?: number | null
  /** Minutes for the stage that ends here; null is a figure left empty. */
  stageTime?: number | null
  /** False keeps a regroup's exit from opening a new section. */
  opensSection?: boolean
  /** True once the user has answered for `opensSection`. */
  opensSectionTouched?: boolean
  /** Prints an icon that is marked `no_print` all the same. */
  show?: boolean
  /** The address in a QR code. */
  url?: string
  /** A picture to draw in place of the record's own. */
  src?: string
}

/** Where a drop puts the icon when it does not become a drawing element. */
export type IconPosition = 'wpm' | 'tsd' | 'distbox'

/** The kind of control that an icon stands for. */
export type IconSmartTag =
  | 'tc'
  | 'dss'
  | 'ass'
  | 'stop'
  | 'pc'
  | 'service'
  | 'service_out'
  | 'remote_service'
  | 'refuel'
  | 'rz'
  | 'petrol_station'
  | 'tz_in'
  | 'tz_out'
  | 'stop_for_restart'

/** Which heading an icon shows: on leaving the waypoint, the average, or the calculated one. */
export type CapType = 'cap' | 'cap_avg' | 'cap_calc'

/** Makes an icon the road sign of the notes; the options go to the sign's text. */
export interface CanvasHints {
  type: 'SignIcon'
  options?: Record<string, string | number | boolean>
}

/**
 * An icon: a record of the catalogue, one of the user's own, or the copy that a drawing or a
 * waypoint keeps. Stored copies hold the fields as they were at the drop.
 */
export interface IconRecord {
  id: string
  /** English name, also the key of its translation. Not unique. */
  name: string
  /** "/icons/<id>.svg", "/icons/<id>.png" or a data URL. */
  src: string
  /** The icon's number in version 1 roadbooks; all versions of an icon share it. */
  legacy_id?: number
  /** True for a retired version. */
  disabled?: boolean
  /** `id` of the next newer version. */
  superceded_by?: string

  /**
   * The GPX elements that the icon stands for: XML templates separated by commas. "${open}" and
   * the like name a member of `options`.
   */
  gpx_tags?: string
  /** Code of a control ("dss", "wpm") or of a change to the roadbook ("modif", "newnote"). */
  type?: string
  position?: IconPosition
  options?: IconOptions
  smartTag?: IconSmartTag
  /** What the notes drawing adds after the drop: "timeControl()", "coordinatesBox()". */
  postRender?: string
  /** The drop makes this text ("${cap}") or switches a box of the waypoint ("${gps}"). */
  convert_to?: string
  cap_type?: CapType
  /** The heading text is computed from the track instead of taken from the waypoint. */
  recalculate?: boolean
  /** True on the stage rally controls. */
  control_point?: boolean
  /** Where a placed control stands, as typed in the itinerary. */
  location?: string
  /** The maximum time that older roadbooks keep on a control's icon. */
  maximumTime?: string
  section_header_type?: 'transit' | 'special'
  /** Where the icon lands, in drawing units, and its depth: 1 on top, 0 just above the track, -1 under it. */
  template?: { x?: number; y?: number; z?: number | string }
  /** The drawing that takes the converted text, whichever one received the drop. */
  target?: 'tulip' | 'notes'
  /** `id` of a record that also becomes the waypoint's icon. */
  set_wpt_icon?: string
  /** Colour of the waypoint's circles on the map. */
  map_color?: string
  /** Background of the waypoint's row, or of the distance box. */
  bgcolor?: string
  show_on_map?: boolean
  isRoundabout?: boolean
  /** A distance arrow that bends; on a tulip it becomes one with handles. */
  is_flexible?: boolean
  /** Points of the flexible arrow: 2 or 3. */
  number_of_dots?: number
  /** `id` of the record to draw instead on a tulip. */
  tulipVersionId?: string
  canvasHints?: CanvasHints
  /** True on the sign between two distances of one note. */
  double_note?: boolean
  /** The canvas offers no duplicate. */
  noReuse?: boolean
  /** The icon and its control's details stay off paper. */
  no_print?: boolean
  keep_on_top?: boolean

  /** Size in drawing units; 50 when absent. */
  w?: number
  h?: number
  /** True for the program's icons, false for the user's; set when the library loads. */
  system?: boolean
  /** Folder of the user's icons that holds this one. */
  folder?: string
  backgroundColor?: string
}

/** A record as the catalogue holds it. */
export type CatalogueIcon = IconRecord & Required<Pick<IconRecord, 'legacy_id' | 'disabled'>>

/** An icon's place in a tab. */
export interface IconAssignment {
  id: string
  /** Smallest first; fractions stand between whole numbers. */
  order: number
}

/** One tab of the palette. */
export interface IconTabGroup {
  id: string
  name: string
  /** The tab shows only in roadbooks of this discipline. */
  class?: 'road_rally' | 'cross_country'
  legacy_id: number
  icons: IconAssignment[]
}

/** The icons that come with the program (`src/icon_manifest.json`). */
export interface IconManifest {
  tab_groups: IconTabGroup[]
  icons: CatalogueIcon[]
}

/** One tab of the palette as it is shown: a folder of the user's or a group of the catalogue. */
export interface IconTab {
  /** Folder id ("__MY_ICONS") or the id of a tab group. */
  id: string
  name: string
  class?: 'road_rally' | 'cross_country'
  icons: IconRecord[]
}
