import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { actionToFIARowType, closesStage, isZoneEnd, type ItineraryAction } from '@/utils/controls/actions'
import { controlOptions, hasOutZone } from '@/utils/controls/controlZones'
import { itineraryRowActions } from '@/utils/controls/waypointActions'
import { parseDuration } from '@/utils/itinerary/clockTexts'

/**
 * Gives each section's banner its From and To control, chained from section to section, and each
 * section's time to the control that closes it. Writes in the waypoints and their headers themselves.
 */
export function applyHeaderControlIds(
  waypoints: readonly Waypoint[],
  identifiers: ReadonlyMap<string, string>,
  eventType: EventType,
): void {
  for (const waypoint of waypoints) waypoint.t_sectionTimeAllowed = waypoint.t_onTheWay = undefined
  const shown = waypoints.filter(({ show }) => show)
  const starts = shown.flatMap(({ sectionHeader }, index) => (sectionHeader ? [index] : []))
  /** As the banner prints it: TC3 gives 3, any other identifier stands whole. */
  const numberOf = ({ t_uuid }: Waypoint) => identifiers.get(t_uuid)?.replace(/^TC/, '') || undefined
  const isControl = (waypoint: Waypoint): boolean => {
    const actions = itineraryRowActions(waypoint, eventType)
    return !closesStage(actions) && actions.some(isTimedControl)
  }
  const isFuelZone = (waypoint: Waypoint): boolean =>
    itineraryRowActions(waypoint, eventType).every((action) => actionToFIARowType(action) === 'refuel')
  /** A section's time runs to a control; at a zone's exit the crews are held instead. */
  const takesTime = (waypoint: Waypoint): boolean =>
    isControl(waypoint) && !hasOutZone(controlOptions(waypoint.notes?.elements).zones)

  const firstNumber = shown.map(numberOf).find(Boolean)
  let previousTo: string | undefined
  starts.forEach((start, order) => {
    const [opening, ...others] = shown.slice(start, starts[order + 1]) as [Waypoint, ...Waypoint[]]
    const header = opening.sectionHeader!
    const next = shown[starts[order + 1] ?? -1]
    // Where the next section starts at a control, this one ends there.
    const shared = next && takesTime(next) ? next : undefined
    const from = isControl(opening) ? numberOf(opening) : undefined
    const numbered = [opening, ...others].filter(numberOf)
    const last = shared ?? numbered.findLast((waypoint) => !isFuelZone(waypoint)) ?? numbered.at(-1)
    const to = last && numberOf(last)
    header.t_tcStartId = order === 0 ? firstNumber : (from ?? previousTo)
    header.t_tcEndId = to
    previousTo = to ?? previousTo
    if (eventType === 'StageRally') markOnTheWay(others, shared !== undefined)

    const minutes = parseDuration(header.time)
    const closing = minutes && (shared ?? others.findLast(takesTime))
    if (closing) closing.t_sectionTimeAllowed = minutes
  })
}

/** `isClosed` tells that the section ends at the control where the next one starts. */
function markOnTheWay(section: readonly Waypoint[], isClosed: boolean): void {
  for (const waypoint of section.toReversed()) {
    waypoint.t_onTheWay = isClosed || undefined
    isClosed ||= itineraryRowActions(waypoint, 'StageRally').includes('TC')
  }
}

const isTimedControl = (action: ItineraryAction): boolean =>
  actionToFIARowType(action) === 'control' && !isZoneEnd(action)
