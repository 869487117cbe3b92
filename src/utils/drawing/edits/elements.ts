import type { IconElement, LayeredElement, TulipDrawing } from '@/model/elements'
import type { Waypoint } from '@/model/types'
import type { CellKind } from '../tulip/frame'

export function elementsOf(waypoint: Waypoint, kind: CellKind): readonly LayeredElement[] {
  return waypoint[kind]?.elements ?? []
}

export function elementOf(waypoint: Waypoint, kind: CellKind, eId: string): LayeredElement | undefined {
  return elementsOf(waypoint, kind).find((element) => element.eId === eId)
}

/** A position code has either name. */
export const POSITION_CODES = ['QR GPS', 'Lat Lon QRCode']

export function findIconByName(waypoint: Waypoint, kind: CellKind, name: string): IconElement | undefined {
  const names = POSITION_CODES.includes(name) ? POSITION_CODES : [name]
  return elementsOf(waypoint, kind)
    .filter((element) => element.type === 'Icon')
    .find((icon) => names.includes(icon.name ?? ''))
}

/** The waypoint with other elements in one of its drawings; the same waypoint for the same elements. */
export function withElements(
  waypoint: Waypoint,
  kind: CellKind,
  elements: readonly LayeredElement[],
): Waypoint {
  if (elements === waypoint[kind]?.elements) return waypoint
  return { ...waypoint, [kind]: { ...waypoint[kind], elements } }
}

export function addElements(waypoint: Waypoint, kind: CellKind, ...added: LayeredElement[]): Waypoint {
  return withElements(waypoint, kind, [...elementsOf(waypoint, kind), ...added])
}

/** Replaces the element with this `eId`; null takes it out. Nothing changes when there is none. */
export function changeElement(
  waypoint: Waypoint,
  kind: CellKind,
  eId: string,
  change: (element: LayeredElement) => LayeredElement | null,
): Waypoint {
  const elements = elementsOf(waypoint, kind)
  const index = elements.findIndex((element) => element.eId === eId)
  if (index < 0) return waypoint
  const changed = change(elements[index]!)
  if (changed === elements[index]) return waypoint
  return withElements(waypoint, kind, elements.toSpliced(index, 1, ...(changed ? [changed] : [])))
}

/** A tulip drafted from road data that its author has touched: later drafting runs leave it alone. */
export function keepFromDrafting(edited: Waypoint, before: Waypoint): Waypoint {
  if (edited.tulip === before.tulip) return edited
  const { t_reviewStatus: status, elements } = before.tulip
  const drafted = status ? status === 'auto' : elements.some((one) => one.type === 'Road' && one.t_auto)
  if (!drafted) return edited
  const tulip: TulipDrawing = { ...edited.tulip, t_reviewStatus: 'edited' }
  return { ...edited, tulip }
}
