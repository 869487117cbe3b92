import { settings } from '@/configs/settings'
import { getCurrentFormat, notesWidthFor, tulipWidthFor } from '@/formatGeometry'

// Lengths are canvas units: x to the right, y down, from the cell's top left corner.

export const TULIP_WIDTH = tulipWidthFor('cross_country')
export const TULIP_HEIGHT = 135
export const TULIP_CENTER_X = TULIP_WIDTH / 2
export const TULIP_CENTER_Y = TULIP_HEIGHT / 2
export const NOTES_WIDTH = notesWidthFor('cross_country')
export const NOTES_HEIGHT = 135
/** @public */
export const NOTES_CENTER_X = NOTES_WIDTH / 2
export const NOTES_CENTER_Y = NOTES_HEIGHT / 2
/** The organiser's drawing cell and the track-colour strip before it. */
export const ORG_NOTES_WIDTH = 240

const TRACK_START_Y = 84
/** Where the track begins in a tulip; road ends and handles are stored relative to it. */
export const TRACK_START = { x: TULIP_CENTER_X, y: TRACK_START_Y }
export const ROAD_IN_LENGTH = 40
export const ROAD_OUT_LENGTH = 55

/** Pixels of a drawing surface per canvas unit. */
export const CANVAS_SCALE = 2
export const DEFAULT_ICON_WIDTH = 50
/** Added to the default to give the widest icon that the notes layout makes. */
export const ICON_WIDTH_INCREASING = 20
export const TERRAIN_TULIP_ICON_SCALE = 1.4
/** Bend handles of a road. */
export const MIN_HANDLES = 0
export const DEFAULT_HANDLES = 1
export const MAX_HANDLES = 8
export const POINTS_IN_SPLINE = 60
export const TICK_LENGTH = 18
export const TICK_BALL_RADIUS = 3
export const TICK_ANGLE_INCREMENT = 45
export const ET_GROUP_LEFT_INSET = 6
/** Vertical centre of the first ET marker row, and the step to the next. */
export const ET_ROW_TOP = 20
export const ET_ROW_HEIGHT = 31
/** The scale runs from -1; a waypoint without a value counts as the top. */
export const SIGNAL_STRENGTH_MAX = 3

export const KM_PER_MILE = 1.609344
export const MILES_PER_KM = 1 / KM_PER_MILE
export const FEET_PER_METER = 3.28084
export const DEFAULT_UNITS = 'metric'
/** In the roadbook's own unit: a shorter partial distance marks a waypoint as close. */
export const PROXINOTE_DISTANCE_CROSS_COUNTRY = 0.3
export const PROXINOTE_DISTANCE_ROAD_RALLY = 0.2
/** Climb and descent count only in steps of at least this many metres. */
export const ELEVATION_ACCUMULATION_THRESHOLD_M = 3
export const ONE_MINUTE = 60_000

export const colors = {
  // Row backgrounds of older roadbooks; newer kinds carry theirs in the icon's record.
  WPC: '#feffb2',
  WPE: '#ddebf7',
  WPM: '#9de9ec',
  WPV: '#ddebf7',
  WPN: '#fd00ff',
  WPS: '#febaa1',
  PROXINOTE: '#8ffe89',
  DANGER_3: 'red',
  DZ_FZ: 'orange',
  CHECKPOINT: 'violet',
  CAP_YELLOW: '#fdef48',
  TRACK_FIA: 'blue',
  TRACK_SPECIAL_STAGE: '#ec2227',
} as const

/** Stroke of the highlight along a tulip's track. */
export const HIGHLIGHT_COLOR_CSS = 'rgb(76,199,255,0.75)'

export const OS_PLATFORM: string =
  globalThis.platformAPI?.osPlatform || (typeof process === 'undefined' ? '' : process.platform) || ''
export const IS_MAC = OS_PLATFORM === 'darwin'
export const IS_WIN = OS_PLATFORM === 'win32'

/**
 * Everything above, with the widths of the open roadbook's format in place of the cross-country
 * ones, and the installation's settings.
 */
export const Constants = {
  TULIP_HEIGHT,
  TULIP_CENTER_Y,
  NOTES_HEIGHT,
  NOTES_CENTER_Y,
  ORG_NOTES_WIDTH,
  ROAD_IN_LENGTH,
  ROAD_OUT_LENGTH,
  CANVAS_SCALE,
  DEFAULT_ICON_WIDTH,
  ICON_WIDTH_INCREASING,
  TERRAIN_TULIP_ICON_SCALE,
  MIN_HANDLES,
  DEFAULT_HANDLES,
  MAX_HANDLES,
  POINTS_IN_SPLINE,
  TICK_LENGTH,
  TICK_BALL_RADIUS,
  TICK_ANGLE_INCREMENT,
  ET_GROUP_LEFT_INSET,
  ET_ROW_TOP,
  ET_ROW_HEIGHT,
  SIGNAL_STRENGTH_MAX,
  KM_PER_MILE,
  MILES_PER_KM,
  FEET_PER_METER,
  DEFAULT_UNITS,
  PROXINOTE_DISTANCE_CROSS_COUNTRY,
  PROXINOTE_DISTANCE_ROAD_RALLY,
  ELEVATION_ACCUMULATION_THRESHOLD_M,
  ONE_MINUTE,
  colors,
  HIGHLIGHT_COLOR_CSS,
  OS_PLATFORM,
  IS_MAC,
  IS_WIN,

  get TULIP_WIDTH() {
    return tulipWidthFor(getCurrentFormat())
  },
  get TULIP_CENTER_X() {
    return this.TULIP_WIDTH / 2
  },
  get NOTES_WIDTH() {
    return notesWidthFor(getCurrentFormat())
  },
  get NOTES_CENTER_X() {
    return this.NOTES_WIDTH / 2
  },
  get TRACK_START() {
    return { x: this.TULIP_CENTER_X, y: TRACK_START_Y }
  },

  get VL_API_SERVER() {
    return settings.VL_API_SERVER
  },
  get VL_API_KEY() {
    return settings.VL_API_KEY
  },
  get VL_COPYRIGHT() {
    return settings.VL_COPYRIGHT
  },
  get VL_PROVENANCE() {
    return settings.VL_PROVENANCE
  },
  get NO_CANVAS_ERROR_MSG() {
    return `Out of sync cache detected. Please re-load roadbook and try again, or report this error to ${settings.VL_SUPPORT_EMAIL}.`
  },
}
