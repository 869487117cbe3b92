import type { EventInfo } from '@/types/itinerary'
import type { EtMarker, NotesDrawing, TulipDrawing, WaypointDrawing } from './elements'
import type { IconRecord, ZoneType } from './icons/iconRecord'
import type { GeoSafetyItem, WaypointSafetyData } from './safety/types'

/** A roadbook's discipline and layout. */
export type Format = 'cross_country' | 'road_rally' | 'cross_country_dakar'

export type Units = 'metric' | 'statute'

/** Decimals of printed distances; "outline" prints two, the second one faded. */
export type HundredthsStyle = 'off' | 'on' | 'thousandths' | 'outline'

export const TrackColor = { fia: 0, black: 1, highlight: 2 } as const
export type TrackColor = (typeof TrackColor)[keyof typeof TrackColor]

export const CoordFormat = { decimal_degrees: 0, degrees_decimal_minutes: 1 } as const
export type CoordFormat = (typeof CoordFormat)[keyof typeof CoordFormat]

/** Where a dropped icon enters a tulip: on top, just above the track, or under the first road. */
export const InitialDropZ = { aboveAll: 1, aboveTrack: 0, belowTrack: -1 } as const
export type InitialDropZ = (typeof InitialDropZ)[keyof typeof InitialDropZ]

/** What the gravel column shows at a row's edge; `__LENGTH` counts the values. */
export const GravelColumnOptions = { tarmac: 0, gravel: 1, white_chevron: 2, __LENGTH: 3 } as const
export type GravelColumnOption = 0 | 1 | 2

export interface GravelLine {
  top: GravelColumnOption
  bottom: GravelColumnOption
}

export interface LatLng {
  lat: number
  lng: number
}

/** The display settings of one roadbook. */
export interface RouteSettings {
  units: Units
  /** Absent in roadbooks upgraded from older versions, and then degrees and decimal minutes. */
  coordFormat?: CoordFormat
  showHighlight: boolean
  showDistanceTickMark: boolean
  showCoordinates: boolean
  showHeadings: boolean
  showCustomUrlInputModal: boolean
  showAlternateDistance: boolean
  showControlPointDetails: boolean
  showControlPointOrdinals: boolean
  showNeuFrame: boolean
  hundredthsStyle: HundredthsStyle
  trackColor: TrackColor
  /** Road type of a track half that has none of its own. */
  defaultTrackType: number
  tulipLoweredLayout: boolean
  etCombinedDisplay: boolean
  notesTextAutoSize: boolean
  largerTulipTerrainIcons: boolean
  /** Image data URL. */
  customHeaderImage?: string | null
  /** Image data URL. */
  customQRCodeImage?: string | null
  /** Factor on every measured distance; absent, 0 or not a number means 1. */
  distanceCalibration?: number
  /** Event code before exported waypoint names. */
  waypointPrefix?: string
}

/** The settings that are switched on and off. */
export type RouteFlag = {
  [K in keyof RouteSettings]-?: RouteSettings[K] extends boolean ? K : never
}[keyof RouteSettings]

/** What a section header takes over from its neighbours until its author types there. */
export type FollowingField = 'tcStartNumber' | 'tcStart' | 'tcEndNumber' | 'tcEnd' | 'day' | 'section'

/** The road-rally section that starts at a waypoint. */
export interface SectionHeader {
  routeRevised?: string
  section?: string
  day?: string
  /** Name of the special stage. */
  sSName?: string
  /** The author's own number of the special stage. */
  sSOrdinal?: string | number
  /** Time allowed in whole minutes. */
  time?: string | number
  /** The following fields that hold the author's own text. Older roadbooks don't tell. */
  typed?: readonly FollowingField[]
  tcStartNumber?: string
  tcStart?: string
  tcEndNumber?: string
  tcEnd?: string
  /** True for a transit section, false for a special stage. */
  transit: boolean

  t_kind?: ZoneType | 'transit' | 'special'
  t_distance?: number
  t_average?: number
  t_ss_ordinal?: number
  t_ss_distance?: number
  t_tcStartId?: string
  t_tcEndId?: string
}

/** The marker that the older two-slot form kept; an empty record means none. */
export type OldEtSlot = Partial<EtMarker> & { trackPointUUID?: string }

/** A control marker: a copy of its catalogue record with options of its own. */
export type WaypointIcon = IconRecord & { eId: string }

/**
 * What is worked out from the route after every edit. Never stored, and stale between an edit
 * and the recalculation that follows it.
 */
export interface DerivedWaypointFields {
  t_ordinal?: number
  t_distance?: number
  t_partialDistance?: number
  t_deltaDistance?: number
  t_reset?: number | boolean
  t_cap?: number
  t_headingChange?: number
  t_speed?: number
  t_tsdSeconds?: number
  t_controlOrdinal?: number
  t_controlId?: string
  t_cp?: boolean
  t_cpn?: number
  t_ss?: number | boolean
  t_ssDistanceCountdown?: number
  t_ssDistanceToNextSSCountdown?: number
  /** The header in force at a waypoint that has none of its own. */
  t_sectionHeader?: SectionHeader
  t_sectionTimeAllowed?: number
  /** A time control comes behind it in its section, and that one bears the name of the section's To control. */
  t_onTheWay?: boolean
  t_next_has_header?: boolean
  t_next_is_close?: boolean
  t_next_has_danger_3?: boolean
  t_has_any_danger?: boolean
  /** Level of the worst danger, 1 to 3. */
  t_danger_number?: number
  t_danger2?: boolean
  t_danger3?: boolean
  t_dz?: boolean
  t_fz?: boolean
  t_dn?: boolean
  t_fn?: boolean
  t_midZone?: boolean
  t_midZoneDN?: boolean
  t_close?: boolean
  t_wpc?: boolean
  t_wpe?: boolean
  t_wpm?: boolean
  t_wpn?: boolean
  t_wps?: boolean
  t_wpv?: boolean
  t_orangeActive?: boolean
  t_yellowActive?: boolean
  t_baseColor?: string

  /** The speed set for the road after a waypoint where a stage starts: `safetyData` holds the stage's own. */
  t_stageSpeed?: number | null
}

/** One point of the route: an entry of the roadbook when `show` is true, else a plain track point. */
export interface Waypoint extends DerivedWaypointFields {
  /** Raised to rebuild the waypoint's row. */
  t_computedKey?: number
  /** Lasting identity, stored with the waypoint and unique in the route. */
  t_uuid: string
  /** Position in the route; renumbered after every insert and delete. */
  waypointid: number
  lat: number
  lon: number
  /** Metres; null while it is still to be looked up. */
  ele: number | null
  show: boolean
  tulip: TulipDrawing
  notes: NotesDrawing
  organizerNotes?: WaypointDrawing
  /** True on notes that came with a dataset: they are meant for print. */
  organizerNoteInclude?: boolean
  /** Absent in roadbooks upgraded from older versions. */
  gravelLine?: GravelLine

  /** Absent follows the roadbook's own setting, as with `showHeading`. */
  showCoordinates?: boolean
  showHeading?: boolean
  showNumber?: boolean
  showSignalStrength?: boolean
  showStickMarkOnTulip?: boolean
  showDistanceTickMark?: boolean
  distanceTickMarkAngle?: number
  /** Bars from -1 (none) to 3. */
  signalStrength?: number

  waypointIcon?: WaypointIcon
  modType?: 'modif' | 'newnote'
  sectionHeader?: SectionHeader
  customURL?: string
  /** Smart texts that the author has edited or removed, which stay as they are. */
  overridenSmartTags?: ReadonlyMap<string, boolean>
  etDistanceMarkers?: EtMarker[]
  etFirstDistanceCapIcon?: OldEtSlot
  etSecondDistanceCapIcon?: OldEtSlot

  safetyData?: WaypointSafetyData
  geoSafetyItems?: GeoSafetyItem[]
  crewArrivalTime?: string
  organizerNotesSpeed?: number
  safetySnapshots?: { metadata?: { postName?: string } }[]
}

/** The same record as a `Waypoint`, where only the track matters. */
export type TrackPoint = Waypoint

/** Something about the route that the author should look at. */
export interface TrackColorWarning {
  type: string
  /** "itinerary" on what only the itinerary pane lists; absent on what the map's warning box lists. */
  scope?: 'itinerary'
  /** Position of the waypoint in the route; -1 for the itinerary's header. */
  waypointId: number
  /** The waypoint's number among the roadbook entries, from 1; 0 for the itinerary's header. */
  ordinal: number
  message: string
}

export interface FiaEventDetails {
  eventId?: string
  eventName?: string
  startDate?: string
  endDate?: string
  location?: string
  organizerName?: string
  iocCountryCode?: string
  timeZone?: string
  eventCode?: string
}

export interface SafetyPlanPublication {
  eventCode: string
  url: string
  publishedAt?: string
  /** The roadbook's name at that time: one that was saved from it has a crew of its own. */
  title?: string
}

/** The roadbook document. */
export interface Route {
  version: 4
  name: string
  description: string
  startlocation: string
  endlocation: string
  current_style: Format
  /** Every point in track order, roadbook entries and plain track points alike. */
  waypoints: Waypoint[]
  activeDraggingIcon: Partial<IconRecord>
  settings: RouteSettings
  t_totalDistance: number

  /** "YYYY-MM-DD". */
  stageDate?: string
  /** "HH:MM". */
  stageStartTime?: string
  stageSpeed?: number
  carDueOffsetMinutes?: number
  safetyCutOffHour?: string
  maxLatenessMinutes?: number
  sectionLabel?: string
  eventInfo?: EventInfo
  trackColorWarnings?: TrackColorWarning[]
  /** Pictures that several icons share: content hash to data URL. */
  iconAssets?: Record<string, string>
  /** Those that came in since the file was opened. */
  t_addedAssets?: readonly string[]
  stageGeoSafetyItems?: GeoSafetyItem[]
  safetyPlanWeb?: SafetyPlanPublication
  fiaEventDetails?: FiaEventDetails
}
