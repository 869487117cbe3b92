import type { ItineraryRow, SectionBand } from '@/types/itinerary'

interface BandOptions {
  /** Names the band of an itinerary that is all one section; without a name its number does. */
  singleSectionLabel?: string
}

/** A row without a number belongs to the section around it. */
export function sectionBands(
  rows: readonly Partial<Pick<ItineraryRow, 'sectionNumber'>>[],
  { singleSectionLabel }: BandOptions = {},
): SectionBand[] {
  const bands: SectionBand[] = []
  rows.forEach((row, index) => {
    const band = bands.at(-1)
    const sectionNumber = row.sectionNumber ?? band?.sectionNumber ?? 1
    if (band?.sectionNumber === sectionNumber) {
      band.endIndex = index
      band.rowCount++
    } else {
      const label = `Section ${sectionNumber}`
      bands.push({ sectionNumber, startIndex: index, endIndex: index, rowCount: 1, label })
    }
  })
  const [only, ...others] = bands
  if (only && !others.length && singleSectionLabel) only.label = singleSectionLabel
  return bands
}

export function bandForRow(bands: readonly SectionBand[], index: number): SectionBand | undefined {
  return bands.find(({ startIndex, endIndex }) => startIndex <= index && index <= endIndex)
}
