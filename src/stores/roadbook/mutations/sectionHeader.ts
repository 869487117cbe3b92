/*
 * Writes one field of a section header and carries a shared control over to the neighbouring
 * header, as one section ends where the next begins. SHARED_CONTROL pairs the start field with the
 * end field. The list typed in each header tells which FOLLOWING fields were entered there rather
 * than carried over.
 */
import { FOLLOWING, isZoneSection, SHARED_CONTROL } from '@/model/sections'
import type { SectionHeader } from '@/model/types'
import { changeWaypoint } from '../changeWaypoint'
import type { EditedRoute } from '../asSteps'

type HeaderField = keyof SectionHeader

function isBlank(value: SectionHeader[HeaderField]): boolean {
  return value == null || String(value).trim() === ''
}

function nearestHeader({ roadbook: { waypoints } }: EditedRoute, from: number, step: 1 | -1): number {
  let index = from + step
  // Stops at a header or just outside the route, where headerAt gives undefined.
  while (waypoints[index] && !waypoints[index]!.sectionHeader) index += step
  return index
}

/** Sets a field of a section header, and the control it shares with the header before or after it. */
export function updateWaypointHeader<F extends HeaderField>(
  state: EditedRoute,
  { waypointId, field, value }: { waypointId: number; field: F; value: SectionHeader[F] },
): void {
  const headerAt = (index: number) => state.roadbook.waypoints[index]?.sectionHeader
  const set = (index: number, name: HeaderField, isOwn: boolean) => {
    const header = headerAt(index)
    if (!header) return
    // Only the written field changes its mark; the others keep theirs, and a field outside
    // FOLLOWING never gets one.
    const typed = FOLLOWING.filter((one) => (one === name ? isOwn : header.typed?.includes(one)))
    changeWaypoint(state, index, { sectionHeader: { ...header, [name]: value, typed } })
  }

  const header = headerAt(waypointId)
  if (!header) return
  const previous = nearestHeader(state, waypointId, -1)
  const next = nearestHeader(state, waypointId, 1)
  const begun = SHARED_CONTROL.find(({ start }) => start === field)
  const ended = SHARED_CONTROL.find(({ end }) => end === field)
  // What is cleared follows its neighbours again, but for the control that a section begins at.
  set(waypointId, field, !isBlank(value) || (begun !== undefined && headerAt(previous) !== undefined))
  if (begun) {
    const end = headerAt(previous)?.[begun.end]
    // header is the record from before the write, so it still holds the old start. If A becomes B,
    // a previous end of A or a blank one turns into B, while an end of C stays.
    if (end === header[field] || isBlank(end)) set(previous, begun.end, false)
  }
  if (ended && !isZoneSection(headerAt(next)?.t_kind)) set(next, ended.start, false)
}
