/*
 * Sets out, member by member, how a version 4 roadbook is read: each name has a form for its
 * value, and records and lists are forms built from others. `routeForm` sends the route through
 * `routeFields`, which hands the list to `waypoint` for each entry. Both then fill in what is
 * absent, so defaults come after the fields have been read. The same `reading` is passed down
 * through all of them.
 */
import type { TulipDrawing } from '@/model/elements'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { SectionHeader } from '@/model/types'
import type { Fields } from '@/utils/data/unknownFields'
import { drawing, etMarkers, icon, notes, oldEtSlot } from './elementForms'
import {
  dictionary,
  flag,
  type Form,
  keyword,
  list,
  number,
  orNull,
  plain,
  record,
  scalar,
  text,
  textMap,
  words,
} from './forms'
import { fromStoredHeader } from './headerTexts'
import { safetyData, safetyItems } from './safetyForms'
import { untouchedTrack } from './untouchedTulip'

const headerFields = record({
  routeRevised: words,
  section: words,
  day: words,
  sSName: words,
  sSOrdinal: scalar,
  time: scalar,
  typed: list(text),
  followed: dictionary(words),
  tcStartNumber: words,
  tcStart: words,
  tcEndNumber: words,
  tcEnd: words,
})

export const sectionHeader: Form = (value, reading) => {
  const header = headerFields(value, reading)
  // The conversion works on fields that have already been read; without a record there is nothing
  // to convert and `undefined` is passed on.
  return header && fromStoredHeader(header as SectionHeader)
}

/**
 * A tulip that nobody has drawn on is kept as the same object, without a walk through its
 * elements. `untouchedTrack` has by then checked each stored member, so `drawing` is needed only
 * for the others.
 */
const tulip: Form = (value, reading) =>
  untouchedTrack(value as TulipDrawing) ? value : drawing(value, reading)

/** A waypoint without a readable position is found, and counted, when all are put in their places. */
const coordinate: Form = (value, reading) => number(value, reading) ?? null

const waypointFields = record({
  t_uuid: text,
  waypointid: number,
  lat: coordinate,
  lon: coordinate,
  ele: number,
  show: flag,
  showCoordinates: scalar,
  showHeading: scalar,
  showNumber: scalar,
  showSignalStrength: scalar,
  showStickMarkOnTulip: scalar,
  showDistanceTickMark: scalar,
  distanceTickMarkAngle: number,
  signalStrength: number,
  gravelLine: record({ top: scalar, bottom: scalar }),
  tulip,
  notes,
  organizerNotes: drawing,
  waypointIcon: icon,
  modType: text,
  sectionHeader,
  customURL: text,
  overridenSmartTags: textMap(plain),
  etDistanceMarkers: etMarkers,
  etFirstDistanceCapIcon: oldEtSlot,
  etSecondDistanceCapIcon: oldEtSlot,
  safetyData,
  geoSafetyItems: safetyItems,
  crewArrivalTime: text,
  organizerNotesSpeed: number,
  safetySnapshots: list(record({ metadata: record({ postName: text }) })),
})

/**
 * An absent slot does not count as empty: only a record without a `type` does.
 */
const isEmptySlot = (slot: unknown): boolean => !!slot && !(slot as Fields).type

const waypoint: Form = (value, reading) => {
  const fields = waypointFields(value, reading) as Fields | undefined
  if (!fields) return undefined
  // A waypoint that does not say whether it is shown is hidden; a stored value stays.
  fields.show ??= false
  if (fields.ele === undefined) fields.ele = null
  // The empty waypoint is made only when no tulip was read, since `??=` does not evaluate its
  // right side otherwise.
  fields.tulip ??= getEmptyWaypoint().tulip
  fields.notes ??= { elements: [] }
  // Every point of older roadbooks has them.
  if (isEmptySlot(fields.etFirstDistanceCapIcon)) fields.etFirstDistanceCapIcon = undefined
  // Set to `undefined` instead of being deleted, which is enough: the writer leaves out members
  // without a value.
  if (isEmptySlot(fields.etSecondDistanceCapIcon)) fields.etSecondDistanceCapIcon = undefined
  return fields
}

export const waypointsForm = list(waypoint)

const routeFields = record({
  name: words,
  description: words,
  startlocation: words,
  endlocation: words,
  current_style: keyword,
  waypoints: waypointsForm,
  activeDraggingIcon: icon,
  settings: record({
    units: keyword,
    hundredthsStyle: keyword,
    coordFormat: number,
    trackColor: number,
    defaultTrackType: number,
    distanceCalibration: number,
    customHeaderImage: orNull(text),
    customQRCodeImage: orNull(text),
    waypointPrefix: text,
  }),
  stageDate: text,
  stageStartTime: text,
  stageSpeed: number,
  carDueOffsetMinutes: number,
  safetyCutOffHour: text,
  maxLatenessMinutes: number,
  sectionLabel: text,
  eventInfo: record({ classes: list(record({ id: text, name: text })) }, 'classes'),
  trackColorWarnings: list(record({ message: text })),
  iconAssets: dictionary(text),
  stageGeoSafetyItems: safetyItems,
  safetyPlanWeb: record({ eventCode: text, url: text, publishedAt: text, title: text }),
  fiaEventDetails: dictionary(text),
})

/** A version 4 roadbook. */
export const routeForm: Form = (value, reading) => {
  const route = routeFields(value, reading) as Fields | undefined
  if (!route) return undefined
  // `??=` keeps an empty text as it is. The format below needs `||=`, because there an empty one
  // must be replaced too.
  for (const name of ['name', 'description', 'startlocation', 'endlocation']) route[name] ??= ''
  // Empty in the first roadbooks, which knew no other kind.
  route.current_style ||= 'cross_country'
  return route
}
