import type { Command } from '@/utils/route/commands/command'

/** Notices on the document: what the selection of a cell is, for the toolbar. */
export interface SelectionNotices {
  'road-type-selected': undefined
  'arrow-distance-selected': undefined
  'selection-cleared': undefined
}

/** Notices to the row and the cells of one waypoint: the names end in its `t_uuid`. */
export interface WaypointNotices {
  /** The row is no longer the selected one. */
  'deselect-all-': undefined
  /** Opens the properties of the waypoint's icon; the step that has just put it there comes along. */
  'show-property-pane-': Command | undefined
  'delete-selected-objects-': undefined
  'reset-selected-tulip-': undefined
  changeRoadType: { typeId: number }
  /** How many handles the selected road, track half or arrow gains; negative takes some away. */
  addHandles: number
}

type Detail<T> = undefined extends T ? [detail?: T] : [detail: T]

export function tellSelection(name: keyof SelectionNotices): void {
  document.dispatchEvent(new CustomEvent(name))
}

export function tellWaypoint<N extends keyof WaypointNotices>(
  name: N,
  uuid: string,
  ...[detail]: Detail<WaypointNotices[N]>
): void {
  document.dispatchEvent(new CustomEvent(name + uuid, { detail }))
}

/** Calls the handler on every such notice; the result ends that. */
export function onSelectionNotice(name: keyof SelectionNotices, handler: () => void): () => void {
  document.addEventListener(name, handler)
  return () => document.removeEventListener(name, handler)
}

/** Calls the handler on every such notice to this waypoint; the result ends that. */
export function onWaypointNotice<N extends keyof WaypointNotices>(
  name: N,
  uuid: string,
  handler: (detail: WaypointNotices[N]) => void,
): () => void {
  const listener = (event: Event) => handler((event as CustomEvent<WaypointNotices[N]>).detail)
  document.addEventListener(name + uuid, listener)
  return () => document.removeEventListener(name + uuid, listener)
}
