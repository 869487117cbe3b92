import type { ProgramStore } from '@/stores'
import { ROADBOOK_SCROLL_CONTAINER_ID } from './scrolling'

const entriesOf = ({ state: { roadbook } }: ProgramStore) =>
  roadbook.revisions.shown.map((index) => roadbook.roadbook.waypoints[index]!)

function isInView(uuid: string): boolean {
  const list = document.getElementById(ROADBOOK_SCROLL_CONTAINER_ID)?.getBoundingClientRect()
  const row = document.querySelector(`.waypoint[data-uuid="${CSS.escape(uuid)}"]`)?.getBoundingClientRect()
  return !list || (row !== undefined && row.top < list.bottom && row.bottom > list.top)
}

/** Brings the first row that a change of the roadbook has touched into view: an undo may reach far back. */
export function showChange(store: ProgramStore, change: () => void): void {
  const before = entriesOf(store)
  change()
  const now = entriesOf(store)
  const touched = now.findIndex((waypoint, index) => waypoint !== before[index])
  // What was taken off the end leaves the last row as the place to look at.
  const waypoint = touched >= 0 ? now[touched] : now.length < before.length ? now.at(-1) : undefined
  if (waypoint && !isInView(waypoint.t_uuid)) store.commit('scrollRoadbookTo', waypoint.waypointid)
}
