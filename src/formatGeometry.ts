import type { Format } from '@/model/types'

/** The tulip and the notes cell share this width in every format, in canvas units. */
const ROW_WIDTH = 398
const CROSS_COUNTRY_TULIP_WIDTH = 199

const TULIP_WIDTHS: Record<Format, number> = {
  cross_country: CROSS_COUNTRY_TULIP_WIDTH,
  road_rally: CROSS_COUNTRY_TULIP_WIDTH,
  cross_country_dakar: 239,
}

export function tulipWidthFor(format: Format | undefined): number {
  // A stored format may be a word that this version doesn't know.
  return (format && (TULIP_WIDTHS[format] as number | undefined)) ?? CROSS_COUNTRY_TULIP_WIDTH
}

export function notesWidthFor(format: Format | undefined): number {
  return ROW_WIDTH - tulipWidthFor(format)
}
