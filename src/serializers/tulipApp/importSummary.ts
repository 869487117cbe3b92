/*
 * Keeps the record of one import and puts it into words, briefly for the author and in detail for
 * the console. A record starts empty, takes in names while the points are read and gets its counts
 * at the end, so both reports belong after that. They only read it, and they drop repeated names
 * themselves.
 */
import type { Translate } from '@/configs/i18n'
import type { TulipVariant } from './points'

/** What an import took over and what not. Names stand once for each time that they occur. */
export interface TulipImportSummary {
  variant: TulipVariant
  /** In the file. */
  totalPoints: number
  /**
   * `totalPoints` less the skipped ones, and also the sum of `waypointCount` and
   * `trackpointCount`.
   */
  importedPoints: number
  /** Entries of the roadbook. */
  waypointCount: number
  trackpointCount: number
  /**
   * Counts waypoints with a control icon, whether shown or not.
   */
  controlPointCount: number
  /** `index` counts the points of the file. */
  skippedPoints: { index: number; reason: string }[]
  mappedGlyphs: string[]
  /**
   * Written into the notes like the unmapped ones, but not warned about.
   */
  distanceGlyphs: string[]
  unmappedGlyphs: string[]
  unmappedTrackTypes: string[]
  unmappedControlPointTypes: string[]
}

/**
 * Makes new lists for each import, since they are pushed into.
 */
export function emptySummary(variant: TulipVariant): TulipImportSummary {
  return {
    variant,
    totalPoints: 0,
    importedPoints: 0,
    waypointCount: 0,
    trackpointCount: 0,
    controlPointCount: 0,
    skippedPoints: [],
    mappedGlyphs: [],
    distanceGlyphs: [],
    unmappedGlyphs: [],
    unmappedTrackTypes: [],
    unmappedControlPointTypes: [],
  }
}

/** What the author is told, one part a line of the notice. */
export function summaryText(summary: TulipImportSummary, t: Translate): string {
  // Different names count: "foo" at three points is one glyph.
  const glyphs = new Set(summary.unmappedGlyphs).size
  const skipped = summary.skippedPoints.length
  return [
    t('Imported {{count}} waypoints', { count: summary.waypointCount }),
    ...(glyphs ? [t('{{count}} glyph(s) had no exact match, kept as notes', { count: glyphs })] : []),
    ...(skipped ? [t('{{count}} malformed point(s) skipped', { count: skipped })] : []),
  ].join('; ')
}

const SKIPPED_POINTS_SHOWN = 20

export function logImportWarnings(summary: TulipImportSummary): void {
  const { unmappedControlPointTypes, unmappedTrackTypes, unmappedGlyphs, skippedPoints } = summary
  // Logs nothing for an empty list.
  const warn = (names: readonly string[], text: (list: string) => string) => {
    if (names.length) console.warn(`[tulip import] ${text([...new Set(names)].join(', '))}`)
  }
  warn(
    unmappedControlPointTypes,
    (codes) => `No VL control-point icon for Tulip type(s): ${codes}. Radius skipped for those waypoints.`,
  )
  warn(
    unmappedTrackTypes,
    (types) => `Unmapped Tulip track type(s): ${types}. Defaulted to VL Track/Piste (17).`,
  )
  warn(
    unmappedGlyphs,
    (names) => `No VL icon for Tulip glyph(s): ${names}. Glyph name preserved in the waypoint notes.`,
  )
  // The index makes each entry unique, so `warn` merges none of them.
  const details = skippedPoints
    .slice(0, SKIPPED_POINTS_SHOWN)
    .map(({ index, reason }) => `#${index} (${reason})`)
  // With 25 skipped points the text says 25, lists 20 and ends in dots.
  warn(
    details,
    (list) =>
      `Skipped ${skippedPoints.length} malformed point(s): ${list}` +
      (skippedPoints.length > SKIPPED_POINTS_SHOWN ? ', ...' : ''),
  )
}
