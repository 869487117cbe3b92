/*
 * Holds the tally of an import and reports it in two ways. `emptySummary` supplies the starting
 * values, which the import steps then raise in place. When they are done, `summaryToastMessage`
 * condenses the numbers into a notice, and `logImportWarnings` writes the details of what was not
 * fully understood to the console.
 */
import type { Translate } from '@/configs/i18n'
import type { SkippedWaypoint } from './section'

/** One picture of the file that no icon stands for, by its hash. */
interface ForeignPicture {
  index: number
  hash: string
}

/** What an import took over and what not. `index` counts the waypoints of the file from 0. */
export interface RiverNotesImportSummary {
  waypointsImported: number
  /** Points made of the file's track. */
  trackpointsImported: number
  /**
   * Starts at 1, and the notice mentions it only from 2 on.
   */
  sectionsMerged: number
  totalDistanceBeforeCalibrationKm: number
  totalDistanceAfterCalibrationKm: number
  /**
   * Counts by control; the notice shows their sum, so 2 of one and 1 of another read as 3.
   */
  controlsRecognized: Map<string, number>
  textElementsImported: number
  unknownTypes: { index: number; type: string }[]
  iconsMapped: number
  iconsPassedThrough: number
  iconsUnmapped: number
  /**
   * One entry for each use, so a hash can occur several times, unlike in
   * `passedThroughIconAssets`.
   */
  passedThroughIcons: ForeignPicture[]
  /** The pictures themselves, each once: hash to data URL. */
  passedThroughIconAssets: Map<string, string>
  unmappedIcons: ForeignPicture[]
  skippedWaypoints: SkippedWaypoint[]
}

/**
 * Each call creates its own lists and maps. These are filled in place, so sharing them would carry
 * results from one import into the next.
 */
export function emptySummary(): RiverNotesImportSummary {
  return {
    waypointsImported: 0,
    trackpointsImported: 0,
    sectionsMerged: 1,
    totalDistanceBeforeCalibrationKm: 0,
    totalDistanceAfterCalibrationKm: 0,
    controlsRecognized: new Map(),
    textElementsImported: 0,
    unknownTypes: [],
    iconsMapped: 0,
    iconsPassedThrough: 0,
    iconsUnmapped: 0,
    passedThroughIcons: [],
    passedThroughIconAssets: new Map(),
    unmappedIcons: [],
    skippedWaypoints: [],
  }
}

/** What the author is told, one part a line of the notice. */
export function summaryToastMessage(summary: RiverNotesImportSummary, t: Translate): string {
  // The distances are compared as rounded texts, so that a calibration too small to see is not
  // announced: 12.341 and 12.344 both read 12.34.
  const km = summary.totalDistanceAfterCalibrationKm.toFixed(2)
  const rawKm = summary.totalDistanceBeforeCalibrationKm.toFixed(2)
  const controls = [...summary.controlsRecognized.values()].reduce((sum, count) => sum + count, 0)
  const skipped = summary.skippedWaypoints.length
  // Counts different pictures: one that is used at five waypoints adds 1 here.
  const ownIcons = summary.passedThroughIconAssets.size
  // Conditions that fail leave `false` in the list, which the filter removes. The waypoint count
  // and the distance have no condition and are given even when they are 0.
  return [
    t('Imported {{count}} waypoints', { count: summary.waypointsImported }),
    summary.sectionsMerged > 1 && t('{{count}} sections merged', { count: summary.sectionsMerged }),
    km === rawKm
      ? t('Total distance {{km}} km', { km })
      : t('Total distance {{km}} km (calibrated from {{rawKm}} km)', { km, rawKm }),
    controls > 0 && t('{{count}} controls recognized', { count: controls }),
    summary.textElementsImported > 0 && t('{{count}} text notes', { count: summary.textElementsImported }),
    summary.iconsMapped > 0 && t('{{count}} icons mapped', { count: summary.iconsMapped }),
    summary.iconsPassedThrough > 0 &&
      t('{{count}} organiser symbols kept as pictures', { count: summary.iconsPassedThrough }),
    summary.iconsUnmapped > 0 && t('{{count}} icons unmapped', { count: summary.iconsUnmapped }),
    skipped > 0 && t('{{count}} waypoints skipped', { count: skipped }),
    ownIcons > 0 && t('{{count}} custom icons imported', { count: ownIcons }),
  ]
    .filter(Boolean)
    .join('; ')
}

/**
 * Limits the reasons listed, not the number reported: with 25 skipped waypoints the warning says
 * 25, lists 20 and ends with "…".
 */
const SKIPPED_WAYPOINT_DETAIL_LIMIT = 20

export function logImportWarnings(summary: RiverNotesImportSummary): void {
  const { unknownTypes, passedThroughIcons, unmappedIcons, skippedWaypoints } = summary
  // The number comes from `items`, as `details` may be grouped or cut short. An empty list prints
  // nothing.
  const warn = (items: readonly unknown[], text: string, details: readonly string[]) => {
    if (items.length) console.warn(`[RiverNotes import] ${items.length} ${text}: ${details.join(', ')}`)
  }
  warn(
    unknownTypes,
    'waypoint(s) with unrecognized TYPE imported as plain note waypoints',
    unknownTypes.map(({ index, type }) => `wpt ${index + 1}: "${type}"`),
  )
  // Uses are grouped by hash, the most frequent first: three of `a` and one of `b` are printed as
  // "a×3, b×1".
  const occurrences = new Map<string, number>()
  for (const { hash } of passedThroughIcons) occurrences.set(hash, (occurrences.get(hash) ?? 0) + 1)
  warn(
    passedThroughIcons,
    'note picture(s) imported as their own artwork',
    [...occurrences].sort(([, a], [, b]) => b - a).map(([hash, count]) => `${hash}×${count}`),
  )
  warn(
    unmappedIcons,
    'note picture(s) had no renderable payload and could not be imported',
    unmappedIcons.map(({ index, hash }) => `wpt ${index + 1}: ${hash}`),
  )
  // Indexes count from 0 but are printed from 1, as in the other warnings.
  const details = skippedWaypoints.map(({ index, reason }) => `wpt ${index + 1}: ${reason}`)
  warn(skippedWaypoints, 'waypoint(s) could not be imported and were skipped', [
    ...details.slice(0, SKIPPED_WAYPOINT_DETAIL_LIMIT),
    ...(details.length > SKIPPED_WAYPOINT_DETAIL_LIMIT ? ['…'] : []),
  ])
}
