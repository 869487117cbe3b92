/*
 * Lists the fields of a day that are still empty, each as a warning with a translated message.
 * Route-wide fields come first, then the shown waypoints in order: cross-country events are
 * checked for speeds, maximum times and target times, other events for the names in their section
 * headers. The checks report through one callback, which builds the warning and adds it to a
 * shared list.
 */
import { phrase } from '@/configs/i18n'
import type { Route, TrackColorWarning, Waypoint } from '@/model/types'
import { missingNames } from '@/model/sections'
import { closesZone, opensStage } from '@/utils/controls/actions'
import { ControlNaming } from '@/utils/controls/controlIdentifiers'
import { getEventType } from '@/utils/itinerary/eventType'
import { getWaypointActions } from '@/utils/controls/waypointActions'
import { collectWaypointIcons } from '@/utils/controls/waypointIcons'
import type { RecalculationContext } from './context'

/** English message of each warning about a field that the organiser still has to fill in. */
const MESSAGES = {
  stage_date_not_set: phrase(
    'Itinerary Header — Stage Date Not Set, So Sunrise, Sunset and the Day Totals Print Blank — Set the Date Under Event Info.',
  ),
  stage_start_time_not_set: phrase(
    'Itinerary Header — Stage Start Time Not Set, So Every Row Runs From an Assumed 07:00 — Set the Time Under Event Info.',
  ),
  cutoff_not_set: phrase(
    'Itinerary Header — Safety Cut-Off Hour Not Set — Double-Click the Cut-Off Cell and Set It.',
  ),
  no_average_speed: phrase(
    'Waypoint #{{n}} — Stage {{stage}} — Set AVERAGE SPEED in Itinerary or in Organizer Notes to Show ESTIMATED TIME, Then Set TARGET TIME in Itinerary.',
  ),
  max_time_not_set: phrase('Waypoint #{{n}} — Stage {{stage}} — Set MAX TIME in Itinerary.'),
  target_time_not_set: phrase('Waypoint #{{n}} — Time Control — Set TARGET TIME in Itinerary.'),
  max_lateness_not_set: phrase(
    'Itinerary Header — Maximum Lateness Not Set, So the Regulation 30 Minutes Print — Double-Click the MAX LATENESS Cell and Set It.',
  ),
  tc_start_name_not_set: phrase(
    'Waypoint #{{n}} — Section Header — TC Start Name Not Set — Type It in the Section Header.',
  ),
  tc_end_name_not_set: phrase(
    'Waypoint #{{n}} — Section Header — TC Finish Name Not Set — Type It in the Section Header.',
  ),
  stage_name_not_set: phrase(
    'Waypoint #{{n}} — Section Header — Special Stage Name Not Set — Type It in the Section Header.',
  ),
  day_not_set: phrase(
    'Waypoint #{{n}} — Section Header — Day Not Set — Type It in the Section Header; Later Headers Inherit It.',
  ),
} as const
/**
 * Each key is also the `type` of its warning, so renaming one changes what readers of the warnings
 * see.
 */
type DayField = keyof typeof MESSAGES

export const DAY_FIELD_WARNING_TYPES: ReadonlySet<string> = new Set(Object.keys(MESSAGES))

type Missing = (field: DayField, waypoint?: Waypoint, n?: number, stage?: number) => void

export function dayFieldWarnings(
  route: Route,
  { translate }: Pick<RecalculationContext, 'translate'>,
): TrackColorWarning[] {
  const shown = route.waypoints.filter(({ show }) => show)
  const warnings: TrackColorWarning[] = []
  // Route-wide fields pass no waypoint and get the id -1 and the ordinal 0.
  const missing: Missing = (field, waypoint, n = 0, stage = 0) => {
    const message = translate(MESSAGES[field], { n, stage })
    const waypointId = waypoint?.waypointid ?? -1
    warnings.push({ type: field, scope: 'itinerary', waypointId, ordinal: n, message })
  }
  if (!route.stageDate) missing('stage_date_not_set')
  if (!route.stageStartTime) missing('stage_start_time_not_set')
  // Asks for this one style, while the next check goes by event type: another style that maps to
  // CrossCountry gets no cut-off warning.
  if (route.current_style === 'cross_country' && !route.safetyCutOffHour) missing('cutoff_not_set')
  if (getEventType(route.current_style) === 'CrossCountry') checkStageFields(route, shown, missing)
  else {
    // A lateness of 0 counts as set; null, undefined and NaN do not.
    if (!Number.isFinite(route.maxLatenessMinutes)) missing('max_lateness_not_set')
    checkHeaderFields(shown, missing)
  }
  return warnings
}

const isPositive = (value: number | null | undefined): boolean => (value ?? 0) > 0

/**
 * One walk in roadbook order, as the speed in force, the stage number and the count of time
 * controls all carry over from waypoint to waypoint.
 */
function checkStageFields(route: Route, shown: readonly Waypoint[], missing: Missing): void {
  const controls = new ControlNaming(shown, 'CrossCountry')
  // Once true it stays true: with no route speed and 80 typed at the second stage, the first stage
  // is warned about, the second and third are not.
  let hasSpeed = isPositive(route.stageSpeed)
  let stage = 0
  // Rises only at waypoints with a TC action, because the condition below stops before the
  // increment at others. Controls inside a stage or at a zone's end are counted too, though they
  // are not checked.
  let timeControls = 0
  shown.forEach((waypoint, position) => {
    const actions = getWaypointActions(waypoint)
    // Stands before the early return so that the naming passes every shown waypoint in order.
    const turn = controls.pass(waypoint).at(-1)?.turn
    if (actions[0] === 'None') return
    const n = position + 1
    const typed = waypoint.safetyData
    const ownSpeed = isPositive(typed?.dssCustomSpeed)
    const starts = opensStage(actions)
    if (starts) {
      stage++
      if (!ownSpeed && !hasSpeed) missing('no_average_speed', waypoint, n, stage)
    }
    // Comes after the check above, so a t_stageSpeed on the opening waypoint helps later stages
    // but not its own.
    if (ownSpeed || isPositive(waypoint.t_stageSpeed)) hasSpeed = true
    // A part that starts within a stage needs its own maximum time but does not raise the number:
    // two parts of stage 1 can give two warnings that both name stage 1.
    if ((starts || turn?.startsPart) && !typed?.customMaxTime) missing('max_time_not_set', waypoint, n, stage)
    // The route's first time control is its start, which nobody has to reach in time. In a stage crews race.
    if (!actions.includes('TC') || ++timeControls === 1 || turn?.wasOpen || closesZone(actions)) return
    // Either place will do: any non-empty typed text, or a positive time on any of the waypoint's
    // icons.
    const isTimed =
      typed?.customAllotedTime ||
      collectWaypointIcons(waypoint).some(({ options }) => isPositive(options?.timeAllowed))
    if (!isTimed) missing('target_time_not_set', waypoint, n)
  })
}

/**
 * Needs a key for each name that missingNames can return.
 */
const HEADER_FIELDS = {
  tcStart: 'tc_start_name_not_set',
  tcEnd: 'tc_end_name_not_set',
  sSName: 'stage_name_not_set',
  day: 'day_not_set',
} as const

function checkHeaderFields(shown: readonly Waypoint[], missing: Missing): void {
  shown.forEach((waypoint, position) => {
    if (!waypoint.sectionHeader) return
    // One header can give several warnings, all with the number of its waypoint among the shown
    // ones.
    for (const name of missingNames(waypoint.sectionHeader))
      missing(HEADER_FIELDS[name], waypoint, position + 1)
  })
}
