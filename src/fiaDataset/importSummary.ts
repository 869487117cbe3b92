import type { Translate } from '@/configs/i18n'
import type { Format } from '@/model/types'

/** What became of a dataset. */
export interface DatasetImportSummary {
  eventName: string
  format: Format
  /** With or without a route. */
  sections: number
  trackPoints: number
  waypoints: number
  controlIcons: number
  noteIcons: number
  textNotes: number
  organiserNotes: number
  postRecords: number
  safetyItems: number
  /** What had no place, in words. */
  unmapped: string[]
  /** Waypoints whose tulip the dataset describes, and which is still to be drawn. */
  tulipsBlank: number
}

/** What the author is told, one part a line of the notice. */
export function summaryText(summary: DatasetImportSummary, t: Translate): string {
  const { waypoints, tulipsBlank, unmapped } = summary
  return [
    t('Imported {{count}} waypoints', { count: waypoints }),
    tulipsBlank && t('{{count}} tulip(s) still to be drawn', { count: tulipsBlank }),
    unmapped.length &&
      t('{{count}} part(s) of the dataset have no place in a roadbook', { count: unmapped.length }),
  ]
    .filter(Boolean)
    .join('; ')
}
