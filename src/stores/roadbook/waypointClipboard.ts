import { platform } from '@/api/platformAPI'
import type { Waypoint } from '@/model/types'
import { copiedText, readCopied } from '@/serializers/json/copiedWaypoints'
import type { Command } from '@/utils/route/commands/command'
import type { ProgramStore } from '..'
import { takeIn } from './takeIn'
import { selectedRange } from './selectedRange'

function selectedWaypoints({ state: { roadbook } }: ProgramStore): Waypoint[] {
  const { boundingBoxSelection } = roadbook
  if (!boundingBoxSelection.length) return selectedRange(roadbook)
  return boundingBoxSelection.flatMap((index) => roadbook.roadbook.waypoints[index] ?? [])
}

/** Answers whether there was anything to copy. Fails when the clipboard does not take it. */
export async function copyWaypoints(store: ProgramStore): Promise<boolean> {
  const waypoints = selectedWaypoints(store)
  if (!waypoints.length) return false
  await platform.clipboard.writeRTF(copiedText(waypoints, store.state.roadbook.roadbook))
  return true
}

/**
 * The last cut of the route's start. No point is left before it that a paste could go behind, and the track point
 * that begins the route since then has become an entry.
 */
let cutStart: { step?: Command; promoted?: string } = {}

export async function cutWaypoints(store: ProgramStore): Promise<void> {
  const { roadbook: state } = store.state
  const { commandHistory } = state
  const isBox = state.boundingBoxSelection.length > 0
  const cut = selectedWaypoints(store)
  if (!(await copyWaypoints(store))) return
  // A quick hand may have selected others by the time that the clipboard has these.
  const positions = cut.map(({ t_uuid }) => state.revisions.indexOf(t_uuid)).filter((index) => index >= 0)
  if (!positions.length) return
  const { lastStep } = commandHistory
  const next = state.roadbook.waypoints.find((_, index) => !positions.includes(index))
  if (isBox) {
    store.commit('setBoundingBoxSelection', positions)
    store.commit('deleteBoundingBoxSelection')
  } else {
    store.commit('waypointSelected', positions[0]!)
    state.multiSelectEnd = positions.length > 1 ? positions.at(-1)! : -1
    await store.dispatch('deleteSelectedWaypoint')
  }
  if (!positions.includes(0) || commandHistory.lastStep === lastStep) return
  cutStart = { step: commandHistory.lastStep, promoted: next?.show ? undefined : next?.t_uuid }
  store.commit('clearBoundingBoxSelection')
}

/** Puts what was cut from the start back there, before the point that has begun the route meanwhile. */
function pasteAtStart(store: ProgramStore, waypoints: Waypoint[]): void {
  const { roadbook, revisions, commandHistory } = store.state.roadbook
  commandHistory.stepOf(() => {
    store.commit('insertWaypointsAt', { index: 0, waypoints })
    const point = roadbook.waypoints[revisions.indexOf(cutStart.promoted ?? '')]
    if (point) store.commit('updateWaypoint', { ...point, show: false })
  })
}

/** Inserts copied waypoints, cut ones where they were. Answers whether there were any. */
export async function pasteWaypoints(store: ProgramStore, at?: number): Promise<boolean> {
  const { roadbook: state } = store.state
  const neighbour = state.roadbook.waypoints[at ?? state.selectedWptId]?.t_uuid
  const copied = readCopied(await platform.clipboard.readRTF())
  if (!copied.waypoints.length) return false
  const waypoints = await takeIn(store, copied)
  // A quick hand may have selected others by the time that these can be put in.
  const found = neighbour === undefined ? -1 : state.revisions.indexOf(neighbour)
  const beside = found < 0 ? state.selectedWptId : found
  const end = state.roadbook.waypoints.length
  if (beside < 0 && state.commandHistory.isLast(cutStart.step)) pasteAtStart(store, waypoints)
  else {
    const index = beside < 0 ? end : at === undefined ? beside + 1 : beside
    store.commit('insertWaypointsAt', { index, waypoints })
  }
  if (end === 0) void store.dispatch('panToRoute')
  return true
}
