/*
 * Turns the JSON text of a Tulip roadbook into a route and a summary of what was taken over. The
 * text is parsed, its variant told and its points normalized; those without a position drop out,
 * and each other one becomes a waypoint. Tulips are redrawn in a second pass, which needs the
 * neighbouring points. One summary object is handed along, so its counts are set and its warnings
 * logged last.
 */
import { phrase } from '@/configs/i18n'
import { getEmptyRoute } from '@/model/emptyRoute'
import type { Route } from '@/model/types'
import { ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { fieldsOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { emptySummary, logImportWarnings, type TulipImportSummary } from './importSummary'
import { stripHtml } from './notes'
import { detectVariant, normalize, type NormalizedPoint, type PlacedPoint } from './points'
import { regenerateTulip } from './regenerateTulip'
import { pointToWaypoint } from './waypoint'

/** The app measures its distances on a larger earth. */
const TULIP_EARTH_RADIUS_KM = 6378.137

/** Reads a roadbook of the Tulip app as a cross-country roadbook. */
export function deserializeWithSummary(jsonString: string): { route: Route; summary: TulipImportSummary } {
  const file = parse(jsonString)
  const variant = detectVariant(file)
  const summary = emptySummary(variant)
  const route = getEmptyRoute('metric')
  route.settings.distanceCalibration = TULIP_EARTH_RADIUS_KM / ROADBOOK_EARTH_RADIUS_KM
  route.name = textOf(file.name) ?? ''
  route.description = stripHtml(textOf(file.desc) ?? '')

  const inFile = normalize(file, variant)
  const points = inFile.filter(isPlaced)
  // `index` counts the placed points only, so it fits `points` but not the file's numbering.
  route.waypoints = points.map((point, index) => pointToWaypoint(point, index, summary))
  // Has to come before the loop, which redraws shown waypoints only.
  if (route.waypoints[0]) route.waypoints[0].show = true
  route.waypoints.forEach((waypoint, index) => {
    if (waypoint.show) regenerateTulip(waypoint, points, index)
  })

  const shown = route.waypoints.filter(({ show }) => show).length
  // Sets the counts and the skipped points; lists of names gathered meanwhile stay.
  Object.assign(summary, {
    totalPoints: inFile.length,
    importedPoints: points.length,
    waypointCount: shown,
    trackpointCount: points.length - shown,
    controlPointCount: route.waypoints.filter(({ waypointIcon }) => waypointIcon).length,
    skippedPoints: inFile.flatMap((point, index) =>
      isPlaced(point) ? [] : [{ index, reason: 'missing or non-numeric coordinates' }],
    ),
  } satisfies Partial<TulipImportSummary>)
  logImportWarnings(summary)
  return { route, summary }
}

const isPlaced = (point: NormalizedPoint): point is PlacedPoint => point.lat !== null && point.long !== null

function parse(jsonString: string): Fields {
  let parsed: unknown
  try {
    parsed = JSON.parse(jsonString)
  } catch {
    throw new Error(phrase('Not a valid Tulip .tlp file: the file could not be read as JSON.'))
  }
  // JSON such as `null` or `[]` parses but ends here; an empty `waypoints` array is enough to
  // pass.
  const file = fieldsOf(parsed)
  if (!Array.isArray(file.waypoints) && !Array.isArray(file.instructions))
    throw new Error(phrase('Not a valid Tulip .tlp file: no Tulip waypoints or instructions were found.'))
  return file
}
