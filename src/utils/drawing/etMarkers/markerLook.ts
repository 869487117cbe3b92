import { DEFAULT_ICON_WIDTH } from '@/constants'

/** Distance markers in notes of the usual width. */
export const MARKER_FONT_SIZE = 32
/** Between two letters of a distance, in font sizes. */
export const MARKER_SPACING = -0.05
/** The sign before a distance. */
export const MARKER_GLYPH_WIDTH = DEFAULT_ICON_WIDTH * 0.8
