/*
 * Turns one roadbook and the event's details into an FIA dataset as JSON, with its file name, size
 * and findings. The roadbook is first wrapped as an event of one day and one stage; geometry,
 * length, safety items, notes and timing are then handed over in maps under that stage's id, which
 * ties them to it. buildFiaExport does the mapping and packaging for any rally event, so it needs
 * no roadbook.
 */
import { allSafetyItems } from '@/model/safety/items'
import type { FiaEventDetails, Route } from '@/model/types'
import type { ItineraryRow } from '@/types/itinerary'
import { carOffsetOf } from '@/utils/itinerary/carOffset'
import { stageFacts } from '@/utils/itinerary/stageFacts'
import { getCachedTrackData } from '@/utils/route/trackDistance/trackData'
import type { Actor } from './document'
import {
  mapRallyEventWithReport,
  type FiaMappingOptions,
  type GeometryPoint,
  type MappingReport,
} from './eventMapping'
import { missingDetails } from './eventDetails'
import { defaultEventCode, exportFileName } from './exportFileName'
import { createDay, createRallyEvent, createStage, stageTypeFor, type RallyEvent } from './rallyEvent'
import { utf8Length } from './size'
import { summariseExport, type ExportSummary } from './summary'

export interface FiaExport {
  fileName: string
  /** Compact JSON. */
  contents: string
  /** Of `contents` in UTF-8. */
  bytes: number
  summary: ExportSummary
  report: MappingReport
}

/** Every point of the track that has a position. */
export const routeGeometry = ({ waypoints }: Route): GeometryPoint[] =>
  waypoints.flatMap(({ lat, lon, ele }) =>
    Number.isFinite(lat) && Number.isFinite(lon) ? { lat, lon, ele } : [],
  )

/** To the metre. */
export const routeLengthKm = (points: readonly GeometryPoint[]): number =>
  Math.round(getCachedTrackData(points).totalDistance) / 1000

/** The roadbook as an event of one day with one stage. Its ids come of the event's, so that they last. */
export function rallyEventFromRoadbook(route: Route, details: FiaEventDetails): RallyEvent {
  // Empty strings stand in for missing details, so an event can be built from incomplete ones;
  // only fiaExportFromRoadbook insists that they are complete.
  const { eventId = '', eventName = '', startDate = '', endDate } = details
  const { location, organizerName, iocCountryCode, timeZone } = details
  const name = route.name || eventName
  // The id follows the spread so that it replaces the one from createStage. It depends on the
  // event's id alone, which keeps it the same from one export to the next.
  const stage = { ...createStage(name, 'roadbook.vl2', stageTypeFor(route)), id: `${eventId}-stage-1` }
  const day = { ...createDay('Day 1', stageDay(route, details)), id: `${eventId}-day-1`, stages: [stage] }
  return {
    ...createRallyEvent(eventName, startDate),
    id: eventId,
    endDate,
    details: { location, organizerName, iocCountryCode, timeZone },
    days: [day],
  }
}

/** A later stage of the event has a day of its own, on which its controls are due. */
function stageDay({ stageDate = '' }: Route, { startDate = '', endDate = '' }: FiaEventDetails): string {
  // ISO dates sort as text, so plain comparison works. In an event from 2025-06-14 to 2025-06-16 a
  // stage dated 2025-06-15 keeps its day; one dated 2025-06-20, or without a date, falls back to
  // the first day.
  return stageDate >= startDate && stageDate <= endDate ? stageDate : startDate
}

interface ExportOptions {
  now?: string
  actor?: Actor
  /** Without them the controls are timed by the speeds in force. */
  itineraryRows?: readonly ItineraryRow[]
}

export function fiaExportFromRoadbook(
  route: Route,
  details: FiaEventDetails,
  { now, actor, itineraryRows }: ExportOptions = {},
): FiaExport {
  // Must come before the event is built, as the defaults there would turn a missing detail into an
  // empty string without a word.
  const missing = missingDetails(details)
  if (missing.length) throw new Error(`FIA export needs ${missing.join(', ')}`)
  const event = rallyEventFromRoadbook(route, details)
  const stageId = event.days[0]!.stages[0]!.id
  const geometry = routeGeometry(route)
  // The cast rests on the check above: a field that missingDetails does not report would pass
  // through here as undefined.
  const { eventName, startDate, endDate, location, iocCountryCode, timeZone } =
    details as Required<FiaEventDetails>
  return buildFiaExport(event, {
    info: {
      eventName,
      eventStartDate: startDate,
      eventEndDate: endDate,
      location,
      iocCountryCode,
      timeZone,
    },
    eventCode: details.eventCode,
    stageGeometry: { [stageId]: geometry },
    stageDistances: { [stageId]: routeLengthKm(geometry) * (route.settings.distanceCalibration || 1) },
    stageSafety: { [stageId]: allSafetyItems(route) },
    stageRoadbooks: { [stageId]: route },
    stageTiming: {
      [stageId]: {
        startTime: route.stageStartTime,
        carOffsetMinutes: carOffsetOf(route),
        averageSpeed: route.stageSpeed,
        itinerary: itineraryRows && stageFacts(route, itineraryRows),
      },
    },
    now,
    actor,
  })
}

export function buildFiaExport(event: RallyEvent, options: FiaMappingOptions): FiaExport {
  const report = mapRallyEventWithReport(event, options)
  // A code of nothing but spaces counts as none, and the event's name supplies one.
  const eventCode = options.eventCode?.trim() || defaultEventCode(event.name)
  const contents = JSON.stringify(report.dataset)
  return {
    fileName: exportFileName({ eventCode, kind: 'fiaDataset', extension: 'json' }),
    contents,
    bytes: utf8Length(contents),
    summary: summariseExport(report),
    report,
  }
}
