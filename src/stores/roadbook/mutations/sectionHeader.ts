import { isZoneSection, SHARED_CONTROL, TAKEN_OVER } from '@/model/sections'
import type { SectionHeader } from '@/model/types'
import { changeWaypoint } from '../changeWaypoint'
import type { EditedRoute } from '../asSteps'

type HeaderField = keyof SectionHeader

/** A section begins at the control where the one before it ended. */
const END_OF_PREVIOUS: Partial<Record<HeaderField, HeaderField>> = {
  tcStartNumber: 'tcEndNumber',
  tcStart: 'tcEnd',
}
const START_OF_NEXT: Partial<Record<HeaderField, HeaderField>> = {
  tcEndNumber: 'tcStartNumber',
  tcEnd: 'tcStart',
}

function isBlank(value: SectionHeader[HeaderField]): boolean {
  return value == null || String(value).trim() === ''
}

function nearestHeader({ roadbook: { waypoints } }: EditedRoute, from: number, step: 1 | -1): number {
  let index = from + step
  while (waypoints[index] && !waypoints[index]!.sectionHeader) index += step
  return index
}

/** Sets a field of a section header, and the control it shares with the header before or after it. */
export function updateWaypointHeader<F extends HeaderField>(
  state: EditedRoute,
  { waypointId, field, value }: { waypointId: number; field: F; value: SectionHeader[F] },
): void {
  const headerAt = (index: number) => state.roadbook.waypoints[index]?.sectionHeader
  const set = (index: number, name: HeaderField) => {
    const header = headerAt(index)
    if (header) changeWaypoint(state, index, { sectionHeader: { ...header, [name]: value } })
  }

  const header = headerAt(waypointId)
  if (!header) return
  const old = header[field]
  const typed = TAKEN_OVER.filter((name) => name === field || header.typed?.includes(name))
  changeWaypoint(state, waypointId, {
    sectionHeader: { ...header, [field]: value, typed: typed.length ? typed : undefined },
  })

  const endBefore = END_OF_PREVIOUS[field]
  if (endBefore) {
    const previous = nearestHeader(state, waypointId, -1)
    const end = headerAt(previous)?.[endBefore]
    if (end === old || isBlank(end)) {
      set(previous, endBefore)
      const shared = SHARED_CONTROL.find(({ start }) => start === field)
      if (shared && !isZoneSection(header.t_kind)) set(previous, shared.followed)
    }
  }
  const startAfter = START_OF_NEXT[field]
  if (startAfter) {
    const next = nearestHeader(state, waypointId, 1)
    if (!isZoneSection(headerAt(next)?.t_kind)) set(next, startAfter)
  }
}
