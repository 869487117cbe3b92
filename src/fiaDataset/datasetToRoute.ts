/*
 * Turns an untyped dataset into a roadbook route, the event's details and a summary of what was
 * found. One `DatasetImport` per call fills a single route and summary in place. Sections come
 * first: their track points become waypoints, and their notes, put in driving order by
 * `drivenNotes`, are shown on the matching ones. Regroup entrances, organiser notes and safety
 * plans work on the waypoints made there, so they have to follow. Numbering the waypoints and
 * reading the start time from the schedule come last.
 */
import { KM_PER_MILE } from '@/constants'
import { getEmptyRoute } from '@/model/emptyRoute'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { getEmptySectionHeader } from '@/model/sections'
import type { ControlZone } from '@/model/icons/iconRecord'
import type { FiaEventDetails, Format, Route, Units, Waypoint } from '@/model/types'
import { localClock } from '@/utils/data/timeZones'
import { fieldsOf, listOf, numberOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { carOffsetOf } from '@/utils/itinerary/carOffset'
import type { TrackPosition } from '@/utils/route/trackDistance/trackData'
import { applyNote, arrangeNotes, noteText, withoutSpeed, withWholeSpeeds } from './applyNote'
import { VL_ACTOR } from './identity'
import { drivenNotes, type DrivenNote } from './drivenNotes'
import { SafetyPlanImport } from './importSafetyPlan'
import type { DatasetImportSummary } from './importSummary'
import { coordinatesOf, cumulativeKm, indexAtKm, nearestIndex } from './nearestIndex'
import { positionOf } from './positionOf'
import { parsePostRecord } from './postRecord'
import { StatedLimits } from './speedLimits'
import { hasTag } from './tags'

/** Signs that only cross-country roadbooks have. */
const CROSS_COUNTRY_TOKENS: ReadonlySet<unknown> = new Set([
  ...['wps', 'wpm', 'wpv', 'wpe', 'wpc', 'wpn', 'wpp', 'dz', 'fz', 'dt', 'ft', 'dn', 'fn', 'sn', 'cp'],
  // As the markers "cp" and "sn" name themselves.
  ...['checkpoint', 'neutralization'],
])

export interface ConvertedDataset {
  route: Route
  /**
   * The same object as `route.fiaEventDetails`, so a change to one shows in the other.
   */
  details: FiaEventDetails
  summary: DatasetImportSummary
}

/** An FIA dataset as a roadbook. Whatever in it is odd or missing is left out. */
export function datasetToRoute(
  dataset: unknown,
  { format, units = 'metric' }: { format?: Format; units?: Units } = {},
): ConvertedDataset {
  return new DatasetImport(fieldsOf(dataset), units, format).convert()
}

class DatasetImport {
  private readonly sections: Fields[]
  /**
   * Each section with a track replaces its `waypoints` array, so the array has to be read from the
   * route afresh once sections are added.
   */
  private readonly route: Route
  private readonly summary: DatasetImportSummary
  /** Waypoints by the ids of their roadbook notes. */
  private readonly waypointOf = new Map<unknown, Waypoint>()
  /** Kilometres of the sections before. */
  private offset = 0
  /**
   * One instance for all sections, asked about the notes in driving order, so a section border is
   * no new start.
   */
  private readonly limits = new StatedLimits()

  constructor(
    private readonly dataset: Fields,
    units: Units,
    format?: Format,
  ) {
    this.sections = listOf(dataset.sections).map(fieldsOf)
    // A format given by the caller wins; the tokens decide only without one.
    const chosen = format ?? formatOf(this.sections)
    const eventName = textOf(fieldsOf(dataset.information).eventName) ?? ''
    this.route = { ...getEmptyRoute(units, undefined, chosen), name: eventName }
    this.summary = {
      eventName,
      format: chosen,
      sections: this.sections.length,
      trackPoints: 0,
      waypoints: 0,
      controlIcons: 0,
      noteIcons: 0,
      textNotes: 0,
      organiserNotes: 0,
      postRecords: 0,
      safetyItems: 0,
      unmapped: [],
      tulipsBlank: 0,
    }
  }

  convert(): ConvertedDataset {
    const { route, summary } = this
    // This fills `waypoints` and `waypointOf`, which the next two steps search; run earlier, they
    // would find nothing.
    for (const section of this.sections) this.addSection(section)
    this.enterRegroups()
    this.addOrganiserNotes()
    // One import takes the safety plans of all sections and reports into the same `unmapped` list;
    // its count is read after the last plan.
    const safety = new SafetyPlanImport(route, summary.unmapped)
    for (const { safetyPlan } of this.sections) safety.add(fieldsOf(safetyPlan))
    summary.safetyItems = safety.placed

    const [first] = route.waypoints
    // A track without any shown note still gets one visible waypoint. Without a track there is no
    // first waypoint, and nothing happens.
    if (first && !route.waypoints.some(({ show }) => show)) first.show = true
    // Ids are positions in the finished list, so they can't be given while sections are still
    // being joined.
    route.waypoints.forEach((waypoint, index) => (waypoint.waypointid = index))
    const details = this.setEvent()
    return { route, details, summary }
  }

  private addSection(section: Fields): void {
    const { summary } = this
    const name = `section "${textOf(section.name) ?? ''}"`
    const stated = listOf(fieldsOf(fieldsOf(section.route).geometry).points)
    const points = stated.flatMap((point) => {
      const position = positionOf(point)
      return position ? { ...position, ele: numberOf(fieldsOf(point).elevation) } : []
    })
    // The notes of such a section are left out with it, and `offset` stays as it was: the next
    // section follows directly on the one before.
    if (!points.length) {
      summary.unmapped.push(`${name} has no route geometry`)
      return
    }
    const lost = stated.length - points.length
    if (lost) summary.unmapped.push(`${name} has ${lost} route point(s) without a position`)
    const cumulative = cumulativeKm(points)
    const coordinates = coordinatesOf(points)
    /** What stands at each point of the track: one waypoint, or one for each of its notes. */
    const places = points.map((point): Waypoint[] => [{ ...getEmptyWaypoint(), ...point }])
    // A route may pass a place several times: each note is looked for from the one before it on.
    let index = 0
    const notes = listOf(section.roadbook).map(fieldsOf)
    // The offset turns an event-wide total into a distance within the section: after 12.5 km of
    // earlier track, a first note with a total of 13.1 has a leg of 0.6 and is looked for 0.6 km
    // behind the section's first point.
    for (const driven of drivenNotes(notes, this.offset, summary.format)) {
      // Measured from where the note before landed on the track, not from the stated totals, so
      // that small differences between roadbook and track don't add up.
      const km = cumulative[index]! + driven.leg
      const location = positionOf(driven.note.location)
      // A note without a readable location is placed by its distance alone.
      index = location
        ? nearestIndex(coordinates, cumulative, location, km, index)
        : indexAtKm(cumulative, km)
      // Where the track repeats a point, go back to the first of the equal ones, then on to the
      // first that is still free. With points 7, 8 and 9 equal and 7 taken, a hit on 9 goes back
      // to 7 and ends at 8. Beyond either end of the track there is no point to compare with,
      // which stops both loops.
      while (isSamePlace(points[index]!, points[index - 1])) index--
      while (places[index]![0]!.show && isSamePlace(points[index]!, points[index + 1])) index++
      const place = places[index]!
      // All equal points are taken, so the note gets a further waypoint at the same place instead
      // of overwriting an earlier note.
      if (place[0]!.show) place.push({ ...getEmptyWaypoint(), ...points[index]! })
      this.showNote(place.at(-1)!, driven)
    }
    summary.trackPoints += points.length
    this.route.waypoints = [...this.route.waypoints, ...places.flat()]
    // Uses the length of the track, not the last stated total, and has to come after `drivenNotes`
    // has used the old value.
    this.offset += cumulative.at(-1)!
  }

  private showNote(waypoint: Waypoint, { note: stated, opensSection }: DrivenNote): void {
    const { summary, route } = this
    // The dataset is in kilometres, the waypoint in the route's own units: in a statute route a
    // total of 16.09 km becomes about 10 miles.
    const kmPerUnit = route.settings.units === 'statute' ? KM_PER_MILE : 1
    const note = withWholeSpeeds(stated, kmPerUnit)
    waypoint.show = true
    waypoint.t_distance = (numberOf(note.kmTotal) ?? 0) / kmPerUnit
    waypoint.t_partialDistance = waypoint.t_deltaDistance = (numberOf(note.kmDelta) ?? 0) / kmPerUnit
    const { limit, begins, ended } = this.limits.at(note)
    waypoint.t_speed = limit
    // Has to precede `applyNote`, which would otherwise get a speed annotation where no limit
    // begins.
    if (!begins) note.annotations = withoutSpeed(note)
    summary.waypoints++
    if (listOf(fieldsOf(note.tulip).layers).length) summary.tulipsBlank++
    applyNote(waypoint, note, summary.format, summary, ended)
    // Of all controls only the exit of a regroup lets the distances begin anew.
    if (opensSection) setRegroup(waypoint, 'out')
    // The counter was raised above, so 1 means the first note of the whole event, not of each
    // section. Both this and `setRegroup` look at the icons and tags of the waypoint, so they
    // follow `applyNote`.
    if (summary.format === 'road_rally') openStage(waypoint, summary.waypoints === 1)
    if (note.id) this.waypointOf.set(note.id, waypoint)
  }

  /** Only the schedule tells where a regroup is entered; its controls stand in the order in which they are driven. */
  private enterRegroups(): void {
    const { waypoints } = this.route
    const controls = listOf(this.dataset.controls).map(fieldsOf)
    const places = new Map(controls.map(({ id, location }) => [id, positionOf(location)]))
    let from = 0
    for (const { type, controlId } of this.legs.flatMap(scheduledControls)) {
      const place = places.get(controlId)
      // Positions have to match exactly. The search starts at the last hit itself, not behind it,
      // so two controls in a row may share one waypoint; one that isn't found leaves the start as
      // it was.
      const at = waypoints.findIndex(
        (waypoint, index) => index >= from && waypoint.show && isSamePlace(waypoint, place),
      )
      if (at < 0) continue
      from = at
      if (type === 'regroupIn') setRegroup(waypoints[at]!, 'in')
    }
  }

  private get legs(): Fields[] {
    // Only the first itinerary is read.
    return listOf(fieldsOf(listOf(this.dataset.itineraries)[0]).legs).map(fieldsOf)
  }

  private addOrganiserNotes(): void {
    const { summary, waypointOf } = this
    const typed = new Map<Waypoint, string[]>()
    for (const { type, entityId, note } of listOf(this.dataset.organiserNotes).map(fieldsOf)) {
      if (type !== 'OrganiserEntityNote') {
        summary.unmapped.push('organiser note at a location (no VL home yet)')
        continue
      }
      const waypoint = waypointOf.get(entityId)
      const text = textOf(note)?.trim()
      // Notes for an unknown entity and blank ones are passed over without an entry in the
      // summary.
      if (!waypoint || !text) continue
      const record = parsePostRecord(text)
      if (record) {
        // Merged field by field, so several records for one waypoint complement each other; for
        // the same field the later one wins.
        waypoint.safetyData = { ...waypoint.safetyData, ...record }
        summary.postRecords++
      } else {
        typed.set(waypoint, [...(typed.get(waypoint) ?? []), text])
        summary.organiserNotes++
      }
    }
    // Texts are gathered first because a waypoint gets a single element for all of them; assigning
    // within the loop above would keep just the last.
    for (const [waypoint, texts] of typed) {
      const element = noteText(texts)
      arrangeNotes([], [element], summary.format)
      Object.assign(waypoint, { organizerNotes: { elements: [element] }, organizerNoteInclude: true })
    }
  }

  /** The event's details, for the next export, and when its first stage starts. */
  private setEvent(): FiaEventDetails {
    const { route } = this
    const information = fieldsOf(this.dataset.information)
    const textAt = (key: string) => textOf(information[key]) ?? ''
    const author = textOf(fieldsOf(information.createdBy).displayName) ?? ''
    const details: FiaEventDetails = {
      eventId: textAt('id'),
      eventName: textAt('eventName'),
      startDate: textAt('eventStartDate'),
      endDate: textAt('eventEndDate'),
      location: textAt('location'),
      // Without an organiser, the program itself is the author.
      organizerName: author === VL_ACTOR.displayName ? '' : author,
      iocCountryCode: textAt('iocCountryCode'),
      timeZone: textAt('timeZone'),
    }
    const [leg = {}] = this.legs
    const first = scheduledControls(leg).find(({ firstCarDueDateTime }) => textOf(firstCarDueDateTime))
    const due = Date.parse(textOf(first?.firstCarDueDateTime) ?? '')
    // The start lies before the first due time by the target duration and the car offset in
    // minutes: due at 09:30 UTC with 1,800,000 ms and an offset of 10 gives 08:50 UTC, which is
    // then told in the event's time zone. Without a due time the sum is NaN.
    const carStart = due - (numberOf(first?.targetDurationMs) ?? 0)
    const startTime = localClock(carStart - carOffsetOf(route) * 60_000, details.timeZone)
    route.fiaEventDetails = details
    route.stageDate = textOf(leg.legDate) || details.startDate
    if (startTime) route.stageStartTime = startTime
    return details
  }
}

/**
 * Compares exactly, without tolerance. A missing `other` is no match, which the loops at the ends
 * of a track rely on.
 */
const isSamePlace = (one: TrackPosition, other: TrackPosition | undefined): boolean =>
  one.lat === other?.lat && one.lon === other.lon

const scheduledControls = ({ sections }: Fields): Fields[] =>
  listOf(sections)
    .flatMap((section) => listOf(fieldsOf(section).controls))
    .map(fieldsOf)

function setRegroup({ notes }: Waypoint, direction: ControlZone['direction']): void {
  // Does nothing where the waypoint has no such icon; otherwise the icon's options are replaced as
  // a whole.
  const control = notes.elements.find((element) => element.type === 'Icon' && element.smartTag === 'tc')
  if (control?.type === 'Icon') control.options = { zones: [{ type: 'regroup', direction }] }
}

/** As when an author places the control: the distances of a road rally begin anew at a special stage. */
function openStage(waypoint: Waypoint, isFirst: boolean): void {
  const isStage = hasTag(waypoint, 'dss')
  if (isStage || (isFirst && hasTag(waypoint, 'timecontrol')))
    waypoint.sectionHeader = getEmptySectionHeader(!isStage)
}

/**
 * A single matching token in any section is enough. Without one, as in a dataset without
 * roadbooks, it is a road rally.
 */
const formatOf = (sections: readonly Fields[]): Format =>
  sections.some(({ roadbook }) =>
    listOf(roadbook).some((note) =>
      listOf(fieldsOf(note).tokens).some((token) => CROSS_COUNTRY_TOKENS.has(token)),
    ),
  )
    ? 'cross_country'
    : 'road_rally'
