import { notesWidthFor } from '@/formatGeometry'

// Lengths are canvas units: x to the right, y down, from the cell's top left corner.

export const TULIP_HEIGHT = 135
export const TULIP_CENTER_Y = TULIP_HEIGHT / 2
export const NOTES_WIDTH = notesWidthFor('cross_country')

export const ROAD_IN_LENGTH = 40
export const ROAD_OUT_LENGTH = 55

/** Pixels of a drawing surface per canvas unit. */
export const CANVAS_SCALE = 2
export const DEFAULT_ICON_WIDTH = 50
export const TERRAIN_TULIP_ICON_SCALE = 1.4
/** Bend handles of a road. */
export const MIN_HANDLES = 0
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
/** In the roadbook's own unit: a shorter partial distance marks a waypoint as close. */
export const PROXINOTE_DISTANCE_CROSS_COUNTRY = 0.3
export const PROXINOTE_DISTANCE_ROAD_RALLY = 0.2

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
} as const

const platform =
  globalThis.platformAPI?.osPlatform || (typeof process === 'undefined' ? '' : process.platform)
export const IS_MAC = platform === 'darwin'
