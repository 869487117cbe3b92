import type { Waypoint } from '../../model/types'
import type { EventType } from '../../types/itinerary'
import { controlOptions, hasOutZone } from '../itinerary/controlZones'
import { itineraryRowTypeOf } from '../itinerary/waypointActions'
import type { Entry } from './entries'
import { zoneSectionKind } from './sectionHeaders'

/** A section's time in whole minutes, read from its leading digits; 0 for none. */
export function statedMinutes(time: string | number | undefined): number {
  const minutes = Number.parseInt(String(time ?? ''), 10)
  return minutes > 0 ? minutes : 0
}

/** The control that a section's time allowed runs to; at a zone's exit the crews are held instead. */
const takesSectionTime = (waypoint: Waypoint, eventType: EventType): boolean =>
  !!waypoint.t_controlId &&
  itineraryRowTypeOf(waypoint, eventType) === 'control' &&
  !hasOutZone(controlOptions(waypoint.notes?.elements).zones)

/** The number that a section's banner prints: TC3 gives 3, any other identifier stands whole. */
const bannerNumber = ({ waypoint }: Entry): string | undefined =>
  waypoint.t_controlId?.replace(/^TC/, '') || undefined

/**
 * Gives each section's banner its From and To control, chained from section to section, and each
 * section's time to the control that closes it.
 */
export function applyHeaderControlIds(entries: readonly Entry[], eventType: EventType): void {
  for (const { waypoint } of entries) waypoint.t_sectionTimeAllowed = undefined
  const starts = entries.flatMap(({ waypoint }, index) => (waypoint.sectionHeader ? [index] : []))
  const firstNumber = entries.map(bannerNumber).find(Boolean)
  let previousTo: string | undefined

  starts.forEach((start, order) => {
    const section = entries.slice(start, starts[order + 1])
    const opening = section[0]!
    const header = opening.waypoint.sectionHeader!
    const to = section.map(bannerNumber).findLast(Boolean)
    if (order === 0) header.t_tcStartId = firstNumber
    else if (zoneSectionKind(opening.waypoint)) header.t_tcStartId = bannerNumber(opening) ?? previousTo
    else header.t_tcStartId = previousTo
    header.t_tcEndId = to
    previousTo = to ?? previousTo

    const minutes = statedMinutes(header.time)
    const closing = minutes && section.findLast(({ waypoint }) => takesSectionTime(waypoint, eventType))
    if (closing) closing.waypoint.t_sectionTimeAllowed = minutes
  })
}
