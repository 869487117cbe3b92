/*
 * Turns a parsed section into a route by laying its waypoints onto the track points. Each waypoint
 * is matched to a vertex, placed there and given its controls, notes and tulip; one that fails is
 * recorded in the shared summary while the others go on. Only then is the track flattened,
 * numbered and measured, because placing waypoints can add entries and move points. The last step
 * compares the measured length with an official one and stores the ratio in the settings.
 */
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Route, Waypoint } from '@/model/types'
import { withoutDuplicateEnds } from '@/serializers/trackImport/duplicateEnds'
import { reasonOf } from '@/utils/data/reasonOf'
import { greatCircleDistance, ROADBOOK_EARTH_RADIUS_KM } from '@/utils/route/track/greatCircle'
import { applyControls, controlMarksOf } from './controls'
import { applyDrawnNotesArt } from './drawnNotes'
import { applyDrawnTulip } from './drawnTulip'
import { applyFlowNotes } from './flowNotes'
import { logImportWarnings, type RiverNotesImportSummary } from './importSummary'
import type { RiverNotesSection, RiverNotesTrackPoint } from './section'
import { matchVertexIndex } from './vertices'

/** The waypoint furthest along the track whose official distance is known. */
interface CalibrationAnchor {
  waypoint: Waypoint
  vertexIndex: number
  officialKm: number
}

/** Makes a roadbook of a section. Its waypoints become entries on the track, with their drawings. */
export function buildRoute(section: RiverNotesSection, summary: RiverNotesImportSummary): Route {
  // A copy, so that failures added below don't change the section's own list.
  summary.skippedWaypoints = [...section.waypointParseErrors]
  const route = getEmptyRoute('metric', undefined, 'cross_country_dakar')
  route.name = section.name ?? ''

  const track = new TrackWithWaypoints(section.trackPoints)
  // Worked out for the whole section beforehand, since a zone or neutralisation depends on
  // neighbouring waypoints. The list runs parallel to the waypoints.
  const marks = controlMarksOf(section.waypoints)
  let anchor: CalibrationAnchor | undefined
  section.waypoints.forEach((source, index) => {
    try {
      const vertexIndex = matchVertexIndex(source, section.trackPoints)
      if (vertexIndex < 0) throw new Error('no track vertex to attach to')
      const waypoint = track.place(vertexIndex, source)
      summary.waypointsImported++
      // The anchor only moves forward along the track, whatever the order in the file. Of several
      // waypoints at one vertex, the first with an official distance stays.
      if (source.officialDistanceKm !== null && !(anchor && vertexIndex <= anchor.vertexIndex))
        anchor = { waypoint, vertexIndex, officialKm: source.officialDistanceKm }
      applyControls(waypoint, source, marks[index]!, index, summary)
      // The flow notes are used only where the drawn ones report that they gave nothing.
      if (!applyDrawnNotesArt(waypoint, source, index, summary))
        applyFlowNotes(waypoint, source, index, summary)
      applyDrawnTulip(waypoint, source, index, summary)
    } catch (error) {
      summary.skippedWaypoints.push({ index, reason: reasonOf(error) })
    }
  })

  const points = withoutDuplicateEnds(track.points())
  summary.trackpointsImported = points.length
  route.waypoints = points
  // Ids follow the final order, and both ends of the track are shown even if no waypoint lies
  // there.
  points.forEach((point, index) => {
    point.waypointid = index
    point.show ||= index === 0 || index === points.length - 1
  })
  calibrateDistances(route, section, summary, anchor)
  if (summary.passedThroughIconAssets.size)
    route.iconAssets = Object.fromEntries(summary.passedThroughIconAssets)
  logImportWarnings(summary)
  return route
}

/** The track, on whose points waypoints are placed. */
class TrackWithWaypoints {
  private readonly vertices: Waypoint[][]

  constructor(trackPoints: readonly RiverNotesTrackPoint[]) {
    // Each track point gets a list of its own, so that an extra entry doesn't shift the indexes of
    // the points behind it.
    this.vertices = trackPoints.map((point) => [{ ...getEmptyWaypoint(), ...point }])
  }

  /** The entry for a waypoint at this point. Another one at the same point gets an entry of its own behind it. */
  place(vertexIndex: number, { lat, lon }: Pick<Waypoint, 'lat' | 'lon'>): Waypoint {
    const vertex = this.vertices[vertexIndex]!
    const [first] = vertex
    // A shown first entry means that a waypoint has already taken this point. The new entry
    // borrows the elevation, as only latitude and longitude come from the waypoint.
    if (first!.show) vertex.push({ ...getEmptyWaypoint(), ele: first!.ele })
    return Object.assign(vertex.at(-1)!, { lat, lon, show: true })
  }

  points(): Waypoint[] {
    return this.vertices.flat()
  }
}

const distanceKm = (a: Waypoint, b: Waypoint) =>
  greatCircleDistance(a.lat, a.lon, b.lat, b.lon, ROADBOOK_EARTH_RADIUS_KM)

/** Makes the roadbook print the official distances. */
function calibrateDistances(
  route: Route,
  { totalDistanceKm }: RiverNotesSection,
  summary: RiverNotesImportSummary,
  anchor: CalibrationAnchor | undefined,
): void {
  let total = 0
  let atAnchor = 0
  route.waypoints.forEach((point, index, points) => {
    if (index) total += distanceKm(points[index - 1]!, point)
    // Found by identity, so the anchor must be the very object that stands in the route.
    if (point === anchor?.waypoint) atAnchor = total
  })
  const official = anchor ? anchor.officialKm : (totalDistanceKm ?? 0)
  const computed = anchor ? atAnchor : total
  // With 50 km official and 48 km measured at the anchor, the factor is about 1.042, and a track
  // of 96 km is reported as 100 km. Where either length is zero or unknown, the factor stays 1 and
  // the setting is left alone.
  const factor = official > 0 && computed > 0 ? official / computed : 1
  if (factor !== 1) route.settings.distanceCalibration = factor
  summary.totalDistanceBeforeCalibrationKm = total
  summary.totalDistanceAfterCalibrationKm = total * factor
}
