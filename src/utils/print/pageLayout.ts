import { phrase } from '@/configs/i18n'
import type { Format } from '@/model/types'

export const SHEET_SIZES = {
  A5: [419.53, 595.28],
  A4: [595.28, 841.89],
  Letter: [612, 792],
  Legal: [612, 1008],
} as const

export type SheetName = keyof typeof SHEET_SIZES
export type PageSize = SheetName | 'Roll'

export const PAGE_SIZES: readonly PageSize[] = ['A5', 'A4', phrase('Letter'), phrase('Legal'), phrase('Roll')]

/** The row's pixels in points. */
export const PIXEL = 0.75
export const ROW_HEIGHT = 135 * PIXEL
/** Of a row with the organiser's notes and the lines around it. */
const WIDE_ROW_WIDTH = 582.7

/** A strip for a roadbook holder, and the longest sheet that every reader of PDFs takes. */
const ROLL = { width: 432, height: 14400, left: 17.5 }
/** On paper, beside a row with organiser's notes; the left one is for the binding. */
const WIDE_MARGINS = { left: 24, right: 12 }
const CROSS_COUNTRY_LEFT = 8.75
const CENTRED_LEFT = { A5: CROSS_COUNTRY_LEFT, A4: 102, Letter: 120, Legal: 120 }
/** Road-rally rows stand in the middle of their sheet, with room for the tabs of the stages beside them. */
const ROAD_RALLY_WIDTH = 408
const A5_ROAD_RALLY = { left: 33.1429, scale: 0.895 }

const ROWS = {
  cross_country: { A5: 5, A4: 7, Letter: 7, Legal: 9 },
  road_rally: { A5: 5, A4: 7, Letter: 6, Legal: 8 },
} as const

/** The shape of every page. Lengths but the sheet's are before scaling. */
export interface PageLayout {
  pageSize: PageSize
  /** On paper. */
  width: number
  height: number
  scale: number
  /** How many copies of the roadbook stand side by side on a roll. */
  copies: number
  left: number
  /** Waypoints on a page; a roll holds what there is room for. */
  rows: number
}

/** Where a row stands in a document other than the roadbook. */
export interface RowPlace {
  x: number
  y: number
  /** A wider row is scaled down. */
  maxWidth: number
  /** Names the columns above the row. */
  header?: boolean
}

export interface LayoutOptions {
  pageSize: string
  /** Copies side by side. */
  rollWidth?: number
  alignCenter?: boolean
  withOrganizerNotes?: boolean
}

export function pageLayout(format: Format, options: LayoutOptions): PageLayout {
  const isRoadRally = format === 'road_rally'
  const pageSize = knownSize(options.pageSize, isRoadRally)
  if (pageSize === 'Roll') {
    const { rollWidth: copies = 1 } = options
    const { width, height, left } = ROLL
    return { pageSize, width: copies * width, height, scale: 1, copies, left, rows: Infinity }
  }
  const [width, height] = SHEET_SIZES[pageSize]
  const sheet = {
    pageSize,
    width,
    height,
    copies: 1,
    rows: ROWS[isRoadRally ? 'road_rally' : 'cross_country'][pageSize],
  }
  if (options.withOrganizerNotes) {
    const scale = Math.min(1, (width - WIDE_MARGINS.left - WIDE_MARGINS.right) / WIDE_ROW_WIDTH)
    return { ...sheet, scale, left: WIDE_MARGINS.left / scale }
  }
  if (!isRoadRally)
    return { ...sheet, scale: 1, left: options.alignCenter ? CENTRED_LEFT[pageSize] : CROSS_COUNTRY_LEFT }
  if (pageSize === 'A5') return { ...sheet, ...A5_ROAD_RALLY }
  return { ...sheet, scale: 1, left: (width - ROAD_RALLY_WIDTH) / 2 }
}

/** Road rallies are not driven with a roll. */
function knownSize(name: string, isRoadRally: boolean): PageSize {
  const size = PAGE_SIZES.find((one) => one === name) ?? 'A5'
  return size === 'Roll' && isRoadRally ? 'A5' : size
}

/** How far a copy on the roll is from the one before. */
export const ROLL_COPY_WIDTH = ROLL.width
