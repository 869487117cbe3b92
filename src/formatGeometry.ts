import type { Format } from '@/model/types'

/** The tulip and the notes cell share this width in every format, in canvas units. */
const ROW_WIDTH = 398
const CROSS_COUNTRY_TULIP_WIDTH = 199

const formatWidths: Partial<Record<string, number>> & Record<Format, number> = {
  cross_country: CROSS_COUNTRY_TULIP_WIDTH,
  road_rally: CROSS_COUNTRY_TULIP_WIDTH,
  cross_country_dakar: 239,
}

/** One for the page: every cell is drawn at the open roadbook's widths. */
let currentFormat: Format = 'cross_country'

export function setCurrentFormat(format: Format): void {
  currentFormat = format
}

export function getCurrentFormat(): Format {
  return currentFormat
}

export function tulipWidthFor(format: Format | undefined): number {
  // A stored format may be empty, or a word that this version doesn't know.
  return formatWidths[format ?? ''] ?? CROSS_COUNTRY_TULIP_WIDTH
}

export function notesWidthFor(format: Format | undefined): number {
  return ROW_WIDTH - tulipWidthFor(format)
}

/** Height at the foot of the notes cell that the heading and coordinates line needs. */
export function getCapCoordReserved(format = currentFormat): number {
  return format === 'cross_country' ? 26 : 0
}

/**
 * Takes the route setting `tulipLoweredLayout`. The layout is no longer drawn: files keep the
 * setting, and every tulip starts its track at the same height.
 */
export function setTulipLoweredLayout(_lowered: boolean): void {}

/** For the developer console. */
export function debugCurrentFormat() {
  return {
    currentFormat,
    expectedWidth: formatWidths[currentFormat],
    actualWidth: tulipWidthFor(currentFormat),
  }
}

export function testTulipWidth(): number {
  return tulipWidthFor(currentFormat)
}
