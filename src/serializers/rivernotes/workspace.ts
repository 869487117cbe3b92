/*
 * Reads a stage made of several sections as one roadbook. `parseWorkspace` gives the names of the
 * section files in order; the caller supplies their contents to `deserializeWorkspaceWithSummary`,
 * which parses each, joins them and builds a single route. Joining shifts indices and distances by
 * what the earlier sections add up to. One section that cannot be read fails the whole stage.
 */
import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { buildRoute } from './buildRoute'
import type { ImportedRoadbook } from './deserialize'
import { emptySummary } from './importSummary'
import { parseSection, type RiverNotesSection, type RiverNotesTrackPoint } from './section'
import { matchVertexIndex } from './vertices'
import { attributeOf, INVALID_FILE_MESSAGE, parseDocument, textOf, type XmlParser } from './xml'

/** How often a stage may drive one section. A small file that names it without end would fill the memory. */
const MOST_LAPS = 50

/** The sections of a stage, in the order in which they are driven. */
export interface RiverNotesWorkspace {
  title: string | null
  sectionFileNames: string[]
}

export interface WorkspaceSectionSource {
  name: string
  xml: string
}

export function parseWorkspace(xml: string, parser: XmlParser): RiverNotesWorkspace {
  const root = parseDocument(xml, 'workspace', parser)
  const allNamed = (name: string) => Array.from(root.getElementsByTagNameNS('*', name))
  // Other files, such as maps, are left out. Repeated names stay, since a stage may drive a
  // section more than once.
  const sectionFileNames = allNamed('file')
    .map((file) => attributeOf(file, 'name'))
    .filter((name) => /\.tvrx$/i.test(name))
  const laps = new Map<string, number>()
  for (const name of sectionFileNames) laps.set(name, (laps.get(name) ?? 0) + 1)
  if (!laps.size || [...laps.values()].some((count) => count > MOST_LAPS))
    throw new Error(INVALID_FILE_MESSAGE)
  const title = allNamed('property').find((property) => attributeOf(property, 'name') === 'maintitle')
  return { title: textOf(title).trim() || null, sectionFileNames }
}

/** Reads the sections of a stage as one roadbook; its odometer starts again with each of them. */
export function deserializeWorkspaceWithSummary(
  sources: readonly WorkspaceSectionSource[],
  title: string | null,
  parser: XmlParser,
): ImportedRoadbook {
  const sections = sources.map(({ name, xml }) => {
    try {
      return parseSection(xml, parser)
    } catch {
      // The message names the section, as the plain one would not tell which of several files is
      // at fault.
      throw new Error(`${INVALID_FILE_MESSAGE}: "${name}"`)
    }
  })
  const summary = { ...emptySummary(), sectionsMerged: sections.length }
  const route = buildRoute(mergeSections(sections), summary)
  if (title) route.name = title
  return { route, summary }
}

/** Joins sections; official distances then count from the start of the stage. */
export function mergeSections(sections: readonly RiverNotesSection[]): RiverNotesSection {
  const merged: RiverNotesSection = {
    name: sections[0]?.name ?? null,
    totalDistanceKm: null,
    trackPoints: [],
    waypoints: [],
    waypointParseErrors: [],
  }
  // These totals cover the sections already joined, so each section must use them before adding
  // its own share at the end of the loop.
  let kmBefore = 0
  let waypointsBefore = 0
  let isOfficial = false
  sections.forEach((section, order) => {
    const { trackPoints, waypoints, waypointParseErrors } = section
    const verticesBefore = merged.trackPoints.length
    // Read before this section's points are appended, while the last merged point is still the end
    // of the section before. The gap counts even though no section contains it.
    const [end, start] = [merged.trackPoints.at(-1), trackPoints[0]]
    if (end && start) kmBefore += distanceKm(end, start)

    const isOpening = (index: number) => order > 0 && index === 0
    const moved = waypoints.map((waypoint, index) => ({
      ...waypoint,
      vectorIndex: trackPoints.length ? matchVertexIndex(waypoint, trackPoints) + verticesBefore : null,
      officialDistanceKm:
        waypoint.officialDistanceKm === null ? null : waypoint.officialDistanceKm + kmBefore,
      distanceReset: waypoint.distanceReset || isOpening(index),
    }))
    merged.waypoints = merged.waypoints.concat(moved)
    merged.trackPoints = merged.trackPoints.concat(trackPoints)
    for (const { index, reason } of waypointParseErrors)
      merged.waypointParseErrors.push({ index: index + waypointsBefore, reason })

    const length = sectionLengthKm(section)
    kmBefore += length.km
    isOfficial ||= length.isOfficial
    // Unreadable waypoints count too, as error indices refer to all waypoint elements.
    waypointsBefore += waypoints.length + waypointParseErrors.length
  })
  // One section with an official length is enough; the others and the gaps then enter the total as
  // measured. Without any, the total stays null.
  if (isOfficial) merged.totalDistanceKm = kmBefore
  return merged
}

function sectionLengthKm({ waypoints, totalDistanceKm, trackPoints }: RiverNotesSection) {
  // The largest official distance is preferred to the section's stated total, and only without
  // either is the track measured. Missing distances drop out, so `Math.max` never sees an empty
  // list.
  const official = waypoints.flatMap(({ officialDistanceKm }) => officialDistanceKm ?? [])
  if (official.length) return { km: Math.max(...official), isOfficial: true }
  if (totalDistanceKm !== null) return { km: totalDistanceKm, isOfficial: true }
  const km = trackPoints.reduce((sum, point, i) => sum + (i ? distanceKm(trackPoints[i - 1]!, point) : 0), 0)
  return { km, isOfficial: false }
}

const distanceKm = (a: RiverNotesTrackPoint, b: RiverNotesTrackPoint) =>
  greatCircleDistance(a.lat, a.lon, b.lat, b.lon, ROADBOOK_EARTH_RADIUS_KM)
