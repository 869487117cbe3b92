/*
 * Builds the dataset of a whole event from its days and from records keyed by stage id, together
 * with a report of what was left out or assumed. `mapRallyEventWithReport` checks the required
 * information and hands over to an `EventMapper`, used for one run. Mapping a stage's section also
 * collects its controls, organiser notes, supplementary items and schedule in the mapper's fields.
 * The dataset is put together from those fields, so the sections have to be mapped before anything
 * else is read.
 */
import { allPlacedItems } from '@/model/safety/items'
import type { GeoSafetyItem } from '@/model/safety/types'
import type { Route } from '@/model/types'
import { offsetAtClock } from '@/utils/data/timeZones'
import { collectSafetyWaypoints } from '@/utils/safetyPlan/posts'
import { mapControls, type ControlAssumption, type ControlProblem } from './controls'
import type {
  Actor,
  AuditFields,
  Control,
  ControlUsage,
  EventInformation,
  FiaDataset,
  FiaPoint,
  FiaStageType,
  Itinerary,
  OrganiserEntityNote,
  Section,
  Stage,
  SupplementaryItem,
} from './document'
import { audit, fiaId, pointAt, VL_ACTOR, type ExportContext } from './identity'
import type { StageTiming } from './itinerary'
import { mapOrganiserNotes, mapPostRecords, mapZoneSupplementaryItems, zonePlacesOf } from './organiserNotes'
import type { RallyDay, RallyEvent, RallyStage, StageType } from './rallyEvent'
import { mapRoadbook } from './roadbookNotes'
import { mapSafetyPlan, type SafetyProblem } from './safetyPlan'

/**
 * Several types share one target, so the original type can't be told from the dataset.
 */
const STAGE_TYPE: Readonly<Record<StageType, FiaStageType>> = {
  SpecialStage: 'special',
  Liaison: 'liaison',
  Transfer: 'transport',
  Service: 'transport',
  Start: 'transport',
  Finish: 'transport',
  Section: 'special',
  Neutralization: 'transport',
}

/**
 * Whatever is neither liaison nor transport counts as a special stage, a shakedown too.
 */
const sectionRole = (stageType: FiaStageType): Section['role'] =>
  stageType === 'liaison' || stageType === 'transport' ? 'transport' : 'specialStage'

/** A point of a stage's geometry. */
export interface GeometryPoint {
  lat: number
  lon: number
  ele: number | null
}

/**
 * The mapper itself supplies the fields left out here.
 */
export type EventInfo = Omit<EventInformation, keyof AuditFields | 'version'>

type ByStage<T> = Readonly<Record<string, T>>

/** What is known of an event besides its days; the records are keyed by the stages' ids. */
export interface FiaMappingOptions {
  info: EventInfo
  /**
   * One instant for all entities; by default the time at which the mapper is created.
   */
  now?: string
  /**
   * Takes precedence over the organiser named in the event's details.
   */
  actor?: Actor
  /** Kilometres. */
  stageDistances?: ByStage<number>
  /**
   * A stage with fewer than two points counts as having no route: it is still listed, but gets no
   * section.
   */
  stageGeometry?: ByStage<readonly GeometryPoint[]>
  stageSafety?: ByStage<readonly GeoSafetyItem[]>
  /**
   * Read just for stages with a geometry, since notes and controls hang on the section.
   */
  stageRoadbooks?: ByStage<Route>
  stageTiming?: ByStage<StageTiming>
  /** For the file's name. */
  eventCode?: string
}

/** The dataset, and everything that could not go into it. */
export interface MappingReport {
  dataset: FiaDataset
  /**
   * Holds the problems found within safety plans and those of stages whose items had no route to
   * belong to.
   */
  safetyProblems: SafetyProblem[]
  /**
   * Names of the stages, not their ids.
   */
  stagesWithoutRoute: string[]
  /** Roadbook notes whose tulip is drawn, and the elements that are drawn in them. */
  roadbookDrawingGap: { notes: number; elements: number }
  controlAssumptions: ControlAssumption[]
  controlProblems: ControlProblem[]
  organiserNotesDrawnOnly: number
  organiserNoteElementsDropped: number
}

const INFORMATION = [
  'eventName',
  'eventStartDate',
  'eventEndDate',
  'location',
  'iocCountryCode',
  'timeZone',
] as const

/**
 * An empty string counts as missing, just like an absent value.
 */
export const missingEventInformation = (info: Partial<EventInfo>): string[] =>
  INFORMATION.filter((key) => !info[key])

/**
 * Each run of other characters becomes one hyphen, and those at the ends go: "Rally 2 / Night!"
 * gives "rally-2-night". A name without any Latin letter or digit would end up empty and becomes
 * "event".
 */
const slug = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '') || 'event'

/** The whole event as a dataset. It fails only where the event itself isn't described. */
export function mapRallyEventWithReport(event: RallyEvent, options: FiaMappingOptions): MappingReport {
  // Checked before any mapping, so that an incomplete event fails at once with all missing fields
  // in one message.
  const missing = missingEventInformation(options.info)
  if (missing.length)
    throw new Error(
      `fiaDataset: cannot emit a valid dataset — missing required information: ${missing.join(', ')}`,
    )
  return new EventMapper(event, options).map()
}

/**
 * Only the display name is replaced; the rest of the actor still names this program. The import
 * takes the unchanged name as a sign that no organiser was given.
 */
const authorOf = ({ details }: RallyEvent): Actor => {
  const displayName = details?.organizerName?.trim()
  return displayName ? { ...VL_ACTOR, displayName } : VL_ACTOR
}

class EventMapper {
  private readonly context: ExportContext
  private readonly controls: Control[] = []
  private readonly organiserNotes: OrganiserEntityNote[] = []
  private readonly supplementaryItems: SupplementaryItem[] = []
  /** By the stages' ids. */
  private readonly usages = new Map<string, ControlUsage[]>()
  /**
   * Added to while the stages are mapped, then spread into the result beside the dataset.
   */
  private readonly report: Omit<MappingReport, 'dataset'> = {
    safetyProblems: [],
    stagesWithoutRoute: [],
    roadbookDrawingGap: { notes: 0, elements: 0 },
    controlAssumptions: [],
    controlProblems: [],
    organiserNotesDrawnOnly: 0,
    organiserNoteElementsDropped: 0,
  }

  constructor(
    private readonly event: RallyEvent,
    private readonly options: FiaMappingOptions,
  ) {
    const { now = new Date().toISOString(), actor = authorOf(event) } = options
    this.context = { now, actor }
  }

  map(): MappingReport {
    const { report, controls, organiserNotes, supplementaryItems } = this
    const stages = this.event.days.flatMap((day) => day.stages.map((stage) => ({ day, stage })))
    // `section` does more than return a value: through `roadbook` it fills the controls, notes,
    // items and usages read below, in the order of the days and their stages.
    const sections = stages
      .filter(({ stage }) => this.geometryOf(stage))
      .map(({ day, stage }) => this.section(day, stage))
    for (const { stage } of stages) if (!this.geometryOf(stage)) this.reportWithoutRoute(stage)
    // An empty list has the length 0, and spreading 0 adds nothing, so the optional fields are
    // absent rather than empty. `itinerary` reads `usages`, which is complete by now.
    const dataset: FiaDataset = {
      information: this.information(),
      stages: stages.map(({ stage }) => this.stage(stage)),
      ...(sections.length && { sections }),
      ...(controls.length && { controls }),
      ...(organiserNotes.length && { organiserNotes }),
      ...(supplementaryItems.length && { supplementaryItems }),
      itineraries: [this.itinerary()],
      sporting: { entryList: [], teams: [], groups: [], classes: [] },
    }
    return { dataset, ...report }
  }

  /** A single point is no route. */
  private geometryOf({ id }: RallyStage): readonly GeometryPoint[] | undefined {
    const points = this.options.stageGeometry?.[id]
    return points && points.length > 1 ? points : undefined
  }

  private information(): EventInformation {
    const { event, context, options } = this
    // The logos are taken out so that they can be left out when empty, and the country code so
    // that it can be written in capitals: "ger" becomes "GER".
    const { logoBase64, logoUrl, iocCountryCode, ...info } = options.info
    return {
      ...audit(event.id || `event-${slug(event.name)}`, context),
      eventName: info.eventName,
      eventStartDate: info.eventStartDate,
      eventEndDate: info.eventEndDate,
      location: info.location,
      iocCountryCode: iocCountryCode.toUpperCase(),
      timeZone: info.timeZone,
      version: '1',
      ...(logoBase64 && { logoBase64 }),
      ...(logoUrl && { logoUrl }),
    }
  }

  private stage(stage: RallyStage): Stage {
    const { id, name, type } = stage
    // An unknown distance is written as 0 here, while the section leaves its length out. `routeId`
    // is made from the same key as the section's own id, `s1/section` for a stage `s1`; the two
    // have to change together or the link breaks.
    return {
      ...audit(id, this.context),
      name,
      stageType: STAGE_TYPE[type] ?? 'transport',
      distanceKm: this.options.stageDistances?.[id] ?? 0,
      ...(this.geometryOf(stage) && { routeId: fiaId(`${id}/section`) }),
    }
  }

  private section(day: RallyDay, stage: RallyStage): Section {
    const { context, options, report } = this
    const { id, name, type } = stage
    // Can't be undefined, as `map` lets only stages with a geometry through.
    const track = this.geometryOf(stage)!
    const lengthKm = options.stageDistances?.[id]
    const sectionId = fiaId(`${id}/section`)
    const items = options.stageSafety?.[id] ?? []
    const route = options.stageRoadbooks?.[id]
    // Tells `mapSafetyPlan` at which waypoint of the roadbook an item is placed, by the item's
    // `eId`. Without a roadbook the map is empty.
    const posts = new Map(
      route && allPlacedItems(route).map(({ item, waypointIndex }) => [item.eId, waypointIndex]),
    )
    const safety = items.length ? mapSafetyPlan(items, { ...context, sectionId, track, posts }) : undefined
    report.safetyProblems.push(...(safety?.problems ?? []))
    // Without a roadbook no usages are stored either, and the itinerary lists the stage with no
    // controls.
    const roadbook = route ? this.roadbook(route, sectionId, day, stage) : []
    return {
      ...audit(`${id}/section`, context),
      name,
      role: sectionRole(STAGE_TYPE[type] ?? 'transport'),
      stageId: fiaId(id),
      route: {
        ...audit(`${id}/route`, context),
        geometry: {
          ...audit(`${id}/geometry`, context),
          type: 'LineString',
          points: track.map((point, i) => this.routePoint(`${id}/pt/${i}`, point)),
        },
        ...(lengthKm !== undefined && { lengthKm }),
      },
      ...(roadbook.length && { roadbook }),
      ...(safety?.plan && { safetyPlan: safety.plan }),
    }
  }

  private routePoint(key: string, { lat, lon, ele }: GeometryPoint): FiaPoint {
    const point = pointAt(key, lat, lon, this.context)
    // Null and NaN are not finite, so the elevation is left out for them; an elevation of 0 is
    // kept.
    if (Number.isFinite(ele)) point.elevation = ele!
    return point
  }

  /** The section's roadbook notes, and all that hangs on them. */
  private roadbook(route: Route, sectionId: string, day: RallyDay, stage: RallyStage) {
    const { context, report } = this
    const { notes, notesWithUnmappedDrawing, unmappedElements } = mapRoadbook(route, {
      ...context,
      sectionId,
    })
    report.roadbookDrawingGap.notes += notesWithUnmappedDrawing
    report.roadbookDrawingGap.elements += unmappedElements

    const shown = route.waypoints.filter(({ show }) => show)
    // Pairs the notes with the shown waypoints by position, which requires that `mapRoadbook`
    // returns one note for each of them in the same order. The key is the waypoint object itself,
    // so a copy of a waypoint finds no id.
    const noteIds = new Map(shown.map((waypoint, i) => [waypoint, notes[i]!.id]))
    const typed = mapOrganiserNotes(shown, (waypoint) => noteIds.get(waypoint), context)
    report.organiserNotesDrawnOnly += typed.drawnOnly
    report.organiserNoteElementsDropped += typed.droppedElements
    this.organiserNotes.push(
      ...typed.notes,
      ...mapPostRecords(collectSafetyWaypoints(route), (waypoint) => noteIds.get(waypoint), context),
    )
    const zones = shown.flatMap((waypoint) => zonePlacesOf(waypoint, stage.name))
    this.supplementaryItems.push(...mapZoneSupplementaryItems(zones, context))

    const derive = this.options.stageTiming?.[stage.id]
    // The offset is asked for the day in question, since a zone's offset can change during the
    // year. Without a date or a zone it is null.
    const zone = this.event.details?.timeZone
    const mapped = mapControls(route, {
      ...context,
      sectionId,
      legDate: day.date,
      utcOffsetMinutes: day.date && zone ? offsetAtClock(zone, day.date, derive?.startTime) : null,
      derive,
    })
    this.controls.push(...mapped.controls)
    // Kept by stage until `itinerary` puts them under the right leg.
    this.usages.set(stage.id, mapped.usages)
    report.controlAssumptions.push(...mapped.assumptions)
    report.controlProblems.push(...mapped.problems)
    return notes
  }

  private reportWithoutRoute({ id, name }: RallyStage): void {
    this.report.stagesWithoutRoute.push(name)
    const count = this.options.stageSafety?.[id]?.length
    // The stage's name is reported in any case; a safety problem is added only if there were items
    // to lose.
    if (!count) return
    const message = `"${name}" has ${count} safety item(s) but no route geometry, so its safety plan cannot be attached to anything and is not in the export.`
    this.report.safetyProblems.push({ kind: 'no-track', item: name, message })
  }

  private itinerary(): Itinerary {
    const { context, event, options } = this
    const { eventName, eventStartDate } = options.info
    // Used for the itinerary's own id and for the link from each leg, so both have to come from
    // this one key. An event `r1` gives `r1-itinerary`.
    const key = `${event.id || 'itinerary'}-itinerary`
    // Days become legs and stages their sections, both numbered from 1. A day without a date takes
    // the event's start date, and a stage that was given no section still appears, with an empty
    // list of controls.
    return {
      ...audit(key, context),
      name: eventName,
      legs: event.days.map(({ id, name, date, stages }, i) => ({
        ...audit(id, context),
        itineraryId: fiaId(key),
        name,
        legDate: date || eventStartDate,
        order: i + 1,
        status: 'running',
        sections: stages.map((stage, j) => ({
          ...audit(`${id}/${stage.id}`, context),
          legId: fiaId(id),
          name: stage.name,
          order: j + 1,
          controls: this.usages.get(stage.id) ?? [],
        })),
      })),
    }
  }
}
