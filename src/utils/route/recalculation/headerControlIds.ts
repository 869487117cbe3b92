import type { Waypoint } from '@/model/types'
import type { EventType } from '@/types/itinerary'
import { controlOptions, hasOutZone } from '@/utils/controls/controlZones'
import { itineraryRowTypeOf } from '@/utils/controls/waypointActions'
import { zoneSectionKind } from './sectionHeaders'

/** A section's time in whole minutes, read from its leading digits; 0 for none. */
export function statedMinutes(time: string | number | undefined): number {
  const minutes = Number.parseInt(String(time ?? ''), 10)
  return minutes > 0 ? minutes : 0
}

/**
 * Gives each section's banner its From and To control, chained from section to section, and each
 * section's time to the control that closes it. Writes in the waypoints and their headers themselves.
 */
export function applyHeaderControlIds(
  waypoints: readonly Waypoint[],
  identifiers: ReadonlyMap<string, string>,
  eventType: EventType,
): void {
  for (const waypoint of waypoints) waypoint.t_sectionTimeAllowed = undefined
  const shown = waypoints.filter(({ show }) => show)
  const starts = shown.flatMap(({ sectionHeader }, index) => (sectionHeader ? [index] : []))
  /** As the banner prints it: TC3 gives 3, any other identifier stands whole. */
  const numberOf = ({ t_uuid }: Waypoint) => identifiers.get(t_uuid)?.replace(/^TC/, '') || undefined
  /** A section's time runs to a control; at a zone's exit the crews are held instead. */
  const takesTime = (waypoint: Waypoint): boolean =>
    !!identifiers.get(waypoint.t_uuid) &&
    itineraryRowTypeOf(waypoint, eventType) === 'control' &&
    !hasOutZone(controlOptions(waypoint.notes?.elements).zones)

  const firstNumber = shown.map(numberOf).find(Boolean)
  let previousTo: string | undefined
  starts.forEach((start, order) => {
    const section = shown.slice(start, starts[order + 1])
    const opening = section[0]!
    const header = opening.sectionHeader!
    const to = section.map(numberOf).findLast(Boolean)
    if (order === 0) header.t_tcStartId = firstNumber
    else if (zoneSectionKind(opening)) header.t_tcStartId = numberOf(opening) ?? previousTo
    else header.t_tcStartId = previousTo
    header.t_tcEndId = to
    previousTo = to ?? previousTo

    const minutes = statedMinutes(header.time)
    const closing = minutes && section.findLast(takesTime)
    if (closing) closing.t_sectionTimeAllowed = minutes
  })
}
